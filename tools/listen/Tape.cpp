/*
 * Stands in as the game's sound output while it lives, writes down each request with its time, and
 * later plays them through a SoundMixer of its own. The four overrides all go through Keep, and
 * Play walks the list from the front without changing it, so one tape can be rendered repeatedly.
 * It keeps pointers to clips, which must outlive it.
 */
#include "Tape.h"

#include <map>

#include "engine/audio/Clip.h"
#include "engine/core/World.h"
#include "engine/platform/SoundMixer.h"

Tape::Tape() : begin_(World::Frame()) {
    // The destructor sets this to null and does not bring back an earlier output, so two tapes
    // must not overlap.
    current = this;
}

double Tape::Seconds() const {
    // Counted in frames of the world, not by the clock, so the speed at which the game is run
    // makes no difference.
    return double(World::Frame() - begin_) * double(FRAME_SECONDS);
}

void Tape::Keep(Request request) {
    // Replaces the 0 that the callers pass.
    request.when = Seconds();
    requests_.push_back(request);
}
void Tape::Start(uint32_t channel, const Clip& clip, uint32_t take, bool loop, float volume) {
    Keep({Request::Start, channel, &clip, take, loop, volume, 0});
}
void Tape::Stop(uint32_t channel) {
    Keep({Request::Stop, channel, nullptr, 0, false, 0, 0});
}
void Tape::SetVolume(uint32_t channel, float volume) {
    Keep({Request::Volume, channel, nullptr, 0, false, volume, 0});
}
void Tape::SetLoop(uint32_t channel, bool loop) {
    Keep({Request::Loop, channel, nullptr, 0, loop, 0, 0});
}

Stereo Tape::Play(Part part) const {
    // One game frame of sound. Tape seconds and sound seconds agree only while FRAME_SECONDS is a
    // sixtieth.
    constexpr size_t FRAME = RATE / 60;
    SoundMixer mixer;
    Stereo heard;
    std::map<uint32_t, bool> isSilent;  // by channel. It is mixed all the same: music makes way for it
    std::vector<float> stretch(2 * FRAME);
    size_t next = 0;
    for (double now = 0; now < Seconds(); now += double(FRAME_SECONDS)) {
        for (; next < requests_.size() && requests_[next].when <= now; ++next) {
            const auto& [kind, channel, clip, take, loop, wanted, when] = requests_[next];
            if (kind == Request::Start)
                isSilent[channel] = part != Part::All && clip->IsMusic() != (part == Part::Music);
            // Volume changes are muted as well, or a fade would bring a silenced channel back.
            const float volume = isSilent[channel] ? 0 : wanted;
            switch (kind) {
                case Request::Start: mixer.Start(channel, *clip, take, loop, volume); break;
                case Request::Stop: mixer.Stop(channel); break;
                case Request::Volume: mixer.SetVolume(channel, volume); break;
                case Request::Loop: mixer.SetLoop(channel, loop); break;
            }
        }
        mixer.Render(stretch.data(), FRAME);
        for (size_t i = 0; i < 2 * FRAME; i += 2) {
            heard.left.push_back(double(stretch[i]));
            heard.right.push_back(double(stretch[i + 1]));
        }
    }
    return heard;
}
