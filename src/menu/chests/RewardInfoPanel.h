// Beside the reward that has just come out of a chest: its name, and what the player has of it now.
#pragma once

#include "foundation/VellGameObject.h"
#include "menu/rules/ChestOpening.h"

class Image;
class Label;
class PieceBar;

class RewardInfoPanel : public VellGameObject {
public:
    void Describe(Fields& f) override;

    void SetRewardInfo(const ChestOpening::Reward& reward);  // slides in
    void ShowCounted(int amount, bool needEffect);           // so much of it has arrived
    void Hide() { object().SetActive(false); }

private:
    void UpdateRewardCardInfo(int pieces, bool needEffect);

    Ref<Object> InfoCoinGemPnl, InfoCardPnl, InfoCardUpgradeAvalableTxt;
    Ref<Label> name_, description_, InfoCoinGemValueTxt;
    Ref<Image> InfoCoinGemIconImg;
    Ref<PieceBar> pieces_;
    ChestOpening::Reward reward_;
};
