// How long a thrown or shot weapon is in the air: the hit waits for it. Close targets are hit almost at once.
#pragma once

struct FlightTime {
    float nearUpTo, closeUpTo;        // distances
    float fromFar, fromNear, fromClose;  // seconds

    constexpr float Over(float distance) const {
        if (distance > nearUpTo) return fromFar;
        return distance > closeUpTo ? fromNear : fromClose;
    }
};

// Match and views count with the same ones, so that a unit is hit when it is seen to be hit.
struct FLIGHT_TIME {
    static constexpr FlightTime HOLY_LIGHT{.nearUpTo = 1, .closeUpTo = 0.25f, .fromFar = 0.25f, .fromNear = 0.2f, .fromClose = 0.125f};
    static constexpr FlightTime CURSE{.nearUpTo = 1.75f, .closeUpTo = 0.1f, .fromFar = 0.5f, .fromNear = 0.2f, .fromClose = 0.1f};
    static constexpr FlightTime HARPOON{.nearUpTo = 1, .closeUpTo = 0.4f, .fromFar = 0.3f, .fromNear = 0.2f, .fromClose = 0.05f};
    static constexpr FlightTime AXE{.nearUpTo = 1, .closeUpTo = 0.4f, .fromFar = 0.4f, .fromNear = 0.25f, .fromClose = 0.05f};
    static constexpr FlightTime LIGHTNING{.nearUpTo = 2, .closeUpTo = 1, .fromFar = 0.3f, .fromNear = 0.2f, .fromClose = 0.1f};
    static constexpr FlightTime FIRE_ARROW{.nearUpTo = 2, .closeUpTo = 1, .fromFar = 0.5f, .fromNear = 0.2f, .fromClose = 0.1f};
};
