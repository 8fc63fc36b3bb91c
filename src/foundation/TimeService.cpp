/*
 * Works out the time from the last server answer plus the seconds the machine has run since, or
 * from the device's clock when there is no answer. Initialize, Update and the return from a pause
 * ask through GetServerTime; the reply goes to TakeAnswer, which stores time and uptime as a pair,
 * or to Fail. UnixNow reads that pair, ConvertTimeStamp shifts the result to local time, and the
 * day, duration and calendar functions calculate with such stamps. Static functions reach the
 * shared state through Instance, and UnixNow uses the device's clock without it.
 */
#include "foundation/TimeService.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <ctime>

#include "engine/core/Device.h"
#include "engine/core/Log.h"
#include "engine/core/Settings.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "foundation/LocalizeService.h"
#include "online/link/Link.h"

REGISTER_COMPONENT(TimeService);

namespace {

constexpr const char* UrlTimeServer = "/getservertimeweb";
constexpr float SECONDS_TO_FIRST_ANSWER = 5;         // between two questions
constexpr int EARLIEST_SERVER_TIME = 1'767'225'600;  // 2026 began, and there was no game yet

// A stamp cannot hold every date that a device can be set to. One beyond the years 2026 to 2036 is read as a date of
// these, at the same time of the same weekday, and runs on from there: a wrong clock like any other. What lies before
// them becomes a day of the first year: where a machine begins in 1970 until it is told the time, no years have passed.
int64_t WithinOurYears(int64_t unixTime) {
    constexpr int64_t WEEK = int64_t{7} * TimeService::DAY_SECONDS;
    // 574 weeks are 4018 days, exactly the eleven years with their three leap days; 52 weeks stay
    // inside the first year.
    const int64_t length = (unixTime < EARLIEST_SERVER_TIME ? 52 : 574) * WEEK;
    const int64_t seconds = (unixTime - EARLIEST_SERVER_TIME) % length;
    // The remainder is negative for earlier times: one second before the start gives -1 and lands
    // on the last second of the 52 weeks.
    return EARLIEST_SERVER_TIME + (seconds < 0 ? seconds + length : seconds);
}

int AsStamp(int64_t seconds) {
    return static_cast<int>(std::clamp<int64_t>(seconds, INT32_MIN, INT32_MAX));
}

int64_t SecondsSince(int stamp) {
    // Subtracted in 64 bits, as two stamps far apart would overflow an int.
    return int64_t{TimeService::GetCurrentTimeStamp()} - stamp;
}

struct Duration {
    int hours, minutes, seconds;
    explicit Duration(int total) : hours(total / 3600), minutes(total % 3600 / 60), seconds(total % 60) {}
};

template <class... Numbers>
std::string Printed(const char* form, Numbers... numbers) {
    char text[48];
    std::snprintf(text, sizeof text, form, numbers...);
    return text;
}

}  // namespace

void TimeService::Describe(Fields& f) {
    f("TimeResyncServer", TimeResyncServer);
}

void TimeService::Initialize() {
    TIME_STAMP_SERVER = -1;
    SingleService::Initialize();
    GetServerTime();
}

void TimeService::Update(float) {
    // A TimeResyncServer of 0 stops only the repeats after an answer; until the first one the
    // fixed pause applies.
    const float pause = HasServerTime() ? TimeResyncServer : SECONDS_TO_FIRST_ANSWER;
    if (isInitDone && pause > 0 && World::RealTime() - askedAt_ >= pause) GetServerTime();
}

void TimeService::Paused(bool paused) {
    if (!paused && isInitDone) GetServerTime();
}

void TimeService::GetServerTime() {
    if (!Instance || Instance->isAsking_) return;
    // Noted before the exits below, so a failed attempt also waits out the pause instead of being
    // repeated every frame.
    Instance->askedAt_ = World::RealTime();
    if (Settings::Int(CHEAT_KEY) == 1) return void(Instance->hasOutcome_ = true);
    online::Link* const link = online::Link::Current;
    if (link == nullptr || !link->MayBeReachable()) return Instance->Fail("[GetServerTime] not network");
    Instance->isAsking_ = true;
    link->Get(UrlTimeServer, [](const online::HttpAnswer& answer) {
        Instance->isAsking_ = false;
        answer.Ok() ? Instance->TakeAnswer(answer.body) : Instance->Fail("Getservertime Error:" + answer.message);
    });
}

// Told once, however long it lasts.
void TimeService::Fail(const std::string& why) {
    hasOutcome_ = true;
    if (!std::exchange(hasFailed_, true)) Log::Warning(why);
}

static bool ServerReadsOurClock() {
    return online::Link::Current != nullptr && online::Link::Current->readsOurClock;
}

void TimeService::TakeAnswer(std::string_view body) {
    hasOutcome_ = true;
    const std::optional<int> time = Text::ToInt(body);
    // A refused answer leaves the previous server time in force.
    if (!time || (*time < EARLIEST_SERVER_TIME && !ServerReadsOurClock()))
        return Log::Error("Getservertime Parse Error: the answer is no time");
    // The setting may have been switched on while the question was under way; the answer must not
    // bring the server's time back.
    if (Settings::Int(CHEAT_KEY) == 1) return;
    TIME_STAMP_SERVER = *time;
    TIME_SERVER_SINCE_STARTUP = Device::Get().SecondsSinceBoot();
    hasFailed_ = false;
    Log::Info("ServerTime : " + std::to_string(*time) + " local:" + std::to_string(GetCurrentTimeStamp()));
}

