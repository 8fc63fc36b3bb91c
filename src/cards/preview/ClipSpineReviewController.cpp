/*
 * Plays a small looping fight between unit and dummy skeletons found by their tags. Initialize
 * collects them and hides the clip; StartReview fades it in and begins play. Units run up and
 * attack, and the skeletons' own events report the hit and the end of each animation. Those
 * reports feed a count of finished units and a flag for the dummies, on which the cycle routines
 * wait. A clip either fades out and starts over from home after each attack, or keeps its units in
 * place and attacks again. Derived previews change single steps.
 */
#include "cards/preview/ClipSpineReviewController.h"

#include "battle/views/SoldierNames.h"
#include "cards/rules/StatTexts.h"
#include "engine/core/Random.h"
#include "engine/draw/Effect.h"
#include "foundation/GameSetting.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(ClipSpineReviewController);

constexpr float PANEL_PER_WORLD_UNIT = 100;
// AFTER_FADE lets the callback come just after the last fade has finished, not in the same
// instant.
constexpr float FADE_SECONDS = 0.25f, SHOW_DELAY = 0.35f, HIDE_DELAY = 0.25f, AFTER_FADE = 0.01f;
constexpr Vec2 DUMMY_CHEST{0, 64};  // in its own drawing

void ClipSpineReviewController::Describe(Fields& f) {
    f("attackSpeed", attackSpeed_);
    f("animRangePreview", animRangePreview_);
    f("MultiSpeedMovePreview", MultiSpeedMovePreview_);
    f("timeScaleMovePreview", timeScaleMovePreview_);
    f("SoldierRace", SoldierRace, Needed);
    f("SoldierClass", SoldierClass, Needed);
    f("SoldierSkinType", SoldierSkinType);
    f("IsPlayDontResetAnim", IsPlayDontResetAnim);
    f("IsAOEDamage", IsAOEDamage);
    f("NormalMaterialRefer", NormalMaterialRefer);
    f("GoldenMaterialRefer", GoldenMaterialRefer);
    f("UltimateMaterialRefer", UltimateMaterialRefer);
}

// ---- building ----

Ser_Soldier ClipSpineReviewController::RecordOf(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    CharacterSoldierKind card{race, soldierClass};
    // A preview may run without a profile; its stats then come from a card with no talents set.
    if (PlayerData::Instance)
        card.TalentBranchSelectedIndices = PlayerData::Instance->GetDataSoldierTalentBranchIndices(race, soldierClass);
    return StatTexts::RecordOf(card);
}

void ClipSpineReviewController::Initialize() {
    ParentPnl = object().Find("ParentPnl");
    effects_ = ParentPnl->Find("Effects");
    DesignData = RecordOf(SoldierRace, SoldierClass);
    InitAnimationName();
    SetupAllReviewProperties();
    // Needs the lists from the step before, and is taken before anything moves. Without a mark or
    // a dummy the field keeps its initial value.
    if (const Transform* closest = ClosestDummy()) DummyCloserPosition_ = closest->LocalPosition();
    ResetReview();
    // The clip starts fully transparent, land included, until StartReview.
    DisplayReview(false, nullptr, false, true);
}

void ClipSpineReviewController::InitAnimationName() {
    standAnimation_ = SOLDIER_ANIMATION_NAME::STAND;
    runAnimation_ = SOLDIER_ANIMATION_NAME::RUN;
    attackAnimation_ = SOLDIER_ANIMATION_NAME::REVIEW;
}

