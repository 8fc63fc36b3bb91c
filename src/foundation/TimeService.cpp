#include "foundation/TimeService.h"

#include <algorithm>
#include <cstdint>
#include <ctime>

#include "engine/core/World.h"

int TimeService::GetCurrentTimeStamp() {
    const std::time_t now = World::Now();
    std::tm wall{};
    localtime_r(&now, &wall);
    return static_cast<int>(now + wall.tm_gmtoff);
}

int TimeService::GetNextDaysMidnight(int day) {
    const int now = GetCurrentTimeStamp();
    return now - now % DAY_SECONDS + day * DAY_SECONDS;
}

int TimeService::GetTotalSecondsFromNow(int stamp) {
    return static_cast<int>(std::clamp<int64_t>(int64_t{GetCurrentTimeStamp()} - stamp, INT32_MIN, INT32_MAX));
}
