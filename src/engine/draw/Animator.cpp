/*
 * Plays key frames on places, angles, scales and alpha of objects, in named states. Created lists
 * each value that some track moves, Enabled reads where these stand and begins state 0, and
 * LateUpdate advances the time, goes on to a following state and lets Show write the values. For
 * each value, rest is what others set and shown is what was written last; a present value that
 * differs from shown is taken as somebody else's change.
 */
#include "engine/draw/Animator.h"

#include "engine/core/Log.h"
#include "engine/core/Stir.h"
#include "engine/draw/Group.h"
#include "engine/draw/LoopTime.h"
#include "engine/draw/Skeleton.h"

REGISTER_COMPONENT(Animator);

namespace {
constexpr float MIX_SECONDS = 0.1f;  // from one state to the next

using Value = Animator::Value;

// Relies on the order of the enum: Scale, ScaleX, ScaleY and Alpha must stay behind the values
// that are added.
bool IsFactor(Value value) {
    return value >= Value::Scale;
}

float Read(Object& part, Value value) {
    switch (value) {
        case Value::X: return part.transform.LocalPosition().x;
        case Value::Y: return part.transform.LocalPosition().y;
        case Value::Angle: return part.transform.LocalAngle();
        case Value::Scale:  // stands for both
        case Value::ScaleX: return part.transform.LocalScale().x;
        case Value::ScaleY: return part.transform.LocalScale().y;
        case Value::Alpha: return part.GetOrAdd<Group>()->alpha;
    }
    return 0;
}

void Write(Object& part, Value value, float number) {
    Vec3 position = part.transform.LocalPosition(), scale = part.transform.LocalScale();
    switch (value) {
        case Value::X: position.x = number; break;
        case Value::Y: position.y = number; break;
        case Value::Angle: part.transform.SetLocalAngle(number); break;
        // Created splits Scale into ScaleX and ScaleY, so no driven value arrives here as Scale.
        case Value::Scale:
        case Value::ScaleX: scale.x = number; break;
        case Value::ScaleY: scale.y = number; break;
        case Value::Alpha: part.GetOrAdd<Group>()->alpha = number; break;
    }
    part.transform.SetLocalPosition(position);
    part.transform.SetLocalScale(scale);
}
}  // namespace

std::span<const EnumName> EnumNames<Animator::Value>::All() {
    static constexpr EnumName NAMES[] = {{"X", 0},      {"Y", 1},      {"Angle", 2}, {"Scale", 3},
                                         {"ScaleX", 4}, {"ScaleY", 5}, {"Alpha", 6}};
    return NAMES;
}

std::span<const EnumName> EnumNames<KeyEase>::All() {
    static constexpr EnumName NAMES[] = {{"Smooth", 0}, {"Step", 1}, {"In", 2}, {"Out", 3}, {"Line", 4}};
    return NAMES;
}

void Animator::Track::Describe(Fields& f) {
    f("part", part);
    f("value", value);
    f("ease", ease);
    std::vector<Vec2> points;
    for (const Key& key : keys) points.push_back({key.time, key.value});
    f("keys", points, Needed);
    // The file gives time and value alone; each key is built anew with the track's ease, which is
    // why ease is described before the keys.
    keys.clear();
    for (const Vec2 point : points) keys.push_back({point.x, point.y, ease});
}

void Animator::State::Describe(Fields& f) {
    f("name", name, Needed);
    f("next", next);
    f("loop", loop);
    f("tracks", tracks);
}

float Animator::State::Length() const {
    float length = 0;
    // Takes the last key of each track for its latest, so keys must be in order of time. A state
    // without keys has length 0 and is complete at once.
    for (const Track& track : tracks)
        if (!track.keys.empty()) length = std::max(length, track.keys.back().time);
    return length;
}

void Animator::Trigger::Describe(Fields& f) {
    f("name", name, Needed);
    f("from", from);
    f("to", to, Needed);
}

void Animator::Describe(Fields& f) {
    f("states", states_);
    f("triggers", triggers_);
    f("timeScale", timeScale);
}

