#include "battle/net/NumberedLines.h"

constexpr size_t MOST_BYTES = 100'000;  // a dozen seconds of a host, and less than the server takes at once

int NumberedLines::Keep(std::string_view line) {
    keptBytes_ += kept_.emplace_back(line).size();
    for (; keptBytes_ > MOST_BYTES; kept_.pop_front()) keptBytes_ -= kept_.front().size();
    return ++sent_;
}

void NumberedLines::SendAgain(int count, const std::function<void(int, const std::string&)>& send) const {
    const int forgotten = sent_ - int(kept_.size());
    if (count < forgotten) return;
    for (int before = count; before < sent_; ++before) send(before + 1, kept_[size_t(before - forgotten)]);
}

bool NumberedLines::Accept(int number) {
    if (number != received_ + 1) return false;
    received_ = number;
    return true;
}
