// The till: takes gems, coins and talent stones, and grants what the store delivers.
//
// A purchase for a currency returns false and changes nothing when the purse is short. It is saved at the end of the
// frame, together with whatever its caller adds: the goods, the mark "sold". Sounds, dialogs and reports are the
// caller's. Cards and talents have rules of their own: CardUpgrade::BuySoldier, TalentChoice::BuyTalent.
#pragma once

#include <functional>

#include "foundation/CharacterSoldierKind.h"
#include "foundation/GameService.h"
#include "shop/rules/StorePurchaseService.h"

namespace userdata {
class GemPromotionItemData;
class OrderTerms;
class SavedPlayerData;
}  // namespace userdata
struct BoughtPack;

class IAPManagerController : public SingleService<IAPManagerController> {
public:
    using BuyCallback = std::function<void(bool isSuccess)>;

    Ref<StorePurchaseService> Store;
    Vec2 selectedPackPosition{960, 540};  // bought gems fly from here

    // The store's goods, told when they are the player's and saved. Also outside the menu.
    Event<int> GemsDelivered;
    Event<STICKER_SET> StickersDelivered;
    Event<const BoughtPack&> PackDelivered;
    Event<> UnknownOrderKept;  // nobody knows any more what was bought. It stays with the store

    void Created() override;
    void Initialize() override;

    // For gems.
    bool BuyMap(MINI_MAP mapID);
    bool BuyXpTomeBook(XP_TOME_BOOK levelBook, int price);
    bool BuyTrophyTomeBook(TROPHY_TOME_BOOK levelBook, int price);
    bool BuyGoldenAvatar(int price, const CharacterSoldierKind& goldenKind);  // one that is owned costs nothing
    bool BuyStickerSet(int price, STICKER_SET stickerSetID);
    bool BuyFullStamina();
    bool BuyTradingCoin(int price, int value);
    bool BuyTradingTalentStone(int price, int value);
    // For coins; the price is that of one piece. isDone becomes true when the card is new.
    bool BuySoldierPiece(int price, int numPiece, SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass, bool& isDone);

    // These only take the price: the caller grants, in the same frame.
    bool BuyTreasureTomeBook(int price);  // gems
    bool BuyDailyDealOfferChestItemByGem(int price);
    bool BuyDailyDealOfferChestItemByCoin(int price);
    bool BuyDailyDealCardPieceItem(int price);  // coins

    // For money: the store asks the player, and delivers sooner or later what it has promised then.
    void BuyProduct(std::string_view iapID);
    void BuyGemPromotion(const userdata::GemPromotionItemData& offer);
    // Belongs to the order that is begun next, and is called once that one is granted. It only shows: after a
    // restart there is none. A purchase that does not come about drops it.
    void SetBuyCallBack(BuyCallback callback);
    static std::string PriceText(std::string_view iapID, float designPrice);  // the store's, else "$ 4.99"

    // Grants an order once, however often it comes.
    void OnIAPPremiumBuyCallback(const StoreOrder& order);
    static std::string CreateLogIAP(std::string_view iapID);  // "cf_gem_1-05032025"

private:
    void Order(std::string_view iapID, const userdata::OrderTerms& terms);
    void OnStoreAnswered(const StoreOrder& order, StoreAnswer answer);
    void Grant(const StoreOrder& order, const userdata::OrderTerms& terms);
    void GrantGems(const std::string& iapID, const userdata::OrderTerms& terms);
    void OnBuyStickerItemCallback(const std::string& iapID, STICKER_SET set);
    void GrantPack(const StoreOrder& order, const userdata::OrderTerms& terms);
    void FollowProfile();
    void StrikeOff(const userdata::SavedPlayerData& saved, bool isInAccount);

    BuyCallback BuyShopCallBack_;
    std::optional<uint64_t> orderOfCallback_;
    std::vector<uint64_t> grantedSinceStart_;
};
