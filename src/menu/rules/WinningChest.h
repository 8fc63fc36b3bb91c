// The chest in one of the profile's four slots. Its timer is a stored time: nothing counts down in memory.
#pragma once

#include "design/Chests.h"
#include "profile/Payment.h"

enum class WinningChestSlotState;

class WinningChest {
public:
    // Rolls its contents; only the coins were fixed when it was won.
    static ChestDesignInfo DesignOf(const userdata::WinningChestItemData& record, Random& chance);
    WinningChest(int slot, Random& chance);

    const userdata::WinningChestItemData& Record() const;
    WinningChestSlotState StoredState() const;
    const ChestDesignInfo& Design() const { return design_; }

    int GetTimeWating() const;                     // all of it, in seconds
    int GetRemainTime(int timestart) const;        // from that start; below 1: from its own. Negative when it is over
    int SecondsToReady() const;                    // while it counts down
    bool IsReady() const;                          // with less than a minute to go
    int Price(bool useCurrentTime = false) const;  // in gems, to open it now; or as if its timer began now

    void StartTimer();
    // These empty the slot when the chest is the player's. Whoever grants the contents saves, in the same frame.
    bool Take();
    Payment Buy(bool useCurrentTime, int shownPrice);

private:
    int slot_;
    ChestDesignInfo design_;
};
