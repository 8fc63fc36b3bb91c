// Steps for the daily deals and the golden card of the day.
#include "Script.h"
#include "menu/MenuController.h"
#include "profile/ChangeProfile.h"
#include "save/StoredCard.h"
#include "shop/offers/ShopOffers.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/DailyDeals.h"
#include "shop/rules/ShopGoldenCardController.h"

PLAY_STEP(golden, "CLASS: that card's golden skin, which the player then lacks, is today's offer") {
    userdata::SavedPlayerData& player = ChangeProfile();
    const auto skins = DesignHelper::GetDesignAllShopAvatarSkinItem();
    const auto skin = std::ranges::find(skins, words[0], [](const auto& s) { return NameOf(s.Kind.SoldierClass); });
    // Comes before the changes below, so a wrong name leaves the owned skins and the offer as they
    // were.
    if (skin == skins.end()) throw Driver::Failure("no golden skin for " + words[0]);
    // Removes all golden skins the player owns, not just the one on offer.
    player.mutable_unlockgoldenskintypes()->DeleteSubrange(0, player.unlockgoldenskintypes_size());
    player.set_shopcardgoldencurrentdaycount(0);
    // Overwrites the first offer in place, so the profile must already hold one. The shop page is
    // rebuilt afterwards to show it.
    WriteCard(skin->Kind, *player.mutable_shopcardgoldenitems(0));
    ShopTabGUI::Instance->ReInitGoldenAvatarSkinItems();
}

PLAY_STEP(golden_lesson, ": offers the lesson's free skin; during the tutorial its lesson begins") {
    MenuController::Instance->Offers->ShopGoldenCardController_GO->InitShopGoldenCardItemTutorial();
}

PLAY_STEP(deals, "LEVEL: new daily deals, for a player of that level") {
    // The level is set before the deals are drawn, and the page is refreshed last, so that it
    // shows the new ones.
    ChangeProfile().set_level(words.Int(0));
    DailyDeals::BeginDay(Random::Shared());
    ShopTabGUI::Instance->RefreshDailyDealShopItem();
    game.Wait(0.3f);
}