bool TimeService::IsAwaitingServer() {
    return Instance && !Instance->hasOutcome_ && !ServerReadsOurClock();
}

void TimeService::UseDeviceClock(bool isOnly) {
    Settings::Set(CHEAT_KEY, int(isOnly));
    if (!isOnly) return GetServerTime();
    if (!Instance) return;
    Instance->TIME_STAMP_SERVER = -1;
    Instance->TIME_SERVER_SINCE_STARTUP = -1;
}

int64_t TimeService::UnixNow() {
    if (!HasServerTime() || ServerReadsOurClock()) return DeviceNow();
    // An answer of 1800000000 that came at uptime 100.0 reads 1800000031 at uptime 130.2, since a
    // begun second counts as whole.
    return WithinOurYears(Instance->TIME_STAMP_SERVER +
                          int64_t(std::ceil(Device::Get().SecondsSinceBoot() - Instance->TIME_SERVER_SINCE_STARTUP)));
}
int64_t TimeService::DeviceNow() {
    return WithinOurYears(World::Now());
}

int TimeService::ConvertTimeStamp(int64_t unixTime) {
    const std::time_t time = unixTime;
    std::tm wall{};
    localtime_r(&time, &wall);
    // The offset is the one in force at that moment, daylight saving included: two hours east adds
    // 7200.
    return AsStamp(unixTime + wall.tm_gmtoff);
}

int TimeService::GetCurrentTimeStamp() {
    return ConvertTimeStamp(UnixNow());
}
int TimeService::GetDeviceTimeStamp() {
    return ConvertTimeStamp(DeviceNow());
}

int TimeService::GetNextDaysMidnight(int day) {
    const int now = GetCurrentTimeStamp();
    // At stamp 200000 the day is 27200 seconds old, so day 0 gives 172800 and day 1 gives 259200.
    return AddDays(now - now % DAY_SECONDS, day);
}

int TimeService::GetTotalSecondsFromNow(int stamp) {
    // A float holds every whole second only up to 16777216, about 194 days; beyond that the result
    // can be rounded.
    return AsStamp(std::llround(static_cast<float>(SecondsSince(stamp))));
}
int TimeService::GetTotalMinutesFromNow(int stamp) {
    // Division drops the rest towards zero, so a stamp 59 seconds ahead gives 0, not -1.
    return AsStamp(SecondsSince(stamp) / MINUTE_SECONDS);
}
int TimeService::GetTotalHoursFromNow(int stamp) {
    return AsStamp(SecondsSince(stamp) / HOUR_SECONDS);
}
int TimeService::GetTotalDaysFromNow(int stamp) {
    return AsStamp(SecondsSince(stamp) / DAY_SECONDS);
}

int TimeService::GetTotalDay(int stamp) {
    const int64_t seconds = int64_t{CurrentUnixMidNightTimeStamp()} - stamp;
    // A stamp later than the last midnight gives 0.
    if (seconds <= 0) return seconds == 0;
    return static_cast<int>(std::ceil(static_cast<float>(seconds) / DAY_SECONDS));
}

int TimeService::AddSeconds(int stamp, int64_t seconds) {
    return AsStamp(stamp + seconds);
}

DateTime TimeService::ToDateTime(int stamp) {
    const std::time_t time = stamp;
    std::tm wall{};
    gmtime_r(&time, &wall);  // a stamp has its zone in it already
    return {wall.tm_year + 1900, wall.tm_mon + 1, wall.tm_mday, wall.tm_hour, wall.tm_min, wall.tm_sec, wall.tm_wday};
}

DateTime TimeService::GetTimeInDay(int day, int secondsInDay) {
    return ToDateTime(AddSeconds(GetNextDaysMidnight(day), secondsInDay));
}

std::string TimeService::TimeDurationToString(int seconds) {
    const Duration time(seconds);
    if (seconds < HOUR_SECONDS) return Printed("%02d : %02d", time.minutes, time.seconds);
    return Printed("%02d:%02d:%02d", time.hours, time.minutes, time.seconds);
}

std::string TimeService::TimeDurationToStringDay(int seconds) {
    if (seconds < DAY_SECONDS) return TimeDurationToString(seconds % DAY_SECONDS);
    // 97449 seconds are 1 day and 11049 seconds, the latter printed as 03:04:09.
    const int days = seconds / DAY_SECONDS;
    const Duration rest(seconds % DAY_SECONDS);
    return Text::Fill(LocalizeService::Instance->GetText(days == 1 ? "time_one_day_and" : "time_days_and"),
                      {std::to_string(days), Printed("%02d:%02d:%02d", rest.hours, rest.minutes, rest.seconds)});
}

std::string TimeService::HoursDurationToString(int seconds) {
    const Duration time(seconds);
    const auto twoDigits = [](int number) { return Printed("%02d", number); };
    const std::string hours = time.hours ? twoDigits(time.hours) : "0";
    // Once there are hours, zero minutes take two digits: 3609 seconds fill in 01, 00 and 09.
    const std::string minutes = time.hours || time.minutes ? twoDigits(time.minutes) : "0";
    return Text::Fill(LocalizeService::Instance->GetText("time_hours_minutes_seconds"),
                      {hours, minutes, twoDigits(time.seconds)});
}
