#include "profile/SaveHistory.h"

#include <algorithm>
#include <random>
#include <sstream>

#include "foundation/TimeService.h"

SaveHistory& SaveHistory::OfProfile() {
    static SaveHistory history;
    return history;
}

void SaveHistory::MarkForCloud(const std::string& userId) {
    account = userId;
    std::random_device chance;
    if (run_ == 0) run_ = uint64_t{chance()} << 32 | chance();
}

void SaveHistory::NoteSave(const userdata::SavedPlayerData& player) {
    lastSave = TimeService::UnixNow();
    zone = TimeService::ConvertTimeStamp(lastSave) - lastSave;
    if (run_ == 0) return;
    if (marks_.empty() || marks_.back().run != run_) marks_.push_back({run_, 0});
    marks_.back().playedTicks = player.totalplayedtimeticks();
    if (marks_.size() > MARKS_KEPT) marks_.erase(marks_.begin());
}

bool SaveHistory::HasGrownOutOf(const SaveHistory& copy) const {
    return !copy.marks_.empty() && std::ranges::any_of(marks_, [&](const Mark& mark) {
        return mark.run == copy.marks_.back().run && mark.playedTicks >= copy.marks_.back().playedTicks;
    });
}

std::string SaveHistory::ToText() const {
    std::string text = std::to_string(lastSave) + " " + std::to_string(zone);
    for (const Mark& mark : marks_) text += " " + std::to_string(mark.run) + " " + std::to_string(mark.playedTicks);
    return account.empty() ? text : text + " @" + account;
}

SaveHistory SaveHistory::FromText(std::string_view text) {
    SaveHistory history;
    std::istringstream words{std::string(text)};
    words >> history.lastSave >> history.zone;
    for (Mark mark{}; words >> mark.run >> mark.playedTicks;) history.marks_.push_back(mark);
    words.clear();
    if (words >> std::ws && words.get() == '@') words >> history.account;
    return history;
}