void ClipSpineReviewController::SetupAllReviewProperties() {
    for (const Ref<SkeletonRenderer>& graphic : ParentPnl->GetAllInChildren<SkeletonRenderer>()) {
        const bool isUnit = graphic->object().HasTag(GAME_TAG::REVIEW_UNIT);
        if (!isUnit && !graphic->object().HasTag(GAME_TAG::REVIEW_DUMMY)) continue;
        // The handlers made in Enlist keep a reference to each actor. A deque leaves these valid
        // as it grows at the end; a vector would move its elements.
        std::deque<ReviewSkeleton>& list = isUnit ? UnitSpineList : DummySpineList;
        Enlist(list.emplace_back(), graphic);
        // Targets are stored as these numbers, so they must equal the place in the list.
        list.back().IndexID = int(list.size()) - 1;
    }
    for (const Ref<Group>& group : ParentPnl->GetAllInChildren<Group>())
        if (group->object().HasTag(GAME_TAG::REVIEW_LAND)) ImageList.push_back(group);
}

void ClipSpineReviewController::Enlist(ReviewSkeleton& actor, Ref<SkeletonRenderer> graphic) {
    actor.SkeGraphic = graphic;
    actor.fade = graphic->object().GetOrAdd<Group>();
    // Wherever the skeleton stands now is where ResetReview returns it and from where targets are
    // measured.
    actor.home = actor.Place();
    // The skeletons are parts of this clip and end with it.
    graphic->skeleton.keyed.Add(
        [this, &actor](const TrackEntry& entry, std::string_view event) { AnimationState_Event(actor, entry, event); });
    graphic->skeleton.completed.Add([this, &actor](const TrackEntry& entry) { AnimationState_End(actor, entry); });
}

const Transform* ClipSpineReviewController::ClosestDummy() const {
    // A placed mark wins over the dummies. Without one it is the leftmost dummy, the first that
    // units coming from the left meet; with neither the result is null.
    if (const Ref<Object> mark = ParentPnl->Find("DummyPosition")) return &mark->transform;
    const auto leftmost =
        std::ranges::min_element(DummySpineList, {}, [](const ReviewSkeleton& dummy) { return dummy.Place().x; });
    return leftmost == DummySpineList.end() ? nullptr : &leftmost->object().transform;
}

// Gives the point to shoot at: the chest of the unit's own target or, without one, of the closest
// dummy. It needs a mark or at least one dummy.
Vec2 ClipSpineReviewController::AimOf(const SkeletonRenderer& unit) const {
    for (const ReviewSkeleton& own : UnitSpineList)
        if (own.SkeGraphic == &unit && own.TargetID != ReviewSkeleton::NO_TARGET)
            return DummySpineList[size_t(own.TargetID)].object().transform.ToWorld(DUMMY_CHEST);
    return ClosestDummy()->ToWorld(DUMMY_CHEST);
}

void ClipSpineReviewController::ResetReview() {
    BeginCycle();
    for (ReviewSkeleton& unit : UnitSpineList) {
        unit.object().transform.SetLocalPosition(unit.home);
        Stand(unit);
    }
    // A dummy in its injured animation is passed over here and stands up by itself when that ends.
    SetPlayDummyAnimation(DUMMY_ANIMATION_NAME::STAND, true, 1);
    for (const ReviewSkeleton& dummy : DummySpineList) dummy.object().transform.SetLocalPosition(dummy.home);
}

// ---- showing ----

std::vector<Ref<Group>> ClipSpineReviewController::FadingActors(bool) const {
    std::vector<Ref<Group>> groups{effects_->Get<Group>()};
    for (const ReviewSkeleton& dummy : DummySpineList) groups.push_back(dummy.fade);
    for (const ReviewSkeleton& unit : UnitSpineList) groups.push_back(unit.fade);
    return groups;
}

