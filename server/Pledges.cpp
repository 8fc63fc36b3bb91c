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

bool Give(Store& store, const Caller& caller, int64_t crowd, int64_t now) {
    if (caller.origin.empty()) return true;
    Store::Trust trust = Locked(store, caller.device);
    const auto& [what, most, seconds] = limits::MEETINGS_OF_ORIGIN;
    if (trust.goodNames > 0) {
        --trust.goodNames;
        trust.pledge = OWN_NAME;
    } else {
        trust.pledge = what + (": " + caller.origin);
        if (store.Use(trust.pledge, 1, seconds, now) > most * crowd) GiveBack(store, trust, now);
    }
    store.SetTrust(caller.device, trust);
    return !trust.pledge.empty();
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
