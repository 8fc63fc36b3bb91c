/*
 * Loads a figure's bones and clips, runs one clip at a time and draws the sprites that hang on the
 * bones. Advance only moves the time, collects notices and remembers which pose is due; CatchUp
 * works that pose out once something needs the bones. Pose starts from the set-up pose, applies
 * the clip's channels and the cross-fade, and ends in PlaceBones, which sets each bone on its
 * parent. SetData drops the look, so SetLook must follow before anything is drawn.
 */
#include "engine/draw/Skeleton.h"

#include <cstring>
#include <unordered_map>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/Stir.h"
#include "engine/draw/LoopTime.h"

namespace {

float Eased(KeyEase ease, float t) {
    switch (ease) {
        // Holds the earlier key's value until the next key is reached.
        case KeyEase::Step: return 0;
        case KeyEase::In: return t * t;
        case KeyEase::Out: return 1 - (1 - t) * (1 - t);
        case KeyEase::Line: return t;
        case KeyEase::Smooth: return t * t * (3 - 2 * t);
    }
    return t;
}

}  // namespace

// Before the first key and after the last, their values hold. A stretch is entered only when time
// lies before its end and not before its start, so two keys at the same time never lead to a
// division by zero.
float ValueAt(std::span<const Key> keys, float time) {
    const Key *key = &keys.front(), *last = &keys.back();
    if (time <= key->time) return key->value;
    for (; key < last; ++key)
        if (time < key[1].time)
            return Lerp(key->value, key[1].value, Eased(key->ease, (time - key->time) / (key[1].time - key->time)));
    return last->value;
}

// ---- data ----

const SkeletonData* SkeletonData::Find(std::string_view name) {
    static std::unordered_map<std::string, std::unique_ptr<SkeletonData>> known;
    const auto [place, isNew] = known.try_emplace(std::string(name));
    // A name that failed stays in the map as null, so later calls neither read nor log again.
    if (!isNew) return place->second.get();
    auto data = std::make_unique<SkeletonData>();
    data->name = name;
    if (auto bytes = Content::Read("art/" + data->name + "/skeleton")) {
        data->bytes_ = std::move(*bytes);
        if (data->Read()) return (place->second = std::move(data)).get();
    }
    Log::Error("there is no skeleton called " + std::string(name));
    return nullptr;
}

// The spans and names_ point into bytes_, which must stay unchanged as long as the data is used.
// The parts are taken in the order in which they lie in the file.
bool SkeletonData::Read() {
    SkeletonHeader header;
    if (bytes_.size() < sizeof header) return false;
    std::memcpy(&header, bytes_.data(), sizeof header);
    if (header.magic != SkeletonHeader::MAGIC) return false;
    const char* at = bytes_.data() + sizeof header;
    const auto take = [&at]<class T>(std::span<const T>& values, size_t count) {
        values = {reinterpret_cast<const T*>(at), count};
        at += count * sizeof(T);
    };
    take(bones, header.bones);
    take(order, header.slots);
    // The slots are single bytes, so what follows is brought back to a multiple of four: 6 slots
    // skip 2 bytes, 8 skip none.
    at += (4 - header.slots % 4) % 4;
    take(clips, header.clips);
    take(events, header.events);
    take(channels, header.channels);
    take(keys, header.keys);
    names_ = at;
    ring = header.ring;
    groundSlots = header.groundSlots;
    // The parts must fill the file exactly; one that is too short or too long is refused.
    return at + header.nameBytes == bytes_.data() + bytes_.size();
}

int SkeletonData::FindBone(std::string_view wanted) const {
    for (size_t i = 0; i < bones.size(); ++i)
        if (Name(bones[i].name) == wanted) return int(i);
    return -1;
}

const SkeletonClip* SkeletonData::FindClip(std::string_view wanted) const {
    for (const SkeletonClip& clip : clips)
        if (Name(clip.name) == wanted) return &clip;
    return nullptr;
}

// ---- animation ----

