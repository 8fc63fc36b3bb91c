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

bool IsOpen(const TalentBranchIndices& tree, TalentOption option) {
    if (option.level != 2 && option.level != 3) return false;
    return !IsChosen(tree[option.Entry()]) && (option.level == 2 || IsChosen(tree[1]));
}

CardPurchase Store(const CharacterSoldierKind& card, const TalentBranchIndices& tree) {
    PlayerData::Instance->UnlockTalentTreeForSoldier(card.SoldierRace, card.SoldierClass, tree);
    PlayerData::Instance->SavePlayerData(true);
    return CardPurchase::Done;
}

}  // namespace

TalentBranchIndices WithoutResets(TalentBranchIndices tree) {
    std::ranges::replace(tree, WAS_RESET, NONE);
    return tree;
}

CardPurchase Choose(const CharacterSoldierKind& card, TalentOption option) {
    const std::optional<TalentPrices> prices = PricesOf(card);
    TalentBranchIndices tree = TreeOf(card);
    if (!prices || !IsOpen(tree, option)) return CardPurchase::Refused;
    if (tree[option.Entry()] != WAS_RESET) {
        const int price = option.level == 2 ? prices->unlockLevel2 : prices->unlockLevel3;
        if (PlayerData::Instance->PlayerDataFile->coin() < price) return CardPurchase::TooDear;
        PlayerData::Instance->AddCoin(-price);
    }
    tree[option.Entry()] = option.Value();
    return Store(card, tree);
}

CardPurchase ChooseLevel3ForFree(const CharacterSoldierKind& card, bool isLeft) {
    const TalentOption option{3, isLeft};
    TalentBranchIndices tree = TreeOf(card);
    if (!PlayerData::Instance->IsUnlockCard(card) || tree[option.Entry()] > NONE) return CardPurchase::Refused;
    tree[option.Entry()] = option.Value();
    return Store(card, tree);
}

CardPurchase Reset(const CharacterSoldierKind& card) {
    const std::optional<TalentPrices> prices = PricesOf(card);
    TalentBranchIndices tree = TreeOf(card);
    if (!prices || !IsChosen(tree[1])) return CardPurchase::Refused;
    if (PlayerData::Instance->PlayerDataFile->money() < prices->reset) return CardPurchase::TooDear;

    PlayerData::Instance->AddGems(-prices->reset);
    tree[1] = WAS_RESET;
    tree[2] = tree[2] > NONE ? WAS_RESET : NONE;
    return Store(card, tree);
}

CardPurchase BuyTalent(int price, const CharacterSoldierKind& card, const TalentBranchIndices& talentTree) {
    PlayerData& profile = *PlayerData::Instance;
    if (price < 0 || !profile.IsUnlockCard(card)) return CardPurchase::Refused;
    if (profile.PlayerDataFile->talentstone() < price) return CardPurchase::TooDear;

    profile.AddTalentStone(-price);
    profile.IncreaseSyncXp();
    return Store(card, talentTree);
}

}  // namespace TalentChoice
