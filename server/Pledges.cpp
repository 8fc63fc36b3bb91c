#include "server/Pledges.h"

namespace server::pledges {

constexpr std::string_view OWN_NAME = "own";

static Store::Trust Locked(Store& store, const std::string& device) {
    store.Lock("pledge of " + device);
    return store.TrustIn(device);
}

static void GiveBack(Store& store, Store::Trust& trust, int64_t now) {
    const std::string pledge = std::exchange(trust.pledge, "");
    if (pledge == OWN_NAME)
        ++trust.goodNames;
    else if (!pledge.empty())
        store.Use(pledge, -1, limits::MEETINGS_OF_ORIGIN.seconds, now);
}

Circle Give(Store& store, const Caller& caller, int64_t crowd, int64_t now) {
    if (caller.origin.empty()) return Circle::Everybody;
    Store::Trust trust = Locked(store, caller.device);
    const auto givesFrom = [&](const limits::Allowance& allowance) {
        trust.pledge = allowance.what + (": " + caller.origin);
        if (store.Use(trust.pledge, 1, allowance.seconds, now) <= allowance.most * crowd) return true;
        GiveBack(store, trust, now);
        return false;
    };
    Circle circle = Circle::Everybody;
    if (trust.goodNames > 0) {
        --trust.goodNames;
        trust.pledge = OWN_NAME;
    } else if (!givesFrom(limits::MEETINGS_OF_ORIGIN)) {
        circle = givesFrom(limits::MEETINGS_OF_NEIGHBOURS) ? Circle::Neighbours : Circle::Alike;
    }
    store.SetTrust(caller.device, trust);
    return circle;
}

void Return(Store& store, const std::string& device, int64_t now) {
    Store::Trust trust = Locked(store, device);
    if (trust.pledge.empty()) return;
    GiveBack(store, trust, now);
    store.SetTrust(device, trust);
}

void Redeem(Store& store, const std::string& device, int64_t now) {
    Store::Trust trust = Locked(store, device);
    GiveBack(store, trust, now);
    trust.goodNames = std::min(trust.goodNames + 1, limits::GOOD_NAMES);
    store.SetTrust(device, trust);
}

}  // namespace server::pledges
