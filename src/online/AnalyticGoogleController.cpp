/*
 * Turns what happens in the game into events made of a name, an id and a value, all of them text.
 * Every LogEvent... method ends in the overload that takes three strings, which writes the event
 * to the log and, while something is collected, queues it. The queue is passed to the link only
 * when the stored consent is 1, so events from before that are held back and go out in their order
 * with a later one.
 */
#include "online/AnalyticGoogleController.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "design/DesignTexts.h"
#include "design/SoldierData.h"
#include "engine/core/Log.h"
#include "engine/core/Settings.h"
#include "foundation/StoredSettings.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/link/Link.h"
#include "profile/AccountNotes.h"

REGISTER_COMPONENT(AnalyticGoogleController);

namespace AnalyticConstant {
constexpr const char* EVENT_NAME_HERO_BATTLE = "AA_BATTLE_HERO";
// A prefix: the player level is put behind it, as in AA_USER_LEVEL_12.
constexpr const char* EVENT_HERO_BATTLE_ID_USER_LEVEL = "AA_USER_LEVEL_";
constexpr const char* EVENT_NAME_BATTLE_TIME = "AA_TIME_A_BATTLE";
constexpr const char* EVENT_NAME_BATTLE_INFO = "AA_MATCHING";
constexpr const char* EVENT_COUNT_BATTLE = "AA_BATTLE_TOTAL";
constexpr const char* EVENT_COUNT_BATTLE_VS_BOT = "AA_BATTLE_VS_BOT";
constexpr const char* EVENT_COUNT_WIN_VS_BOT = "AA_BATTLE_WIN_VS_BOT";
constexpr const char* EVENT_COUNT_BATTLE_BY_RANK = "AA_BATTLE_WITH_RANK";
constexpr const char* EVENT_NAME_USER_LEVEL_UP = "AA_USER_LEVEL_UP";
constexpr const char* EVENT_DAILY_USER_ID_USER_LEVEL = "AA_LEVEL";
constexpr const char* EVENT_NAME_USER_WIN_RATE = "AA_WIN_RATE";
constexpr const char* EVENT_NAME_HERO_LEVEL_UP = "AA_HERO_LEVEL_UP";
constexpr const char* EVENT_BATTLE_HERO = "AA_BATTLE_HERO_MATCHED";
constexpr const char* EVENT_BATTLE_HERO_WIN = "AA_BATTLE_HERO_WIN";
constexpr const char* EVENT_BATTLE_HERO_USAGE = "AA_BATTLE_HERO_USAGE";
constexpr const char* EVENT_BATTLE_RANK_HERO = "AA_BATTLE_RANK_HERO";
constexpr const char* EVENT_NAME_HERO_UNLOCK_TALENT = "AA_TALENT";
constexpr const char* TUTORIAL = "AA_TUTORIAL";
constexpr const char* EVENT_NAME_SHOP_ACTIVITY = "AA_SHOP_ACTIVITY";
constexpr const char* EVENT_NAME_SHOP_IAP = "AA_IAP";
constexpr const char* EVENT_BUY_ITEM_BY_COIN = "AA_BUY_ITEM_BY_COIN";
constexpr const char* EVENT_BUY_ITEM_BY_GEM = "AA_BUY_ITEM_BY_GEM";
constexpr const char* EVENT_NAME_DISCONNECTED_PLAYER = "DISCONNECTED_PLAYER";
constexpr const char* EVENT_DISCONNECTED_PLAYER_ID_WIN = "WIN";
constexpr const char* EVENT_DISCONNECTED_PLAYER_ID_LOSE = "LOSE";
}  // namespace AnalyticConstant

using namespace AnalyticConstant;
using std::to_string;

