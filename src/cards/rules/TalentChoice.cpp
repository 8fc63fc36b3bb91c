/*
 * Changes a card's talent tree in the player's profile. Each operation works on a copy of the
 * tree, refuses what is not allowed, takes the payment where there is one, and only then stores
 * the tree and saves. A refusal or a failed payment therefore leaves the stored tree as it was.
 */
#include "cards/rules/TalentChoice.h"

#include <algorithm>

#include "design/Talents.h"
#include "profile/PlayerData.h"

namespace TalentChoice {
namespace {

TalentBranchIndices TreeOf(const CharacterSoldierKind& card) {
    return PlayerData::Instance->GetDataSoldierTalentBranchIndices(card.SoldierRace, card.SoldierClass);
}

// None for a card that the player does not own, or whose talents are not for sale.
std::optional<TalentPrices> PricesOf(const CharacterSoldierKind& card) {
    if (!PlayerData::Instance->IsUnlockCard(card) || !DesignHelper::GetDesignSoldierTalent(card)) return std::nullopt;
    return DesignHelper::GetDesignSoldierTalentUnlockPrice(card);
}

// Level 3 needs a chosen level 2, and a reset entry does not count as chosen. The level is checked
// first because it becomes the index into the tree.
bool IsOpen(const TalentBranchIndices& tree, TalentOption option) {
    if (option.level != 2 && option.level != 3) return false;
    return !IsChosen(tree[option.Entry()]) && (option.level == 2 || IsChosen(tree[1]));
}

Payment Store(const CharacterSoldierKind& card, const TalentBranchIndices& tree) {
    PlayerData::Instance->UnlockTalentTreeForSoldier(card.SoldierRace, card.SoldierClass, tree);
    PlayerData::Instance->SavePlayerData(true);
    return Payment::Done;
}

}  // namespace

TalentBranchIndices WithoutResets(TalentBranchIndices tree) {
    std::ranges::replace(tree, WAS_RESET, NONE);
    return tree;
}

Payment Choose(const CharacterSoldierKind& card, TalentOption option, int shownPrice) {
    const std::optional<TalentPrices> prices = PricesOf(card);
    TalentBranchIndices tree = TreeOf(card);
    if (!prices || !IsOpen(tree, option)) return Payment::Refused;
    // A reset entry skips the payment; choosing overwrites the mark, so it is free once.
    if (tree[option.Entry()] != WAS_RESET) {
        const int price = option.level == 2 ? prices->unlockLevel2 : prices->unlockLevel3;
        if (const Payment payment = Pay(Purse::Coins, price, shownPrice); payment != Payment::Done) return payment;
    }
    tree[option.Entry()] = option.Value();
    return Store(card, tree);
}

Payment ChooseLevel3ForFree(const CharacterSoldierKind& card, bool isLeft) {
    const TalentOption option{3, isLeft};
    TalentBranchIndices tree = TreeOf(card);
    // A reset entry counts as taken here, unlike in IsOpen, and level 2 is not asked for.
    if (!PlayerData::Instance->IsUnlockCard(card) || tree[option.Entry()] > NONE) return Payment::Refused;
    tree[option.Entry()] = option.Value();
    return Store(card, tree);
}

Payment Reset(const CharacterSoldierKind& card, int shownPrice) {
    const std::optional<TalentPrices> prices = PricesOf(card);
    TalentBranchIndices tree = TreeOf(card);
    if (!prices || !IsChosen(tree[1])) return Payment::Refused;
    if (const Payment payment = Pay(Purse::Gems, prices->reset, shownPrice); payment != Payment::Done) return payment;
    tree[1] = WAS_RESET;
    // Level 3 becomes free only if it had been taken: 2 and 1 turn into 3 and 3, but 2 and 0 into
    // 3 and 0. A mark not yet used up stays.
    tree[2] = tree[2] > NONE ? WAS_RESET : NONE;
    return Store(card, tree);
}

Payment BuyTalent(int price, const CharacterSoldierKind& card, const TalentBranchIndices& talentTree) {
    PlayerData& profile = *PlayerData::Instance;
    if (!profile.IsUnlockCard(card)) return Payment::Refused;
    if (const Payment payment = Pay(Purse::TalentStones, price); payment != Payment::Done) return payment;
    // Added after the payment and before Store, whose save then follows it.
    profile.IncreaseSyncXp();
    return Store(card, talentTree);
}

}  // namespace TalentChoice
