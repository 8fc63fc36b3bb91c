#include "engine/platform/SoundDevice.h"

#include <SDL.h>

#include <algorithm>
#include <future>
#include <string>

#include "engine/core/Log.h"
#include "engine/platform/QuietErrors.h"
#include "engine/platform/SoundMixer.h"

// Never destroyed: a lost display ends the program while the device still plays.
static SoundMixer& mixer = *new SoundMixer;
static SDL_AudioDeviceID device = 0;
static double secondsWithout = 0;
static std::future<void> ending;  // of SDL's sound part, after a vain try

// A sound server that is started again is found only afresh. What never began must not be ended: SDL would end the
// events, too.
static void EndSoundPart() {
    if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

static void Disconnect() {
    if (ending.valid()) ending.get();
    if (device != 0) SDL_CloseAudioDevice(device);
    device = 0;
    EndSoundPart();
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
    if (ending.valid()) ending.get();
    const QuietErrors quiet;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &spec, nullptr, 0);
    if (device != 0)
        SDL_PauseAudioDevice(device, 0);
    else  // takes a tenth of a second where SDL looks for new devices: no frame waits for that
        ending = std::async(std::launch::async, EndSoundPart);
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
