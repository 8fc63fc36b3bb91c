// The third battle: souls, the kingdom's next level, and the titan that it calls. Steps 2 to 6 go on when something
// happens in the battle; the player only ends their explanations.
#pragma once

#include "ai/ZavudireAI_Tut.h"
#include "tutorial/battle/TutorialBattle.h"

class TutorialTip;

class TutorialGameplayBattle3Controller : public TutorialBattle {
public:
    enum TUT_GAMEPLAY_STEP { STEP_0, STEP_1, STEP_2, STEP_3, STEP_4, STEP_5, STEP_6, STEP_7, STEP_8, COMPLETE };

    TutorialGameplayBattle3Controller();
    void Describe(Fields& f) override;
    void ForceCompleteTutorial() override;

    bool AllowsCard(SOLDIER_CLASS) const override { return true; }
    bool AllowsDeploy(const ClientTeamSoldier&) const override;
    bool GivesPoints() const override { return CurrentStep_ > STEP_0 && !IsDoneTut(); }
    bool ExplainsSoul(Ref<UiRect> soul) override;
    void SoulsCounted() override;
    bool ExplainsTitanCard(Ref<UiRect> card) override;
    void TitanCardArrived() override;

private:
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
    Routine WaitForTitansCost();
    Routine GuideTitan();

    std::vector<Deploy> EnemyDeploysList;
    Ref<Object> UpgradePnl;
    Ref<UiRect> CurrentSoulIconPnl_, CurrentTitanCardPnl_;
};