namespace {

// Works on a copy, so the caller's text stays as it was: "Battle 12" becomes "Battle_12".
std::string WithoutBlanks(std::string_view text) {
    std::string name(text);
    std::replace(name.begin(), name.end(), ' ', '_');
    return name;
}

std::string_view DesignName(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    const Ser_Soldier unit = DesignHelper::GetDesignSoldierData(race, soldierClass, 1, 1, 0, 0, 0, true, -1);
    return DesignHelper::GetDesignLanguageSoldierName(unit.SoldierNameTxtID);
}

// Null while nothing is collected.
online::Link* Collector() {
    const auto& backend = FirebaseModuleManagerController::Instance;
    // Analytic_GC has to be set whenever the backend exists. The current link can be null as well,
    // so callers test the result.
    return backend && backend->Analytic_GC->IsCollecting() ? online::Link::Current : nullptr;
}

}  // namespace

void AnalyticGoogleController::Initialize() {
    Log::Info("Enabling data collection.");
    isCollecting_ = true;
    Log::Info("Set user properties.");
}

void AnalyticGoogleController::LogEvent(std::string_view eventName, std::string_view eventID,
                                        std::string_view eventValue) {
    // The views may refer to temporaries of the caller, while a queued event outlives the call,
    // hence the copies.
    const std::string name(eventName), id(eventID), value(eventValue);
    Log::Info("<>==###: LOG EVENT: " + name + " id: " + id + " value: " + value);
    online::Link* const link = Collector();
    // Without a link the event is only in the log; it is not queued for later.
    if (link == nullptr) return;
    std::vector<Event>& waiting = FirebaseModuleManagerController::Instance->Analytic_GC->waitingForConsent_;
    // Queued before the consent is checked, so that it is kept without consent and takes its place
    // behind older events with it.
    waiting.push_back({name, id, value});
    if (Settings::Int(PLAYER_PREF::IsPassedGDPR) != 1) return;
    // The exchange empties the queue before the first event is sent. Each is thus handed over
    // once, and an event queued during the loop cannot disturb it.
    for (const Event& event : std::exchange(waiting, {})) link->LogEvent(event.name, event.id, event.value);
}
void AnalyticGoogleController::LogEvent(std::string_view eventName, std::string_view eventID, int eventValue) {
    LogEvent(eventName, eventID, to_string(eventValue));
}
void AnalyticGoogleController::LogEvent(std::string_view eventName, std::string_view eventID, double eventValue) {
    // The text has six decimals: 0.5 is sent as 0.500000.
    LogEvent(eventName, eventID, to_string(eventValue));
}

void AnalyticGoogleController::LogEventHeroBattle(int playerLevel, SOLDIER_RACE raceID, SOLDIER_CLASS classID) {
    LogEvent(EVENT_NAME_HERO_BATTLE, EVENT_HERO_BATTLE_ID_USER_LEVEL + to_string(playerLevel),
             DesignName(raceID, classID));
}

void AnalyticGoogleController::LogEventBattleTime(int playerLevel, int totalSeconds) {
    LogEvent(EVENT_NAME_BATTLE_TIME, "Level_" + to_string(playerLevel), totalSeconds);
}

void AnalyticGoogleController::LogEventBattleInfo(int playerLevel, bool isBot) {
    LogEvent(EVENT_NAME_BATTLE_INFO, to_string(playerLevel), isBot ? "BOT" : "PEOPLE");
}

void AnalyticGoogleController::LogEventBattleInfo(std::string_view rankName, int numBattle, bool isBot, bool isWin) {
    // The id has no blanks but the value keeps them: "Battle_12" and "Battle 12".
    const std::string battle = "Battle " + to_string(numBattle), id = WithoutBlanks(battle);
    if (isBot) LogEvent(EVENT_COUNT_BATTLE_VS_BOT, id, battle);
    // Only wins over a bot get an event of their own. A won bot battle therefore logs four events
    // here, and a battle against people two.
    if (isBot && isWin) LogEvent(EVENT_COUNT_WIN_VS_BOT, id, battle);
    LogEvent(EVENT_COUNT_BATTLE, id, battle);
    const std::string rank = WithoutBlanks(rankName);
    LogEvent(EVENT_COUNT_BATTLE_BY_RANK, rank, rank);
}

