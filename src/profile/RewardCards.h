// Which card a reward's pieces go to.
#pragma once

#include <optional>
#include <span>

#include "engine/core/Random.h"
#include "foundation/CharacterSoldierKind.h"

namespace DesignHelper {

using CollectedCards = std::span<const CharacterSoldierKind>;

std::optional<SOLDIER_RARITY_TYPE> RarityOfPieces(int rewardId);  // nothing: the reward is no card pieces
bool CanUsePieces(int currentLandId);  // false: all cards of this land and the earlier ones are at their highest level

// A card of this land or an earlier one that is not among those collected; with IsNeedUnlock, one that the player owns.
// Cards at their highest level only come when all are. The empty card when there is none. Meeting a card of just this
// land clears the profile's NeedRadomCardAtNewMap.
CharacterSoldierKind GetRandomRewardSolderPiece(SOLDIER_RARITY_TYPE rarity, CollectedCards listItemCollected,
                                                int currentLandId, bool IsNeedUnlock, Random& chance);

inline CharacterSoldierKind GetRandomRewardCommonSolderPiece(CollectedCards collected, int land, bool IsNeedUnlock,
                                                             Random& chance) {
    return GetRandomRewardSolderPiece(SOLDIER_RARITY_TYPE::COMMON, collected, land, IsNeedUnlock, chance);
}
inline CharacterSoldierKind GetRandomRewardRareSolderPiece(CollectedCards collected, int land, bool IsNeedUnlock,
                                                           Random& chance) {
    return GetRandomRewardSolderPiece(SOLDIER_RARITY_TYPE::RARE, collected, land, IsNeedUnlock, chance);
}
inline CharacterSoldierKind GetRandomRewardEpicSolderPiece(CollectedCards collected, int land, bool IsNeedUnlock,
                                                           Random& chance) {
    return GetRandomRewardSolderPiece(SOLDIER_RARITY_TYPE::EPIC, collected, land, IsNeedUnlock, chance);
}
inline CharacterSoldierKind GetRandomRewardImmortalSolderPiece(CollectedCards collected, int land, bool IsNeedUnlock,
                                                               Random& chance) {
    return GetRandomRewardSolderPiece(SOLDIER_RARITY_TYPE::IMMORTAL, collected, land, IsNeedUnlock, chance);
}

}  // namespace DesignHelper
