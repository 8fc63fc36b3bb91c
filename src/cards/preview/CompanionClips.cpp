// Previews with a second figure: a summoner and its minions, a rider and its mount.
#include "battle/views/SoldierNames.h"
#include "cards/preview/ClipSpineReviewController.h"

namespace {

using Clip = ClipSpineReviewController;

// The clip's units are the minions; the summoner stands apart and calls them.
class ClipSpineSummonReviewController : public Clip {
    static constexpr float UNSEEN_SECONDS = 0.2f;  // of their rising

    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("UnitSummonSkeleton", UnitSummonSkeleton, Needed);
        f("SummonDuration", SummonDuration, Needed);
        f("MinionRace", MinionRace, Needed);
        f("MinionClass", MinionClass, Needed);
    }
    void SetupAllReviewProperties() override {
        // RunSpeed reads this record, so the minions run at their own speed and not at the
        // summoner's.
        MinionDesignData = RecordOf(MinionRace, MinionClass);
        Enlist(UnitSummon, UnitSummonSkeleton);
        Clip::SetupAllReviewProperties();
    }
    void ChangeSkinExecute(const std::string& look) override {
        Clip::ChangeSkinExecute(look);
        UnitSummon.ChangeSkin(look);
    }
    // Only the summoning shows the minions.
    std::vector<Ref<Group>> FadingActors(bool isDisplay) const override {
        std::vector<Ref<Group>> groups = Clip::FadingActors(isDisplay);
        // Showing must leave the minions hidden, because PlaySummonedUnitReview reveals them
        // later. Hiding keeps their groups in the list, so they fade out with the rest.
        if (isDisplay)
            for (const ReviewSkeleton& minion : UnitSpineList) std::erase(groups, minion.fade);
        groups.push_back(UnitSummon.fade);
        return groups;
    }
    void EndPlay() override {
        Clip::EndPlay();
        Stand(UnitSummon);
    }
    // Does not call the base, so the cycles wait for the summoner: its attack animation raises
    // "summon_key", AnimationState_Event answers with PlaySummonedUnitReview, and that routine
    // starts them.
    void BeginPlay() override {
        ResetReview();
        UnitSummon.Play(attackAnimation_, false);
    }
    void AnimationState_Event(ReviewSkeleton& actor, const TrackEntry& entry, std::string_view event) override {
        Clip::AnimationState_Event(actor, entry, event);
        if (event == "summon_key" && entry.Name() == attackAnimation_) StartRoutine(*this, PlaySummonedUnitReview());
    }
    void OnAttackDone(ReviewSkeleton& unit) override {
        // The summoner is not in UnitSpineList, whose size AreUnitsDone compares with, so its
        // finished attack must not reach the base step for units.
        if (&unit == &UnitSummon) return Stand(unit);
        Clip::OnAttackDone(unit);
    }
    Routine PlaySummonedUnitReview() {
        for (ReviewSkeleton& minion : UnitSpineList)
            SetPlayUnitAnimation(minion, SOLDIER_ANIMATION_NAME::RAISE, false, 1);
        co_await Seconds{UNSEEN_SECONDS};
        for (const ReviewSkeleton& minion : UnitSpineList) minion.fade->alpha = 1;
        // SummonDuration counts from the call, so the time already waited comes off: 1.5 leaves
        // 1.3 seconds. It must not be shorter than UNSEEN_SECONDS.
        co_await Seconds{SummonDuration - UNSEEN_SECONDS};
        for (ReviewSkeleton& minion : UnitSpineList) {
            // Targets are taken in list order, so an earlier minion has first choice among the
            // free dummies.
            TakeTarget(minion);
            RunUp(minion, 1);
        }
        StartCycles(AttackSpeed::Normal);
    }
    float RunSpeed() const override { return 100 * MinionDesignData.Speed; }

    Ref<SkeletonRenderer> UnitSummonSkeleton;
    float SummonDuration = 0;  // from the call to the run-up
    SOLDIER_RACE MinionRace{};
    SOLDIER_CLASS MinionClass{};
    ReviewSkeleton UnitSummon;
    Ser_Soldier MinionDesignData;
};

// Each unit sits on an animal, its parent "RisingAnimal", which beats its wings, fades and changes its skin with it.
class ClipSpineFusionReviewController : public Clip {
    // The unit's direct parent must carry the animal's SkeletonRenderer, since the callers use the
    // result unchecked.
    static Ref<SkeletonRenderer> AnimalOf(const ReviewSkeleton& unit) {
        return unit.object().Parent()->Get<SkeletonRenderer>();
    }
    void InitAnimationName() override {
        standAnimation_ = "anim_stand_air";
        runAnimation_ = "anim_run_air";
        attackAnimation_ = "anim_attack_review_air";
    }
    void SetupAllReviewProperties() override {
        Clip::SetupAllReviewProperties();
        // The rider is a child of the animal, so one group on the parent fades both. It is set
        // after the base setup so that it is the one that stays.
        for (ReviewSkeleton& unit : UnitSpineList) unit.fade = AnimalOf(unit)->object().GetOrAdd<Group>();
    }
    // The requested time scale is dropped: even the 2 of a very fast first attack would play at 1.
    // The animal repeats one wing animation whatever the rider does, and shares only its loop
    // flag.
    void SetPlayUnitAnimation(ReviewSkeleton& unit, std::string_view animName, bool isLoop, float) override {
        Clip::SetPlayUnitAnimation(unit, animName, isLoop, 1);
        AnimalOf(unit)->SetAnimation("anim_attack_2_air", isLoop);
    }
    void ChangeSkinExecute(const std::string& look) override {
        Clip::ChangeSkinExecute(look);
        for (const ReviewSkeleton& unit : UnitSpineList) AnimalOf(unit)->SetLook(look);
    }
};

REGISTER_COMPONENT(ClipSpineSummonReviewController);
REGISTER_COMPONENT(ClipSpineFusionReviewController);

}  // namespace