void Skeleton::SetData(const SkeletonData* data) {
    if (data == data_) return;
    const TrackEntry before = entry_;
    data_ = data;
    duePose_.reset();
    look_ = nullptr;
    sprites_.clear();
    ring_ = nullptr;
    waiting_.clear();
    bones_.assign(data ? data->bones.size() : 0, {});
    mixFrom_.assign(bones_.size(), {});
    hip_ = data ? data->FindBone("hip") : -1;
    // These are indices into the old figure's bones and mean nothing in the new one.
    hidden_ = stretched_ = -1;
    // Clips belong to their data, so the running one is looked up again by name and keeps its
    // time. The empty animation has no clip and is not carried over.
    const SkeletonClip* same = data && before.clip ? data->FindClip(before.Name()) : nullptr;
    hasEntry_ = hasEntry_ && same;
    if (hasEntry_) {
        entry_.data = data;
        entry_.clip = same;
        duePose_ = entry_;
    } else if (data) {
        ShowSetupPose();
    }
}

void Skeleton::SetLook(std::shared_ptr<const Atlas> look) {
    look_ = std::move(look);
    sprites_.clear();
    ring_ = look_ ? look_->Find("team_ring") : nullptr;
    // A missing sprite is kept as null, so that sprites_ and order share the same index.
    if (data_ && look_)
        for (const uint8_t bone : data_->order) sprites_.push_back(look_->Find(data_->Name(data_->bones[bone].name)));
}

TrackEntry& Skeleton::SetAnimation(std::string_view name, bool loop) {
    const SkeletonClip* clip = data_ ? data_->FindClip(name) : nullptr;
    if (clip == nullptr) {
        Log::Once(LogLevel::Error,
                  (data_ ? data_->name : "an empty skeleton") + " has no animation " + std::string(name));
        // Wiped at each failed call, so whatever a caller sets on it has no effect on the figure.
        static TrackEntry nowhere;
        return nowhere = {};
    }
    waiting_.clear();
    return Start(clip, loop);
}

TrackEntry& Skeleton::Start(const SkeletonClip* clip, bool loop) {
    // The notice takes a copy of the entry, so it must be made before the entry is overwritten
    // below.
    if (hasEntry_) notices_.push_back({Notice::Ended, entry_, {}});
    // The last pose may still be due; without this the cross-fade would start from an older one.
    CatchUp();
    // Nothing fades from or to the empty animation. The new clip's own pose becomes due only with
    // the next Advance.
    const bool mixes = hasEntry_ && entry_.clip && clip;
    if (mixes)
        for (size_t i = 0; i < bones_.size(); ++i) mixFrom_[i] = bones_[i].local;
    entry_ = {data_, clip, loop, 1, 0, 0, mixes ? MIX_SECONDS : 0};
    hasEntry_ = true;
    return entry_;
}

void Skeleton::QueueAnimation(std::string_view name, bool loop) {
    if (!hasEntry_) {
        SetAnimation(name, loop);
    } else if (const SkeletonClip* clip = data_->FindClip(name)) {
        waiting_.push_back({clip, loop});
    } else {
        Log::Once(LogLevel::Error, data_->name + " has no animation " + std::string(name));
    }
}

void Skeleton::SetEmptyAnimation() {
    waiting_.clear();
    Start(nullptr, false);
}

// duePose_ is left alone, so a pose that is still due will be worked out and then stays.
void Skeleton::ClearTrack() {
    waiting_.clear();
    if (hasEntry_) notices_.push_back({Notice::Ended, entry_, {}});
    hasEntry_ = false;
}

void Skeleton::ShowSetupPose() {
    duePose_.reset();
    TakeSetupPose();
    PlaceBones();
}

void Skeleton::Hide(std::string_view bone) {
    const int hidden = data_ && !bone.empty() ? data_->FindBone(bone) : -1;
    if (hidden == hidden_) return;
    // PlaceBones works from the local values, so these must be up to date first. It leaves them
    // unchanged and can be repeated at will.
    CatchUp();
    hidden_ = hidden;
    PlaceBones();
}

void Skeleton::Stretch(std::string_view bone, float times) {
    CatchUp();
    stretched_ = data_ ? data_->FindBone(bone) : -1;
    stretch_ = times;
    PlaceBones();
}

