#include "profile/SaveHistory.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <random>
#include <sstream>
#include <utility>

#include "engine/core/Device.h"
#include "foundation/TimeService.h"
#include "profile/PlayerData.h"

ClockReading ClockReading::Now() {
    ::tzset();  // else the system's zone is read once in a run
    const int64_t now = TimeService::UnixNow();
    return {.unixTime = now,
            .zone = TimeService::ConvertTimeStamp(now) - now,
            .sinceBoot = int64_t(Device::Get().SecondsSinceBoot()),
            .boot = Device::Get().BootId(),
            .onDevice = TimeService::DeviceNow(),
            .isOfServer = TimeService::HasServerTime()};
}

bool ClockReading::IsPossible() const {
    constexpr int64_t LONGEST = int64_t{1} << 40;
    return std::abs(unixTime) < LONGEST && std::abs(sinceBoot) < LONGEST && std::abs(onDevice) < LONGEST &&
           std::abs(zone) <= TimeService::DAY_SECONDS;
}

bool ClockReading::IsOfSameBoot(const ClockReading& earlier) const {
    return boot == earlier.boot && sinceBoot > earlier.sinceBoot - TimeService::MINUTE_SECONDS;
}

int64_t ClockReading::JumpSince(const ClockReading& earlier) const {
    const int64_t moved = unixTime - earlier.unixTime, travelled = zone - earlier.zone;
    if (IsOfSameBoot(earlier)) return moved - (sinceBoot - earlier.sinceBoot) + travelled;
    const int64_t passed = isOfServer && earlier.isOfServer ? moved : onDevice - earlier.onDevice;
    return moved - std::max<int64_t>(0, passed) + travelled;
}

SaveHistory& SaveHistory::OfProfile() {
    static SaveHistory history;
    return history;
}

void SaveHistory::MarkForCloud(const std::string& userId) {
    account = userId;
    const uint64_t device = std::hash<std::string>()(PlayerData::GetDeviceId());
    if (run_ == 0) run_ = device << 32 | std::random_device()();
}

void SaveHistory::NoteSave(const userdata::SavedPlayerData& player) {
    if (clocks.IsNone()) clocks = ClockReading::Now();
    lastSave = clocks.unixTime;
    if (std::exchange(hasGain_, false)) {
        lastGain = player.totalplayedtimeticks();
        playedBefore = lastSave;
    }
    if (run_ == 0) return;
    if (marks_.empty() || marks_.back().run != run_) marks_.push_back({run_, 0});
    marks_.back().playedTicks = player.totalplayedtimeticks();
    if (marks_.size() <= MARKS_KEPT) return;
    // A device that has rested for months still finds its own last mark. Fresh ones stay: a copy may end with them.
    const auto isLastOfDevice = [&](const Mark& mark) {
        const auto isOfSame = [&](const Mark& other) { return other.run >> 32 == mark.run >> 32; };
        return &*std::find_if(marks_.rbegin(), marks_.rend(), isOfSame) == &mark;
    };
    const auto fresh = marks_.begin() + MARKS_KEPT / 2;
    const auto needless = std::find_if_not(marks_.begin(), fresh, isLastOfDevice);
    marks_.erase(needless == fresh ? marks_.begin() : needless);
}

bool SaveHistory::HasGrownOutOf(const SaveHistory& copy) const {
    return !copy.marks_.empty() && std::ranges::any_of(marks_, [&](const Mark& mark) {
        return mark.run == copy.marks_.back().run && mark.playedTicks >= copy.marks_.back().playedTicks;
    });
}

std::optional<int64_t> SaveHistory::TicksUnknownTo(const SaveHistory& other, int64_t playedTicks) const {
    for (auto mark = marks_.rbegin(); mark != marks_.rend(); ++mark)
        if (const auto seen = std::ranges::find(other.marks_, mark->run, &Mark::run); seen != other.marks_.end())
            return std::max<int64_t>(0, playedTicks - std::min(mark->playedTicks, seen->playedTicks));
    return std::nullopt;
}

std::string SaveHistory::ToText() const {
    std::string text = std::to_string(lastSave) + " " + std::to_string(clocks.zone);
    for (const Mark& mark : marks_) text += " " + std::to_string(mark.run) + " " + std::to_string(mark.playedTicks);
    if (!account.empty()) text += " @" + account;
    return lastGain > 0 ? text + " *" + std::to_string(lastGain) : text;
}

// Earlier versions read as far as the account.
std::string SaveHistory::ToFile() const {
    if (clocks.boot.empty()) return ToText();
    std::ostringstream file;
    file << ToText() << " #" << clocks.unixTime << " " << clocks.sinceBoot << " " << clocks.boot << " "
         << clocks.onDevice << " " << clocks.isOfServer;
    return file.str();
}

SaveHistory SaveHistory::FromText(std::string_view text) {
    SaveHistory history;
    std::istringstream words{std::string(text)};
    words >> history.lastSave >> history.clocks.zone;
    history.playedBefore = history.lastSave;
    history.clocks.unixTime = history.clocks.onDevice = history.lastSave;
    history.clocks.isOfServer = true;  // a copy comes from there, and its device had another clock
    for (Mark mark{}; words >> mark.run >> mark.playedTicks;) history.marks_.push_back(mark);
    words.clear();
    if (words >> std::ws && words.peek() == '@') words.ignore() >> history.account;
    if (words >> std::ws && words.peek() == '*') words.ignore() >> history.lastGain;
    if (words >> std::ws && words.get() == '#')
        words >> history.clocks.unixTime >> history.clocks.sinceBoot >> history.clocks.boot >>
            history.clocks.onDevice >> history.clocks.isOfServer;
    if (!history.clocks.IsPossible()) history.clocks = {};
    return history;
}
