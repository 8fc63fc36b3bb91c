#include "engine/core/HandClock.h"

#include "engine/core/World.h"

static int clocks = 0;

HandClock::HandClock(int64_t now) {
    ++clocks;
    Set(now);
}

HandClock::~HandClock() {
    --clocks;
    World::SetNow({});
}

void HandClock::Set(int64_t now) {
    World::SetNow([now, since = World::RealTime()] { return now + int64_t(World::RealTime() - since); });
}

bool HandClock::IsInUse() {
    return clocks > 0;
}
