// The timed offers on the shop page. Each has at most one group, with one slot and one button on the menu's strip.
#include "engine/scene/Template.h"
#include "menu/MenuController.h"
#include "menu/MenuLesson.h"
#include "profile/PlayerData.h"
#include "shop/offers/MenuPromotionManager.h"
#include "shop/offers/ShopOffers.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/OffersOnSale.h"
#include "shop/rules/PackOffers.h"
#include "shop/rules/ShopCoinPromotionController.h"
#include "shop/rules/ShopGemPromotionController.h"

namespace {

constexpr float OLD_OFFER_LINGERS = 0.1f;  // seconds, under the new one

// Covers the five groups that have a button on the strip; any other id throws, so a new kind of
// timed offer needs a case here.
MenuPromotionController::enumPromotionId StripIdOf(SHOP_GROUP offer) {
    switch (offer) {
        case SHOP_GROUP::GOLDEN_AVATAR_SKIN: return MenuPromotionController::PROMOTION_ID_AVATAR;
        case SHOP_GROUP::PROMOTION_COIN: return MenuPromotionController::PROMOTION_ID_COIN;
        case SHOP_GROUP::PROMOTION_GEM: return MenuPromotionController::PROMOTION_ID_GEM;
        case SHOP_GROUP::PROMOTION_LAND_PACK: return MenuPromotionController::PROMOTION_ID_LANDPACK;
        case SHOP_GROUP::PROMOTION_LEVEL_PACK: return MenuPromotionController::PROMOTION_ID_LEVELPACK;
        default: throw std::logic_error("shop group " + std::to_string(int(offer)) + " is no timed offer");
    }
}

MenuPromotionManager& OfferStrip() {
    return *MenuController::Instance->menuPromotionManager;
}

}  // namespace

// Puts a record on the page, whether or not its group is there. A present group keeps its place
// and swaps its slot; otherwise one is created, filled and finished. Either way the button's face
// is brought up to date.
template <class Record>
Ref<ShopOfferGroupGUI> ShopTabGUI::ShowOffer(SHOP_GROUP id, const Record& record, bool isFirstTime) {
    const Ref<ShopItemGroupGUI> present = GetShopItemGroup(id);
    // The cast throws if the stall's template holds a group that is not a ShopOfferGroupGUI.
    auto& group = dynamic_cast<ShopOfferGroupGUI&>(*(present ? present : CreateGroup(id)));
    // The old slot leaves the list before the new one enters, because SlotAs reads the first entry
    // and must find the new slot.
    if (!group.ShopItems.empty()) group.RemoveItem(group.ShopItems.front(), OLD_OFFER_LINGERS);
    group.AddItem(StallOf(id).slot, record, this, isFirstTime);
    group.OnSlotAdded();
    if (!present) {
        // CreateGroup puts a group last, but offers belong at the left end. The move comes before
        // FinishGroup so that the layout is rebuilt in the new order.
        group.object().SetSiblingIndex(0);
        FinishGroup(&group);
    }
    ShowButton(group, false);
    return &group;
}

void ShopTabGUI::ShowButton(ShopOfferGroupGUI& group, bool needFirst) {
    if (needFirst) OfferStrip().RemovePromotion(StripIdOf(group.ID));
    const bool isNew = !group.StripButton;
    // Only a button made here is added to the strip below; an existing one just gets a new face.
    if (isNew) group.StripButton = Instantiate(StallOf(group.ID).button)->Get<MenuPromotionController>();
    const ShopOfferGroupGUI::ButtonFace face = group.Face();
    group.StripButton->Initialized(StripIdOf(group.ID), face.time, face.sale, face.sprite);
    // Added after Initialized, so the button already carries its strip id and face when the strip
    // receives it.
    if (isNew) OfferStrip().AddPromotion(group.StripButton, needFirst);
}

void ShopTabGUI::RemoveOffer(SHOP_GROUP id) {
    const Ref<ShopItemGroupGUI> group = GetShopItemGroup(id);
    // With no such group nothing happens, so callers need not check first.
    if (!group) return;
    RememberView();
    OfferStrip().RemovePromotion(StripIdOf(id));
    // Must precede RefreshLayout, which switches on every listed group and should not meet the
    // destroyed one.
    std::erase(ItemGroups, group);
    group->object().Destroy();
    RefreshLayout();
}

// ---- the golden avatar ----

void ShopTabGUI::InitGoldenAvatarSkinItems() {
    if (!GetShopItemGroup(SHOP_GROUP::GOLDEN_AVATAR_SKIN)) ReInitGoldenAvatarSkinItems();
}

