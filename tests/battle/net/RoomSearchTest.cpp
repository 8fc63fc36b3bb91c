#include "battle/net/RoomSearch.h"

#include <gtest/gtest.h>

#include "battle/net/NumberedLines.h"

TEST(RoomSearch, TheFilterFollowsLevelOrTrophiesOnceThereAreRoomsEnough) {
    const RemoteConfigController::FindMatchInfos rules{.findFollowLevelPercent = 50,
                                                       .max_level_offset = 3,
                                                       .max_trophy_offset = 100,
                                                       .room_count_enable_matching_condition = 10};
    EXPECT_EQ(RoomSearch::Filter(rules, {12, 640}, 10, 50), "C0 <= 15 AND C0 >= 9");
    EXPECT_EQ(RoomSearch::Filter(rules, {12, 640}, 10, 51), "C1 <= 740 AND C1 >= 540");
    EXPECT_EQ(RoomSearch::Filter(rules, {12, 640}, 9, 50), "");
}

TEST(RoomSearch, ACountryIsRestrictedByAWholeItemOfTheList) {
    EXPECT_TRUE(RoomSearch::IsCountryRestricted("VN", "us,vn"));
    for (const auto& [country, list] : {std::pair("VN", ""), {"", "us,,vn"}, {"VN", "us, vn"}, {"V", "us,vn"}})
        EXPECT_FALSE(RoomSearch::IsCountryRestricted(country, list)) << country << " " << list;
}

TEST(NumberedLines, WhatWasLostComesAgainOnceAndInOrder) {
    NumberedLines sender, receiver;
    std::string heard;
    const auto hear = [&](int number, const std::string& line) { heard += receiver.Accept(number) ? line : ""; };
    hear(sender.Keep("a"), "a");
    sender.Keep("b");
    hear(sender.Keep("c"), "c");
    EXPECT_EQ(heard, "a");
    for (const int claimed : {-5, 99, 1, 0}) sender.SendAgain(claimed, hear);
    EXPECT_EQ(heard, "abc");

    for (int i = 0; i < 9; ++i) sender.Keep(std::string(60'000, 'x'));
    sender.SendAgain(receiver.Received(), [](int, const std::string&) { FAIL() << "the gap cannot be closed"; });
}
