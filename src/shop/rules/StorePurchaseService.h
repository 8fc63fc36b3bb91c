// Our store. It charges nothing, and otherwise behaves like those that do: it asks the player, writes the order down,
// and delivers it, also after a restart, until the game confirms that the goods are on the disk. From then on the order
// waits in the same book until the game strikes it off: the kingdom that has the goods may still be given up for
// another.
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
    std::string terms;  // what the game promised (OrderTerms.h); the store only keeps it
};

// Its goods are on this device's disk.
struct GrantedOrder : StoreOrder {
    std::string kingdom;    // the account of the kingdom that has them; empty: one without
    int64_t grantedAt = 0;  // Unix time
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

    // One at a time, and never without a promise. Returns the order's id; none: the player is not asked.
    std::optional<uint64_t> Purchase(std::string_view productId, std::string terms);
    void Pay();
    void Cancel();
    void Deliver(uint64_t orderId);  // once more
    // Moves the order to the granted ones, or notes that another kingdom has its goods now.
    void Confirm(uint64_t orderId, const std::string& kingdom);
    void StrikeOff(uint64_t orderId);
    bool IsAsking() const { return asked_.has_value(); }
    const std::vector<StoreOrder>& Unconfirmed() const { return unconfirmed_; }
    const std::vector<GrantedOrder>& Granted() const { return granted_; }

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
    void ReadOrder(const std::string& line);
    bool WriteOrders() const;

    std::optional<StoreOrder> asked_;
    std::vector<StoreOrder> unconfirmed_;
    std::vector<GrantedOrder> granted_;
    std::string unreadable_;  // lines of the book, which stay in it
    std::vector<Parcel> onTheWay_;
    bool isOrderBookOpen_ = false;  // false: it could not be read, and must not be overwritten
};
