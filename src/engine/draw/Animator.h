// Moves the objects below it by key frames, in named states: a card that is pressed, a sign that flashes.
//
//     Animator:
//       states:                                # the first one begins whenever the object turns active
//         - {name: Normal}
//         - name: Pressed
//           next: Normal                       # follows by itself; without it the last frame stays, or "loop: true"
//           tracks: [{part: Icon, value: Scale, keys: [[0, 1], [0.1, 0.9], [0.2, 1]]}]  # seconds and value
//       triggers: [{name: OnPress, from: Normal, to: Pressed}]                          # from: any state when left out
//
// Places and angles are added to where others put the parts, scales and alpha are multiplied.
#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/draw/SkeletonFile.h"

class Animator : public Component {
public:
    enum class Value { X, Y, Angle, Scale, ScaleX, ScaleY, Alpha };
    struct Track {
        Ref<Object> part;  // none: the animator's own object
        Value value = Value::Scale;
        KeyEase ease = KeyEase::Smooth;  // from key to key
        std::vector<Key> keys;
        void Describe(Fields& f);
    };
    struct State {
        std::string name, next;
        bool loop = false;
        std::vector<Track> tracks;
        void Describe(Fields& f);
        float Length() const;
    };
    struct Trigger {
        std::string name, from, to;
        void Describe(Fields& f);
    };

    void Play(std::string_view state);    // from its beginning; an unknown one is logged and changes nothing
    void Fire(std::string_view trigger);  // nothing happens when the present state does not know it
    const std::string& Current() const;   // the state's name
    bool IsComplete() const;              // it has run through at least once

    float timeScale = 1;

    void Describe(Fields& f) override;
    void Created() override;
    void Enabled() override;
    void LateUpdate(float dt) override;
    void Disabled() override;  // the parts go back to where they were

private:
    // A value of a part, as others set it, and as it was written last.
    struct Driven {
        Ref<Object> part;
        Value value;
        float rest, shown, mixFrom;
    };
    void Begin(size_t state);
    void Show();
    const Track* FindTrack(const Driven& driven) const;

    std::vector<State> states_;
    std::vector<Trigger> triggers_;
    std::vector<Driven> driven_;
    size_t state_ = 0;
    float time_ = 0, mixTime_ = 0;
};

template <>
struct EnumNames<Animator::Value> {
    static std::span<const EnumName> All();
};
template <>
struct EnumNames<KeyEase> {
    static std::span<const EnumName> All();
};
