// Steps for buying.
#include "MenuTour.h"
#include "Script.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "profile/ChangeProfile.h"
#include "shop/rules/IAPManagerController.h"

// Gems are kept as money and coins as coin. Both are saved at once, so they outlast this run.
PLAY_STEP(purse, "GEMS COINS: what the player has from now on") {
    PlayerData& profile = *PlayerData::Instance;
    ChangeProfile().set_money(words.Int(0));
    ChangeProfile().set_coin(words.Int(1));
    profile.SavePlayerData(true);
    // The step also works without a menu. The bar at the top is refreshed only once all tabs are
    // set up.
    if (MenuController::Instance && MenuController::Instance->AllTabMenuInit) MenuGUI().RefreshTopGUI();
}

PLAY_STEP(order, "PRODUCT: asks the store for it; its sheet has the button StorePay") {
    IAPManagerController::Instance->BuyProduct(words[0]);
}

// Troubles add up: each call sets one and leaves the others, so "late 2" followed by "twice" gives
// a late and doubled delivery. Only "well" clears them all.
PLAY_STEP(store, "fails | late SECONDS | twice | after_restart | well: how the store behaves in this run") {
    StorePurchaseService::Trouble& trouble = IAPManagerController::Instance->Store->trouble;
    if (words[0] == "fails")
        trouble.fails = true;
    else if (words[0] == "late")
        trouble.delay = words.Seconds(1);
    else if (words[0] == "twice")
        trouble.deliversTwice = true;
    else if (words[0] == "after_restart")
        trouble.waitsForRestart = true;
    else if (words[0] == "well")
        trouble = {};
    else
        throw Driver::Failure("the store knows no trouble called " + words[0]);
}

PLAY_STEP(question, "NUMBER: the confirm dialog with one of its slots, from 0") {
    if (!MenuTour::ShowPurchase(size_t(words.Int(0)))) throw Driver::Failure("there is no question " + words[0]);
    game.Wait(0.5f);
}