void ClipSpineReviewController::DisplayReview(bool isDisplay, Callback callback, bool isAnim, bool isHaveLandImg) {
    std::vector<Ref<Group>> groups = FadingActors(isDisplay);
    if (isHaveLandImg) groups.insert(groups.end(), ImageList.begin(), ImageList.end());
    const float alpha = isDisplay ? 1 : 0, delay = isDisplay ? SHOW_DELAY : HIDE_DELAY;
    for (const Ref<Group>& group : groups) {
        // Otherwise a fade in the other direction would keep pulling at the same alpha.
        Tween::DropAll(*group);
        if (isAnim)
            group->FadeTo(alpha, FADE_SECONDS).Ease(Ease::Linear).Delay(delay);
        else
            group->alpha = alpha;
    }
    // Each call replaces the one before, so a callback still waiting from an earlier fade never
    // runs, even if this call brings none.
    object().CancelAfter(afterFade_);
    if (!callback) return;
    // Showing takes 0.35 + 0.25 + 0.01 = 0.61 seconds until the callback, hiding 0.51.
    if (isAnim)
        afterFade_ = object().After(delay + FADE_SECONDS + AFTER_FADE, std::move(callback));
    else
        callback();
}

void ClipSpineReviewController::StartReview(Callback callback, bool isHaveLand, bool isAnim) {
    // Ends any play in progress, so that two cycle routines never run side by side.
    EndPlay();
    for (ReviewSkeleton& unit : UnitSpineList) Stand(unit);
    const auto play = [this, callback = std::move(callback)] {
        // The clip may have been switched off during the fade. It does not play then, but the
        // caller is still told.
        if (object().IsActive()) BeginPlay();
        if (callback) callback();
    };
    DisplayReview(true, play, isAnim, isHaveLand);
}

void ClipSpineReviewController::StopReview(Callback callback, bool isAnim) {
    StopRoutines(*this);
    DisplayReview(false, std::move(callback), isAnim, true);
}

void ClipSpineReviewController::DisplayClipReviewAndResetAnim(bool isDisplay, Callback callback, bool isAnim) {
    if (!isDisplay) return StopReview(std::move(callback), isAnim);
    DisplayReview(false, nullptr, false, false);  // nobody sees them jump home
    ResetReview();
    StartReview(std::move(callback), true, true);
}

void ClipSpineReviewController::BeginPlay() {
    BeginCycle();
    if (IsPlayDontResetAnim)
        PlayDontResetReview();
    else
        StartRoutine(*this, PlayReviewCoroutine());
}

void ClipSpineReviewController::EndPlay() {
    StopRoutines(*this);
    for (ReviewSkeleton& unit : UnitSpineList) {
        // A run that goes on would end in an attack in the middle of the next play.
        Tween::DropAll(unit.object().transform);
        ReleaseTarget(unit);
    }
    // SetPlayUnitAnimation may have left a changed value here, which the next play must not
    // inherit.
    initTimeScale_ = 1;
}

// ---- skins ----

const std::string& ClipSpineReviewController::LookOf(SOLDIER_SKIN_TYPE skinType) const {
    if (skinType == SOLDIER_SKIN_TYPE::Ultimate) {
        // A missing ultimate look falls back to the golden one, so the units still change visibly.
        if (!UltimateMaterialRefer.empty()) return UltimateMaterialRefer;
        Log::Error(" UltimateSkin ref is null");
        return GoldenMaterialRefer;
    }
    return skinType == SOLDIER_SKIN_TYPE::Golden ? GoldenMaterialRefer : NormalMaterialRefer;
}

void ClipSpineReviewController::ChangeSkin(SOLDIER_SKIN_TYPE skinType, bool isAnim) {
    if (skinType == SoldierSkinType) return;
    SoldierSkinType = skinType;
    // Play stands still from here. Without animation the caller has to start it again; with it,
    // the callback below does.
    StopRoutines(*this);
    if (!isAnim) return ChangeSkinExecute(LookOf(skinType));
    // The fade is over after 0.25 + 0.25 = 0.5 seconds, when the skin changes, and this callback
    // starts the play at 0.51, so the change happens unseen.
    DisplayReview(
        false, [this] { StartReview(nullptr, true, true); }, true, true);
    // By itself, so that the new skin is put on even when another start takes over during the fade.
    object().After(HIDE_DELAY + FADE_SECONDS, [this] { ChangeSkinExecute(LookOf(SoldierSkinType)); });
}

