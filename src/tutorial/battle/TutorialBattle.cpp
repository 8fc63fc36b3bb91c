/*
 * Carries what the battle lessons have in common: which of them is active, its step counter, the
 * guided card and the standing still of the squads. DisplayTutorial leads through BeginWhenSeen to
 * step 1; from there ShowNextTutStep sets up the next step and DoneTutStep finishes the current
 * one, while the derived lesson supplies the content. wanted_, AllowChoseALLCard and the step
 * counter together decide which cards may be played. The steps only ask for the hint to be shown,
 * and Update brings it on the screen.
 */
#include "tutorial/battle/TutorialBattle.h"

#include <algorithm>

#include "app/loading/LoadingFace.h"
#include "battle/client/AIOpponent.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/client/SpawnController.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/GUISlotManager.h"
#include "battle/views/ClientSoldier.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "foundation/LocalizeService.h"
#include "foundation/TutorialSteps.h"
#include "tutorial/battle/TutorialGameplayGUIController.h"
#include "tutorial/battle/TutorialTip.h"
#include "tutorial/rules/TutorialProgress.h"

static KingdomManagerClient& Client() {
    return *GameManagerController::Instance->Client_GC;
}

GUISlotManager& TutorialBattle::Hand() {
    return *GUIController::Instance->player.hand;
}
Ref<UiRect> TutorialBattle::WantedCard() {
    return Hand().GetTutCard()->Get<UiRect>();
}
const StaminaObject& TutorialBattle::Stamina() {
    return Client().HomeKingdom()->StaminaManager;
}
bool TutorialBattle::isHomeFullStamina() {
    return Stamina().GetCurrentStamina() >= Stamina().GetMaxStamina();
}
ZavudireAI_Tut& TutorialBattle::Trainer() {
    return *AIOpponent::Instance->TutorialAI();
}

// ---- life ----

void TutorialBattle::Describe(Fields& f) {
    f("TutorialGUI_GC", TutorialGUI_GC, Needed);
    f("DeployMark", DeployMark, Needed);
    f("DeployMarkPositions", DeployMarkPositions, Needed);
}

void TutorialBattle::Start() {
    // A profile whose main step lies before the first battle still gets the first lesson.
    const int step = std::max(TutorialProgress::MainStep(), TUTORIAL_MAIN_STEP::BATTLE_1);
    if (step != mainStep_) {
        // A lesson the profile has passed counts as done, so that AllowsCard and AllowsTap agree
        // to everything; one still to come stays at 0.
        CurrentStep_ = step > mainStep_ ? finalStep_ : 0;
        // Only while no lesson is active: otherwise this would lift the pause that the active one
        // set in its own Start, as the order of the three is not settled here.
        if (Current == nullptr) PauseTutTouch(false);
        return SetEnabled(false);
    }
    Current = this;
    PauseTutTouch(true);
    TutorialGUI_GC->BackgroundTouched.Add(this, &TutorialBattle::OnBackgroundTouched);
}

void TutorialBattle::Destroyed() {
    // The two lessons that were switched off are destroyed as well, and must not clear the active
    // one.
    if (Current == this) Current = nullptr;
}

void TutorialBattle::Update(float) {
    if (IsDoneTut()) return;
    // The battle may end in the middle of a step, so the lesson is wound up from here.
    if (GameManagerController::Instance->IsCompleteBattle()) return ForceCompleteTutorial();
    if (Input::Touches().empty()) IsTouchOnHighlighCard = false;  // a card that was too dear tells no release
    ShowHint(IsTutHighlightCardPlaying && !IsTouchOnHighlighCard);
    DeployMark->Find("Arrow")->SetActive(!IsTouchOnHighlighCard);  // it would lie on the squad under the finger
}

// ---- steps ----

void TutorialBattle::DisplayTutorial() {
    StartRoutine(*this, BeginWhenSeen());
}

