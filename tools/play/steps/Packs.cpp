// The land pack and the level pack.
#include "Script.h"
#include "design/ShopTables.h"
#include "menu/MenuController.h"
#include "profile/ChangeProfile.h"
#include "profile/NewProfile.h"
#include "shop/offers/ShopOffers.h"
#include "shop/rules/PackOffers.h"

// The arena or level is set before the item is made, because the Init functions take no arguments
// and have to go by the player's state. Any first word but "land" means the level pack.
PLAY_STEP(pack, "land ARENA | level LEVEL: the player is there, and its pack goes on sale") {
    PlayerData& profile = *PlayerData::Instance;
    const ShopOffers& offers = *MenuController::Instance->Offers;
    if (words[0] == "land") {
        profile.SetCurrentMap(MINI_MAP(words.Int(1)));
        *ChangeProfile().mutable_currentpromotionlandpackshopitem() = InitPromotionLandPackShopItem();
        offers.ShopPromotionLandPackController_GO->Withdrawn();
    } else {
        ChangeProfile().set_level(words.Int(1));
        *ChangeProfile().mutable_currentpromotionlevelpackshopitem() = InitPromotionLevelPackShopItem();
        offers.ShopPromotionLevelPackController_GO->Withdrawn();
    }
    game.Wait(0.5f);
}

// The ids are the row numbers of the table, from 0. The current item is made anew only after all
// of them are listed as owned, so that the choice already takes them into account.
PLAY_STEP(no_level_packs, ": the player has bought them all, and the shop begins with the daily deals") {
    userdata::SavedPlayerData& player = ChangeProfile();
    for (int id = 0; id < design::Rows<design::promo_exp_offer>().size(); ++id)
        player.add_promotionlevelpackowneditems(id);
    *player.mutable_currentpromotionlevelpackshopitem() = InitPromotionLevelPackShopItem();
    MenuController::Instance->Offers->ShopPromotionLevelPackController_GO->Withdrawn();
}

// Two flags hold the pop-up back, one in this run's options and one in the profile object, so both
// are cleared.
PLAY_STEP(pop_up, ": the level pack shows itself when the menu starts next, which \"menu\" had switched off") {
    game.options.skipsPopUp = false;
    PlayerData::Instance->hasShowOffer = false;
}
