// What a chest's preview names: its coins, and its pieces by rarity.
#pragma once

#include <array>
#include <numeric>

#include "design/Chests.h"
#include "profile/RewardCards.h"

// Sums a reward list once, in the constructor. pieces[i] belongs to RARITIES[i], so that order
// decides what each index means. Coins of 50 and 20 give a CoinValue of 70.
struct ChestSums {
    static constexpr std::array RARITIES = {SOLDIER_RARITY_TYPE::COMMON, SOLDIER_RARITY_TYPE::RARE,
                                            SOLDIER_RARITY_TYPE::EPIC, SOLDIER_RARITY_TYPE::IMMORTAL};
    int CoinValue = 0;
    std::array<int, RARITIES.size()> pieces{};

    explicit ChestSums(const RewardItems& items) {
        for (const userdata::RewardItem& item : items) {
            if (item.id() == item.COIN) CoinValue += item.value();
            // An item whose rarity matches none of the four adds to no count.
            for (size_t i = 0; i < RARITIES.size(); ++i)
                if (DesignHelper::RarityOfPieces(item.id()) == RARITIES[i]) pieces[i] += item.value();
        }
    }
    int AllPieces() const { return std::reduce(pieces.begin(), pieces.end()); }
};
