// A figure of sprites on bones, and the animation that plays on it. Needs no scene object: see SkeletonRenderer.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/SkeletonFile.h"

// What all figures of one kind share: bones and animations, just as the asset compiler wrote them.
class SkeletonData {
public:
    // By the drawing's name: "swordman". Null, and logged once, when there is none. Stays loaded.
    static const SkeletonData* Find(std::string_view name);

    std::string_view Name(uint32_t place) const { return names_ + place; }
    int FindBone(std::string_view name) const;  // the first of that name; -1: none
    const SkeletonClip* FindClip(std::string_view name) const;

    std::string name;
    float ring = 0;  // half width of the team's ring on the ground, in design pixels
    size_t groundSlots = 0;
    std::span<const BoneSetup> bones;
    std::span<const uint8_t> order;  // the bone of each slot, back to front
    std::span<const SkeletonClip> clips;
    std::span<const ClipEvent> events;
    std::span<const Channel> channels;
    std::span<const Key> keys;

private:
    bool Read();
    std::string bytes_;
    const char* names_ = nullptr;
};

float ValueAt(std::span<const Key> keys, float time);  // at least one key

// An animation on its way.
struct TrackEntry {
    const SkeletonData* data = nullptr;
    const SkeletonClip* clip = nullptr;  // null: the empty animation, which shows nothing
    bool loop = false;
    float timeScale = 1;
    float trackTime = 0;    // of a loop: above its length from the second round on
    float mixTime = 0;      // how far the cross-fade has come
    float mixDuration = 0;  // 0, or no more than mixTime: the new pose stands at once

    std::string_view Name() const { return clip ? data->Name(clip->name) : ""; }
    float Length() const { return clip ? clip->length : 0; }
    bool IsComplete() const { return trackTime >= Length(); }  // has run through at least once
};

class Skeleton {
public:
    static constexpr float MIX_SECONDS = 0.1f;

    // Listeners and the time scale stay. A running animation goes on when the new figure knows it.
    void SetData(const SkeletonData* data);
    void SetLook(std::shared_ptr<const Atlas> look);
    const SkeletonData* Data() const { return data_; }

    // Starts the animation, also when the same one plays. Unknown: logged, and the entry that is returned goes nowhere.
    TrackEntry& SetAnimation(std::string_view name, bool loop);
    // Begins when the present one, and those already waiting, have run through.
    void QueueAnimation(std::string_view name, bool loop);
    void SetEmptyAnimation();                          // nothing is drawn
    void ClearTrack();                                 // the pose stays as it is
    void ShowSetupPose();                              // the track goes on
    void Hide(std::string_view bone);                  // with all on it, whatever plays; "": nothing is hidden
    void Stretch(std::string_view bone, float times);  // in length, with all on it
    TrackEntry* Current() { return hasEntry_ ? &entry_ : nullptr; }
    const TrackEntry* Current() const { return hasEntry_ ? &entry_ : nullptr; }
    bool HasAnimation(std::string_view name) const { return data_ && data_->FindClip(name); }

    float timeScale = 1;
    void Advance(float dt);

    // Raised by Advance, told by TellNotices once the pose stands. Handlers may set animations; what that raises is
    // told after the next frame's pose.
    Event<const TrackEntry&> completed;                // at the end of a single run, and of each loop
    Event<const TrackEntry&> ended;                    // replaced by another, or cleared
    Event<const TrackEntry&, std::string_view> keyed;  // an event of the animation, by name
    template <class StillThere>
    void TellNotices(StillThere stillThere);
    void ForgetNotices() { notices_.clear(); }

    struct Bone {
        std::array<float, BONE_VALUES> local;  // by BoneValue, set-up pose included
        Affine place;                          // in the skeleton, design pixels
        float alpha;
    };
    const Bone* FindBone(std::string_view name) const;

    enum Slots { Ground, Body };  // ground: the team's ring, fire, craters
    void Draw(DrawList& list, const Affine& place, Color color, Slots slots, bool isLight = false) const;
    Rect Bounds(const Affine& place) const;  // of all that is seen, without the ground

private:
    struct Notice {
        enum Kind { Completed, Ended, Keyed } kind;
        TrackEntry entry;
        std::string_view event;
    };
    struct Waiting {
        const SkeletonClip* clip;
        bool loop;
    };
    TrackEntry& Start(const SkeletonClip* clip, bool loop);
    void CollectNotices(float from, float to);
    void TakeSetupPose() const;
    void CatchUp() const;
    void Pose(const TrackEntry& entry) const;
    void PlaceBones() const;

    const SkeletonData* data_ = nullptr;
    std::shared_ptr<const Atlas> look_;
    std::vector<const Sprite*> sprites_;  // by slot; null: this look has none there
    const Sprite* ring_ = nullptr;
    // A pose is worked out when it is first needed: that of a frame which is not drawn, never.
    mutable std::vector<Bone> bones_;
    mutable std::optional<TrackEntry> duePose_;
    std::vector<std::array<float, BONE_VALUES>> mixFrom_;
    int hip_ = -1, hidden_ = -1, stretched_ = -1;
    float stretch_ = 1;
    TrackEntry entry_;
    bool hasEntry_ = false;
    std::vector<Waiting> waiting_;
    std::vector<Notice> notices_, telling_;
};

// Stops as soon as whoever shows the skeleton is gone.
template <class StillThere>
void Skeleton::TellNotices(StillThere stillThere) {
    if (notices_.empty()) return;
    telling_.clear();  // of a figure that went back to its pool while it was being told
    telling_.swap(notices_);
    for (size_t i = 0; i < telling_.size() && stillThere(); ++i) {
        const Notice notice = telling_[i];
        if (notice.kind == Notice::Completed) completed(notice.entry);
        if (notice.kind == Notice::Ended) ended(notice.entry);
        if (notice.kind == Notice::Keyed) keyed(notice.entry, notice.event);
    }
}
