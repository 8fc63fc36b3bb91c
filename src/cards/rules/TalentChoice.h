// Choosing, resetting and buying a card's talents. Each checks, pays and saves in one step.
#pragma once

#include "cards/rules/CardUpgrade.h"

// One of the four options of a tree.
struct TalentOption {
    int level = 2;  // 2 or 3
    bool isLeft = true;

    size_t Entry() const { return size_t(level - 1); }  // in a tree
    size_t Side() const { return isLeft ? 0 : 1; }
    int Value() const { return isLeft ? 1 : 2; }  // of the entry, when this option is chosen
};

namespace TalentChoice {

constexpr int NONE = 0, WAS_RESET = 3;  // entries of a tree; after a reset the next choice is free

constexpr bool IsChosen(int entry) {
    return entry > NONE && entry != WAS_RESET;
}
TalentBranchIndices WithoutResets(TalentBranchIndices tree);  // as it counts in a battle

Payment Choose(const CharacterSoldierKind& card, TalentOption option, int shownPrice);
Payment ChooseLevel3ForFree(const CharacterSoldierKind& card, bool isLeft);
Payment Reset(const CharacterSoldierKind& card, int shownPrice);  // for gems
// A whole tree at once, for talent stones.
Payment BuyTalent(int price, const CharacterSoldierKind& card, const TalentBranchIndices& talentTree);

}  // namespace TalentChoice
