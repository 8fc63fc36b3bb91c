// The way from the store to the profile. What costs gems or coins is in CurrencyPurchases.cpp.
#include "shop/rules/IAPManagerController.h"

#include <algorithm>
#include <cstdio>

#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "foundation/TimeService.h"
#include "online/AnalyticGoogleController.h"
#include "online/CloudSave.h"
#include "profile/PlayerData.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/Offers.h"
#include "shop/rules/PackGrant.h"
#include "shop/rules/ShopGemPromotionController.h"

REGISTER_COMPONENT(IAPManagerController);

namespace {

constexpr struct {
    std::string_view iapID;
    STICKER_SET set;
} STICKER_PRODUCTS[] = {
    {"cf_axe_sticker", STICKER_SET::StickerAxe},
    {"cf_treant_sticker", STICKER_SET::StickerTreant},
    {"cf_queen_sticker", STICKER_SET::StickerQueen},
};

std::optional<STICKER_SET> StickersOfProduct(std::string_view iapID) {
    for (const auto& product : STICKER_PRODUCTS)
        if (product.iapID == iapID) return product.set;
    return std::nullopt;
}

bool IsStickerProduct(std::string_view iapID) {
    return iapID.find("sticker") != iapID.npos;
}

bool IsGemProduct(std::string_view iapID) {
    return !IsStickerProduct(iapID) && std::ranges::count(DesignHelper::GetDesignAllIAPStoreIDs(), iapID) > 0;
}

bool IsGranted(const StoreOrder& order) {
    return std::ranges::count(PlayerData::Instance->PlayerDataFile->grantedorders(), order.id) > 0;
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
    PlayerData::Instance->Saved.Add(this, &IAPManagerController::ConfirmGrantedOrders);
    if (CloudSave::Instance) CloudSave::Instance->ConflictOver.Add(&*Store, &StorePurchaseService::DeliverAgain);
    Store->Connect();
    SingleService::Initialize();
}

std::string IAPManagerController::PriceText(std::string_view iapID, float designPrice) {
    const std::string price = Instance && Instance->Store ? StorePurchaseService::PriceText(iapID) : "";
    return price.empty() ? "$ " + Text::Of(designPrice) : price;
}

// ---- ordering ----

void IAPManagerController::BuyProduct(std::string_view iapID) {
    const std::optional<STICKER_SET> set = StickersOfProduct(iapID);
    if (set && std::ranges::count(PlayerData::Instance->PlayerDataFile->unlockablestickersets(), int(*set)) > 0) return;
    if (!PackGrant::IsOwned(iapID)) Order(iapID, {});
}

void IAPManagerController::BuyGemPromotion(const userdata::GemPromotionItemData& offer) {
    Order(DesignHelper::GetDesignGemPromotionIAPItem(offer).IDInStore, offer.SerializeAsString());
}

std::optional<userdata::GemPromotionItemData> IAPManagerController::GemOfferOf(const StoreOrder& order) {
    userdata::GemPromotionItemData offer;
    if (order.terms.empty() || !offer.ParseFromString(order.terms)) return std::nullopt;
    return offer;
}

void IAPManagerController::SetBuyCallBack(BuyCallback callback) {
    BuyShopCallBack_ = std::move(callback);
    orderOfCallback_.reset();
}

void IAPManagerController::Order(std::string_view iapID, std::string terms) {
    const std::optional<uint64_t> order = Store->Purchase(iapID, std::move(terms));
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
    IsGranted(order) ? PlayerData::Instance->SavePlayerData(true) : void(Grant(order));
}

// Every grant asks for a save at once, and Saved is told only when all that were asked for are through. Until an
// account holds the profile, the player may give it up for another: the store then delivers again, to the one that
// stays.
void IAPManagerController::ConfirmGrantedOrders() {
    using Goods = StorePurchaseService::Goods;
    if (CloudSave::Instance && CloudSave::Instance->IsConflictPopupActive()) return;
    const bool isInAccount = !CloudSave::Instance || CloudSave::Instance->IsSettled();
    for (const StoreOrder& order : std::vector(Store->Unconfirmed()))
        if (IsGranted(order)) Store->Confirm(order.id, isInAccount ? Goods::Safe : Goods::OnlyOnThisDevice);
    if (!isInAccount) return;
    for (const StoreOrder& order : std::vector(Store->OnlyOnThisDevice()))
        if (IsGranted(order)) Store->Confirm(order.id);
}

bool IAPManagerController::Grant(const StoreOrder& order) {
    const std::string& iapID = order.productId;
    const std::optional<STICKER_SET> stickers = StickersOfProduct(iapID);
    const bool isPack = PackGrant::IsPack(iapID);
    if (!stickers && !isPack && !IsGemProduct(iapID)) {
        if (IsStickerProduct(iapID)) Log::Error(" @_@ not found iapID in shop sticker @_@");
        Log::Error("store: unknown product " + iapID + ", its order stays open");
        return false;
    }
    userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    player.add_grantedorders(order.id);
    player.add_listpurchasesuccess(CreateLogIAP(iapID));
    if (stickers)
        OnBuyStickerItemCallback(iapID, *stickers);
    else if (isPack)
        GrantPack(iapID);
    else
        GrantGems(order);

    if (orderOfCallback_ == order.id)
        if (const BuyCallback callback = std::exchange(BuyShopCallBack_, {})) callback(true);
    return true;
}

void IAPManagerController::GrantGems(const StoreOrder& order) {
    const std::optional<userdata::GemPromotionItemData> offer = GemOfferOf(order);
    int gems = offer ? ShopGemPromotionController::Grant(*offer) : 0;
    if (gems == 0) {  // a plain pack
        gems = DesignHelper::GetDesignGemByIapID(order.productId);
        PlayerData::Instance->AddGems(gems);
        ReportStorePurchase(order.productId);
    }
    PlayerData::Instance->SavePlayerData(true);
    GemsDelivered(gems);
}

void IAPManagerController::OnBuyStickerItemCallback(const std::string& iapID, STICKER_SET set) {
    PlayerData::Instance->UnlockStickerSet(set);
    PlayerData::Instance->IncreaseSyncXp();
    ReportStorePurchase(iapID);
    PlayerData::Instance->SavePlayerData(true);
    StickersDelivered(set);
}

void IAPManagerController::GrantPack(const std::string& iapID) {
    ReportStorePurchase(iapID);
    PackDelivered(PackGrant::Grant(iapID, Random::Shared()).value());
}

std::string IAPManagerController::CreateLogIAP(std::string_view iapID) {
    const DateTime today = TimeService::ToDateTime(TimeService::AddSeconds(0, TimeService::UnixNow()));
    char date[40];
    std::snprintf(date, sizeof date, "-%02d%02d%04d", today.day, today.month, today.year);
    return std::string(iapID) + date;
}
