// A daily deal as its slot and its confirm dialog both show it: name, goods, price, and the player's pieces of a card.
#pragma once

#include "engine/core/Object.h"
#include "save/StoredCard.h"
#include "save/userdata.pb.h"

class Effect;
class Image;
class Label;
class PieceBar;
class PriceButton;
class RewardView;

class DailyDealView : public Component {
public:
    using Deal = userdata::DailyDealShopItem;

    static std::string NameOf(const Deal& deal);
    static CharacterSoldierKind CardOf(const Deal& deal);  // with the player's level and pieces

    void Describe(Fields& f) override;
    void Show(const Deal& deal);
    void ShowLocked(const Deal& deal);  // only the level that it waits for
    void Celebrate(const Deal& deal);   // it has just been bought

private:
    void ShowCover(bool isShown);
    void ShowGoods(const Deal& deal);
    void ShowPrice(const Deal& deal);

    Ref<Object> TopPnl, InactivePnl;  // the deal, or its cover
    Ref<Object> note_;                // that the card can use no pieces
    Ref<Image> cover_;
    Ref<Label> DescTxt, InactiveTxt;
    Ref<RewardView> goods_;
    Ref<PieceBar> CardProgressBarPnl;
    Ref<PriceButton> price_;
    Ref<Effect> sparkles_;
    bool isCloseUp_ = false;
};
