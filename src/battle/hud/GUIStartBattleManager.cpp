/*
 * Runs the opening of a battle on a fixed timeline and then hands over to the fight. Initialize
 * must come first: it notes where the plates and the band rest, moves them out of view and
 * switches the object off. PlayStartBattleAnim brings them back to those places and also sets a
 * time limit. The timeline and the limit both end in Finish, which isOver_ lets through once a
 * run.
 */
#include "battle/hud/GUIStartBattleManager.h"

#include "app/audio/AudioController.h"
#include "battle/hud/GUIController.h"
#include "engine/draw/Group.h"

REGISTER_COMPONENT(GUIStartBattleManager);

constexpr std::string_view START_BATTLE_ANIM_NAME = "sword_nofade";
constexpr float PLATES_COME_FROM = 2000, BAND_COMES_FROM = 300;
constexpr Color VEIL{1, 1, 1, 200.0f / 255};
constexpr float LONGEST_SECONDS = 10;  // a battle never waits longer for its start screen

void GUIStartBattleManager::Describe(Fields& f) {
    f("group", group_, Needed);
    f("panel", panel_, Needed);
    f("band", band_, Needed);
    f("clash", clash_);
    f("homePlate", homePlate_, Needed);
    f("homeName", homeName_, Needed);
    f("homeSlogan", homeSlogan_, Needed);
    f("visitorPlate", visitorPlate_, Needed);
    f("visitorName", visitorName_, Needed);
    f("visitorSlogan", visitorSlogan_, Needed);
}

void GUIStartBattleManager::Initialize() {
    // The resting places have to be read before PrepareStartBattleAnim shifts the parts. Read
    // afterwards, a plate resting at x = 0 would be noted at -2000 and would slide in to there.
    homePlace_ = homePlate_->AnchoredPosition();
    visitorPlace_ = visitorPlate_->AnchoredPosition();
    bandPlace_ = band_->Get<UiRect>()->AnchoredPosition();
    PrepareStartBattleAnim();
    object().SetActive(false);
}

void GUIStartBattleManager::SetHomeName(const std::string& name) {
    homeName_->SetText(name);
}
void GUIStartBattleManager::SetVisitorName(const std::string& name) {
    visitorName_->SetText(name);
}

void GUIStartBattleManager::PrepareStartBattleAnim() {
    // Counted from the noted places and not from the present ones, so calling this again does not
    // push the parts further out.
    homePlate_->SetAnchoredPosition(homePlace_ - Vec2{PLATES_COME_FROM, 0});
    visitorPlate_->SetAnchoredPosition(visitorPlace_ + Vec2{PLATES_COME_FROM, 0});
    band_->Get<UiRect>()->SetAnchoredPosition(bandPlace_ + Vec2{0, BAND_COMES_FROM});
    band_->alpha = 0;
    if (clash_) clash_->color.a = 0;
}

void GUIStartBattleManager::PlayStartBattleAnim(std::function<void()> whenOver) {
    whenOver_ = std::move(whenOver);
    // Arms Finish for this run; while it is true, the end of the timeline would be ignored and the
    // callback would not run.
    isOver_ = false;
    object().SetActive(true);
    panel_->color = {0, 0, 0, 1};
    UiRect& bandRect = *band_->Get<UiRect>();
    // The first number is the start time within the whole. The last step starts at 4.9 and takes
    // 0.32, so Finish comes after about 5.2 seconds, well inside the limit of 10.
    Sequence()
        .Insert(0.2f, panel_->ColorTo(VEIL, 0.25f).Ease(Ease::InCubic))
        .Insert(0.95f, band_->FadeTo(1, 1).Ease(Ease::Linear).OnStart([this] { PlayClash(); }))
        .Insert(1, bandRect.MoveTo(bandPlace_, 1).Ease(Ease::OutBack))
        .Insert(2.1f, homePlate_->MoveTo(homePlace_, 0.2f).Ease(Ease::OutBack))
        .Insert(2.4f, visitorPlate_->MoveTo(visitorPlace_, 0.2f).Ease(Ease::OutBack))
        .Insert(3.6f, group_->FadeTo(0, 0.3f).Ease(Ease::Linear))
        .Insert(4.9f, Tween::Scale(&panel_->object(), 1.2f, 0.32f).Ease(Ease::Linear))
        .Start()
        .Then([this] { Finish(); });
    // Whichever comes first ends the screen; the later call finds isOver_ set and returns.
    object().After(LONGEST_SECONDS, [this] { Finish(); });
}

void GUIStartBattleManager::PlayClash() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_START_BATTLE, 1);
    // The sound is played even on a screen that has no skeleton for the swords.
    if (!clash_) return;
    clash_->color.a = 1;
    clash_->SetAnimation(START_BATTLE_ANIM_NAME, false).mixDuration = 0;  // nobody has seen it before
}

void GUIStartBattleManager::Finish() {
    if (isOver_) return;
    // Set before the callback, so that a call of Finish from inside it cannot run it a second
    // time.
    isOver_ = true;
    if (whenOver_) whenOver_();
    GUIController& hud = *GUIController::Instance;
    // Asked after the callback, so a state that the callback has chosen is kept.
    if (hud.GetStateGUI() == StateGUIBattle::NONE) hud.SetState(StateGUIBattle::BATTLE);  // else a replay
    object().SetActive(false);
}

void GUIStartBattleManager::PlayStartBattleForTutorialAnim(std::function<void()> whenOver) {
    // The callback runs inside this call, not later, and Finish is not involved.
    object().SetActive(false);
    if (whenOver) whenOver();
}

void GUIStartBattleManager::PlaySideComponentsAnim(UiRect& namePlate, Vec2 namePlateToPos, Ref<Group> cvg) {
    // The group is captured by value because the steps outlive this call. The slide takes 0.25
    // seconds, the wait 2.5 and the fade 0.5, so the plate is gone after 3.25.
    namePlate.MoveTo(namePlateToPos, 0.25f).Ease(Ease::OutBack).Then([cvg] {
        if (cvg) cvg->FadeTo(0, 0.5f).Ease(Ease::OutCubic).Delay(2.5f);
    });
}
