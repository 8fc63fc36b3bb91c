/*
 * Hands out and takes back the table places by which Refs tell whether their target lives.
 */
#include "engine/core/Ref.h"

#include "engine/core/Object.h"

std::vector<Referable::Place> Referable::places;
const Object* Referable::settingUp = nullptr;
static std::vector<uint32_t> freePlaces;

Referable::Referable() {
    if (freePlaces.empty()) {
        place_ = uint32_t(places.size());
        places.emplace_back();
    } else {
        place_ = freePlaces.back();
        // The place keeps its birth count, so Refs to its former holder still do not match.
        freePlaces.pop_back();
    }
}

Referable::~Referable() {
    // Two on: Refs that were made between EndLife and now are gone as well.
    places[place_].birth += 2;
    places[place_].object = nullptr;
    freePlaces.push_back(place_);
}

void Referable::EndLease() {
    // Skips 0 on overflow, since a Ref with lease 0 ignores leases.
    if (++places[place_].lease == 0) places[place_].lease = 1;
}
void Referable::EndLife() {
    ++places[place_].birth;
}
void Referable::LiveAgain() {
    --places[place_].birth;
}
