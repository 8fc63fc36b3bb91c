// The shop page as a whole.
#include "Script.h"
#include "shop/page/ShopTabGUI.h"

// Runs other steps as one script. It also moves the player to arena 1 and level 7, because the
// pack steps set those.
PLAY_STEP(all_offers, ": puts every timed offer on sale") {
    Script::Run(game, "golden Treant; coin_offer 0 30; gem_offer 0; pack land 1; pack level 7; deals 7", "all_offers");
}

PLAY_STEP(stall, "N: scrolls the shop to its Nth stall from the left, from 0") {
    ShopTabGUI& shop = *ShopTabGUI::Instance;
    const Object& street = shop.ShopItemContent->object();
    const int number = words.Int(0), stalls = int(street.ChildCount());
    // Numbers run from 0 to one less than the count, so an empty street refuses every number.
    if (number < 0 || number >= stalls) throw Driver::Failure("there are only " + std::to_string(stalls) + " stalls");
    const Ref<UiRect> stall = street.Child(size_t(number))->Get<UiRect>();
    shop.ScrollHorizontalToItems(shop.GetNormalizedPosition(*stall).x);
    game.Wait(0.8f);
}
