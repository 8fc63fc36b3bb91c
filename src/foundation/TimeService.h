// The game's clock. A time stamp counts whole seconds from 1970-01-01 00:00 to what the clock on the player's wall
// shows.
#pragma once

struct TimeService {
    static constexpr int DAY_SECONDS = 86400, HOUR_SECONDS = 3600, MINUTE_SECONDS = 60;

    static int GetCurrentTimeStamp();
    static int GetNextDaysMidnight(int day);       // 0: the last one, 1: the next one
    static int GetTotalSecondsFromNow(int stamp);  // negative: still to come
    static int GetTotalHoursFromNow(int stamp) { return GetTotalSecondsFromNow(stamp) / HOUR_SECONDS; }
};
