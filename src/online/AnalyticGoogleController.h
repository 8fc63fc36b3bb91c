// Tells the operator what players do: each event has a fixed name and one parameter. Nothing is reported back, and
// without the service an event only reaches the log. What happens before the player has agreed to the terms waits for
// that:
//
//     AnalyticGoogleController::LogEventUserLevelUp(level);
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "foundation/Enums.h"

class AnalyticGoogleController : public Component {
public:
    void Initialize();  // from here on events reach the server

    static void LogEvent(std::string_view eventName, std::string_view eventID, std::string_view eventValue);
    static void LogEvent(std::string_view eventName, std::string_view eventID, int eventValue);
    static void LogEvent(std::string_view eventName, std::string_view eventID, double eventValue);

    static void LogEventHeroBattle(int playerLevel, SOLDIER_RACE raceID, SOLDIER_CLASS classID);
    static void LogEventBattleTime(int playerLevel, int totalSeconds);
    static void LogEventBattleInfo(int playerLevel, bool isBot);
    static void LogEventBattleInfo(std::string_view rankName, int numBattle, bool isBot, bool isWin);
    // isUsage: the card's share of all that were played.
    static void LogEventHeroIfno(std::string_view userRank, SOLDIER_RACE raceID, SOLDIER_CLASS classID, bool isWin,
                                 double isUsage);
    static void LogEventDisconnectedWin();
    static void LogEventDisconnectedLose();

    static void LogEventUserLevelUp(int playerLevel);
    static void LogEventUserWinRate(int playerLevel, float winRate);  // in percent
    static void LogEventHeroLevelUp(std::string_view name, int heroLevel);
    static void LogEventHeroUnlockTalent(std::string_view name, std::string_view heroSkill, bool isReset);
    static void LogEventTutorial(int step, std::string_view desc);

    static void LogEventShopActivity(std::string_view itemName, std::string_view ItemType);
    static void LogEventShopItem(std::string_view itemName, std::string_view ItemType, bool byCoin);
    static void LogEventShopIAP(std::string_view itemName, int userLevel);  // the first one marks the profile

    bool IsCollecting() const { return isCollecting_; }

private:
    struct Event {
        std::string name, id, value;
    };
    std::vector<Event> waitingForConsent_;
    bool isCollecting_ = false;
};
