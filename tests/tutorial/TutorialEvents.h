// The numbers of the tutorial's analytics events, in the order in which they were sent.
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/core/Log.h"

struct TutorialEvents {
    TutorialEvents() { Log::SetEnabled(true); }

    std::vector<int> numbers;
    Log::SinkGuard sink{[this](LogLevel level, std::string_view line) {
        constexpr std::string_view MARK = "AA_TUTORIAL id: STEP value: ";
        EXPECT_NE(level, LogLevel::Error) << line;
        if (const size_t at = line.find(MARK); at != line.npos)
            numbers.push_back(std::stoi(std::string(line.substr(at + MARK.size()))));
    }};
};
