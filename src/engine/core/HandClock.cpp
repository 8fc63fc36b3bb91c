/*
 * Gives World a clock that starts at a chosen time and runs on with RealTime, until the HandClock
 * ends.
 */
#include "engine/core/HandClock.h"

#include "engine/core/World.h"

HandClock::HandClock(int64_t now) {
    Set(now);
}

HandClock::~HandClock() {
    World::SetNow({});
    setBy = 0;
}

void HandClock::Set(int64_t now) {
    World::SetNow([now, since = World::RealTime()] { return now + int64_t(World::RealTime() - since); });
}

void HandClock::SetWallOnly(int64_t now) {
    setBy += now - World::Now();
    Set(now);
}
