// The row of one daily quest. Template "QuestRow".
#pragma once

#include "engine/core/Object.h"

// Declares the row that shows a quest and handles its buttons and code field. It refers to its
// quest by index alone, so Initialized has to set that index before the row's other methods mean
// anything.
class GoalIcon;
class Group;
class Image;
class InputField;
class Label;
class ProgressBar;
namespace userdata {
class DailyQuestData;
}

class DailyQuestItemController : public Component {
public:
    void Describe(Fields& f) override;

    void Initialized(int index);  // the quest's place in the profile
    const userdata::DailyQuestData& GetItemData() const;
    void RefreshItem();

    void OnBtnClaimRewardClick();
    void OnBtnCheatClick();
    void OnInputFieldEndEdit();
    static bool CheckCode(std::string_view inputCode);

private:
    void UpdateProgressBar();
    void PlayClaimRewardEffect();

    int index_ = 0;
    Ref<Image> plate_, coinIconImg;
    Ref<Group> content_;
    Ref<GoalIcon> icon_;
    Ref<Label> TitleTxt, DescTxt, ActPointTxt, CoinText, RewardActPointValueAnimTxt, RewardCoinValueAnimTxt;
    Ref<Object> ClaimBtnPnl, CheckedPnl, EnterCodePnl;
    Ref<ProgressBar> ProgressPnl;
    Ref<InputField> InputTxt;
    Ref<Label> code_;
    // Seconds before the gain labels start to move after a claim. The template may set it, and the
    // hold on the page's order grows with it.
    float delayTime = 0;
};
