/*
 * Fills each clip pointer by looking up its own name, and keeps Instance current.
 */
#include "app/audio/AudioClipDefines.h"

void AudioClipDefines::Created() {
    Instance = this;
#define CLIP(name) name = Clip::Find(#name);
    AUDIO_CLIPS(CLIP)
#undef CLIP
}

void AudioClipDefines::Destroyed() {
    if (Instance == this) Instance = nullptr;
}

REGISTER_COMPONENT(AudioClipDefines);