// A new player's first battle starts behind the splash screen, where he may take his time over the consent.
Routine TutorialBattle::BeginWhenSeen() {
    while (World::FindComponent<LoadingFace>()) {
        // Reset in each frame of the wait, so that the time behind the splash screen is not taken
        // from the battle.
        Client().BattleTimeManager.Reset(true);
        co_await NextFrame{};
    }
    CurrentStep_ = 1;
    StartRoutine(*this, Introduce());
}

void TutorialBattle::ShowNextTutStep() {
    if (IsDoneTut()) return;
    _stateGUI = TutorialGUIState::HINT_TUTORIAL;
    // The counter moves on first, so after step 1 this sets up step 2, and the derived SetUp
    // already sees the new number.
    SetUp(++CurrentStep_);
}

// Leaves the counter alone: Finish gets the number that SetUp had, and the lesson goes on only
// with ShowNextTutStep.
void TutorialBattle::DoneTutStep() {
    _stateGUI = TutorialGUIState::BATTLE;
    Finish(CurrentStep_);
}

void TutorialBattle::ForceCompleteTutorial() {
    // Set first, so that IsDoneTut holds during the clean-up and ShowNextTutStep does nothing from
    // here on.
    CurrentStep_ = finalStep_;
    // Stopped before the guide ends; a waiting SuggestWhenFull could otherwise point at a card
    // again afterwards.
    StopRoutines(*this);
    EndGuide();
    Freeze(false);
    TutorialGUI_GC->Clear();
    PauseTutTouch(false);
    AllowChoseALLCard = false;
    wanted_ = SOLDIER_CLASS::NoneClass;
}

void TutorialBattle::OnBackKey() {
    if (IsTouchOnHighlighCard) return;  // first the squad in the player's hand
    constexpr float SECONDS = 0.3f;
    // The lesson is asked only while a step waits for the player. If it declines, or a fight is
    // on, the warning appears instead.
    if (_stateGUI == TutorialGUIState::HINT_TUTORIAL && SkipByBackKey()) return;
    TutorialGUI_GC->ShowJumpText(LocalizeService::Instance->GetText("tutorial_back_warning"), SECONDS);
}

// ---- deploys ----

bool TutorialBattle::AllowsCard(SOLDIER_CLASS card) const {
    return AllowChoseALLCard || IsDoneTut() || card == wanted_;
}

bool TutorialBattle::CheckSpawnTutBaseOnTutMark() const {
    constexpr float RADIUS = 100;  // the mark is advice: all of the field is near it
    const Ref<ClientTeamSoldier> squad = GameManagerController::Instance->Spawner_GC->GetDraggingSelectedTeam();
    // False while no squad is being dragged. Depth is left out: a squad 60 and 70 away along the
    // two axes is at about 92 and counts as near, one at 80 and 80 is at about 113 and does not.
    return squad && Distance(squad->transform().Position().xy(), DeployMark->transform.Position().xy()) < RADIUS;
}

Vec2 TutorialBattle::GetGUIDeployMarkPostion() const {
    return Camera::Main()->ToScreen(DeployMark->transform.Position());
}

// Locks the hand to this one card, whereas PointAt alone leaves the choice as it is and so serves
// for mere suggestions.
void TutorialBattle::GuideDeploy(SOLDIER_CLASS card) {
    AllowChoseALLCard = false;
    PointAt(card);
}

void TutorialBattle::PointAt(SOLDIER_CLASS card) {
    // Set before the mark is placed, because a lesson may choose the spot by the wanted card, as
    // WantsCannonBall allows.
    wanted_ = card;
    DisplayTutMarkAnimation(true);
    PlayTutHandAndHighlight();
    PauseTutTouch(false);
}

void TutorialBattle::EndGuide() {
    DisplayTutMarkAnimation(false);
    StopTutHandAndHighlight();
}

