// How castle, wall, cannon and fences change their look: to their arena's when a kingdom joins, to the next level's
// when it rises in the battle.
#pragma once

#include <string>

#include "engine/core/Routine.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SkeletonRenderer.h"
#include "foundation/Enums.h"
#include "foundation/VellGameObject.h"

// The look of a side's buildings: "blue+ice+lv2".
std::string StructureLook(bool isHome, MINI_MAP arena, int level);

// Swaps the drawing of one skeleton, which fades out and in again when isAnim.
class LevelUpTransformation : public VellGameObject {
protected:
    Routine PlayTransformAnimCoroutine(Ref<SkeletonRenderer> skeleton, std::string look, bool isAnim,
                                       std::string_view thenLoops = {});
};

class CastleLevelUp : public LevelUpTransformation {
public:
    void LevelUpCastle(bool isHome, int level, MINI_MAP mapID, bool isAnim);

private:
    void PlayLevelUpSound(bool isHome, int level);
    Routine StepMusic(int level, bool isAnim);
};

class WallLevelUp : public LevelUpTransformation {
public:
    Ref<SkeletonRenderer> TopSkeletonAnimation, BottomSkeletonAnimation, GateSkeletonAnimation;

    void LeveUpWalls(bool isHome, int level, MINI_MAP mapID, bool isAnim);
    void Describe(Fields& f) override;
};

class CannonLevelUp : public LevelUpTransformation {
public:
    Ref<SkeletonRenderer> CannonBodySkeletonAnimation, CannonFootSkeletonAnimation;

    void LevelUpCannon(bool isHome, int level, MINI_MAP mapID, bool isAnim);
    void Describe(Fields& f) override;
};

// The four fences beside the walls.
class FenceLevelUp : public VellGameObject {
public:
    Ref<SpriteRenderer> FenceTopBlue, FenceBottomBlue, FenceTopRed, FenceBottomRed;

    void LevelUpFenceBlue(int upLevel, MINI_MAP mapID, bool isAnim);  // of the local player
    void LevelUpFenceRed(int upLevel, MINI_MAP mapID, bool isAnim);   // of the opponent
    static std::string GetLevelUpSpriteName(MINI_MAP miniMapID, int level, bool isHome);
    void Describe(Fields& f) override;
};

// A light over a structure, seen only while it plays, and the sparkles of a new level.
class LevelUpSpineEff : public VellGameObject {
public:
    void PlaySpineAnimation(std::string_view name, bool playHide);
    void ResetSpineAnimation();  // out at once
    void Sparkle() { sparkles_->Play(); }

    void Created() override;

private:
    void State_End(const TrackEntry&) { LevelUpAnimation_->color.a = 0; }
    Ref<SkeletonRenderer> LevelUpAnimation_;
    Ref<Particles> sparkles_;
};
