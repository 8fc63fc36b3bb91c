// A small looping scene in which a card's units attack training dummies. Each card has a template "PreviewCLASS" in
// assets/templates/cards/preview; a variant overrides the step in which its unit differs.
//
// Restart mode: run up, attack, fade, begin again. Continuous mode: run up once, then attack cycle after cycle.
#pragma once

#include <deque>

#include "cards/preview/ReviewSkeleton.h"
#include "design/Ser_Soldier.h"
#include "engine/core/Routine.h"
#include "foundation/VellGameObject.h"

NAMED_ENUM(AttackSpeed, VeryFast = 0, Fast = 1, Normal = 2);

class ClipSpineReviewController : public VellGameObject {
public:
    using Callback = std::function<void()>;
    static constexpr float HIDE_SECONDS = 0.51f;

    SOLDIER_RACE SoldierRace{};
    SOLDIER_CLASS SoldierClass{};
    SOLDIER_SKIN_TYPE SoldierSkinType{};

    void Describe(Fields& f) override;
    virtual void Initialize();  // leaves it invisible

    // Each of these ends whatever an earlier one has begun.
    void StartReview(Callback callback, bool isHaveLand, bool isAnim);
    void StopReview(Callback callback, bool isAnim);
    void ChangeSkin(SOLDIER_SKIN_TYPE skinType, bool isAnim);  // without animation it does not play on
    void DisplayClipReviewAndResetAnim(bool isDisplay, Callback callback, bool isAnim);

    const std::deque<ReviewSkeleton>& Units() const { return UnitSpineList; }
    const std::deque<ReviewSkeleton>& Dummies() const { return DummySpineList; }
    Vec2 AimOf(const SkeletonRenderer& unit) const;   // in the world: the chest of its dummy, or of the closest
    Ref<Object> Effects() const { return effects_; }  // where shots and fires go: it fades with the actors

    // An attack by itself, about a quarter of that time later.
    Routine DelaySetPlayUnitAnimationAttack(float time, size_t unit);

protected:
    // ---- building ----
    virtual void InitAnimationName();
    virtual void SetupAllReviewProperties();
    void Enlist(ReviewSkeleton& actor, Ref<SkeletonRenderer> graphic);
    virtual void ResetReview();
    virtual void ChangeSkinExecute(const std::string& look);
    static Ser_Soldier RecordOf(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);  // with the player's talents

    // ---- showing ----
    virtual std::vector<Ref<Group>> FadingActors(bool isDisplay) const;
    virtual void DisplayReview(bool isDisplay, Callback callback, bool isAnim, bool isHaveLandImg);
    virtual void BeginPlay();  // once it is seen
    virtual void EndPlay();    // all routines and moves

    // ---- playing ----
    virtual void PlayDontResetReview();  // the first attack, then the cycles
    void RunUp(ReviewSkeleton& unit, float timeScaleOfAttack, float delay = 0);
    virtual float RangeInPanel() const;
    virtual float RunSpeed() const;  // units of the panel a second
    float FirstAttackTimeScale() const { return attackSpeed_ == AttackSpeed::VeryFast ? 2.0f : 1.0f; }
    void StartCycles(AttackSpeed speed);

    // The steps of a cycle at normal speed.
    virtual bool IsCycleOver() const { return AreUnitsDone() && IsDummyAnimationComplete_; }
    virtual float PauseBetweenCycles() { return 0.25f; }
    virtual void TakeTurn(ReviewSkeleton& unit) { Attack(unit); }
    float FadeUnitsIn();        // as a pause, for units that are gone after their attack
    float turnSpread_ = 0.15f;  // seconds by which each further unit may be later

    void Attack(ReviewSkeleton& unit, float timeScale = 1);
    void Stand(ReviewSkeleton& unit) { SetPlayUnitAnimation(unit, standAnimation_, true, 1); }
    // A time scale of 1 brings back the one from before the last other.
    virtual void SetPlayUnitAnimation(ReviewSkeleton& unit, std::string_view animName, bool isLoop, float timeScale);
    void SetPlayDummyAnimation(std::string_view animName, bool isLoop, float timeScale);  // not of those just hit
    int SeekingAttackDummy(int unitIndex) const;                                          // the nearest free one
    void TakeTarget(ReviewSkeleton& unit);
    ReviewSkeleton* TargetOf(const ReviewSkeleton& unit);
    void ReleaseTarget(ReviewSkeleton& unit);
    bool AreUnitsDone() const { return NumberUnitDoneAnim_ >= int(UnitSpineList.size()); }

    // ---- what the skeletons tell ----
    virtual void AnimationState_Event(ReviewSkeleton& actor, const TrackEntry& entry, std::string_view event);
    virtual void AnimationState_End(ReviewSkeleton& actor, const TrackEntry& entry);
    virtual void OnHit(ReviewSkeleton& unit);  // its dummy flinches; all do, if it has none and none is chosen
    virtual void OnAttackDone(ReviewSkeleton& unit);
    virtual void OnDummyRecovered() { IsDummyAnimationComplete_ = true; }
    void HitAllDummies() { SetPlayDummyAnimation(DUMMY_ANIMATION_NAME::INJURED, false, 1); }

    const Transform* ClosestDummy() const;  // or the mark "DummyPosition"
    static void Restart(Ref<Object> effect);

    AttackSpeed attackSpeed_ = AttackSpeed::Normal;
    float animRangePreview_ = -1;  // in the panel; -1: the unit's own
    float MultiSpeedMovePreview_ = 1, timeScaleMovePreview_ = 1;
    bool IsPlayDontResetAnim = false, IsAOEDamage = false;
    Ref<Object> ParentPnl;

    std::deque<ReviewSkeleton> UnitSpineList, DummySpineList;  // their listeners keep their addresses
    Ser_Soldier DesignData;
    Vec3 DummyCloserPosition_;
    int NumberUnitDoneAnim_ = 0;
    bool IsDummyAnimationComplete_ = false;
    std::string_view standAnimation_, runAnimation_, attackAnimation_;

private:
    const std::string& LookOf(SOLDIER_SKIN_TYPE skinType) const;
    void BeginCycle();
    Routine PlayReviewCoroutine();
    Routine PlayReviewDontResetCoroutine();
    Routine PlayReviewDontResetFastCoroutine(float timeScale);

    std::string NormalMaterialRefer = "blue", GoldenMaterialRefer = "blue+golden",
                UltimateMaterialRefer = "blue+ultimate";  // looks of the units' skeletons
    Ref<Object> effects_;
    std::vector<Ref<Group>> ImageList;  // the land
    float initTimeScale_ = 1;
    uint32_t afterFade_ = 0;
};
