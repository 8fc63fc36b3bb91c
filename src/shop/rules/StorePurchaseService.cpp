/*
 * Keeps the book of store orders and takes each order from the question to the goods. Purchase
 * puts an order into asked_, Pay moves it to unconfirmed_ and sends a parcel, Update hands the
 * parcel to the listeners of Delivered, Confirm moves the order to granted_, and StrikeOff forgets
 * it. Connect has to run first, since until it has looked at the book nothing may be written and
 * Pay fails. The two lists are what the disk holds; onTheWay_ lives in memory alone and is filled
 * again from them.
 */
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
#include "foundation/TimeService.h"
#include "online/Base64.h"
#include "shop/rules/Catalogue.h"

namespace {

// One order a line: id, product, terms. Where the goods are granted, that word follows, with the kingdom and the time;
// an earlier version wrote only the word. Texts are in Base64 behind a colon, so that none is empty.
constexpr const char* GRANTED = "granted";

std::filesystem::path OrderBook() {
    return Files::DataFolder() / "store_orders";
}

std::string Written(const std::string& text) {
    return " :" + online::ToBase64(text);
}

// The colon tells a text from a bare word such as the state. After a failed read the stream stays
// failed, so an id that is no number makes both texts of its line fail too.
std::optional<std::string> ReadText(std::istream& line) {
    std::string word;
    if (!(line >> word) || word[0] != ':') return std::nullopt;
    return online::FromBase64(word.substr(1));
}

// Not from the game's chance: that may be seeded, and a profile travels between devices.
uint64_t NewOrderId() {
    std::random_device device;
    // Two draws of 32 bits, one for each half of the id.
    return uint64_t{device()} << 32 | device();
}

// The packs' own tables name the prices that their offers show.
std::optional<float> DollarsOf(std::string_view productId) {
    using namespace design;
    if (const auto* pack = FirstRow(&promo_land_pack::id_store, productId)) return pack->cost_dolla;
    if (const auto* pack = FirstRow(&promo_exp_offer::id_store, productId)) return pack->dolla_price;
    // The row found below is used without a test for null, so the list of products is asked first.
    if (std::ranges::count(DesignHelper::GetDesignAllIAPStoreIDs(), productId) == 0) return std::nullopt;
    return FirstRow(&iap::id_store, productId)->price;
}

std::string DollarText(float dollars) {
    // Rounded, since a float price may lie a hair beside its cents. 5.05 gives 505 cents, and the
    // remainder 5 needs the extra zero to become "$5.05" and not "$5.5".
    const long cents = std::lround(std::clamp(dollars, 0.0f, 1e6f) * 100);
    return "$" + std::to_string(cents / 100) + (cents % 100 < 10 ? ".0" : ".") + std::to_string(cents % 100);
}

}  // namespace

void StorePurchaseService::Connect() {
    const std::optional<std::string> book = Files::Read(OrderBook());
    // A missing book is a fresh start and may be written. One that exists but cannot be read stays
    // closed, which makes each later payment fail instead of wiping the orders in it.
    isOrderBookOpen_ = book || Files::IsAbsent(OrderBook());
    std::istringstream lines(book.value_or(""));
    for (std::string line; std::getline(lines, line);) ReadOrder(line);
    // Granted orders are not sent by themselves; they wait until someone calls Deliver for them.
    for (const StoreOrder& order : unconfirmed_) Deliver(order.id);
}

void StorePurchaseService::ReadOrder(const std::string& line) {
    std::istringstream words(line);
    GrantedOrder order;
    words >> order.id;
    const std::optional<std::string> product = ReadText(words), terms = ReadText(words);
    if (!product || !terms) {
        Log::Error("store: an order cannot be read: " + line);
        // Kept word for word, so that WriteOrders puts the line back and the order is not lost.
        unreadable_ += line + "\n";
        return;
    }
    order.productId = *product;
    order.terms = *terms;
    std::string state;
    // Whatever does not say that the goods were granted counts as unconfirmed: an order is rather
    // delivered once more than forgotten.
    if (!(words >> state) || state != GRANTED) return unconfirmed_.push_back(order);
    order.kingdom = ReadText(words).value_or("");
    // A line with the bare word has neither kingdom nor time, so its age counts from this start.
    if (!(words >> order.grantedAt)) order.grantedAt = TimeService::UnixNow();
    granted_.push_back(order);
}

void StorePurchaseService::Deliver(uint64_t orderId) {
    // An order with a parcel under way gets no second one, however often this is called.
    if (std::ranges::any_of(onTheWay_, [=](const Parcel& parcel) { return parcel.order.id == orderId; })) return;
    const auto deliver = [&](const auto& orders) {
        const auto order = std::ranges::find(orders, orderId, &StoreOrder::id);
        // Of a granted order only the StoreOrder part travels; kingdom and time stay in the list.
        if (order != orders.end()) onTheWay_.push_back({*order, 0});
    };
    deliver(unconfirmed_);
    deliver(granted_);
}

