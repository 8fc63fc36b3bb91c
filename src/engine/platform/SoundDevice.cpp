#include "engine/platform/SoundDevice.h"

#include <SDL.h>

#include <algorithm>
#include <string>

#include "engine/core/Log.h"
#include "engine/platform/QuietErrors.h"
#include "engine/platform/SoundMixer.h"

// Never destroyed: a lost display ends the program while the device still plays.
static SoundMixer& mixer = *new SoundMixer;
static SDL_AudioDeviceID device = 0;
static double secondsWithout = 0;

static void Disconnect() {
    if (device != 0) SDL_CloseAudioDevice(device);
    device = 0;
    // A sound server that is started again is found only afresh. What never began must not be ended: SDL would end the
    // events, too.
    if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

static void Connect() {
    SDL_AudioSpec spec{};
    spec.freq = SoundMixer::RATE;
    spec.format = AUDIO_F32SYS;
    spec.channels = 2;
    spec.samples = 512;  // 12 ms: a hit is heard while it is seen
    spec.callback = [](void*, Uint8* out, int bytes) {
        mixer.Render(reinterpret_cast<float*>(out), size_t(bytes) / (2 * sizeof(float)));
    };
    secondsWithout = 0;
    const QuietErrors quiet;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &spec, nullptr, 0);
    if (device != 0)
        SDL_PauseAudioDevice(device, 0);
    else
        Disconnect();
}

void SoundDevice::Open() {
    Connect();
    if (device == 0) Log::Warning(std::string("no sound: ") + SDL_GetError());
    SoundOutput::current = &mixer;
}

void SoundDevice::Pause(bool paused) {
    if (SoundOutput::current == &mixer) paused ? Disconnect() : Connect();
}

void SoundDevice::Lose(uint32_t id) {
    if (id != device) return;
    Log::Warning("the loudspeaker is gone");
    Disconnect();
}

// What is played meanwhile goes by unheard, or all of it would sound at once later.
void SoundDevice::Pass(double seconds) {
    constexpr double NEXT_TRY = 5, LONGEST = 0.1;
    static float unheard[2 * size_t(SoundMixer::RATE * LONGEST)];
    if (device != 0 || SoundOutput::current != &mixer) return;
    mixer.Render(unheard, size_t(std::min(seconds, LONGEST) * SoundMixer::RATE));
    if ((secondsWithout += seconds) > NEXT_TRY) Connect();
}

void SoundDevice::Close() {
    SoundOutput::current = nullptr;
    Disconnect();
}
