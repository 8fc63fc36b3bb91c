/*
 * Runs the first lesson: warning signs over the enemy's castle and wall, three guided deploys, the
 * stamina dialog, then free play. Introduce ends step 1, and from there SetUp prepares each step
 * while Finish cleans up, calls ShowNextTutStep and reports. The battle is frozen from step 3
 * until the dialog is confirmed. Parts of the interface that later lessons explain are hidden in
 * Start.
 */
#include "tutorial/battle/TutorialGameplayController.h"

#include "foundation/LocalizeService.h"
#include "foundation/PreDefinePosition.h"
#include "foundation/TutorialSteps.h"
#include "online/AnalyticGoogleController.h"
#include "tutorial/battle/TutorialDialogs.h"
#include "tutorial/battle/TutorialGameplayBattle2Controller.h"
#include "tutorial/battle/TutorialGameplayGUIController.h"

REGISTER_COMPONENT(TutorialGameplayController);

constexpr auto Report = AnalyticGoogleController::LogEventTutorial;

TutorialGameplayController::TutorialGameplayController() : TutorialBattle(TUTORIAL_MAIN_STEP::BATTLE_1, COMPLETE) {}

void TutorialGameplayController::Created() {
    TutorialBattle::Created();
    Instance = this;
}

void TutorialGameplayController::Describe(Fields& f) {
    TutorialBattle::Describe(f);
    f("UpgradePnl", UpgradePnl, Needed);
    f("NextCardPnl", NextCardPnl, Needed);
    f("CastleWarning", CastleWarning, Needed);
    f("WallGateWarning", WallGateWarning, Needed);
    f("WallGateWarning2", WallGateWarning2, Needed);
}

// What has not been explained yet is not seen.
void TutorialGameplayController::Start() {
    TutorialBattle::Start();
    // Hidden by scale while the object itself stays active; a panel is brought back by scaling it
    // to 1, as the third battle does with its UpgradePnl.
    UpgradePnl->transform.SetLocalScale({0, 0, 0});
    // Visible from the start only if this lesson has already been done.
    NextCardPnl->SetActive(IsDoneTut());
}

Routine TutorialGameplayController::Introduce() {
    // Set before the first wait, so it already holds when the first card is deployed.
    IsPauseUnitMarchingAfterDeploy = true;
    co_await Seconds{2.15f};
    ShowWarnings(true);
    TutorialGUI_GC->ShowText(LocalizeService::Instance->GetText("tutorial_battle_1_text_1"));
    // The signs and the text stay for 4 s, so the introduction takes 6.15 s in all.
    co_await Seconds{4};
    ShowWarnings(false);
    TutorialGUI_GC->HideText();
    DoneTutStep();
}

void TutorialGameplayController::ShowWarnings(bool isShown) {
    using At = PRE_DEFINE_POSITION;
    // Places are offsets from the predefined castle and wall positions. The two wall signs share x
    // and z and differ in height, 1.9 above and 1.43 below the wall's position.
    const std::pair<Ref<Object>, Vec3> signs[] = {
        {CastleWarning, {At::RED_CASTLE_POS_X - 0.2f, At::RED_CASTLE_POS_Y + 1.06f, At::RED_CASTLE_POS_Z}},
        {WallGateWarning, {At::RED_WALL_POS_X - 0.082f, At::RED_WALL_POS_Y + 1.9f, At::RED_WALL_POS_Z}},
        {WallGateWarning2, {At::RED_WALL_POS_X - 0.082f, At::RED_WALL_POS_Y - 1.43f, At::RED_WALL_POS_Z}}};
    for (const auto& [sign, place] : signs) {
        sign->transform.SetPosition(place);
        sign->SetActive(isShown);
        // Fired after SetActive, since the animation is to play on a visible sign; hiding needs no
        // animation.
        if (isShown) sign->Get<Animator>()->Fire("Play");
    }
}

size_t TutorialGameplayController::GetTutHandIndexPosBaseOnStep() const {
    switch (CurrentStep_) {
        case STEP_3: return 1;
        case STEP_4: return 2;
        case STEP_5: return 3;
        // One place further on when WantsCannonBall() holds: 5 instead of 4.
        case STEP_6: return WantsCannonBall() ? 5 : 4;
        // The second battle's lesson begins at the same spot.
        case COMPLETE: return TutorialGameplayBattle2Controller::Instance->IsInTutDeployGiant() ? 4 : 0;
        default: return 0;
    }
}

void TutorialGameplayController::SetUp(int step) {
    switch (step) {
        case STEP_2:
            TutorialGUI_GC->ShowText(LocalizeService::Instance->GetText("tutorial_battle_1_text_2"));
            return GuideDeploy(SOLDIER_CLASS::Giant);
        // A step without content of its own: it passes straight on to step 3.
        case STEP_2_WAIT: return ShowNextTutStep();
        case STEP_3: Freeze(true); return GuideDeploy(SOLDIER_CLASS::Swordman);
        case STEP_4: Freeze(true); return GuideDeploy(SOLDIER_CLASS::Huntress);
        // The dialog can't open right here, because it copies the hand's slots; the routine first
        // lets the frame finish.
        case STEP_5: StartRoutine(*this, ShowStaminaDialog()); return;
        case STEP_6: return FreeDeploy();
    }
}

Routine TutorialGameplayController::WaitForGiantGoToCastle() {
    co_await Seconds{timeWaitGiant};
    ShowNextTutStep();
}

// With the hand as it is after the deploy.
Routine TutorialGameplayController::ShowStaminaDialog() {
    co_await EndOfFrame{};
    PauseTutTouch(true);
    // Initialized builds the cards and sets the lesson for Confirm, so it must come before Show.
    TutorialGUI_GC->StaminaDlg_GC->Initialized(*this);
    TutorialGUI_GC->StaminaDlg_GC->Show();
}

void TutorialGameplayController::Finish(int step) {
    EndGuide();
    switch (step) {
        case STEP_1: ShowNextTutStep(); return Report(2, "Battle1: introduce");
        case STEP_2:
            TutorialGUI_GC->HideText();
            ShowNextTutStep();
            return Report(3, "Battle1: deploy Giant");
        case STEP_3: ShowNextTutStep(); return Report(4, "Battle1: deploy Swordman");
        case STEP_4: Report(5, "Battle1: deploy Huntress"); return ShowNextTutStep();
        case STEP_5:
            // Steps 3 and 4 each froze the battle, and this is the only place in this class that
            // releases it.
            Freeze(false);
            ShowNextTutStep();
            return Report(6, "Battle1: stamina dialog");
        case STEP_6: FreeDeploy(); return Report(7, "Battle1: free deploy");
    }
}

bool TutorialGameplayController::SkipByBackKey() {
    switch (CurrentStep_) {
        // Acts as the dialog's button. Until the routine has prepared the dialog, Confirm finds no
        // lesson and the step goes on, yet the key still counts as handled.
        case STEP_5: TutorialGUI_GC->StaminaDlg_GC->OnBtnBeginTouch(); return true;
        case STEP_6: DoneTutStep(); return true;
        // The introduction and the guided deploys can't be skipped with this key.
        default: return false;
    }
}
