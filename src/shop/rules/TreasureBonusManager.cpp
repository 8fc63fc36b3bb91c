/*
 * Draws a trophy book by chance, hands it over through the till and returns what a reward screen
 * needs to show it.
 */
#include "shop/rules/TreasureBonusManager.h"

#include "design/Chests.h"
#include "design/ResourceManager.h"
#include "engine/core/Random.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/IAPManagerController.h"

REGISTER_COMPONENT(TreasureBonusManager);

TreasureBonusManager::Treasure TreasureBonusManager::UnlockTreasureAchievement(int) {
    const auto book = TROPHY_TOME_BOOK(GetItemInArrayBasedOnPercentage(
        DesignHelper::GetDesignShopTrophyTreasureBookItems(), Random::Shared().Int(1, 101)));
    IAPManagerController::Instance->BuyTrophyTomeBook(book, 0);
    return {ResourceManager::GetTrophyTomeBookSprite(book), DesignHelper::GetDesignShopTrophyItem(book).Name,
            "Congratulations"};
}

int TreasureBonusManager::GetItemInArrayBasedOnPercentage(std::span<const int> itemArray, int roll) {
    int result = int(itemArray.size()) - 1, best = 0;
    for (size_t i = 0; i < itemArray.size(); ++i) {
        // Of {50, 20, 5} a roll of 30 passes 20 and 5 and takes index 1; a roll of 5 passes none
        // and keeps the last, 2. Equal thresholds go to the first, and an empty array gives -1.
        if (roll <= itemArray[i] || itemArray[i] <= best) continue;
        result = int(i);
        best = itemArray[i];
    }
    return result;
}
