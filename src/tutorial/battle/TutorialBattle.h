// What the lessons of the three battles share. The scene holds all three; the one whose turn it is by the profile's
// main step becomes the battle's lesson, and walks through numbered steps: each is set up, waits for the player or for
// an event of the battle, and is finished.
#pragma once

#include <string>
#include <vector>

#include "battle/hud/BattleLesson.h"
#include "engine/core/Routine.h"
#include "foundation/VellGameObject.h"

class GUISlotManager;
class StaminaObject;
class TutorialGameplayGUIController;
class TutorialTip;
class ZavudireAI_Tut;

class TutorialBattle : public VellGameObject, public BattleLesson {
public:
    enum class TutorialGUIState { BATTLE, HINT_TUTORIAL };  // the second: a step waits for the player

    bool AllowChoseALLCard = false;
    bool IsTouchOnHighlighCard = false;
    bool IsPauseUnitMarchingAfterDeploy = false, IsPauseUnitFightAfterDeploy = false;

    int GetCurrentStep() const { return CurrentStep_; }
    bool IsDoneTut() const { return CurrentStep_ == finalStep_; }
    bool IsInCompleteStep() const { return IsDoneTut(); }
    virtual size_t GetTutHandIndexPosBaseOnStep() const = 0;  // the mark's place among DeployMarkPositions
    void ShowNextTutStep();
    void DoneTutStep();
    void ForceCompleteTutorial();
    void SetStateGUI(TutorialGUIState state) { _stateGUI = state; }
    bool CheckSpawnTutBaseOnTutMark() const;
    static GUISlotManager& Hand();
    static Ref<UiRect> WantedCard();  // another one where the hand lacks it
    static const StaminaObject& Stamina();
    static bool isHomeFullStamina();

    void Describe(Fields& f) override;
    void Start() override;
    void Update(float) override;
    void Destroyed() override;

    void DisplayTutorial() override;
    bool HoldsSquads() const override { return IsPauseUnitMarchingAfterDeploy || IsPauseUnitFightAfterDeploy; }
    SOLDIER_CLASS DeployTutClass() const override { return wanted_; }
    bool AllowsCard(SOLDIER_CLASS card) const override;
    bool AllowsDeploy(const ClientTeamSoldier&) const override { return true; }
    bool AllowsTap() const override { return AllowChoseALLCard || IsDoneTut(); }
    Vec2 GetGUIDeployMarkPostion() const override;
    void CardTouched(bool isTouched) override { IsTouchOnHighlighCard = isTouched; }
    void CardRefused() override;
    void Deployed() override { DoneTutStep(); }
    void SoulsCounted() override {}
    void OnBackKey() override;
    bool ExplainsSoul(Ref<UiRect>) override { return false; }
    bool ExplainsTitanCard(Ref<UiRect>) override { return false; }

protected:
    TutorialBattle(int mainStep, int finalStep) : mainStep_(mainStep), finalStep_(finalStep) {}

    virtual Routine Introduce() = 0;  // step 1
    virtual void SetUp(int step) = 0;
    virtual void Finish(int step) = 0;
    virtual bool SkipByBackKey() = 0;  // false: this step has to be taken
    virtual void OnBackgroundTouched() {}

    // The hand drags that card to the step's spot, until EndGuide.
    void GuideDeploy(SOLDIER_CLASS card);
    void EndGuide();
    void ShowCardTip(TutorialTip& tip, const std::string& text) const;  // over the wanted card, if the hand has it
    // Any card may be played; one is suggested as soon as the stamina is full.
    void FreeDeploy();
    bool WantsCannonBall() const { return wanted_ == SOLDIER_CLASS::CannonBall; }  // it has a spot of its own
    void PauseTutTouch(bool isPause);
    void Freeze(bool isFrozen);  // squads and their animations
    static void PauseSpineAnimation(bool isPause);
    static ZavudireAI_Tut& Trainer();

    Ref<TutorialGameplayGUIController> TutorialGUI_GC;
    int CurrentStep_ = -1;  // -1: it waits for the fight; 0: not this battle

private:
    Routine BeginWhenSeen();
    Routine SuggestWhenFull();
    void PointAt(SOLDIER_CLASS card);
    void DisplayTutMarkAnimation(bool isDisplay);
    void PlayTutHandAndHighlight() { IsTutHighlightCardPlaying = true; }
    void StopTutHandAndHighlight();
    void ShowHint(bool isShown);
    bool IsWantedInHand() const;

    const int mainStep_, finalStep_;
    Ref<Object> DeployMark;
    std::vector<Vec2> DeployMarkPositions;
    SOLDIER_CLASS wanted_ = SOLDIER_CLASS::NoneClass;
    TutorialGUIState _stateGUI = TutorialGUIState::BATTLE;
    bool IsTutHighlightCardPlaying = false;
    bool isHintShown_ = false;  // not while the card is held
    RoutineHandle suggesting_;
};
