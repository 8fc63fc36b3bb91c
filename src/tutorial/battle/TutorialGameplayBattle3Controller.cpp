/*
 * Runs the third lesson, in which the battle itself drives most steps. FeedSouls keeps enemies
 * coming until the kingdom leaves level 1; meanwhile the first soul opens step 3, the counted
 * souls open the upgrade dialog of step 4, and the titan's card opens step 5 and, on arrival, step
 * 6. Finish therefore often ends only an explanation, and ShowNextTutStep comes later from one of
 * the event methods or from Update. Steps 6 and 7 guide the two deploys, and step 8 is free play.
 */
#include "tutorial/battle/TutorialGameplayBattle3Controller.h"

#include <algorithm>

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/units/TitanSpawnController.h"
#include "design/DesignHelper.h"
#include "foundation/LocalizeService.h"
#include "foundation/TutorialSteps.h"
#include "online/AnalyticGoogleController.h"
#include "tutorial/battle/TutorialDialogs.h"
#include "tutorial/battle/TutorialGameplayGUIController.h"
#include "tutorial/battle/TutorialTip.h"

REGISTER_COMPONENT(TutorialGameplayBattle3Controller);

using Battle3 = TutorialGameplayBattle3Controller;

constexpr auto Report = AnalyticGoogleController::LogEventTutorial;

Battle3::TutorialGameplayBattle3Controller() : TutorialBattle(TUTORIAL_MAIN_STEP::BATTLE_3, COMPLETE) {}

void Battle3::Deploy::Describe(Fields& f) {
    f("race", race, Needed);
    f("class", soldierClass, Needed);
    f("startPos", startPos, Needed);
    f("delay", delay);
}

void Battle3::Created() {
    TutorialBattle::Created();
    ReplaceSingleton(Instance);
}

void Battle3::Describe(Fields& f) {
    TutorialBattle::Describe(f);
    f("EnemyDeploysList", EnemyDeploysList, Needed);
    f("UpgradePnl", UpgradePnl, Needed);
}

// ---- steps ----

Routine Battle3::Introduce() {
    co_await Seconds{1};
    Trainer().SpawnTutorialUnit();
    co_await Seconds{0.5f};
    DoneTutStep();
}

size_t Battle3::GetTutHandIndexPosBaseOnStep() const {
    switch (CurrentStep_) {
        case STEP_6: return 1;
        case STEP_7: return 2;
        case STEP_8: return WantsCannonBall() ? 4 : 3;
        default: return 0;
    }
}

void Battle3::SetUp(int step) {
    TutorialGameplayGUIController& gui = *TutorialGUI_GC;
    switch (step) {
        // Step 2 has nothing to set up. Ending it at once runs Finish(STEP_2), which starts
        // FeedSouls, but CurrentStep_ stays at 2 until ExplainsSoul sees a soul.
        case STEP_2: return DoneTutStep();
        case STEP_3: return Explain(*gui.TutorialSoulTipPnl, "tutorial_battle_3_text_1", CurrentSoulIconPnl_, {0, 60});
        // Initialized comes first: it gives the dialog its texts and the lesson that Confirm
        // reports to.
        case STEP_4: gui.UpgradeDlg_GC->Initialized(*this); return gui.UpgradeDlg_GC->Show();
        case STEP_5:
            return Explain(*gui.TutorialTitanCardTipPnl, "tutorial_battle_3_text_4", CurrentTitanCardPnl_, {0, -156});
        // The guided card is the Cavalry, although the predicates and the report of this step say
        // Swordman.
        case STEP_6: Freeze(true); return GuideDeploy(SOLDIER_CLASS::Cavalry);
        case STEP_7: StartRoutine(*this, GuideTitan()); return;
        case STEP_8: return FreeDeploy();
    }
}

