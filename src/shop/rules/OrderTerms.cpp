#include "shop/rules/OrderTerms.h"

#include <algorithm>

#include "design/Lookup.h"
#include "design/ShopTables.h"
#include "engine/core/Random.h"
#include "save/Record.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/Offers.h"
#include "shop/rules/PackGrant.h"

namespace {

constexpr struct {
    std::string_view productId;
    STICKER_SET set;
} STICKER_PRODUCTS[] = {
    {"cf_axe_sticker", STICKER_SET::StickerAxe},
    {"cf_treant_sticker", STICKER_SET::StickerTreant},
    {"cf_queen_sticker", STICKER_SET::StickerQueen},
};

std::optional<userdata::OrderTerms> GoodsOf(std::string_view productId) {
    userdata::OrderTerms terms;
    for (const auto& product : STICKER_PRODUCTS) {
        if (product.productId != productId) continue;
        terms.set_stickerset(int(product.set));
        return terms;
    }
    if (auto pack = PackGrant::TermsOf(productId, Random::Shared())) return pack;
    const bool isSold = std::ranges::count(DesignHelper::GetDesignAllIAPStoreIDs(), productId) > 0;
    if (!isSold || productId.find("sticker") != productId.npos) return std::nullopt;
    const design::iap& gems = *design::FirstRow(&design::iap::id_store, productId);
    terms.set_name(std::string(gems.name));
    terms.set_gems(gems.value);
    return terms;
}

}  // namespace

std::optional<userdata::OrderTerms> OrderTerms::Of(std::string_view productId) {
    std::optional<userdata::OrderTerms> terms = GoodsOf(productId);
    if (terms) terms->set_price(StorePurchaseService::PriceText(productId));
    return terms;
}

userdata::OrderTerms OrderTerms::Of(const userdata::GemPromotionItemData& offer) {
    const InAppPurchaseShopItem item = DesignHelper::GetDesignGemPromotionIAPItem(offer);
    userdata::OrderTerms terms;
    terms.set_price(StorePurchaseService::PriceText(item.IDInStore));
    terms.set_name(item.EngName);
    terms.set_gems(item.Value);
    *terms.mutable_gemoffer() = offer;
    return terms;
}

std::optional<userdata::OrderTerms> OrderTerms::In(const StoreOrder& order) {
    userdata::OrderTerms terms;
    const bool isRead = DecodeRecord(order.terms, terms);
    if (isRead && (terms.gems() > 0 || terms.stickerset() > 0 || terms.has_soldpack())) return terms;
    if (userdata::GemPromotionItemData offer; !order.terms.empty() && DecodeRecord(order.terms, offer))
        if (terms = Of(offer); terms.gems() > 0) return terms;
    return Of(order.productId);
}
