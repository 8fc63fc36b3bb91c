#include "battle/net/RoomSearch.h"

#include <gtest/gtest.h>

#include "battle/net/NumberedLines.h"
#include "engine/core/Random.h"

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
    const auto hear = [&](int number, const std::string& parcel) {
        const std::vector<std::string> lines = receiver.Open(number, parcel).value();
        for (const std::string& line : lines) heard += line + ";";
    };
    const auto lose = [](int, const std::string&) {};
    const auto say = [&](const char* lines, const NumberedLines::Send& send) {
        for (const char* c = lines; *c != 0; ++c) sender.Add({c, 1});
        sender.SendWaiting(send);
    };
    say("ab", hear);
    say("c", lose);
    say("d", hear);
    EXPECT_EQ(heard, "a;b;");
    for (const int claimed : {-5, 99, 1, 0}) EXPECT_TRUE(sender.SendAgain(claimed, hear));
    EXPECT_EQ(heard, "a;b;c;d;");

    Random noise(1);
    for (int i = 0; i < 400; ++i) {
        std::string line(1000, ' ');
        for (char& c : line) c = char(noise.Int(1, 256));
        sender.Add(line);
        sender.SendWaiting(lose);
    }
    EXPECT_FALSE(sender.SendAgain(receiver.Received(), lose)) << "the gap cannot be closed";
}

TEST(NumberedLines, ALiarsParcelsNeitherFillTheMemoryNorHarm) {
    NumberedLines liar;
    std::string bomb;
    liar.Add(std::string(20'000'000, 'x'));
    liar.SendWaiting([&](int, const std::string& parcel) { bomb = parcel; });
    EXPECT_LT(bomb.size(), 30'000u);
    EXPECT_FALSE(NumberedLines().Open(1, bomb));
    NumberedLines another;
    for (int i = 0; i < 3'900'000; ++i) another.Add("");
    another.SendWaiting([&](int, const std::string& parcel) { bomb = parcel; });
    EXPECT_FALSE(NumberedLines().Open(1, bomb)) << "each of its lines is more than a byte";
    Random chance(1);
    for (int round = 0; round < 300; ++round) {
        std::string parcel(size_t(chance.Int(0, 200)), ' ');
        for (char& c : parcel) c = char(chance.Int(0, 256));
        NumberedLines().Open(1, parcel);
    }
}
