// All that the shop can take or give, as the profile holds it now.
#pragma once

#include <ostream>

#include "profile/PlayerData.h"

// A snapshot: the constructor copies the counts, so one taken before a purchase can be compared
// with one taken after it, even across a restart.
struct Belongings {
    // Only pieces starts at 0, because it is summed: two cards with 0 and 4 further pieces give 1
    // + 5 = 6.
    int gems, coins, pieces = 0, stickerSets, goldenSkins, packs, storePurchases;

    Belongings() {
        const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
        gems = player.money();
        coins = player.coin();
        // A card's first piece is the card itself.
        for (const auto& card : player.equippedskintypes()) pieces += 1 + card.currentownedcardpieces();
        stickerSets = player.unlockablestickersets_size();
        goldenSkins = player.unlockgoldenskintypes_size();
        packs = player.promotionlandpackowneditems_size() + player.promotionlevelpackowneditems_size();
        storePurchases = player.listpurchasesuccess_size();
    }
    // Compares all seven counts; != follows from it.
    bool operator==(const Belongings&) const = default;

    // Lets gtest print the counts when a comparison fails.
    friend std::ostream& operator<<(std::ostream& out, const Belongings& b) {
        return out << b.gems << " gems, " << b.coins << " coins, " << b.pieces << " pieces, " << b.stickerSets
                   << " sticker sets, " << b.goldenSkins << " golden skins, " << b.packs << " packs, "
                   << b.storePurchases << " purchases";
    }
};