// The battle is frozen before the tip appears, and Finish must undo both the freeze and the
// request for a touch. The subject must be set before the step begins, as ExplainsSoul and
// ExplainsTitanCard do.
void Battle3::Explain(TutorialTip& tip, std::string_view textKey, Ref<UiRect> subject, Vec2 offset) {
    Freeze(true);
    TutorialGUI_GC->AskForTouch(true);
    tip.Show(LocalizeService::Instance->GetText(textKey), subject, offset);
}

void Battle3::Finish(int step) {
    constexpr float BAR_APPEARS_SECONDS = 0.3f;
    TutorialGameplayGUIController& gui = *TutorialGUI_GC;
    EndGuide();
    gui.AskForTouch(false);
    switch (step) {
        case STEP_1: ShowNextTutStep(); return Report(30, "Battle 3: Done introduce");
        case STEP_2:
            Tween::Scale(UpgradePnl, 1, BAR_APPEARS_SECONDS).Ease(Ease::OutBack);
            StartRoutine(*this, FeedSouls());
            return Report(31, "Battle 3: Done deploy huntress");
        // Only the tip ends here. The step stays at 3 until the souls are counted, and
        // SoulsCounted then moves on.
        case STEP_3:
            gui.TutorialSoulTipPnl->Hide();
            PauseSpineAnimation(false);
            return Report(32, "Battle 3: Done soul tip");
        // The battle goes on while the step stays at 4; ExplainsTitanCard opens step 5 when the
        // card comes and the dialog has closed.
        case STEP_4: Freeze(false); return Report(33, "Battle 3: Done upgrade dialog");
        case STEP_5:
            gui.TutorialTitanCardTipPnl->Hide();
            // The list is rebuilt from the range as the trainer's type; Deploy adds only Describe
            // to EnmeyDeployer, so no data is lost. The enemy's moves start only after the card
            // has been explained.
            Trainer().SetEnemyPlay_Tut3({EnemyDeploysList.begin(), EnemyDeploysList.end()});
            Freeze(false);
            return Report(34, "Battle 3: Done titan card tip");
        case STEP_6:
            Freeze(false);
            // The player waits for stamina now, with touches paused, while the battle runs on;
            // Update opens step 7.
            PauseTutTouch(true);
            IsDoneStepDeploySwordman_ = true;
            return Report(35, "Battle 3: Done deploy Swordman");
        case STEP_7:
            Freeze(false);
            gui.TutorialTitanDeployTipPnl->Hide();
            ShowNextTutStep();
            return Report(36, "Battle 3: Done deploy titan");
        case STEP_8: FreeDeploy(); return Report(37, "Battle 3: Free deploy");
    }
}

// The player cannot deploy before the titan's card has come, so the trainer attacks until the bar is full.
Routine Battle3::FeedSouls() {
    constexpr float PAUSE = 4;  // longer than souls fly
    // Held by reference across the waits, so the client must outlive this routine. The kingdoms
    // are asked for anew in each round.
    const KingdomManagerClient& client = *GameManagerController::Instance->Client_GC;
    const auto isAttacker = [](const Ref<ClientTeamSoldier>& squad) { return !squad->standsOnWall; };
    for (bool wasQuiet = false; client.HomeKingdom()->Level == 1;) {
        const bool isQuiet = !HoldsSquads() && std::ranges::none_of(client.EnemyKingdom()->Army, isAttacker);
        // Two quiet checks in a row are needed, so that souls still in flight can land first.
        // Quiet at 0 s and at 4 s sends a unit at 4 s; if it is still fighting at 8 s and gone by
        // 12 s, the next one is sent at 16 s at the earliest.
        if (std::exchange(wasQuiet, isQuiet) && isQuiet) Trainer().SpawnTutorialUnit();
        co_await Seconds{PAUSE};
    }
}

float Battle3::TitansCost() {
    const SOLDIER_CLASS titan = TitanSpawnController::GetTitanSoldierClass(MINI_MAP::HOLLY, 1);
    // Cost of the titan that HOLLY yields at level 1, taken from its own level 1 data and made a
    // float to compare with the stamina.
    return float(
        DesignHelper::GetDesignSoldierData({.SoldierRace = SOLDIER_RACE::Titan, .SoldierClass = titan}, 1).Cost);
}

