/*
 * Keeps the time of one clip by World::RealTime and passes each change on to the sound output, if
 * there is one. Play sets the start and the end, and IsPlaying compares the clock with that end
 * unless the clip loops.
 */
#include "engine/audio/SoundChannel.h"

#include <cmath>

#include "engine/audio/SoundOutput.h"
#include "engine/core/World.h"

void SoundChannel::Describe(Fields& f) {
    f("clip", clipName_);
    f("volume", volume_);
    f("loop", loop_);
}

void SoundChannel::Created() {
    if (!clipName_.empty()) clip_ = Clip::Find(clipName_);
}

void SoundChannel::SetClip(const Clip* clip) {
    Stop();
    clip_ = clip;
}

void SoundChannel::Play() {
    Stop();
    if (clip_ == nullptr || !IsActive()) return;
    const uint32_t take = clip_->NextTake();
    playing_ = true;
    start_ = World::RealTime();
    end_ = start_ + clip_->Seconds(take);
    if (SoundOutput::current) SoundOutput::current->Start(key_, *clip_, take, loop_, volume_);
}

void SoundChannel::Stop() {
    // A clip whose time has run out is not stopped at the output again.
    if (IsPlaying() && SoundOutput::current) SoundOutput::current->Stop(key_);
    playing_ = false;
}

bool SoundChannel::IsPlaying() const {
    return playing_ && (loop_ || World::RealTime() < end_);
}

void SoundChannel::SetVolume(float volume) {
    volume = Clamp01(volume);
    if (volume == volume_) return;
    volume_ = volume;
    if (IsPlaying() && SoundOutput::current) SoundOutput::current->SetVolume(key_, volume);
}

void SoundChannel::SetLoop(bool loop) {
    if (loop == loop_) return;
    if (IsPlaying()) {
        // Moves the end to the close of the current round: started at 10 with a length of 2, at 15
        // it is in round floor(2.5) + 1 = 3 and ends at 16.
        const double length = clip_->Seconds(), rounds = std::floor((World::RealTime() - start_) / length) + 1;
        end_ = start_ + rounds * length;
        if (SoundOutput::current) SoundOutput::current->SetLoop(key_, loop);
    }
    // Set last, as IsPlaying above needs the old value: a loop past its first end would otherwise
    // count as finished.
    loop_ = loop;
}

REGISTER_COMPONENT(SoundChannel);
