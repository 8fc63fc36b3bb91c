// One actor of a preview clip: a unit or a dummy.
#pragma once

#include "engine/draw/Group.h"
#include "engine/draw/SkeletonRenderer.h"

struct DUMMY_ANIMATION_NAME {
    static constexpr std::string_view STAND = "injured_anim", INJURED = "injured_anim2";
};

struct ReviewSkeleton {
    static constexpr int NO_TARGET = -1;

    Ref<SkeletonRenderer> SkeGraphic;
    Ref<Group> fade;           // also of all that hangs on it
    Vec3 home;                 // where a reset puts it
    int IndexID = 0;           // among the units, or among the dummies
    int TargetID = NO_TARGET;  // a unit's dummy; the unit that aims at a dummy

    Object& object() const { return SkeGraphic->object(); }
    Vec3 Place() const { return SkeGraphic->transform().LocalPosition(); }
    void Play(std::string_view animation, bool isLoop) const { SkeGraphic->SetAnimation(animation, isLoop); }
    bool Plays(std::string_view animation) const {
        const TrackEntry* entry = SkeGraphic->skeleton.Current();
        return entry != nullptr && entry->Name() == animation;
    }
    void ChangeSkin(std::string_view look) const { SkeGraphic->SetLook(look); }
};
