/*
 * Runs the second lesson as a chain of steps: SetUp holds what a step starts with, Finish what its
 * end does before it moves on. Introduce sends an enemy and ends step 1; steps 2 and 3 each guide
 * one card, step 4 explains the next-card panel and step 5 leaves the player free. CurrentStep_ is
 * the shared state that the hand index, the touches and the tip's timer check.
 */
#include "tutorial/battle/TutorialGameplayBattle2Controller.h"

#include "ai/ZavudireAI_Tut.h"
#include "battle/hud/GUISlotManager.h"
#include "design/DesignTexts.h"
#include "design/TextIds.h"
#include "foundation/LocalizeService.h"
#include "foundation/TutorialSteps.h"
#include "online/AnalyticGoogleController.h"
#include "tutorial/battle/TutorialGameplayGUIController.h"
#include "tutorial/battle/TutorialTip.h"

REGISTER_COMPONENT(TutorialGameplayBattle2Controller);

constexpr auto Report = AnalyticGoogleController::LogEventTutorial;
constexpr float NEXT_CARD_TIP_SECONDS = 13;

TutorialGameplayBattle2Controller::TutorialGameplayBattle2Controller()
    : TutorialBattle(TUTORIAL_MAIN_STEP::BATTLE_2, COMPLETE) {}

void TutorialGameplayBattle2Controller::Created() {
    TutorialBattle::Created();
    // The first battle's controller reads this Instance for its hand index once its own lesson is
    // complete, so it has to be set by then.
    ReplaceSingleton(Instance);
}

void TutorialGameplayBattle2Controller::Describe(Fields& f) {
    TutorialBattle::Describe(f);
    f("NextCardPnl", NextCardPnl, Needed);
    f("HuntressDeployPos", HuntressDeployPos_);
    f("timeWaitForEnemy", _timeWaitForEnemy);
}

Routine TutorialGameplayBattle2Controller::Introduce() {
    Report(4, "Battle 2: introduce tanker (giant). what is 'next card'");
    co_await Seconds{2};
    Trainer().SpawnTutorialUnit(SOLDIER_RACE::Orc, SOLDIER_CLASS::Axe, {1.5f, -0.7f});
    // With the default of 6 s, step 1 ends 8 s after it began: 2 s before the enemy is sent and 6
    // s for it to come closer.
    co_await Seconds{_timeWaitForEnemy};
    // Set before step 2 begins, so it covers the deploys of steps 2 and 3; Finish clears it when
    // step 3 ends.
    IsPauseUnitMarchingAfterDeploy = true;
    DoneTutStep();
}

size_t TutorialGameplayBattle2Controller::GetTutHandIndexPosBaseOnStep() const {
    switch (CurrentStep_) {
        case STEP_3: return 1;
        // One place further on when WantsCannonBall() holds: 3 instead of 2.
        case STEP_5: return WantsCannonBall() ? 3 : 2;
        default: return 0;
    }
}

void TutorialGameplayBattle2Controller::SetUp(int step) {
    switch (step) {
        case STEP_2:
            // The guided card is the Huntress, although the tip's panel and the report speak of
            // the giant.
            GuideDeploy(SOLDIER_CLASS::Huntress);
            return ShowCardTip(*TutorialGUI_GC->TutorialGiantTipPnl,
                               LocalizeService::Instance->GetText("tutorial_battle_2_text_1"));
        case STEP_3: return GuideDeploy(SOLDIER_CLASS::Gunner);
        case STEP_4: return ShowNextCardTip();
        case STEP_5: return FreeDeploy();
    }
}

void TutorialGameplayBattle2Controller::ShowTutStep2_old() {
    GuideDeploy(SOLDIER_CLASS::Giant);
    ShowCardTip(*TutorialGUI_GC->TutorialGiantTipPnl,
                std::string(DesignHelper::GetDesignTutorialText(TUTORIAL_TEXT_ID::BATTLE2_1)));
}

Vec2 TutorialGameplayBattle2Controller::GetGuiDeployHuntressPosition() const {
    return ZavudireAI_Tut::GetGUIDeployPosition(HuntressDeployPos_);
}

void TutorialGameplayBattle2Controller::ShowNextCardTip() {
    PauseTutTouch(true);
    TutorialGUI_GC->AskForTouch(true);
    TutorialGUI_GC->TutorialNextCardTipPnl->Show(LocalizeService::Instance->GetText("tutorial_battle_2_text_2"),
                                                 NextCardPnl, {0, 104});
    // The tip ends by a tap or after 13 s, whichever comes first. The timer is not cancelled by a
    // tap; it then finds another step and DoneTutStep_4 does nothing.
    object().After(NEXT_CARD_TIP_SECONDS, [this] { DoneTutStep_4(); });
}

// All cards are grey while they cannot be touched, but the one that is spoken of.
void TutorialGameplayBattle2Controller::LateUpdate(float) {
    if (IsInTutNextCard()) Hand().ShowNextSlot(true);
}

void TutorialGameplayBattle2Controller::Finish(int step) {
    EndGuide();
    switch (step) {
        case STEP_1: ShowNextTutStep(); return Report(20, "Battle 2: done introduce");
        case STEP_2:
            TutorialGUI_GC->TutorialGiantTipPnl->Hide();
            ShowNextTutStep();
            return Report(21, "Battle 2: done deploy Giant");
        case STEP_3:
            // The next enemy is ordered before the player's units are released to march.
            Trainer().SpawnTutorialUnitDelay(SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, {1, 0.75f}, 1);
            IsPauseUnitMarchingAfterDeploy = false;
            ShowNextTutStep();
            return Report(22, "Battle 2: done deploy Gunner");
        // The tap comes this way and is reported; the timer calls DoneTutStep_4 directly and sends
        // no report.
        case STEP_4: DoneTutStep_4(); return Report(23, "Battle 2: done next card tip");
        case STEP_5: FreeDeploy(); return Report(24, "Battle 2: free deploy");
    }
}

void TutorialGameplayBattle2Controller::DoneTutStep_4() {
    // Both the tap and the timer end here. Without this check the later one would advance the
    // lesson a second time.
    if (!IsInTutNextCard()) return;
    TutorialGUI_GC->TutorialNextCardTipPnl->Hide();
    TutorialGUI_GC->AskForTouch(false);
    ShowNextTutStep();
}

void TutorialGameplayBattle2Controller::OnBackgroundTouched() {
    if (IsInTutNextCard()) DoneTutStep();
}

bool TutorialGameplayBattle2Controller::SkipByBackKey() {
    // Until the lesson is done, the key ends whichever step is current, just as completing it
    // would.
    if (IsDoneTut()) return false;
    DoneTutStep();
    return true;
}