void AnalyticGoogleController::LogEventHeroIfno(std::string_view userRank, SOLDIER_RACE raceID, SOLDIER_CLASS classID,
                                                bool isWin, double isUsage) {
    // Both names are made blank-free once and then serve as id or as value, depending on the
    // event.
    const std::string unit = WithoutBlanks(DesignName(raceID, classID)), rank = WithoutBlanks(userRank);
    if (isWin) LogEvent(EVENT_BATTLE_HERO_WIN, unit, rank);
    // The usage is a number of which only the sign counts here; its size is not sent.
    if (isUsage > 0) LogEvent(EVENT_BATTLE_HERO_USAGE, unit, rank);
    LogEvent(EVENT_BATTLE_HERO, unit, rank);
    // Id and value are swapped against the events above, so this one is keyed by rank instead of
    // by unit.
    LogEvent(EVENT_BATTLE_RANK_HERO, rank, unit);
}

void AnalyticGoogleController::LogEventDisconnectedWin() {
    // The outcome is in the id, so the value stays empty.
    LogEvent(EVENT_NAME_DISCONNECTED_PLAYER, EVENT_DISCONNECTED_PLAYER_ID_WIN, "");
}
void AnalyticGoogleController::LogEventDisconnectedLose() {
    LogEvent(EVENT_NAME_DISCONNECTED_PLAYER, EVENT_DISCONNECTED_PLAYER_ID_LOSE, "");
}

void AnalyticGoogleController::LogEventUserLevelUp(int playerLevel) {
    LogEvent(EVENT_NAME_USER_LEVEL_UP, EVENT_DAILY_USER_ID_USER_LEVEL, to_string(playerLevel));
}

void AnalyticGoogleController::LogEventUserWinRate(int playerLevel, float winRate) {
    char percent[48];
    // The rate is expected in percent already: 56.789 gives "56.79%", but 0.5 gives "0.50%". Even
    // the largest float, with its 39 digits before the point, fits the buffer.
    std::snprintf(percent, sizeof percent, "%.2f%%", winRate);
    LogEvent(EVENT_NAME_USER_WIN_RATE, "UserLevel_" + to_string(playerLevel), percent);
}

void AnalyticGoogleController::LogEventHeroLevelUp(std::string_view name, int heroLevel) {
    LogEvent(EVENT_NAME_HERO_LEVEL_UP, WithoutBlanks(name), to_string(heroLevel));
}

void AnalyticGoogleController::LogEventHeroUnlockTalent(std::string_view name, std::string_view heroSkill,
                                                        bool isReset) {
    // A reset is logged in place of the skill, whose name is then not used.
    LogEvent(EVENT_NAME_HERO_UNLOCK_TALENT, WithoutBlanks(name), isReset ? "RESET" : heroSkill);
}

void AnalyticGoogleController::LogEventTutorial(int step, std::string_view desc) {
    // Step and description share the value, as in "3 - " followed by the text, while the id is the
    // same for each step.
    LogEvent(TUTORIAL, "STEP", to_string(step) + " - " + std::string(desc));
}

void AnalyticGoogleController::LogEventShopActivity(std::string_view itemName, std::string_view ItemType) {
    // The item type is the id and loses its blanks; the item name is the value and keeps them.
    LogEvent(EVENT_NAME_SHOP_ACTIVITY, WithoutBlanks(ItemType), itemName);
}

void AnalyticGoogleController::LogEventShopItem(std::string_view itemName, std::string_view ItemType, bool byCoin) {
    // The currency is told apart by the event name alone; id and value are built the same way for
    // both.
    LogEvent(byCoin ? EVENT_BUY_ITEM_BY_COIN : EVENT_BUY_ITEM_BY_GEM, WithoutBlanks(ItemType), itemName);
}

void AnalyticGoogleController::LogEventShopIAP(std::string_view itemName, int userLevel) {
    // The account is marked whether or not anything is collected. The property is set only when
    // that call returns true and there is a link, whereas the purchase itself is logged each time.
    if (AccountNotes::MarkAsSpender())
        if (online::Link* const link = Collector()) link->SetUserProperty("spender", "true");
    LogEvent(EVENT_NAME_SHOP_IAP, itemName, to_string(userLevel));
}
