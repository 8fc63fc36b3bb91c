#include "shop/rules/StorePurchaseService.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <sstream>

#include "design/BorrowedTables.h"
#include "design/Lookup.h"
#include "design/ShopTables.h"
#include "engine/core/Files.h"
#include "engine/core/World.h"
#include "online/Base64.h"
#include "shop/rules/Catalogue.h"

namespace {

// One order a line: id, product, terms. The last two in Base64 behind a colon, so that none is empty. A mark follows
// where the goods are granted, but only on this device.
constexpr const char* GRANTED = "granted";

std::filesystem::path OrderBook() {
    return Files::DataFolder() / "store_orders";
}

std::optional<StoreOrder> ReadOrder(std::istringstream line) {
    uint64_t id = 0;
    std::string product, terms;
    if (!(line >> id >> product >> terms) || product[0] != ':' || terms[0] != ':') return std::nullopt;
    const auto productId = online::FromBase64(product.substr(1)), promised = online::FromBase64(terms.substr(1));
    if (!productId || !promised) return std::nullopt;
    return StoreOrder{id, *productId, *promised};
}

// Not from the game's chance: that may be seeded, and a profile travels between devices.
uint64_t NewOrderId() {
    std::random_device device;
    return uint64_t{device()} << 32 | device();
}

// The packs' own tables name the prices that their offers show.
std::optional<float> DollarsOf(std::string_view productId) {
    using namespace design;
    if (const auto* pack = FirstRow(&promo_land_pack::id_store, productId)) return pack->cost_dolla;
    if (const auto* pack = FirstRow(&promo_exp_offer::id_store, productId)) return pack->dolla_price;
    if (std::ranges::count(DesignHelper::GetDesignAllIAPStoreIDs(), productId) == 0) return std::nullopt;
    return FirstRow(&iap::id_store, productId)->price;
}

std::string DollarText(float dollars) {
    const long cents = std::lround(std::clamp(dollars, 0.0f, 1e6f) * 100);
    return "$" + std::to_string(cents / 100) + (cents % 100 < 10 ? ".0" : ".") + std::to_string(cents % 100);
}

}  // namespace

void StorePurchaseService::Connect() {
    const std::optional<std::string> book = Files::Read(OrderBook());
    isOrderBookOpen_ = book || Files::IsAbsent(OrderBook());
    std::istringstream lines(book.value_or(""));
    for (std::string line; std::getline(lines, line);) {
        if (const std::optional<StoreOrder> order = ReadOrder(std::istringstream(line))) {
            (line.ends_with(GRANTED) ? onlyOnThisDevice_ : unconfirmed_).push_back(*order);
        } else {
            Log::Error("store: an order cannot be read: " + line);
            unreadable_ += line + "\n";
        }
    }
    DeliverAgain();
}

void StorePurchaseService::DeliverAgain() {
    for (const auto* orders : {&unconfirmed_, &onlyOnThisDevice_})
        for (const StoreOrder& order : *orders) onTheWay_.push_back({order, 0});
}

bool StorePurchaseService::WriteOrders() const {
    std::string book = unreadable_;
    const auto write = [&](const StoreOrder& order, const std::string& mark) {
        book += std::to_string(order.id) + " :" + online::ToBase64(order.productId) + " :" +
                online::ToBase64(order.terms) + mark + "\n";
    };
    for (const StoreOrder& order : unconfirmed_) write(order, "");
    for (const StoreOrder& order : onlyOnThisDevice_) write(order, std::string(" ") + GRANTED);
    return isOrderBookOpen_ && Files::Write(OrderBook(), book);
}

void StorePurchaseService::Update(float) {
    for (Parcel& parcel : onTheWay_) parcel.secondsLeft -= World::UnscaledDelta();
    const auto due = std::ranges::find_if(onTheWay_, [](const Parcel& parcel) { return parcel.secondsLeft <= 0; });
    if (due == onTheWay_.end() || design::BorrowedTables::AreInUse()) return;
    const StoreOrder order = std::move(due->order);
    onTheWay_.erase(due);
    Delivered(order);
}

std::optional<uint64_t> StorePurchaseService::Purchase(std::string_view productId, std::string terms) {
    if (asked_) return std::nullopt;
    const StoreOrder order{NewOrderId(), std::string(productId), std::move(terms)};
    const bool isAwaited = std::ranges::count(unconfirmed_, productId, &StoreOrder::productId) > 0;
    if (isAwaited || !DollarsOf(productId)) {
        Answered(order, isAwaited ? StoreAnswer::StillOnItsWay : StoreAnswer::Failed);
        return std::nullopt;
    }
    asked_ = order;
    Asking(order);
    return order.id;
}

void StorePurchaseService::Pay() {
    if (!asked_) return;
    unconfirmed_.push_back(*asked_);
    if (trouble.fails || !WriteOrders()) {
        unconfirmed_.pop_back();
        return Answer(StoreAnswer::Failed);
    }
    if (!trouble.waitsForRestart) onTheWay_.push_back({*asked_, trouble.delay});
    if (trouble.deliversTwice) onTheWay_.push_back({*asked_, trouble.delay + 1});
    Answer(StoreAnswer::Paid);
}

void StorePurchaseService::Cancel() {
    if (asked_) Answer(StoreAnswer::Cancelled);
}

void StorePurchaseService::Answer(StoreAnswer answer) {
    const StoreOrder order = *std::exchange(asked_, std::nullopt);
    Answered(order, answer);
}

// If this cannot be written down, the order comes once more at the next start.
void StorePurchaseService::Confirm(uint64_t orderId, Goods goods) {
    std::vector<StoreOrder> confirmed;
    for (std::vector<StoreOrder>* orders : {&unconfirmed_, &onlyOnThisDevice_}) {
        const auto order = std::ranges::find(*orders, orderId, &StoreOrder::id);
        if (order == orders->end()) continue;
        confirmed.push_back(std::move(*order));
        orders->erase(order);
    }
    if (confirmed.empty()) return;
    if (goods == Goods::OnlyOnThisDevice) onlyOnThisDevice_.push_back(std::move(confirmed.front()));
    WriteOrders();
}

std::string StorePurchaseService::PriceText(std::string_view productId) {
    return PriceTextBeforeDiscount(productId, 0);
}

int StorePurchaseService::WholePrice(std::string_view productId) {
    return int(std::ceil(DollarsOf(productId).value_or(0)));
}

std::string StorePurchaseService::PriceTextBeforeDiscount(std::string_view productId, int percent) {
    const std::optional<float> dollars = DollarsOf(productId);
    if (!dollars) return "";
    const float fullPrice = DesignHelper::GetFullPriceOfGems(DesignHelper::GetDesignGemByIapID(productId));
    if (percent > 0 && fullPrice > *dollars) return DollarText(fullPrice);  // as it stands a few stalls on
    return DollarText(*dollars * 100 / float(100 - std::clamp(percent, 0, 99)));
}
