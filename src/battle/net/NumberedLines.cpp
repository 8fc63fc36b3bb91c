#include "battle/net/NumberedLines.h"

#include <algorithm>

constexpr size_t MOST_BYTES = 500'000;  // a dozen seconds of a host, and less than the server takes at once
constexpr float MOST_AGAIN = 900, AGAIN_A_SECOND = 60;  // lines

int NumberedLines::Keep(std::string_view line) {
    keptBytes_ += kept_.emplace_back(line).size();
    for (; keptBytes_ > MOST_BYTES; kept_.pop_front()) keptBytes_ -= kept_.front().size();
    return ++sent_;
}

void NumberedLines::SendAgain(int count, const std::function<void(int, const std::string&)>& send) {
    const int forgotten = sent_ - int(kept_.size());
    const float lost = float(sent_) - float(count);
    if (count < forgotten || sentAgain_ + lost > MOST_AGAIN) return;
    sentAgain_ += std::max(lost, 0.0f);
    for (int before = count; before < sent_; ++before) send(before + 1, kept_[size_t(before - forgotten)]);
}

void NumberedLines::Update(float dt) {
    sentAgain_ = std::max(sentAgain_ - dt * AGAIN_A_SECOND, 0.0f);
}

bool NumberedLines::Accept(int number) {
    if (number != received_ + 1) return false;
    received_ = number;
    return true;
}
