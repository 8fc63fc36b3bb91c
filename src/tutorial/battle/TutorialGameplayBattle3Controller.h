// The third battle: souls, the kingdom's next level, and the titan that it calls. Steps 2 to 6 go on when something
// happens in the battle; the player only ends their explanations.
#pragma once

#include "ai/ZavudireAI_Tut.h"
#include "tutorial/battle/TutorialBattle.h"

class TutorialTip;

// The battle's events come in through the overrides ExplainsSoul, SoulsCounted, ExplainsTitanCard
// and TitanCardArrived. Each checks the current step first, so an event out of turn doesn't
// advance the lesson.
class TutorialGameplayBattle3Controller : public TutorialBattle {
public:
    static inline Ref<TutorialGameplayBattle3Controller> Instance;
    // Kept in playing order, since the code also compares steps with < and >; COMPLETE must stay
    // last.
    enum TUT_GAMEPLAY_STEP { STEP_0, STEP_1, STEP_2, STEP_3, STEP_4, STEP_5, STEP_6, STEP_7, STEP_8, COMPLETE };

    TutorialGameplayBattle3Controller();

    bool IsInBattle3() const { return CurrentStep_ > STEP_0; }
    bool IsInTutDeployHuntress() const { return CurrentStep_ == STEP_2; }
    bool IsInTutSoul() const { return CurrentStep_ == STEP_3; }
    bool IsInTutUpgrade() const { return CurrentStep_ == STEP_4; }
    bool IsInTutTitanCard() const { return CurrentStep_ == STEP_5; }
    bool IsInTutDeploySwordman() const { return CurrentStep_ == STEP_6; }
    bool IsInTutDeployTitan() const { return CurrentStep_ == STEP_7; }
    // Deploying the card doesn't end step 6: the stamina for the titan must follow. This flag
    // tells the two halves apart.
    bool IsDoneTutDeploySwordman() const { return IsDoneStepDeploySwordman_; }
    void SetDataForSoulTipTut(Ref<UiRect> soulPnl) { CurrentSoulIconPnl_ = soulPnl; }
    void SetDataForTitanCardTipTut(Ref<UiRect> titanCardPnl) { CurrentTitanCardPnl_ = titanCardPnl; }
    size_t GetTutHandIndexPosBaseOnStep() const override;

    void Describe(Fields& f) override;
    void Created() override;
    void Update(float dt) override;

    // The base class's restriction to the guided card applies in steps 6 and 7 alone; otherwise
    // the player may choose freely while souls are gathered.
    bool AllowsCard(SOLDIER_CLASS card) const override {
        const bool isGuided = IsInTutDeploySwordman() || IsInTutDeployTitan();
        return !isGuided || TutorialBattle::AllowsCard(card);
    }
    bool AllowsDeploy(const ClientTeamSoldier&) const override;
    // From step 1 until the lesson is complete, not before or after.
    bool GivesPoints() const override { return IsInBattle3() && !IsInCompleteStep(); }
    bool ExplainsSoul(Ref<UiRect> soul) override;
    void SoulsCounted() override;
    bool ExplainsTitanCard(Ref<UiRect> card) override;
    void TitanCardArrived() override;

private:
    // Gives the trainer's deploy record field names, so that a list of them can be described in
    // the scene's data.
    struct Deploy : EnmeyDeployer {
        void Describe(Fields& f);
    };

    Routine Introduce() override;
    void SetUp(int step) override;
    void Finish(int step) override;
    bool SkipByBackKey() override;
    void OnBackgroundTouched() override;

    bool IsDoneTutSoul() const;
    bool IsDoneTutUpgrade() const;
    bool IsDoneTutTitanCard() const;
    void Explain(TutorialTip& tip, std::string_view textKey, Ref<UiRect> subject, Vec2 offset);
    Routine FeedSouls();
    static float TitansCost();
    Routine GuideTitan();

    std::vector<Deploy> EnemyDeploysList;
    Ref<Object> UpgradePnl;
    // Set just before the step whose tip points at them: the soul before step 3, the card before
    // step 5.
    Ref<UiRect> CurrentSoulIconPnl_, CurrentTitanCardPnl_;
    bool IsDoneStepDeploySwordman_ = false;
};