void ClipSpineReviewController::ChangeSkinExecute(const std::string& look) {
    for (const ReviewSkeleton& unit : UnitSpineList) unit.ChangeSkin(look);
}

// ---- playing ----

float ClipSpineReviewController::RangeInPanel() const {
    // A preview range of -1 means the card's own range: 3.5 becomes 350 on the panel. Any other
    // number is taken as panel units as it is.
    return animRangePreview_ == -1 ? PANEL_PER_WORLD_UNIT * DesignData.Range : animRangePreview_;
}

float ClipSpineReviewController::RunSpeed() const {
    return PANEL_PER_WORLD_UNIT * DesignData.Speed * MultiSpeedMovePreview_;
}

void ClipSpineReviewController::RunUp(ReviewSkeleton& unit, float timeScaleOfAttack, float delay) {
    // The run ends one range to the left of the dummy and keeps the unit's own height. With the
    // dummy at 300 and a range of 120 the unit stops at 180.
    const Vec3 from = unit.Place(), to{DummyCloserPosition_.x - RangeInPanel(), from.y, DummyCloserPosition_.z};
    // Already in range, as from 200 in that case, the unit attacks where it stands. A speed of
    // zero does the same, and so never becomes a divisor.
    if (std::abs(DummyCloserPosition_.x - from.x) <= RangeInPanel() || RunSpeed() <= 0)
        return Attack(unit, timeScaleOfAttack);
    SetPlayUnitAnimation(unit, runAnimation_, true, timeScaleMovePreview_);
    // Constant speed: 250 units at a speed of 125 take 2 seconds. The running animation has
    // already begun during the delay.
    Tween::LocalMove(&unit.object(), to, Distance(from, to) / RunSpeed())
        .Ease(Ease::Linear)
        .Delay(delay)
        .Then([this, &unit, timeScaleOfAttack] { Attack(unit, timeScaleOfAttack); });
}

// Must come before the first attack of a cycle, or finished units of the last one would be counted
// again.
void ClipSpineReviewController::BeginCycle() {
    NumberUnitDoneAnim_ = 0;
    IsDummyAnimationComplete_ = false;
}

Routine ClipSpineReviewController::PlayReviewCoroutine() {
    co_await Seconds{0.15f};
    for (ReviewSkeleton& unit : UnitSpineList) RunUp(unit, 1);
    // Both are needed: the last blow may land late in the attack, and its dummy then recovers
    // after the unit is done.
    co_await Until{[this] { return AreUnitsDone() && IsDummyAnimationComplete_; }};
    // Runs from the object's timer when this routine has ended, so the stop of all routines in
    // StartReview cannot cut it short. The land is left out of both fades and stays in view
    // between rounds.
    const auto again = [this] {
        ResetReview();
        StartReview(nullptr, false, true);
    };
    DisplayReview(false, again, true, false);
}

void ClipSpineReviewController::PlayDontResetReview() {
    for (ReviewSkeleton& unit : UnitSpineList) {
        TakeTarget(unit);
        RunUp(unit, FirstAttackTimeScale());
    }
    // These routines first wait for the attacks begun above, so they add no second one to the
    // opening.
    StartCycles(attackSpeed_);
}

void ClipSpineReviewController::StartCycles(AttackSpeed speed) {
    switch (speed) {
        case AttackSpeed::VeryFast: StartRoutine(*this, PlayReviewDontResetFastCoroutine(2)); break;
        case AttackSpeed::Fast: StartRoutine(*this, PlayReviewDontResetFastCoroutine(1)); break;
        case AttackSpeed::Normal: StartRoutine(*this, PlayReviewDontResetCoroutine()); break;
    }
}

