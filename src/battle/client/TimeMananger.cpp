#include "battle/client/TimeMananger.h"

std::string TimeMananger::GetFullTime() const {
    const int seconds = int(BattleTime);
    std::string text = std::to_string(seconds / 60) + ":00";
    if (seconds < 600) text.insert(0, "0");
    text[text.size() - 2] = char('0' + seconds % 60 / 10);
    text[text.size() - 1] = char('0' + seconds % 10);
    return text;
}
