/*
 * Takes a pledge from a device before it meets somebody, and gives it back once that is due. Give
 * notes the room beside the pledge; Return and Excuse act only while that room is still the noted
 * one, so a late call for an earlier room changes nothing. Trust is read under the device's lock
 * and written back with SetTrust.
 */
#include "server/Pledges.h"

namespace server::pledges {

constexpr std::string_view OWN_NAME = "own";

static Store::Trust Locked(Store& store, const std::string& device) {
    store.Lock("pledge of " + device);
    return store.TrustIn(device);
}

// Changes only the trust in memory, so the caller must still write it. An empty pledge has nothing
// to give back.
static void GiveBack(Store& store, Store::Trust& trust, int64_t now) {
    trust.room.clear();
    const std::string pledge = std::exchange(trust.pledge, "");
    if (pledge == OWN_NAME)
        ++trust.goodNames;
    else if (!pledge.empty())
        store.Use(pledge, -1, limits::MEETINGS_OF_ORIGIN.seconds, now);
}

void Give(Store& store, const Caller& caller, int64_t crowd, int64_t now, const Find& find) {
    if (caller.origin.empty()) return void(find(Circle::Everybody));
    Store::Trust trust = Locked(store, caller.device);
    // The use is booked first and judged after: with 2 allowed and a crowd of 3, a count of 7 is
    // over 6 and is taken back.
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
    trust.room = find(circle);
    if (trust.room.empty()) GiveBack(store, trust, now);
    store.SetTrust(caller.device, trust);
}

void Return(Store& store, const std::string& device, const std::string& room, int64_t now) {
    Store::Trust trust = Locked(store, device);
    if (trust.room != room) return;
    GiveBack(store, trust, now);
    store.SetTrust(device, trust);
}

void Excuse(Store& store, const std::string& device, const std::string& room, int64_t crowd, int64_t now) {
    const Store::Trust trust = Locked(store, device);
    if (trust.room != room) return;
    // Pledges from one address allowance share a count of near misses; a good name is counted by
    // its device.
    const std::string& who = trust.pledge == OWN_NAME ? device : trust.pledge;
    const auto& [what, most, seconds] = limits::NEAR_MISSES;
    if (store.Use(what + (" of " + who), 1, seconds, now) <= most * crowd) Return(store, device, room, now);
}

void Praise(Store& store, const Caller& caller, const std::string& by, int64_t crowd, int64_t now) {
    Store::Trust trust = Locked(store, caller.device);
    const auto& [what, most, seconds] = limits::GOOD_NAMES_BY_ORIGIN;
    // The full purse is checked first, so that no praise is used up for nothing.
    if (trust.goodNames >= limits::GOOD_NAMES ||
        store.Use(what + (": " + caller.origin + " by " + by), 1, seconds, now) > most * crowd)
        return;
    ++trust.goodNames;
    store.SetTrust(caller.device, trust);
}

}  // namespace server::pledges
