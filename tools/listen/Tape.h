// What the game asks its loudspeaker for, kept so that it can be heard as often as one likes: all of it, or the music
// or the effects alone, with everything that the mixer does.
#pragma once

#include "../assets/Loudness.h"
#include "engine/audio/SoundOutput.h"

class Tape : public SoundOutput {
public:
    Tape();
    ~Tape() override { current = nullptr; }
    Tape(const Tape&) = delete;

    void Start(uint32_t channel, const Clip& clip, uint32_t take, bool loop, float volume) override;
    void Stop(uint32_t channel) override;
    void SetVolume(uint32_t channel, float volume) override;
    void SetLoop(uint32_t channel, bool loop) override;

    enum class Part { All, Effects, Music };
    Stereo Play(Part part = Part::All) const;  // from the tape's beginning until now
    double Seconds() const;

    struct Request {
        enum Kind { Start, Stop, Volume, Loop } kind;
        uint32_t channel;
        const Clip* clip;
        uint32_t take;
        bool loop;
        float volume;
        double when;  // in seconds
    };
    const std::vector<Request>& Requests() const { return requests_; }

private:
    void Keep(Request request);
    std::vector<Request> requests_;
    uint64_t begin_;
};
