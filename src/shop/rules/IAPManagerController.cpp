// The way from the store to the profile. What costs gems or coins is in CurrencyPurchases.cpp.
#include "shop/rules/IAPManagerController.h"

#include <algorithm>
#include <cstdio>

#include "design/WareNames.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "foundation/TimeService.h"
#include "online/AnalyticGoogleController.h"
#include "online/CloudSave.h"
#include "profile/ChangeProfile.h"
#include "profile/Player.h"
#include "profile/ProfileOnDisk.h"
#include "save/Record.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/Offers.h"
#include "shop/rules/OrderTerms.h"
#include "shop/rules/PackGrant.h"
#include "shop/rules/ShopGemPromotionController.h"

REGISTER_COMPONENT(IAPManagerController);

namespace {

bool Holds(const userdata::SavedPlayerData& player, const StoreOrder& order) {
    return std::ranges::count(player.grantedorders(), order.id) > 0;
}

// Goods go along from a kingdom without an account, and back into the account that they belong to: never into another
// one, or one payment would pay twice.
bool MayFollow(const GrantedOrder& order) {
    return order.kingdom.empty() || order.kingdom == SaveHistory::OfProfile().account;
}

void ReportStorePurchase(std::string_view iapID) {
    PlayerData& profile = *PlayerData::Instance;
    AnalyticGoogleController::LogEventShopIAP(iapID, profile.PlayerDataFile->level());
    profile.IncreaseSyncXp();
}

}  // namespace

void IAPManagerController::Created() {
    SingleService::Created();
    Store = object().Add<StorePurchaseService>();
}

void IAPManagerController::Initialize() {
    Store->Answered.Add(this, &IAPManagerController::OnStoreAnswered);
    Store->Delivered.Add(this, &IAPManagerController::OnIAPPremiumBuyCallback);
    PlayerData::Instance->Saved.Add(this, &IAPManagerController::FollowProfile);
    if (CloudSave::Instance) CloudSave::Instance->Safe.Add(this, &IAPManagerController::StrikeOff);
    Store->Connect();
    FollowProfile();
    SingleService::Initialize();
}

std::string IAPManagerController::PriceText(std::string_view iapID, float designPrice) {
    const std::string price = Instance && Instance->Store ? StorePurchaseService::PriceText(iapID) : "";
    return price.empty() ? "$ " + Text::Of(designPrice) : price;
}

// ---- ordering ----

void IAPManagerController::BuyProduct(std::string_view iapID) {
    const userdata::OrderTerms terms = OrderTerms::Of(iapID).value_or(userdata::OrderTerms());
    if (std::ranges::count(Player().unlockablestickersets(), terms.stickerset()) > 0 && terms.stickerset() > 0) return;
    if (!PackGrant::IsOwned(iapID)) Order(iapID, terms);
}

void IAPManagerController::BuyGemPromotion(const userdata::GemPromotionItemData& offer) {
    Order(DesignHelper::GetDesignGemPromotionIAPItem(offer).IDInStore, OrderTerms::Of(offer));
}

void IAPManagerController::SetBuyCallBack(BuyCallback callback) {
    BuyShopCallBack_ = std::move(callback);
    orderOfCallback_.reset();
}

void IAPManagerController::Order(std::string_view iapID, const userdata::OrderTerms& terms) {
    const std::optional<uint64_t> order = Store->Purchase(iapID, EncodeRecord(terms));
    if (orderOfCallback_) return;  // it waits for an earlier order
    orderOfCallback_ = order;
    if (!order) SetBuyCallBack({});
}

void IAPManagerController::OnStoreAnswered(const StoreOrder& order, StoreAnswer answer) {
    if (answer != StoreAnswer::Paid && orderOfCallback_ == order.id) SetBuyCallBack({});
}

// ---- granting ----

// The order's id is in the same save as its goods, and the store hears of it only when that save is on the disk.
void IAPManagerController::OnIAPPremiumBuyCallback(const StoreOrder& order) {
    if (Holds(Player(), order)) return PlayerData::Instance->SavePlayerData(true);
    const auto granted = std::ranges::find(Store->Granted(), order.id, &StoreOrder::id);
    const bool isNew = std::ranges::count(Store->Unconfirmed(), order.id, &StoreOrder::id) > 0;
    if (!isNew && (granted == Store->Granted().end() || !MayFollow(*granted))) return;  // another kingdom has them
    if (const std::optional<userdata::OrderTerms> terms = OrderTerms::In(order)) return Grant(order, *terms);
    Log::Error("store: unknown product " + order.productId + ", its order stays open");
    UnknownOrderKept();
}

