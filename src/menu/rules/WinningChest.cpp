/*
 * Works out the state, the remaining time and the gem price of a chest from its stored record and
 * the clock. The stored state does not change when a countdown runs out: IsReady() finds that out
 * from the time whenever it is asked. StartTimer() begins the wait, while Take() and Buy() end it
 * by emptying the slot. Of these only StartTimer() asks for a save.
 */
#include "menu/rules/WinningChest.h"

#include "foundation/TimeService.h"
#include "profile/PlayerData.h"
#include "profile/TutorialChests.h"

using enum WinningChestSlotState;

constexpr int READY_WITHIN = 59;  // seconds

ChestDesignInfo WinningChest::DesignOf(const userdata::WinningChestItemData& record, Random& chance) {
    std::optional<ChestDesignInfo> design;
    if (record.tutorialchestid() >= 0)
        design = DesignHelper::GetDesignTutorialChestInfo(record.tutorialchestid(), chance);
    // A chest without a tutorial number, or with one that yields no design, is rolled by its chest
    // and land instead.
    if (!design) design = DesignHelper::GetDesignChestInfo(record.chestid(), record.landid(), chance);
    RewardItems& items = design->_reward_item_list;
    const auto coins = std::ranges::find(items, userdata::RewardItem::COIN, &userdata::RewardItem::id);
    if (coins != items.end()) coins->set_value(record.rewardcoin());
    return *design;
}

// DesignOf() needs Record(), which reads slot_, so slot_ must stay declared before design_:
// members are initialised in that order.
WinningChest::WinningChest(int slot, Random& chance) : slot_(slot), design_(DesignOf(Record(), chance)) {}

const userdata::WinningChestItemData& WinningChest::Record() const {
    return PlayerData::Instance->PlayerDataFile->currentwinningchestitems(slot_);
}

WinningChestSlotState WinningChest::StoredState() const {
    return WinningChestSlotState(Record().state());
}

int WinningChest::GetTimeWating() const {
    const float hours = std::max(0.0f, design_._unlock_hours), minutes = (hours - std::floor(hours)) * 60;
    // 2.5 hours give 2 * 3600 + 30 * 60 + 0 = 9000 seconds.
    return int(hours) * 3600 + int(minutes) * 60 + int((minutes - std::floor(minutes)) * 60);
}

int WinningChest::GetRemainTime(int timestart) const {
    const int64_t start = timestart >= 1 ? timestart : Record().timestartdeploy();
    // A wait of 3600 that began 600 seconds ago leaves 3000.
    return int(
        std::clamp<int64_t>(GetTimeWating() - (TimeService::GetCurrentTimeStamp() - start), INT32_MIN, INT32_MAX));
}

int WinningChest::SecondsToReady() const {
    // With 59 seconds left this is 0, and IsReady() turns true.
    return GetRemainTime(-1) - READY_WITHIN;
}

bool WinningChest::IsReady() const {
    return StoredState() == READY || (StoredState() == COUNT_DOWN && SecondsToReady() <= 0);
}

int WinningChest::Price(bool useCurrentTime) const {
    if (IsReady()) return 0;
    const int seconds = useCurrentTime || StoredState() != COUNT_DOWN ? GetTimeWating() : GetRemainTime(-1);
    // 3000 seconds are 50 minutes; at 10 minutes a gem that costs 5, and one second more makes it
    // 6. The max keeps a rate of zero from becoming a divisor.
    return int(std::ceil(float(seconds) / 60 / float(std::max(1, Record().fastbuyprice()))));
}

void WinningChest::StartTimer() {
    // A second call must not move the start of a countdown that is already running.
    if (StoredState() == EMPTY || StoredState() == COUNT_DOWN || StoredState() == READY) return;
    userdata::WinningChestItemData record = Record();
    record.set_timestartdeploy(TimeService::GetCurrentTimeStamp());
    // A wait of a second or less skips the countdown.
    record.set_state(int(GetTimeWating() <= 1 ? READY : COUNT_DOWN));
    PlayerData::Instance->SetNewCurrentWinningChestSlotData(slot_, record);
    PlayerData::Instance->SaveAtEndOfFrame();
}

bool WinningChest::Take() {
    if (!IsReady()) return false;
    PlayerData::Instance->ResetCurrentWinningChestSlot(slot_);
    return true;
}

Payment WinningChest::Buy(bool useCurrentTime, int shownPrice) {
    if (StoredState() == EMPTY) return Payment::Refused;
    const Payment payment = Pay(Purse::Gems, Price(useCurrentTime), shownPrice);
    if (payment == Payment::Done) PlayerData::Instance->ResetCurrentWinningChestSlot(slot_);
    return payment;
}
