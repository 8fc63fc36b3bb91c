/*
 * Writes the battle time as minutes and seconds, dropping fractions: 65.9 becomes "01:05".
 */
#include "battle/client/TimeMananger.h"

static std::string TwoDigits(int number) {
    return (number < 10 ? "0" : "") + std::to_string(number);
}

std::string TimeMananger::GetFullTime() const {
    const int seconds = int(BattleTime);
    return TwoDigits(seconds / 60) + ":" + TwoDigits(seconds % 60);
}
