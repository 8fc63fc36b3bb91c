// Something that the player gets or can buy: its picture and how much of it. Template "RewardView" (220 x 240), or
// "RewardTile", which stands on a plate. Scale the object for other sizes.
#pragma once

#include "engine/core/Object.h"
#include "foundation/CharacterSoldierKind.h"

class CardView;
class Image;
class Label;
struct Sprite;
namespace userdata {
class RewardItem;
}

class RewardView : public Component {
public:
    void Describe(Fields& f) override;

    void Show(const userdata::RewardItem& item);  // whichever of the following it is
    void ShowCoins(int amount);                   // the pile grows with the amount
    void ShowGems(int amount);
    void ShowCard(const CharacterSoldierKind& card, int pieces);  // 0: without a number
    void ShowCards(SOLDIER_RARITY_TYPE rarity, int pieces);       // face down: which ones is not known yet
    void ShowChest(int chestTypeId, std::string_view text = {});
    void ShowPicture(const Sprite* picture, std::string_view text);
    void SetText(std::string_view text);  // in place of the amount

    void SetClaimed(bool isClaimed);  // dim, with a tick
    void SetShining(bool isShining);  // rays turn behind it
    void Pop(float delay = 0);        // springs into sight

private:
    Ref<Object> goods_, tick_, rays_;
    Ref<Image> picture_;
    Ref<CardView> card_;
    Ref<Label> amount_;
};
