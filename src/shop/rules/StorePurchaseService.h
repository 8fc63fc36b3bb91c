// Our store. It charges nothing, and otherwise behaves like those that do: it asks the player, writes the order down,
// and delivers it, also after a restart, until the game confirms that the goods are safe on the disk. An order whose
// goods only this device has stays in the book beyond that: the profile may still be given up for an account's.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Object.h"

struct StoreOrder {
    uint64_t id = 0;
    std::string productId;
    std::string terms;  // what the game promised beyond the product; the store only keeps it
};

enum class StoreAnswer {
    Paid,
    Cancelled,
    Failed,         // nothing was charged
    StillOnItsWay,  // an earlier order of this product has not arrived yet
};

class StorePurchaseService : public Component {
public:
    // What stores do to games, for trying it out.
    struct Trouble {
        bool fails = false;
        float delay = 0;  // seconds from payment to delivery
        bool deliversTwice = false;
        bool waitsForRestart = false;
    } trouble;

    Event<const StoreOrder&> Asking;  // for the sheet, which answers with Pay or Cancel
    Event<const StoreOrder&, StoreAnswer> Answered;
    Event<const StoreOrder&> Delivered;

    void Connect();  // what an earlier run left unconfirmed is delivered again
    void Update(float dt) override;

    // One at a time. Returns the order's id; none: the player is not asked.
    std::optional<uint64_t> Purchase(std::string_view productId, std::string terms = {});
    void Pay();
    void Cancel();
    enum class Goods { Safe, OnlyOnThisDevice };
    void Confirm(uint64_t orderId, Goods goods = Goods::Safe);
    void DeliverAgain();  // all that the book holds
    bool IsAsking() const { return asked_.has_value(); }
    const std::vector<StoreOrder>& Unconfirmed() const { return unconfirmed_; }
    const std::vector<StoreOrder>& OnlyOnThisDevice() const { return onlyOnThisDevice_; }

    // Empty, and 0, for what the store does not sell.
    static std::string PriceText(std::string_view productId);  // "$4.99"
    static int WholePrice(std::string_view productId);         // rounded up
    static std::string PriceTextBeforeDiscount(std::string_view productId, int percent);

private:
    struct Parcel {
        StoreOrder order;
        float secondsLeft;
    };

    void Answer(StoreAnswer answer);
    bool WriteOrders() const;

    std::optional<StoreOrder> asked_;
    std::vector<StoreOrder> unconfirmed_, onlyOnThisDevice_;
    std::string unreadable_;  // lines of the book, which stay in it
    std::vector<Parcel> onTheWay_;
    bool isOrderBookOpen_ = false;  // false: it could not be read, and must not be overwritten
};
