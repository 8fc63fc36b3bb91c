// The game's clock. A time stamp counts whole seconds from 1970-01-01 00:00 to what the clock on the player's wall
// shows. The server says what time it is, and the machine counts on from there, asleep or awake. Until the server has
// spoken, and where there is none, the device's clock is read; what changes then is put right by profile/StoredTimes.h.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/GameService.h"

// A date and a time of day, as a wall shows them.
struct DateTime {
    int year, month, day;  // month and day from 1
    int hour, minute, second;
    int weekday;  // 0: Sunday
};

class TimeService : public SingleService<TimeService> {
public:
    static constexpr int DAY_SECONDS = 86400, HOUR_SECONDS = 3600, MINUTE_SECONDS = 60;
    static constexpr const char* CHEAT_KEY = "CHEAT_LOCAL_TIME";  // stored setting, 1: the server is not asked

    float TimeResyncServer = 180;  // seconds until the server is asked again; 0: never

    static int GetCurrentTimeStamp();
    static int GetCurrentTimeStampUTC() { return GetCurrentTimeStamp(); }  // the wall's time, too
    static int64_t UnixNow();                                              // Greenwich, not the wall
    static int64_t DeviceNow();                                            // whatever the server says
    static int GetDeviceTimeStamp();                                       // the same on the wall
    static int CurrentUnixMidNightTimeStamp() { return GetNextDaysMidnight(0); }
    static int GetNextDaysMidnight(int day);  // 0: the last one, 1: the next one
    static int NextHoursFromNow(int hours) { return AddHours(GetCurrentTimeStamp(), hours); }

    // Since the stamp. Negative: still to come.
    static int GetTotalSecondsFromNow(int stamp);  // exact within half a year
    static int GetTotalMinutesFromNow(int stamp);
    static int GetTotalHoursFromNow(int stamp);
    static int GetTotalDaysFromNow(int stamp);
    static int GetTotalDay(int stamp);  // begun days from the stamp to the last midnight; that midnight itself: 1

    static int AddSeconds(int stamp, int64_t seconds);  // ends at the limits of a stamp
    static int AddMinutes(int stamp, int minutes) { return AddSeconds(stamp, int64_t{minutes} * MINUTE_SECONDS); }
    static int AddHours(int stamp, int hours) { return AddSeconds(stamp, int64_t{hours} * HOUR_SECONDS); }
    static int AddDays(int stamp, int days) { return AddSeconds(stamp, int64_t{days} * DAY_SECONDS); }

    static DateTime ToDateTime(int stamp);
    static DateTime GetTimeInDay(int day, int secondsInDay);  // day 0 is today
    static int ConvertTimeStamp(int64_t unixTime);            // a time of the server as a stamp

    static std::string TimeDurationToString(int seconds);     // "04 : 09", "27:04:09"
    static std::string TimeDurationToStringDay(int seconds);  // "04 : 09", "1 day 03:04:09"
    static std::string HoursDurationToString(int seconds);    // "0h 0m 09s", "0h 04m 09s", "03h 04m 09s"

    static bool HasServerTime() { return Instance && Instance->TIME_STAMP_SERVER > 0; }
    // From the first frame until the first answer, or the first failure: what the device says may be a clock that was
    // set forward, so nothing new begins. Who plays alone waits for nobody.
    static bool IsAwaitingServer();
    static void GetServerTime();              // asks, unless a question is under way
    static void UseDeviceClock(bool isOnly);  // also in the runs to come

    void Describe(Fields& f) override;
    void Initialize() override;
    void Update(float dt) override;
    void Paused(bool paused) override;

private:
    void TakeAnswer(std::string_view body);
    void Fail(const std::string& why);

    int64_t TIME_STAMP_SERVER = -1;         // Unix time of the last answer
    double TIME_SERVER_SINCE_STARTUP = -1;  // seconds since the machine's start at which it came
    double askedAt_ = 0;                    // real time
    bool isAsking_ = false, hasOutcome_ = false, hasFailed_ = false;
};