void Skeleton::Advance(float dt) {
    if (!hasEntry_) return;
    const float step = dt * timeScale * entry_.timeScale;
    if (!entry_.loop && !entry_.IsComplete()) Stir::Note();
    const float from = entry_.trackTime;
    entry_.trackTime += step;
    // The entry's own time scale is left out, so a slowed animation fades in as fast as others.
    entry_.mixTime += dt * timeScale;
    // Must see the time before LoopTime changes it, as the rounds are counted from the plain span.
    CollectNotices(from, entry_.trackTime);
    if (entry_.loop) entry_.trackTime = LoopTime(entry_.trackTime, entry_.Length());
    if (!waiting_.empty() && entry_.IsComplete()) {
        const Waiting next = waiting_.front();
        waiting_.erase(waiting_.begin());
        const float over = entry_.trackTime - entry_.Length();
        // The next clip takes over what ran past the end: length 1, time 1.03 and a step of 0.05
        // start it at 0.03. If the old one ended long ago, it gets no more than this step.
        Start(next.clip, next.loop).trackTime = std::max(0.0f, std::min(over, step));
    }
    duePose_ = entry_;
}

// What lies in the time from (excluded, but for the very beginning) to (included).
void Skeleton::CollectNotices(float from, float to) {
    const SkeletonClip* clip = entry_.clip;
    if (clip == nullptr || to <= from || clip->length <= 0) return;
    const float length = clip->length;
    // A loop of length 1 that goes from 0.9 to 1.1 looks at runs 0 and 1: it completes at 1.0, and
    // an event at 0.05 is found at 1.05. A single run has only run 0, and completes just once
    // because later spans begin at or after its end.
    const int lastRun = entry_.loop ? int(to / length) : 0;
    for (int run = entry_.loop ? int(from / length) : 0; run <= lastRun; ++run) {
        const float start = float(run) * length;
        for (const ClipEvent& event : data_->events.subspan(clip->firstEvent, clip->eventCount)) {
            const float time = start + event.time;
            if ((time > from || (time == 0 && from == 0)) && time <= to)
                notices_.push_back({Notice::Keyed, entry_, data_->Name(event.name)});
        }
        if (start + length > from && start + length <= to) notices_.push_back({Notice::Completed, entry_, {}});
    }
}

// ---- pose ----

void Skeleton::TakeSetupPose() const {
    for (size_t i = 0; i < bones_.size(); ++i) {
        const BoneSetup& setup = data_->bones[i];
        bones_[i].local = {setup.x, setup.y, setup.angle, setup.scale, setup.scale, setup.alpha};
    }
}

void Skeleton::CatchUp() const {
    if (duePose_) Pose(*duePose_);
    duePose_.reset();
}

void Skeleton::Pose(const TrackEntry& entry) const {
    const SkeletonClip* clip = entry.clip;
    if (clip == nullptr) return;
    // A loop at 2.3 with length 1 shows 0.3; a single run holds its last pose.
    const float time = clip->length <= 0 ? 0
                       : entry.loop      ? std::fmod(entry.trackTime, clip->length)
                                         : std::min(entry.trackTime, clip->length);
    // The channels add to and multiply what is there, so each pose must start afresh or they would
    // pile up from frame to frame.
    TakeSetupPose();
    for (const Channel& channel : data_->channels.subspan(clip->firstChannel, clip->channelCount)) {
        const float value = ValueAt(data_->keys.subspan(channel.firstKey, channel.keyCount), time);
        float& target = bones_[channel.bone].local[size_t(channel.value)];
        // Keys are relative to the set-up pose, except alpha: a set-up angle of 10 with a key of 5
        // gives 15, a scale of 2 with a key of 0.5 gives 1, while an alpha key replaces the value.
        switch (channel.value) {
            case BoneValue::X:
            case BoneValue::Y:
            case BoneValue::Angle: target += value; break;
            case BoneValue::ScaleX:
            case BoneValue::ScaleY: target *= value; break;
            case BoneValue::Alpha: target = value; break;
        }
    }
    if (entry.mixTime < entry.mixDuration) {
        const float share = entry.mixTime / entry.mixDuration;
        for (size_t i = 0; i < bones_.size(); ++i) {
            const auto& from = mixFrom_[i];
            auto& to = bones_[i].local;
            // Alpha is left out: what appears or vanishes does so at once.
            for (const BoneValue value : {BoneValue::X, BoneValue::Y, BoneValue::ScaleX, BoneValue::ScaleY})
                to[size_t(value)] = Lerp(from[size_t(value)], to[size_t(value)], share);
            float& angle = to[size_t(BoneValue::Angle)];
            const float start = from[size_t(BoneValue::Angle)];
            // From 350 to 10 the remainder of -340 is 20, so half way stands at 360 and not at
            // 180.
            angle = start + std::remainder(angle - start, 360.0f) * share;  // the short way round
        }
    }
    PlaceBones();
}