void Battle3::Update(float dt) {
    TutorialBattle::Update(dt);
    // Three conditions must meet: step 6, its card deployed, and enough stamina for the titan. The
    // cost stands last, so the design data is consulted only while the wait lasts.
    if (IsInTutDeploySwordman() && IsDoneTutDeploySwordman() && Stamina().GetCurrentStamina() >= TitansCost())
        ShowNextTutStep();
}

Routine Battle3::GuideTitan() {
    // Gives the previous deploy 4 s to play out before the battle is frozen again.
    co_await Seconds{4};
    Freeze(true);
    GuideDeploy(SOLDIER_CLASS::ThornbarkSmall);
    ShowCardTip(*TutorialGUI_GC->TutorialTitanDeployTipPnl,
                LocalizeService::Instance->GetText("tutorial_battle_3_text_5"));
}

// ---- what the player does ----

bool Battle3::AllowsDeploy(const ClientTeamSoldier&) const {
    // The mark on the ground binds only steps 6 and 7; in the others a unit may be placed without
    // it.
    return !(IsInTutDeploySwordman() || IsInTutDeployTitan()) || CheckSpawnTutBaseOnTutMark();
}

void Battle3::OnBackgroundTouched() {
    // A touch counts only while one of the two tips is shown; otherwise it would end a step that
    // is waiting for the battle.
    if (!IsDoneTutSoul() || !IsDoneTutTitanCard()) DoneTutStep();
}

bool Battle3::SkipByBackKey() {
    // Goes through the button, so the dialog closes as by a tap. Step 4 outlasts its dialog, and a
    // further press then finds no lesson in parentCtrl and does nothing.
    if (IsInTutUpgrade()) TutorialGUI_GC->UpgradeDlg_GC->OnBtnOKTouch();
    if (CurrentStep_ == STEP_8) DoneTutStep();
    return IsInTutUpgrade() || CurrentStep_ == STEP_8;
}

// ---- what happens in the battle ----

bool Battle3::IsDoneTutSoul() const {
    return !TutorialGUI_GC->TutorialSoulTipPnl->IsShown();
}
bool Battle3::IsDoneTutUpgrade() const {
    return !TutorialGUI_GC->UpgradeDlg_GC->IsShown();
}
bool Battle3::IsDoneTutTitanCard() const {
    return !TutorialGUI_GC->TutorialTitanCardTipPnl->IsShown();
}

// The first soul in step 2 becomes the tip's subject and opens step 3. Returns true while that tip
// is shown, so later calls during the explanation also get true.
bool Battle3::ExplainsSoul(Ref<UiRect> soul) {
    if (IsInTutDeployHuntress()) {
        // Must precede ShowNextTutStep, whose step reads the stored panel.
        SetDataForSoulTipTut(soul);
        ShowNextTutStep();
    }
    return !IsDoneTutSoul();
}

void Battle3::SoulsCounted() {
    // Counting during the tip changes nothing; the step moves on only with a count that comes
    // after the tip is gone.
    if (IsInTutSoul() && IsDoneTutSoul()) ShowNextTutStep();
}

// Souls that fill the bar all at once call the card early: it waits for its turn.
bool Battle3::ExplainsTitanCard(Ref<UiRect> card) {
    // Catches up on step 3 if its tip is gone. The dialog then opens, step 4 is below STEP_5, and
    // the result is true: the card has to wait. A later call, with the dialog closed, shows the
    // tip.
    SoulsCounted();
    if (IsInTutUpgrade() && IsDoneTutUpgrade()) {
        SetDataForTitanCardTipTut(card);
        ShowNextTutStep();
    }
    return CurrentStep_ < STEP_5 || !IsDoneTutTitanCard();
}

void Battle3::TitanCardArrived() {
    if (IsInTutTitanCard()) ShowNextTutStep();
}
