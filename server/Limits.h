// How much a caller may ask of the server. docs/server.md tells them to the operator.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>

namespace server::limits {

constexpr size_t KB = 1024, MB = KB * KB;
constexpr int64_t MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

constexpr size_t MESSAGE_BYTES = MB + KB, PACKET_BYTES = 128 * KB, UNREAD_BYTES = 4 * MB;
constexpr size_t REQUESTS_READ_AHEAD = 16, WAITING_REQUESTS = 256, LISTENERS = 16, ROOMS = 20'000;
// Of an address: Core::Options::crowd multiplies what ends with _OF_ORIGIN. This machine's own has none of them.
constexpr size_t LINES_OF_ORIGIN = 100, HELD_BYTES_OF_ORIGIN = 16 * MB;
constexpr size_t HELD_BYTES = 32 * MB, HELD_BYTES_OF_EACH = 1 * MB;  // of all; of each even when others fill that
constexpr double SECONDS_TO_GREET = 10, SILENT_SECONDS = 60, SILENT_SECONDS_IN_ROOMS = 10, SEAT_KEPT_SECONDS = 60;
constexpr double SECONDS_TO_FINISH = 20;  // a message, when the others of the address wait for that
constexpr int64_t SEAT_HELD_SECONDS = 2;  // for who has found it, to reach its node

constexpr double SECONDS_TO_STAY = 40;           // with an opponent; a game that waits for a mute one has left by then
constexpr double SILENT_SECONDS_OF_PLAYER = 10;  // towards his opponent
constexpr int64_t GOOD_NAMES = 3;                // that a device earns by it, at most

constexpr size_t JSON_DEPTH = 8, CHILDREN = 1000, PLAYER_NAME_BYTES = 96;
constexpr int64_t HIGHEST_SCORE = 10'000'000;  // the last rank
constexpr size_t FILE_BYTES = MB, FILES_OF_USER = 16, REPORT_BYTES = 256 * KB, BUNDLE_BYTES = 3 * MB;
constexpr size_t EVENTS_AT_ONCE = 100, EVENT_TEXT_BYTES = 256, EVENT_BYTES_MORE = 64, SETTING_BYTES = 4 * KB;
constexpr int64_t SESSION_SECONDS = 30 * DAY, SOCIAL_TOKEN_SECONDS = DAY, KEPT_SECONDS = 90 * DAY;
constexpr int64_t EVENTS_KEPT = 5'000'000;  // the newest

// Counted in the store, so on all nodes together.
struct Allowance {
    const char* what;
    int64_t most, seconds;
};
constexpr Allowance GUESSES_FROM_ONE_PLACE{"wrong passwords", 5, 15 * MINUTE};
constexpr Allowance GUESSES_AT_ACCOUNT{"wrong passwords for this account", 100, HOUR};
constexpr Allowance FIRST_GUESSES_AT_ACCOUNT{"first passwords for this account", 1000, HOUR};
constexpr Allowance GUESSES_OF_KNOWN_DEVICE{"wrong passwords on this device", 10, 15 * MINUTE};
constexpr Allowance PASSWORDS_OF_ORIGIN{"passwords", 50, 15 * MINUTE};
constexpr Allowance DEVICES_OF_ORIGIN{"new devices", 200, DAY}, USERS_OF_ORIGIN{"new users", 200, DAY};
// People whom those of an address meet who have not yet stayed with anybody. Who stays costs nothing.
constexpr Allowance MEETINGS_OF_ORIGIN{"meetings", 4, HOUR}, MEETINGS_OF_NEIGHBOURS{"meetings at home", 20, HOUR};
constexpr Allowance NEAR_MISSES{"near misses", 20, HOUR}, GOOD_NAMES_BY_ORIGIN{"good names", 1, HOUR};
constexpr Allowance REPORTS_OF_DEVICE{"reports", 10, DAY}, REPORTS_OF_ORIGIN{"reports from this address", 100, DAY};
constexpr Allowance EVENTS_OF_DEVICE{"events", 5000, HOUR};
// The part of an address's account that all nodes share. What takes the place of something only costs what it adds.
constexpr Allowance KEPT_OF_ORIGIN{"bytes to keep", 50 * MB, DAY},
    EVENT_BYTES_OF_ORIGIN{"bytes of events", 2 * MB, DAY};

// Goes back by so much a second.
struct Rate {
    double aSecond, burst;
};
constexpr double MESSAGE_BYTES_MORE = 512;  // what a message costs besides its bytes
// The account of an address on one node: bytes in, bytes out, seconds that the store and passwords take.
constexpr std::array<Rate, 3> SERVICES{{{1 * MB, 16 * MB}, {1 * MB, 16 * MB}, {0.25, 10}}};
constexpr std::array<Rate, 3> BATTLES{{{1 * MB, 8 * MB}, {1 * MB, 8 * MB}, {0.25, 10}}};
constexpr double MOST_SECONDS_OF_JOB = 0.1;                  // that an address pays for: a store may hang
constexpr Rate PASSWORDS_IN_TURN{10.0 / (15 * MINUTE), 10};  // who has had fewest of late goes first
constexpr Rate VISITS_OF_ORIGIN{20, 200};
// Of a device on one node. A game first looks for a room, then makes one: that is ten searches a minute.
constexpr Rate SEARCHES_OF_DEVICE{20.0 / MINUTE, 20};
constexpr Rate LOG_LINES{2, 50};

class Budget {
public:
    bool Spend(const Rate& rate, double now) {
        if (SpentAt(now, rate) > rate.burst) return false;
        Charge(rate, 1, now);
        return true;
    }
    void Charge(const Rate& rate, double amount, double now) {
        spent_ = SpentAt(now, rate) + amount;
        at_ = now;
    }
    double SpentAt(double now, const Rate& rate) const { return std::max(0.0, spent_ - (now - at_) * rate.aSecond); }

private:
    double spent_ = 0, at_ = 0;
};

}  // namespace server::limits