void TutorialBattle::DisplayTutMarkAnimation(bool isDisplay) {
    Transform& mark = DeployMark->transform;
    // The list holds flat positions, so the mark keeps its own depth. An index beyond the list
    // throws.
    if (isDisplay) mark.SetPosition({DeployMarkPositions.at(GetTutHandIndexPosBaseOnStep()), mark.Position().z});
    DeployMark->SetActive(isDisplay);
}

void TutorialBattle::StopTutHandAndHighlight() {
    IsTutHighlightCardPlaying = false;
    ShowHint(false);
}

// Shown by the next update only: the card that was just played has left the hand by then, and the next has come.
void TutorialBattle::ShowHint(bool isShown) {
    // Update calls this every frame; the exchange lets only a change through, so the hand's
    // animation is not begun anew each time.
    if (std::exchange(isHintShown_, isShown) == isShown) return;
    // A deck in another order may not bring the card: then any will do.
    if (isShown && !IsWantedInHand()) AllowChoseALLCard = true;
    GUIController::Instance->DisplayHighlightCardTutorial(isShown);
    GUIController::Instance->DisplayTutHandAnimation(isShown);
    if (!isShown) return;
    // A tip over the card would cover all of its arrow but the point.
    const bool isTipOver =
        TutorialGUI_GC->TutorialGiantTipPnl->IsShown() || TutorialGUI_GC->TutorialTitanDeployTipPnl->IsShown();
    Hand().GetTutCard()->object().Find("Face/Content/Wanted/Arrow")->SetActive(!isTipOver);
}

// The hand shows at once how it is done, from the beginning.
void TutorialBattle::CardRefused() {
    if (isHintShown_) GUIController::Instance->DisplayTutHandAnimation(true);
}

bool TutorialBattle::IsWantedInHand() const {
    // The hand may give another card where it lacks the wanted one, so the class has to be
    // compared.
    return Hand().GetTutCard()->Info().SoldierClass == wanted_;
}

void TutorialBattle::ShowCardTip(TutorialTip& tip, const std::string& text) const {
    constexpr Vec2 ABOVE{0, 116};  // low, so that the fight is seen
    if (IsWantedInHand()) tip.Show(text, WantedCard(), ABOVE);
}

void TutorialBattle::FreeDeploy() {
    EndGuide();
    PauseTutTouch(false);
    AllowChoseALLCard = true;
    IsPauseUnitMarchingAfterDeploy = false;
    // An earlier suggestion may still be waiting for stamina; without this, two routines would
    // each point at a random card.
    suggesting_.Stop();
    suggesting_ = StartRoutine(*this, SuggestWhenFull());
}

Routine TutorialBattle::SuggestWhenFull() {
    do co_await NextFrame{};
    while (!isHomeFullStamina());
    // Only the hint moves to this card: AllowChoseALLCard is still true from FreeDeploy, so the
    // others remain playable.
    PointAt(Hand().FindRandomSlot()->Info().SoldierClass);
}

// ---- standing still ----

void TutorialBattle::PauseTutTouch(bool isPause) {
    TutorialGUI_GC->SetParentPnlActive(isPause);
}

void TutorialBattle::Freeze(bool isFrozen) {
    // Either flag is enough for HoldsSquads. FreeDeploy clears only the one for marching, so
    // Freeze(false) is needed to release both.
    IsPauseUnitMarchingAfterDeploy = IsPauseUnitFightAfterDeploy = isFrozen;
    PauseSpineAnimation(isFrozen);
}

void TutorialBattle::PauseSpineAnimation(bool isPause) {
    // Reaches the soldiers who are in the two armies now, and passes over empty places. Those who
    // join later keep their own speed until the next call, and resuming sets the speed to 1,
    // whatever it was before.
    for (const Ref<ClientKingdom>& kingdom : {Client().HomeKingdom(), Client().EnemyKingdom()})
        for (const Ref<ClientTeamSoldier>& squad : kingdom->Army)
            for (const Ref<ClientSoldier>& soldier : squad->Soldiers)
                if (soldier) soldier->GetSpineSkeleton().skeleton.timeScale = isPause ? 0 : 1;
}
