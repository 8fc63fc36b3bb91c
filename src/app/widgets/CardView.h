// A card as the menus show it: portrait in its skin, frame by rarity, cost and name. Template "CardView" (220 x 280),
// or "CardWithBar", which has level and pieces below it. Scale the object for other sizes.
#pragma once

#include "engine/core/Object.h"
#include "foundation/CharacterSoldierKind.h"

class Image;
class Label;
class PieceBar;

class CardView : public Component {
public:
    void Describe(Fields& f) override;

    // With the skin, talents, level and pieces that the record holds.
    void Show(const CharacterSoldierKind& card) { Fill(card, false); }
    void ShowLocked(const CharacterSoldierKind& card) { Fill(card, true); }  // grey
    void SetPadlock(bool isShown);

    const CharacterSoldierKind& Card() const { return card_; }
    int Cost() const { return cost_; }  // in stamina, with the card's talents

private:
    void Fill(const CharacterSoldierKind& card, bool isLocked);

    CharacterSoldierKind card_;
    int cost_ = 0;
    Ref<Image> portrait_, frame_, costBadge_;
    Ref<Label> name_, costText_;
    Ref<Object> padlock_;
    Ref<PieceBar> pieces_;
};
