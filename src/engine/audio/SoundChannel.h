// Plays one clip at a time. Whether it still plays is told by the frame clock, so it is the same with and without a
// sound device, and in tests.
#pragma once

#include "engine/audio/Clip.h"
#include "engine/core/Object.h"

class SoundChannel : public Component {
public:
    void Describe(Fields& f) override;
    void Created() override;
    void Disabled() override { Stop(); }

    // Ends what plays and starts nothing.
    void SetClip(const Clip* clip);
    const Clip* GetClip() const { return clip_; }
    void Play();  // from the beginning; silent without a clip
    void Play(const Clip* clip) {
        SetClip(clip);
        Play();
    }
    void Stop();
    bool IsPlaying() const;

    float Volume() const { return volume_; }
    void SetVolume(float volume);  // 0 to 1; at 0 it goes on playing
    bool Loops() const { return loop_; }
    void SetLoop(bool loop);  // switched off while it plays: it ends with this round

private:
    const Clip* clip_ = nullptr;
    std::string clipName_;
    float volume_ = 1;
    bool loop_ = false, playing_ = false;
    double start_ = 0, end_ = 0;
    const uint32_t key_ = ++lastKey;
    static inline uint32_t lastKey = 0;
};
