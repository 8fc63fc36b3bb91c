// Whether a sound plays now.
#pragma once

#include <algorithm>

#include "app/audio/AudioController.h"

// Takes a pointer to member, such as &AudioClipDefines::EFFECT_DESTROY_TOWER. Playing is checked
// as well, since a clip alone does not prove sound.
inline bool IsHeard(const Clip* AudioClipDefines::*name) {
    return std::ranges::any_of(AudioController::Instance->AudioSources(),
                               [clip = AudioClipDefines::Instance.get()->*name](const Ref<SoundChannel>& channel) {
                                   return channel->IsPlaying() && channel->GetClip() == clip;
                               });
}