void ShopTabGUI::ReInitGoldenAvatarSkinItems() {
    const auto skin = OffersOnSale::GoldenAvatar();
    // Without a skin on sale, a group that is already on the page stays as it is.
    if (!skin) return;
    // Removing the group first makes ShowOffer build a new one, which goes to the left end again.
    RemoveOffer(SHOP_GROUP::GOLDEN_AVATAR_SKIN);
    ShowOffer(SHOP_GROUP::GOLDEN_AVATAR_SKIN, *skin);
}

void ShopTabGUI::ReInitGoldenAvatarSkinItemTutorial() {
    const AvatarShopItem skin = DesignHelper::GetDesignShopGoldenAvatarSkinItemForTutorial(Random::Shared());
    if (skin.ShopItemID == userdata::GOLDEN_CARD_NONE) return;
    RemoveOffer(SHOP_GROUP::GOLDEN_AVATAR_SKIN);
    const Ref<ShopOfferGroupGUI> group = ShowOffer(SHOP_GROUP::GOLDEN_AVATAR_SKIN, skin);
    // ShowOffer has already added the button in the ordinary way; this call takes it off the strip
    // and asks for the first place.
    ShowButton(*group, true);
    // The lesson gets the button and slot only now, after both have reached their final state.
    MenuLesson::Instance->GoldenSkinOffered(group->StripButton->Get<UiRect>(),
                                            group->ShopItems.front()->C_RectTransform);
}

// ---- coins and gems ----

void ShopTabGUI::InitPromotionCoin() {
    AddCoinPromotionItem(false);
}

void ShopTabGUI::AddCoinPromotionItem(bool reInit) {
    if (!reInit && GetShopItemGroup(SHOP_GROUP::PROMOTION_COIN)) return;
    const auto coins = ShopCoinPromotionController::OnSale();
    // Also clears away a group whose offer has ended.
    if (!coins) return RemoveCoinPromotionItem();
    ShowOffer(SHOP_GROUP::PROMOTION_COIN, *coins);
    // Cleared only after the offer is shown; with nothing on sale the flag is left alone.
    PlayerData::Instance->RetriggerCoinPromotion = false;
}

void ShopTabGUI::InitPromotionGem() {
    AddGemPromotionItem(false);
}

void ShopTabGUI::AddGemPromotionItem(bool reInit) {
    if (!reInit && GetShopItemGroup(SHOP_GROUP::PROMOTION_GEM)) return;
    const auto gems = ShopGemPromotionController::OnSale();
    if (!gems) return RemoveGemPromotionItem();
    PlayerData& profile = *PlayerData::Instance;
    // Whether this is a first purchase reaches the slot through the isFirstTime argument of its
    // Initialize.
    ShowOffer(SHOP_GROUP::PROMOTION_GEM, *gems, profile.PlayerDataFile->currentgempromotionitem().isfirstpurchase());
    profile.RetriggerGemPromotion = false;
}

// ---- packs ----

void ShopTabGUI::InitPromotionLandPack(bool isInit) {
    if (GetShopItemGroup(SHOP_GROUP::PROMOTION_LAND_PACK)) return;
    // Skipped while the page is being built. When the pack is added later, the cooldown is ended
    // before the rules are asked for a pack.
    if (!isInit) MenuController::Instance->Offers->ShopPromotionLandPackController_GO->EndCoolDown();
    if (const auto* pack = OffersOnSale::LandPack(false)) ShowOffer(SHOP_GROUP::PROMOTION_LAND_PACK, *pack);
}

void ShopTabGUI::AddPromotionLandPackItem(bool reInit) {
    // A missing group is handled as a first showing, whatever reInit says; reInit matters only for
    // a pack that is on the page.
    if (!GetShopItemGroup(SHOP_GROUP::PROMOTION_LAND_PACK)) return InitPromotionLandPack(false);
    if (!reInit) return;
    const auto* pack = OffersOnSale::LandPack(true);
    if (!pack) return RemovePromotionLandPackItem();
    ShowOffer(SHOP_GROUP::PROMOTION_LAND_PACK, *pack);
}

void ShopTabGUI::InitPromotionLevelPack() {
    AddPromotionLevelPackItem(false);
}

void ShopTabGUI::AddPromotionLevelPackItem(bool reInit) {
    // Read once, before anything changes: it decides whether to leave the group alone and also
    // tells LevelPack whether a pack is on the page.
    const bool isShown = bool(GetShopItemGroup(SHOP_GROUP::PROMOTION_LEVEL_PACK));
    if (isShown && !reInit) return;
    const auto* pack = OffersOnSale::LevelPack(isShown);
    if (!pack) return RemovePromotionLevelPackItem();
    ShowOffer(SHOP_GROUP::PROMOTION_LEVEL_PACK, *pack);
}