Routine ClipSpineReviewController::PlayReviewDontResetCoroutine() {
    for (;;) {
        co_await Until{[this] { return IsCycleOver(); }};
        const float pause = PauseBetweenCycles();
        co_await Seconds{pause};
        // Lowered before the first turn, since the waits below leave time for a quick unit to
        // finish while others have not begun.
        BeginCycle();
        for (size_t i = 0; i < UnitSpineList.size(); ++i) {
            TakeTarget(UnitSpineList[i]);
            // The first unit never hesitates, as i is 0, and later ones may wait longer. The waits
            // follow one another, so the delays add up along the list.
            const float hesitation = Random::Shared().Unit() * float(i) * turnSpread_;
            if (hesitation > 0) co_await Seconds{hesitation};
            TakeTurn(UnitSpineList[i]);
        }
        // Dummies that are not injured yet start standing again, which also lowers their flag for
        // the new cycle.
        SetPlayDummyAnimation(DUMMY_ANIMATION_NAME::STAND, false, 1);
    }
}

float ClipSpineReviewController::FadeUnitsIn() {
    for (const ReviewSkeleton& unit : UnitSpineList) unit.fade->FadeTo(1, FADE_SECONDS).From(0).Ease(Ease::Linear);
    // The time for the caller to wait until the units can be seen: 0.26 seconds.
    return FADE_SECONDS + AFTER_FADE;
}

// Waits for no dummy, and makes no pause.
Routine ClipSpineReviewController::PlayReviewDontResetFastCoroutine(float timeScale) {
    for (;;) {
        // Gives control back once in each round; without it the loop would hold up the whole
        // program while units are still busy.
        co_await NextFrame{};
        if (!AreUnitsDone()) continue;
        BeginCycle();
        for (ReviewSkeleton& unit : UnitSpineList) {
            TakeTarget(unit);
            // No run is needed, because the units have stayed where their last attack ended.
            Attack(unit, timeScale);
        }
        SetPlayDummyAnimation(DUMMY_ANIMATION_NAME::STAND, false, timeScale);
    }
}

void ClipSpineReviewController::Attack(ReviewSkeleton& unit, float timeScale) {
    SetPlayUnitAnimation(unit, attackAnimation_, false, timeScale);
}

Routine ClipSpineReviewController::DelaySetPlayUnitAnimationAttack(float time, size_t unit) {
    // Waits 0.26 of the given time: 2 gives 0.52 seconds.
    co_await RealSeconds{time * 0.26f};
    Attack(UnitSpineList[unit]);
}

void ClipSpineReviewController::SetPlayUnitAnimation(ReviewSkeleton& unit, std::string_view animName, bool isLoop,
                                                     float timeScale) {
    float& scale = unit.SkeGraphic->timeScale;
    // A scale of 1 means the remembered one. A run at 1.5 from a scale of 1 stores 1, and an
    // attack asked for with 1 then brings that back. Any other value stores the scale it replaces.
    if (timeScale == 1)
        scale = initTimeScale_;
    else
        initTimeScale_ = std::exchange(scale, timeScale);
    unit.Play(animName, isLoop);
}

void ClipSpineReviewController::SetPlayDummyAnimation(std::string_view animName, bool isLoop, float timeScale) {
    for (const ReviewSkeleton& dummy : DummySpineList) {
        dummy.SkeGraphic->timeScale = timeScale;
        // The blow is played to its end; AnimationState_End then makes the dummy stand. Its speed
        // has been changed all the same.
        if (dummy.Plays(DUMMY_ANIMATION_NAME::INJURED)) continue;
        IsDummyAnimationComplete_ = false;
        dummy.Play(animName, isLoop);
    }
}

// ---- targets ----

