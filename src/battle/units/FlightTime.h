// How long a thrown or shot weapon is in the air: the hit waits for it. Close targets are hit almost at once.
#pragma once

struct FlightTime {
    float nearUpTo, closeUpTo;           // distances
    float fromFar, fromNear, fromClose;  // seconds

    constexpr float Over(float distance) const {
        if (distance > nearUpTo) return fromFar;
        return distance > closeUpTo ? fromNear : fromClose;
    }
};

// Match and views count with the same ones, so that a unit is hit when it is seen to be hit.
struct FLIGHT_TIME {
    static constexpr FlightTime HOLY_LIGHT{1, 0.25f, 0.25f, 0.2f, 0.125f};
    static constexpr FlightTime CURSE{1.75f, 0.1f, 0.5f, 0.2f, 0.1f};
    static constexpr FlightTime HARPOON{1, 0.4f, 0.3f, 0.2f, 0.05f};
    static constexpr FlightTime AXE{1, 0.4f, 0.4f, 0.25f, 0.05f};
    static constexpr FlightTime LIGHTNING{2, 1, 0.3f, 0.2f, 0.1f};
    static constexpr FlightTime FIRE_ARROW{2, 1, 0.5f, 0.2f, 0.1f};
};
