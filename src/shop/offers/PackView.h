// How a land pack and a level pack look: the chest with its bonuses, a list of what it holds, time and price.
// Template "PackSlot".
#pragma once

#include <string>

#include "design/Chests.h"
#include "engine/core/Object.h"

class Effect;
class Image;
class ItemController;
class Label;
class Template;

class PackView : public Component {
public:
    Ref<Image> TreasureIconImg;
    Ref<Label> PriceTxt, PriceOldTxt, TimeText, SaleText;

    void Describe(Fields& f) override;

    void ShowNames(const std::string& packName, const std::string& chestName);  // as the tables spell them
    void ShowChest(int chestTypeId);
    void ShowBonuses(int coins, int gems);
    enum class Counts { Short, Plain };  // of cards: "1.2K" or "1200"
    void ShowRewards(const RewardItems& rewards, Counts counts);
    void LetBonusesRise();

private:
    Ref<ItemController> AddBonus(std::string_view sprite, const std::string& text);

    Ref<Label> NameTxt, PackNameTxt;
    Ref<Object> LeftPnl, RightPnl;
    const Template *cardItem = nullptr, *moreItem = nullptr, *curItem = nullptr;
    Ref<ItemController> itemCoinBonus, itemGemBonus;
    Ref<Image> chest_;
    Ref<Effect> burst_;
};
