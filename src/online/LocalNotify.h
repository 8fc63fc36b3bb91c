// Reminders that the device shows while the game is closed: planned when it ends, withdrawn when it starts.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/GameService.h"

namespace userdata {
class WinningChestItemData;
}

class INotifyBridge {
public:
    virtual ~INotifyBridge() = default;
    virtual void ClearAllNotifications() = 0;   // those that are showing
    virtual void CancelAllNotifications() = 0;  // those that were planned
    virtual void RegisterScheduleNotification(int delaySeconds, std::string content, std::string title,
                                              std::string ticker) = 0;
    virtual void SetScheduleNotification() = 0;  // hands the registered ones to the device
};

// Nothing shows reminders on a desktop: they are kept, with their times, in the file "notifications.json".
class FileNotifyBridge : public INotifyBridge {
public:
    struct Notification {
        int id;
        int64_t time;  // Unix time
        std::string title, content, ticker;
    };
    static std::vector<Notification> Stored();

    void ClearAllNotifications() override;
    void CancelAllNotifications() override;
    void RegisterScheduleNotification(int delaySeconds, std::string content, std::string title,
                                      std::string ticker) override;
    void SetScheduleNotification() override;

private:
    std::vector<Notification> scheduleNotifications;
};

class LocalNotify : public SingleService<LocalNotify> {
public:
    void Start() override;
    void Quitting() override;

    void PrepareNotification();
    void SetScheduleNotification();
    static int GetRemainTimeWinningChest(const userdata::WinningChestItemData& itemData);  // seconds; 0 or less: open

private:
    void Withdraw();
    void RegisterScheduleNotification(int delaySeconds, const char* contentKey, const char* tickerKey);

    std::unique_ptr<INotifyBridge> pluginBridge = std::make_unique<FileNotifyBridge>();
};