// Every value that some state moves is known from the beginning, so that the others can put it back.
void Animator::Created() {
    for (State& state : states_)
        for (Track& track : state.tracks) {
            if (!track.part) track.part = &object();
            const bool isScale = track.value == Value::Scale;
            // A Scale track yields ScaleX and ScaleY; any other value comes twice, and the second
            // time it is already known.
            for (const Value value : {isScale ? Value::ScaleX : track.value, isScale ? Value::ScaleY : track.value}) {
                const auto isKnown = [&](const Driven& d) { return d.part == track.part && d.value == value; };
                if (std::none_of(driven_.begin(), driven_.end(), isKnown))
                    driven_.push_back({track.part, value, 0, 0, 0});
            }
        }
}

void Animator::Enabled() {
    for (Driven& driven : driven_)
        if (driven.part) driven.rest = driven.shown = Read(*driven.part, driven.value);
    Begin(0);
    // Begin has set this to 0, which would blend the first state in; a full mix time shows it
    // unblended from the start.
    mixTime_ = MIX_SECONDS;
    Show();
}

void Animator::Disabled() {
    for (const Driven& driven : driven_)
        if (driven.part && Read(*driven.part, driven.value) == driven.shown)
            Write(*driven.part, driven.value, driven.rest);
}

void Animator::Begin(size_t state) {
    state_ = state;
    time_ = mixTime_ = 0;
    // Blending starts from what is on show, even in the middle of an earlier blend, so a change of
    // state does not jump.
    for (Driven& driven : driven_) driven.mixFrom = driven.shown;
}

void Animator::Play(std::string_view wanted) {
    for (size_t i = 0; i < states_.size(); ++i)
        if (states_[i].name == wanted) return Begin(i);
    Log::Once(LogLevel::Error, object().Name() + ": the animator has no state " + std::string(wanted));
}

void Animator::Fire(std::string_view wanted) {
    // The first trigger that fits both name and present state wins; later ones with the same name
    // are not tried.
    for (const Trigger& trigger : triggers_)
        if (trigger.name == wanted && (trigger.from.empty() || trigger.from == Current())) return Play(trigger.to);
}

const std::string& Animator::Current() const {
    static const std::string NONE;
    return state_ < states_.size() ? states_[state_].name : NONE;
}

bool Animator::IsComplete() const {
    return state_ >= states_.size() || time_ >= states_[state_].Length();
}

void Animator::LateUpdate(float dt) {
    if (states_.empty()) return;
    if (!states_[state_].loop && !IsComplete()) Stir::Note();
    time_ += dt * timeScale;
    mixTime_ += dt * timeScale;
    const State& state = states_[state_];
    if (state.loop) time_ = LoopTime(time_, state.Length());
    // At most one change of state per frame, and the new one starts at 0: with a length of 0.2, a
    // time of 0.23 does not carry 0.03 over.
    if (!state.next.empty() && IsComplete()) Play(state.next);
    Show();
}

const Animator::Track* Animator::FindTrack(const Driven& driven) const {
    if (state_ >= states_.size()) return nullptr;
    for (const Track& track : states_[state_].tracks) {
        const bool isScale = driven.value == Value::ScaleX || driven.value == Value::ScaleY;
        // A Scale track answers for both axes. The first fitting track wins, so a Scale track
        // listed before a ScaleX track hides it.
        const bool isValue = track.value == driven.value || (track.value == Value::Scale && isScale);
        if (isValue && track.part == driven.part && !track.keys.empty()) return &track;
    }
    return nullptr;
}

void Animator::Show() {
    const float length = state_ < states_.size() && states_[state_].loop ? states_[state_].Length() : 0;
    // The check of the length keeps fmod from dividing by 0 when a looping state has no keys.
    const float time = length > 0 ? std::fmod(time_, length) : time_;
    for (Driven& driven : driven_) {
        if (!driven.part) continue;
        const float now = Read(*driven.part, driven.value);
        if (now != driven.shown) driven.rest = now;  // somebody else has moved it
        const Track* track = FindTrack(driven);
        // Without a track the neutral key, 1 or 0, leads the value back to rest.
        const float key = track ? ValueAt(track->keys, time) : IsFactor(driven.value) ? 1.0f : 0.0f;
        const float wanted = IsFactor(driven.value) ? driven.rest * key : driven.rest + key;
        // With rest 2 and key 0.9 a scale is wanted at 1.8; coming from 2, after 0.05 of the 0.1
        // seconds, it shows 1.9.
        driven.shown = mixTime_ < MIX_SECONDS ? Lerp(driven.mixFrom, wanted, mixTime_ / MIX_SECONDS) : wanted;
        if (driven.shown != now) Write(*driven.part, driven.value, driven.shown);
    }
}