// At the start and after every save. The book notes which kingdom has the goods, and where the profile has become one
// without them (the player has chosen his account's, or the newest save was damaged), they come along.
void IAPManagerController::FollowProfile() {
    const std::shared_ptr<const ProfileOnDisk> onDisk = PlayerData::Instance->OnDisk();  // null: as it was loaded
    const userdata::SavedPlayerData& saved = onDisk ? onDisk->player : Player();
    const std::string kingdom = (onDisk ? onDisk->history : SaveHistory::OfProfile()).account;
    const bool isAsked = CloudSave::Instance && CloudSave::Instance->IsConflictPopupActive();
    for (const StoreOrder& order : std::vector(Store->Unconfirmed())) {
        if (Holds(saved, order))
            Store->Confirm(order.id, kingdom);
        else if (!isAsked && !Holds(Player(), order) && std::ranges::count(grantedSinceStart_, order.id) > 0)
            Store->Deliver(order.id);  // another kingdom came before the save with the goods was on the disk
    }
    for (const GrantedOrder& order : std::vector(Store->Granted())) {
        if (!Holds(saved, order)) {
            if (!isAsked && MayFollow(order)) Store->Deliver(order.id);
        } else if (order.kingdom.empty() && !kingdom.empty()) {
            Store->Confirm(order.id, kingdom);
        }
    }
}

// Fresh orders stay in the book: the player may choose another kingdom, and another device may put one in the place of
// the account's.
void IAPManagerController::StrikeOff(const userdata::SavedPlayerData& saved, bool isInAccount) {
    constexpr int64_t STAYS_FRESH = 7 * TimeService::DAY_SECONDS;
    for (const GrantedOrder& order : std::vector(Store->Granted())) {
        const bool isOld = TimeService::UnixNow() - order.grantedAt > STAYS_FRESH;
        if (isOld && Holds(saved, order) && (isInAccount || order.kingdom.empty())) Store->StrikeOff(order.id);
    }
}

void IAPManagerController::Grant(const StoreOrder& order, const userdata::OrderTerms& terms) {
    userdata::SavedPlayerData& player = ChangeProfile();
    player.add_grantedorders(order.id);
    grantedSinceStart_.push_back(order.id);
    player.add_listpurchasesuccess(CreateLogIAP(order.productId));
    if (terms.stickerset() > 0)
        OnBuyStickerItemCallback(order.productId, STICKER_SET(terms.stickerset()));
    else if (terms.has_soldpack())
        GrantPack(order, terms);
    else
        GrantGems(order.productId, terms);

    if (orderOfCallback_ == order.id)
        if (const BuyCallback callback = std::exchange(BuyShopCallBack_, {})) callback(true);
}

void IAPManagerController::GrantGems(const std::string& iapID, const userdata::OrderTerms& terms) {
    PlayerData& profile = *PlayerData::Instance;
    profile.AddGems(terms.gems());
    if (terms.has_gemoffer()) {
        ShopGemPromotionController::MarkBought(terms.gemoffer());
        profile.IncreaseSyncXp();
        AnalyticGoogleController::LogEventShopItem(DesignHelper::LocalizeGemPackName(terms.name()), "Gem_Offer", false);
    } else {
        ReportStorePurchase(iapID);
    }
    profile.SavePlayerData(true);
    GemsDelivered(terms.gems());
}

void IAPManagerController::OnBuyStickerItemCallback(const std::string& iapID, STICKER_SET set) {
    PlayerData::Instance->UnlockStickerSet(set);
    PlayerData::Instance->IncreaseSyncXp();
    ReportStorePurchase(iapID);
    for (const StickerShopItem& item : DesignHelper::GetDesignAllShopStickerItems())
        if (item.StickerSetID == set) AnalyticGoogleController::LogEventShopItem(item.Name, "Sticker", false);
    PlayerData::Instance->SavePlayerData(true);
    StickersDelivered(set);
}

// The same cards each time: the goods may follow into another kingdom after the player has seen them.
void IAPManagerController::GrantPack(const StoreOrder& order, const userdata::OrderTerms& terms) {
    ReportStorePurchase(order.productId);
    Random chance(order.id);
    PackDelivered(PackGrant::Grant(order.productId, terms, chance));
}

std::string IAPManagerController::CreateLogIAP(std::string_view iapID) {
    const DateTime today = TimeService::ToDateTime(TimeService::AddSeconds(0, TimeService::UnixNow()));
    char date[40];
    std::snprintf(date, sizeof date, "-%02d%02d%04d", today.day, today.month, today.year);
    return std::string(iapID) + date;
}
