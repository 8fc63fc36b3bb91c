#include "engine/platform/SoundDevice.h"

#include <SDL.h>

#include <string>

#include "engine/core/Log.h"
#include "engine/platform/QuietErrors.h"
#include "engine/platform/SoundMixer.h"

static SoundMixer mixer;
static SDL_AudioDeviceID device = 0;

void SoundDevice::Open() {
    SDL_AudioSpec spec{};
    spec.freq = SoundMixer::RATE;
    spec.format = AUDIO_F32SYS;
    spec.channels = 2;
    spec.samples = 512;  // 12 ms: a hit is heard while it is seen
    spec.callback = [](void*, Uint8* out, int bytes) {
        mixer.Render(reinterpret_cast<float*>(out), size_t(bytes) / (2 * sizeof(float)));
    };
    {
        const QuietErrors quiet;
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &spec, nullptr, 0);
    }
    if (device == 0) {
        Log::Warning(std::string("no sound: ") + SDL_GetError());
        return;
    }
    SoundOutput::current = &mixer;
    SDL_PauseAudioDevice(device, 0);
}

void SoundDevice::Pause(bool paused) {
    if (device != 0) SDL_PauseAudioDevice(device, paused);
}

void SoundDevice::Close() {
    if (device == 0) return;
    SoundOutput::current = nullptr;
    SDL_CloseAudioDevice(device);
    device = 0;
}