int ClipSpineReviewController::SeekingAttackDummy(int unitIndex) const {
    // Measured from home, not from where the unit stands now, so a unit keeps to the same dummies
    // after its run.
    const Vec2 home = UnitSpineList[size_t(unitIndex)].home.xy();
    int nearest = ReviewSkeleton::NO_TARGET;
    float best = std::numeric_limits<float>::max();
    for (const ReviewSkeleton& dummy : DummySpineList) {
        const float distance = (dummy.Place().xy() - home).LengthSquared();
        // Each dummy serves one unit at a time. Of two at equal distance the first in the list
        // wins, and if all are taken the result is NO_TARGET. Squared distances suffice for
        // comparing.
        if (dummy.TargetID != ReviewSkeleton::NO_TARGET || distance >= best) continue;
        nearest = dummy.IndexID;
        best = distance;
    }
    return nearest;
}

void ClipSpineReviewController::TakeTarget(ReviewSkeleton& unit) {
    const int dummy = IsAOEDamage ? ReviewSkeleton::NO_TARGET : SeekingAttackDummy(unit.IndexID);
    // An area attack takes no target. With no free dummy the unit keeps whatever it had.
    if (dummy == ReviewSkeleton::NO_TARGET) return;
    unit.TargetID = dummy;
    // The link is kept at both ends: the unit knows whom to hit, and the dummy is taken for
    // others.
    DummySpineList[size_t(dummy)].TargetID = unit.IndexID;
}

ReviewSkeleton* ClipSpineReviewController::TargetOf(const ReviewSkeleton& unit) {
    return unit.TargetID == ReviewSkeleton::NO_TARGET ? nullptr : &DummySpineList[size_t(unit.TargetID)];
}

void ClipSpineReviewController::ReleaseTarget(ReviewSkeleton& unit) {
    // Frees both ends together. With one left over, the dummy would stay taken for good.
    if (ReviewSkeleton* dummy = TargetOf(unit)) unit.TargetID = dummy->TargetID = ReviewSkeleton::NO_TARGET;
}

// ---- what the skeletons tell ----

void ClipSpineReviewController::AnimationState_Event(ReviewSkeleton& actor, const TrackEntry& entry,
                                                     std::string_view event) {
    // The same event in another animation is ignored, so a run or a stand never deals a blow.
    if (event == EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE && entry.Name() == attackAnimation_) OnHit(actor);
}

void ClipSpineReviewController::OnHit(ReviewSkeleton& unit) {
    if (const ReviewSkeleton* dummy = TargetOf(unit)) {
        dummy->Play(DUMMY_ANIMATION_NAME::INJURED, false);
        ReleaseTarget(unit);
    } else if (IsAOEDamage || !IsPlayDontResetAnim) {
        HitAllDummies();
    }
}

void ClipSpineReviewController::AnimationState_End(ReviewSkeleton& actor, const TrackEntry& entry) {
    // The name must be that of the attack as set in InitAnimationName, or the unit is never
    // counted and the cycle waits for ever.
    if (entry.Name() == attackAnimation_) {
        OnAttackDone(actor);
    } else if (entry.Name() == DUMMY_ANIMATION_NAME::INJURED) {
        // Not if another blow has struck it in this very frame.
        if (!actor.SkeGraphic->skeleton.Current()->IsComplete()) return;
        actor.Play(DUMMY_ANIMATION_NAME::STAND, true);
        // Told after the dummy stands again; a derived preview may decide that this does not yet
        // end its cycle.
        OnDummyRecovered();
    }
}

void ClipSpineReviewController::OnAttackDone(ReviewSkeleton& unit) {
    ++NumberUnitDoneAnim_;
    // The attack does not loop, so the unit would otherwise stay in its last pose until its next
    // turn.
    Stand(unit);
}

void ClipSpineReviewController::Restart(Ref<Object> effect) {
    if (!effect) return;
    // Switched on before its parts restart, so an effect that was hidden can be seen. A null
    // effect is allowed and does nothing.
    effect->SetActive(true);
    effect->ForEachInChildren<Effect>([](Effect& part) { part.Restart(Below::LeftOut); });
}
