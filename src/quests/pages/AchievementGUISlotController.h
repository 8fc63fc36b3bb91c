// The row of one achievement. Template "AchievementRow". A list may hand it another one at any time.
#pragma once

#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"

struct Achievement;
class AchievementContentController;
class Effect;
class GoalIcon;
class Group;
class Image;
class Label;
class ProgressBar;

class AchievementGUISlotController : public Component {
public:
    int AchievementID = -1;
    Event<int> Claimed;  // with the id

    static std::string CreateAchievementDescription(int achievementID, int starLevel);

    void Describe(Fields& f) override;
    void Enabled() override { InstantFinishReward(); }  // its routine has ended when it was hidden

    // Shows it as the profile has it now. A dialog's rows have no page.
    void SetData(Ref<AchievementContentController> page, const Achievement& achievement);
    void OnClaimBtn();

private:
    enum class State { Normal, Ready, AllRewarded };

    void RefreshGUI();
    void SetState(State state);
    Routine ShowRewardEffect();
    void DropStar(Image& star);
    void InstantFinishReward();
    void EndEffect();

    Ref<AchievementContentController> ContentParent;
    Ref<Image> plate_;
    Ref<GoalIcon> icon_;
    Ref<Label> AchievementNameTxt, DescriptionTxt, RewardValueTxt, RewardValueAnimTxt;
    std::vector<Ref<Image>> StarImgs;
    Ref<Group> reward_, risingReward_;
    Ref<Effect> RewardFirework;
    Ref<Object> ClaimBtnPnl, CheckedPnl;
    Ref<ProgressBar> ProgressPnl;
    bool isInanimated = false;
    RoutineHandle rewardEffectHandle;
};
