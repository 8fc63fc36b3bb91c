#include "profile/RewardCards.h"

#include <algorithm>

#include "design/Cards.h"
#include "profile/ChangeProfile.h"

using userdata::RewardItem;

namespace DesignHelper {

std::optional<SOLDIER_RARITY_TYPE> RarityOfPieces(int rewardId) {
    switch (rewardId) {
        case RewardItem::CHARACTER_PIECE_COMMON: return SOLDIER_RARITY_TYPE::COMMON;
        case RewardItem::CHARACTER_PIECE_RARE: return SOLDIER_RARITY_TYPE::RARE;
        case RewardItem::CHARACTER_PIECE_EPIC: return SOLDIER_RARITY_TYPE::EPIC;
        case RewardItem::CHARACTER_PIECE_IMMOTAL: return SOLDIER_RARITY_TYPE::IMMORTAL;
        default: return std::nullopt;
    }
}

bool CanUsePieces(int currentLandId) {
    return std::ranges::any_of(ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS, [&](const CharacterSoldierKind& card) {
        return GetDesignSoldierLandId(card.SoldierRace, card.SoldierClass) <= currentLandId &&
               !PlayerData::Instance->IsMaxLevelCard(card);
    });
}

CharacterSoldierKind GetRandomRewardSolderPiece(SOLDIER_RARITY_TYPE rarity, CollectedCards listItemCollected,
                                                int currentLandId, bool IsNeedUnlock, Random& chance) {
    const PlayerData& profile = *PlayerData::Instance;
    Cards candidates, finished;
    for (const CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        if (GetDesignSoldierRarityType(card.SoldierRace, card.SoldierClass) != static_cast<int>(rarity)) continue;
        const int land = GetDesignSoldierLandId(card.SoldierRace, card.SoldierClass);
        if (land == currentLandId) ChangeProfile().set_needradomcardatnewmap(false);
        if (land > currentLandId) continue;
        if (IsNeedUnlock && !profile.IsUnlockCard(card)) continue;
        (profile.IsMaxLevelCard(card) ? finished : candidates).push_back(card);
    }
    if (candidates.empty()) candidates = std::move(finished);
    std::erase_if(candidates, [&](const CharacterSoldierKind& card) {
        return std::ranges::any_of(listItemCollected, [&](const auto& other) { return other.IsSameCard(card); });
    });
    if (candidates.empty()) return {};
    return candidates[static_cast<size_t>(chance.Int(0, static_cast<int>(candidates.size())))];
}

}  // namespace DesignHelper