bool StorePurchaseService::WriteOrders() const {
    std::string book = unreadable_;
    const auto goods = [](const StoreOrder& order) {
        return std::to_string(order.id) + Written(order.productId) + Written(order.terms);
    };
    for (const StoreOrder& order : unconfirmed_) book += goods(order) + "\n";
    for (const GrantedOrder& order : granted_)
        book += goods(order) + " " + GRANTED + Written(order.kingdom) + " " + std::to_string(order.grantedAt) + "\n";
    // The whole book is written anew each time. The test comes first, so that a closed book is not
    // touched.
    return isOrderBookOpen_ && Files::Write(OrderBook(), book);
}

void StorePurchaseService::Update(float) {
    for (Parcel& parcel : onTheWay_) parcel.secondsLeft -= World::UnscaledDelta();
    const auto due = std::ranges::find_if(onTheWay_, [](const Parcel& parcel) { return parcel.secondsLeft <= 0; });
    // One parcel a frame at most. While the tables are borrowed a due parcel stays in the list and
    // goes out at a later frame.
    if (due == onTheWay_.end() || design::BorrowedTables::AreInUse()) return;
    const StoreOrder order = std::move(due->order);
    // Out of the list before anyone is told: a listener may call Deliver for the same order, which
    // would otherwise find this parcel and do nothing, or add to the list and make the iterator
    // invalid.
    onTheWay_.erase(due);
    Delivered(order);
}

std::optional<uint64_t> StorePurchaseService::Purchase(std::string_view productId, std::string terms) {
    // The only refusal without an Answered event: the question already open will bring its own.
    if (asked_) return std::nullopt;
    const StoreOrder order{NewOrderId(), std::string(productId), std::move(terms)};
    const bool isAwaited = std::ranges::count(unconfirmed_, productId, &StoreOrder::productId) > 0;
    if (isAwaited || order.terms.empty() || !DollarsOf(productId)) {
        Answered(order, isAwaited ? StoreAnswer::StillOnItsWay : StoreAnswer::Failed);
        return std::nullopt;
    }
    // Set before the event, because a listener may call Pay or Cancel at once. Then asked_ is
    // empty again on return, so the id comes from the local order.
    asked_ = order;
    Asking(order);
    return order.id;
}

void StorePurchaseService::Pay() {
    if (!asked_) return;
    // Entered first, as WriteOrders writes what the lists hold, and taken out again if that fails.
    // Only an order on the disk counts as paid.
    unconfirmed_.push_back(*asked_);
    if (trouble.fails || !WriteOrders()) {
        unconfirmed_.pop_back();
        return Answer(StoreAnswer::Failed);
    }
    // Without a parcel the order just waits in the book, and Connect sends it at the next start.
    if (!trouble.waitsForRestart) onTheWay_.push_back({*asked_, trouble.delay});
    if (trouble.deliversTwice) onTheWay_.push_back({*asked_, trouble.delay + 1});
    Answer(StoreAnswer::Paid);
}

void StorePurchaseService::Cancel() {
    if (asked_) Answer(StoreAnswer::Cancelled);
}

void StorePurchaseService::Answer(StoreAnswer answer) {
    // Emptied before the event, so that a listener may start the next purchase. Callers make sure
    // that there is an order.
    const StoreOrder order = *std::exchange(asked_, std::nullopt);
    Answered(order, answer);
}

// If this cannot be written down, the order comes once more at the next start.
void StorePurchaseService::Confirm(uint64_t orderId, const std::string& kingdom) {
    if (const auto order = std::ranges::find(unconfirmed_, orderId, &StoreOrder::id); order != unconfirmed_.end()) {
        granted_.push_back({std::move(*order), kingdom, TimeService::UnixNow()});
        unconfirmed_.erase(order);
    } else if (const auto known = std::ranges::find(granted_, orderId, &StoreOrder::id); known != granted_.end()) {
        // Only the kingdom changes; grantedAt keeps the time of the first grant.
        known->kingdom = kingdom;
    } else {
        return;
    }
    WriteOrders();
}

void StorePurchaseService::StrikeOff(uint64_t orderId) {
    const auto isIt = [=](const StoreOrder& order) { return order.id == orderId; };
    // The sum makes sure that both lists are searched. An unknown id leaves the book unwritten.
    if (std::erase_if(unconfirmed_, isIt) + std::erase_if(granted_, isIt) > 0) WriteOrders();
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
    // The gem table's own full price goes before a computed one, provided that it is higher than
    // today's.
    if (percent > 0 && fullPrice > *dollars) return DollarText(fullPrice);  // as it stands a few stalls on
    // $4.99 at 50 percent gives 499 / 50, so "$9.98". At 0 the price comes out unchanged, which
    // PriceText relies on; the limit of 99 keeps the divisor above zero.
    return DollarText(*dollars * 100 / float(100 - std::clamp(percent, 0, 99)));
}
