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