// Parents must come before their children in the data, since a child builds on the place and alpha
// its parent got earlier in this loop. That is also how hiding or stretching a bone reaches all
// that hangs on it.
void Skeleton::PlaceBones() const {
    for (size_t i = 0; i < bones_.size(); ++i) {
        Bone& bone = bones_[i];
        const auto [x, y, angle, scaleX, scaleY, alpha] = bone.local;
        const float length = int(i) == stretched_ ? scaleX * stretch_ : scaleX;
        bone.place = Affine::Placed({x, y}, angle, {length, scaleY});
        bone.alpha = int(i) == hidden_ ? 0 : alpha;
        if (const int parent = data_->bones[i].parent; parent >= 0) {
            bone.place = bones_[size_t(parent)].place * bone.place;
            bone.alpha *= bones_[size_t(parent)].alpha;
        }
    }
}

// The pointer leads into bones_: later poses change what it shows, and SetData may make it
// invalid.
const Skeleton::Bone* Skeleton::FindBone(std::string_view name) const {
    CatchUp();
    const int index = data_ ? data_->FindBone(name) : -1;
    return index < 0 ? nullptr : &bones_[size_t(index)];
}

// ---- picture ----

void Skeleton::Draw(DrawList& list, const Affine& place, Color color, Slots slots, bool isLight) const {
    if (sprites_.empty() || (hasEntry_ && entry_.clip == nullptr)) return;
    CatchUp();
    if (slots == Ground && ring_) {
        // The ring goes with the feet, and with a body that flattens at the end of its fall.
        const Bone& root = bones_.front();
        const float size = std::abs(root.local[size_t(BoneValue::ScaleY)]) * root.alpha;
        if (size > 0.01f)
            list.Add(*ring_, place * Affine{size, 0, 0, size, hip_ < 0 ? 0 : bones_[size_t(hip_)].place.tx, 0}, color);
    }
    // With 2 ground slots of 9, Ground draws slots 0 and 1 and Body draws 2 to 8.
    const size_t first = slots == Ground ? 0 : data_->groundSlots,
                 end = slots == Ground ? data_->groundSlots : sprites_.size();
    for (size_t i = first; i < end; ++i) {
        const Bone& bone = bones_[data_->order[i]];
        if (sprites_[i] == nullptr || bone.alpha <= 0.004f) continue;
        list.Add(*sprites_[i], place * bone.place, color.WithAlpha(color.a * std::min(bone.alpha, 1.0f)), isLight);
    }
}

Rect Skeleton::Bounds(const Affine& place) const {
    CatchUp();
    // Starts inside out, so the first corner sets both ends; if no sprite is seen, low stays above
    // high and the result is an empty rectangle at the figure's origin.
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (size_t i = data_ ? data_->groundSlots : 0; i < sprites_.size(); ++i) {
        const Bone& bone = bones_[data_->order[i]];
        const Sprite* sprite = sprites_[i];
        if (sprite == nullptr || bone.alpha <= 0.004f) continue;
        const Affine whole = place * bone.place;
        // All four corners are needed, because a turned sprite can reach furthest with any of
        // them.
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
            const Vec2 at = whole * (Vec2{corner.x * sprite->size.x, corner.y * sprite->size.y} - sprite->pivot);
            low = {std::min(low.x, at.x), std::min(low.y, at.y)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y)};
        }
    }
    if (low.x > high.x) return {(place * Vec2{}).x, (place * Vec2{}).y, 0, 0};
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
