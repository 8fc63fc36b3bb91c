#include "online/LocalNotify.h"

#include "design/Chests.h"
#include "design/TextTables.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/core/Settings.h"
#include "engine/core/World.h"
#include "foundation/GameSetting.h"
#include "foundation/LocalizeService.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TimeService.h"
#include "online/JsonRecord.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(LocalNotify);

namespace {

using Notification = FileNotifyBridge::Notification;

constexpr const char* PLANNED_COUNT = "local_notifications";  // stored setting; their ids count from 0
enum NotifyId { STAR_CHEST = 0, CHEST_OPEN = 1, COME_BACK = 3, CHESTS_TO_WIN = 5 };

std::filesystem::path NotificationFile() {
    return Files::DataFolder() / "notifications.json";
}

void Store(const std::vector<Notification>& notifications) {
    std::error_code ignored;
    if (notifications.empty()) return void(std::filesystem::remove(NotificationFile(), ignored));
    nlohmann::ordered_json list;
    for (const Notification& one : notifications)
        list.push_back({{"id", one.id},
                        {"time", one.time},
                        {"title", one.title},
                        {"content", one.content},
                        {"ticker", one.ticker}});
    Files::Write(NotificationFile(), online::Written(list));
}

template <class Test>
void RemoveStored(Test isToGo) {
    std::vector<Notification> stored = FileNotifyBridge::Stored();
    if (std::erase_if(stored, isToGo) > 0) Store(stored);
}

}  // namespace

std::vector<Notification> FileNotifyBridge::Stored() try {
    std::vector<Notification> stored;
    for (const nlohmann::json& one : nlohmann::json::parse(Files::Read(NotificationFile()).value_or("[]")))
        stored.push_back({one.at("id"), one.at("time"), one.at("title"), one.at("content"), one.at("ticker")});
    return stored;
} catch (const nlohmann::json::exception&) {
    Log::Once(LogLevel::Warning, "the planned notifications cannot be read");
    return {};
}

void FileNotifyBridge::ClearAllNotifications() {
    RemoveStored([](const Notification& one) { return one.time <= World::Now(); });
}

void FileNotifyBridge::CancelAllNotifications() {
    RemoveStored([planned = Settings::Int(PLANNED_COUNT)](const Notification& one) { return one.id < planned; });
}

void FileNotifyBridge::RegisterScheduleNotification(int delaySeconds, std::string content, std::string title,
                                                    std::string ticker) {
    scheduleNotifications.push_back({int(scheduleNotifications.size()), World::Now() + delaySeconds, std::move(title),
                                     std::move(content), std::move(ticker)});
}

void FileNotifyBridge::SetScheduleNotification() {
    Settings::Set(PLANNED_COUNT, int(scheduleNotifications.size()));
    Store(std::exchange(scheduleNotifications, {}));
}

void LocalNotify::Start() {
    Withdraw();
}

void LocalNotify::Quitting() {
    if (PlayerData::Instance->PlayerDataFile == nullptr || PlayerData::Instance->IsSavingStopped()) return;
    PrepareNotification();
    SetScheduleNotification();
}

void LocalNotify::Withdraw() {
    pluginBridge->ClearAllNotifications();
    pluginBridge->CancelAllNotifications();
}

void LocalNotify::PrepareNotification() {
    Withdraw();
    const auto& rows = design::Rows<design::notification>();
    Log::Info("PrepareNotification");
    Log::Info("Notification size: " + std::to_string(rows.size()));
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    const int unlocking = PlayerData::Instance->GetWinningChestSlotsCountdownIndex();
    const bool hasAllStarChests = player.breakwallchestrewardedcount() >= PLAYER_SCENE_DATA::MAX_STAR_CHEST_PER_DAY;
    const bool canWinChests =
        player.currentwinningchestrewardthisday() < GAME_SETTING::MAX_WINNING_CHEST_REWARD_PER_DAY;
    for (const design::notification& row : rows) {
        if (row.notify_id == STAR_CHEST && hasAllStarChests)
            RegisterScheduleNotification(TimeService::AddSeconds(player.breakwallchestdateremain(),
                                                                 -int64_t{TimeService::GetCurrentTimeStamp()}),
                                         "notify_1", "star_chest_available");
        else if (row.notify_id == CHEST_OPEN && unlocking >= 0)
            RegisterScheduleNotification(GetRemainTimeWinningChest(player.currentwinningchestitems(unlocking)),
                                         "notify_2", "notify_2");
        else if (row.notify_id == COME_BACK)
            RegisterScheduleNotification(3 * TimeService::DAY_SECONDS, "notify_4", "notify_4");
        else if (row.notify_id == CHESTS_TO_WIN && canWinChests && unlocking < 0)
            RegisterScheduleNotification(5 * TimeService::MINUTE_SECONDS, "notify_6", "notify_6");
    }
}

void LocalNotify::RegisterScheduleNotification(int delaySeconds, const char* contentKey, const char* tickerKey) {
    if (delaySeconds <= 0) return;
    LocalizeService& texts = *LocalizeService::Instance;
    pluginBridge->RegisterScheduleNotification(delaySeconds, texts.GetText(contentKey), "Crestfall",
                                               texts.GetText(tickerKey));
}

void LocalNotify::SetScheduleNotification() {
    pluginBridge->SetScheduleNotification();
    Settings::Save();
}

int LocalNotify::GetRemainTimeWinningChest(const userdata::WinningChestItemData& itemData) {
    Random contents;  // of no interest here
    const ChestDesignInfo chest = DesignHelper::GetDesignChestInfo(itemData.chestid(), itemData.landid(), contents);
    if (chest._id < 0) return 0;
    const int hours = int(chest._unlock_hours);
    const float minutes = (chest._unlock_hours - float(hours)) * 60;
    const int seconds = int((minutes - float(int(minutes))) * 60);
    return TimeService::AddSeconds(hours * TimeService::HOUR_SECONDS + int(minutes) * 60 + seconds,
                                   -int64_t{TimeService::GetTotalSecondsFromNow(itemData.timestartdeploy())});
}
