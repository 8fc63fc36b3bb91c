// The day, its draw, and the claims.
#include "quests/rules/DailyQuestController.h"

#include <algorithm>

#include "design/BorrowedTables.h"
#include "design/Quests.h"
#include "engine/core/Random.h"
#include "foundation/TimeService.h"
#include "profile/ChangeProfile.h"
#include "profile/GameDay.h"
#include "profile/NewProfile.h"
#include "profile/Player.h"
#include "quests/rules/CardCondition.h"
#include "save/StoredCard.h"

REGISTER_COMPONENT(DailyQuestController);

namespace {

using Quest = DailyQuestController::Quest;
using Chest = DailyQuestController::Chest;

constexpr float SECONDS_BETWEEN_LOOKS = 300;

template <class List, class State>
int CountIn(const List& list, State state) {
    return int(std::count_if(list.begin(), list.end(), [state](const auto& entry) { return entry.state() == state; }));
}

// Tests the whole collection, not the deck in use. A type without a condition on cards, such as
// COLLECT_STAR, passes with any collection.
bool checkHaveUnit(const Quest& item) {
    std::vector<CharacterSoldierKind> owned;
    for (const auto& card : Player().equippedskintypes()) owned.push_back(ReadCard(card));
    return DailyQuestController::CardsFor(DailyQuestController::DailyQuestType(item.type())).IsMetBy(owned);
}

// All of difficulty 0, then so many of each other one, and no two of one group.
std::vector<Quest> Draw(Random& chance) {
    std::vector<DesignHelper::DailyQuests> rows = DesignHelper::GetDesignAllDailyQuestDataFollowDifficulty();
    // Makes one list per entry of NumQuestByDifficulties: a difficulty that the table lacks
    // becomes an empty list, and further ones are dropped.
    rows.resize(std::size(DailyQuestController::NumQuestByDifficulties));
    std::vector<Quest> drawn = rows[0];
    for (size_t difficulty = 1; difficulty < rows.size(); ++difficulty) {
        DesignHelper::DailyQuests& candidates = rows[difficulty];
        // Has to come before the picks, or a quest could be drawn for which the player owns no
        // fitting card.
        std::erase_if(candidates, [](const Quest& row) { return !checkHaveUnit(row); });
        // The candidates can run out before the picks do: four picks from rows of three groups
        // give three quests. The caller fills up the gap.
        for (int picks = DailyQuestController::NumQuestByDifficulties[difficulty]; picks > 0 && !candidates.empty();
             --picks) {
            drawn.push_back(candidates[size_t(chance.Int(0, int(candidates.size())))]);
            // Clears the group from the later difficulties as well as from this one, so no later
            // pick can repeat it. `candidates` is one of these lists and shrinks here, which is
            // why the loop tests it again each time.
            for (DesignHelper::DailyQuests& list : rows)
                std::erase_if(list, [&](const Quest& row) { return row.group() == drawn.back().group(); });
        }
    }
    return drawn;
}

}  // namespace

void DailyQuestController::Initialize() {
    PlayerData::Instance->TrophiesGained.Add(this, &DailyQuestController::OnTrophiesGained);
    StartUpdateCoroutine();
    isInitDone = true;
}

void DailyQuestController::StartUpdateCoroutine() {
    // Ends a loop that may still run, so that a second start does not leave two of them looking
    // for a new day.
    StopUpdateCoroutine();
    UpdateCoroutine_ = StartRoutine(*this, UpdateCoroutine());
}

Routine DailyQuestController::UpdateCoroutine() {
    // The look below reads the stored day from the profile and compares it with the clock, so it
    // waits until the profile is loaded and the server's time is no longer awaited.
    co_await Until{[] { return PlayerData::Instance->PlayerDataFile != nullptr && !TimeService::IsAwaitingServer(); }};
    while (true) {
        CheckRefreshDailyQuestItem();
        co_await Seconds{SECONDS_BETWEEN_LOOKS};
    }
}

void DailyQuestController::CheckRefreshDailyQuestItem() {
    // No new day begins while these are in use; the loop simply asks again at its next look.
    if (design::BorrowedTables::AreInUse()) return;
    if (GameDay::IsOver(EndOfDay())) BeginDay();
}

void DailyQuestController::BeginDay() {
    // The new quests and chests are in place before the events at the end, so listeners read the
    // new day.
    GetNewDailyQuestItems();
    const int now = TimeService::GetCurrentTimeStamp(), end = GameDay::End();
    ChangeProfile().set_timebegindailyquest(now);
    // Keeps the length of the day and not its end; EndOfDay adds the two again. Begun at 1000 with
    // the end at 4600, it stores 3600.
    ChangeProfile().set_dailyquestsecondstoend(float(end - now));
    Drawn();
    Changed();
}

void DailyQuestController::GetNewDailyQuestItems() {
    ChangeProfile().set_currentdailyquestactpoint(0);
    std::vector<Quest> drawn = Draw(Random::Shared());
    // Before the list is filled up, so that only drawn quests are set running and the fillers keep
    // their initial state.
    for (Quest& quest : drawn) quest.set_state(Quest::RUNNING);
    // Always exactly MaxDailyQuestItem entries. This overwrites all of yesterday's and, because
    // the move below writes over existing entries, the profile's list must already be that long.
    drawn.resize(MaxDailyQuestItem, InitDailyQuestData());
    std::ranges::move(drawn, ChangeProfile().mutable_currentdailyquestitemdata()->begin());
    GetNewDailyQuestChestItems();
}

void DailyQuestController::GetNewDailyQuestChestItems() {
    std::vector<Chest> chests = DesignHelper::GetDesignAllDailyQuestChestItems();
    int sum = 0;
    // The table gives the points from one chest to the next, the profile the points from the start
    // of the day: 20, 30 and 50 become 20, 50 and 100.
    for (Chest& chest : chests) chest.set_realrequestactpoint(sum += chest.requestactpoint());
    chests.resize(MaxDailyQuestChests, InitDailyQuestChestData());
    std::ranges::move(chests, ChangeProfile().mutable_currentdailyquestchests()->begin());
}

// ---- how the day stands ----

const Quest& DailyQuestController::QuestAt(int index) {
    return Player().currentdailyquestitemdata().at(index);
}

const Chest& DailyQuestController::ChestAt(int index) {
    return Player().currentdailyquestchests().at(index);
}

int DailyQuestController::ActPoints() {
    return Player().currentdailyquestactpoint();
}

int DailyQuestController::EndOfDay() {
    return TimeService::AddSeconds(Player().timebegindailyquest(), int64_t(Player().dailyquestsecondstoend()));
}

// What waits to be taken: quests finished but not claimed, and chests unlocked but not opened.
int DailyQuestController::GetAllDailyQuestReadyItems() const {
    return CountIn(Player().currentdailyquestitemdata(), Quest::FINISH) +
           CountIn(Player().currentdailyquestchests(), Chest::READY);
}

// Claimed quests stay in the count, so a claim does not lower it.
// ReportDailyQuestCollectDailyQuest relies on that.
int DailyQuestController::GetNumFinishedDailyQuest() const {
    const auto& quests = Player().currentdailyquestitemdata();
    return CountIn(quests, Quest::FINISH) + CountIn(quests, Quest::REWARDED);
}

// Adds to what the caller passes in, so it must be set to 0 first for a plain total.
int DailyQuestController::GetNumDoneDailyQuest(int& totalActPoint) const {
    for (const Quest& quest : Player().currentdailyquestitemdata())
        if (quest.state() == Quest::REWARDED) totalActPoint += quest.actpointgain();
    return CountIn(Player().currentdailyquestitemdata(), Quest::REWARDED);
}

// Derives the points from the claimed quests alone and overwrites the stored number, then unlocks
// by the new one.
void DailyQuestController::RefreshDailyQuestChests() {
    int total = 0;
    GetNumDoneDailyQuest(total);
    ChangeProfile().set_currentdailyquestactpoint(total);
    UnlockChests();
}

// Moves only chests in the state NORMAL, so an opened one is never made ready again and repeated
// calls change nothing. With 50 points and limits of 20, 50 and 100 the first two become ready.
void DailyQuestController::UnlockChests() {
    for (const Chest& chest : Player().currentdailyquestchests())
        if (chest.id() >= 0 && chest.state() == Chest::NORMAL && chest.realrequestactpoint() <= ActPoints())
            ChangePart(chest).set_state(Chest::READY);
}

// ---- claims ----

bool DailyQuestController::ClaimQuest(int index) {
    const Quest& quest = QuestAt(index);
    if (quest.state() != Quest::FINISH) return false;
    // Marked before it pays, so a second claim fails the test above.
    ChangePart(quest).set_state(Quest::REWARDED);
    PlayerData::Instance->AddCoin(quest.coingain());
    // Must precede UnlockChests, which compares the stored points with each chest.
    ChangeProfile().set_currentdailyquestactpoint(ActPoints() + quest.actpointgain());
    UnlockChests();
    // Comes before the save, so that the progress of the quest that counts other quests is saved
    // together with this claim.
    ReportDailyQuestCollectDailyQuest(1);
    PlayerData::Instance->SavePlayerData(true);
    ActPointsAdded(quest.actpointgain());
    Changed();
    return true;
}

bool DailyQuestController::OpenChest(int index) {
    if (ChestAt(index).state() != Chest::READY) return false;
    ChangePart(ChestAt(index)).set_state(Chest::OPENED);
    PlayerData::Instance->SaveAtEndOfFrame();
    Changed();
    return true;
}

// ---- notices ----

void DailyQuestController::AddQuestProgress(const Quest& data, int value) {
    // Call it after the quest has moved, since the current value is taken as the target. An amount
    // above that value, as when progress was capped, would start below zero; the notice then
    // starts at 0.
    listNotifyQuest.push_back(
        {data.name(), std::max(0, data.currentvalue() - value), data.currentvalue(), data.requestvalue(), data.id()});
    needShowNotifyQuest = true;
}

void DailyQuestController::RemoveQuestProgress(int index) {
    if (index >= 0 && index < std::ssize(listNotifyQuest)) listNotifyQuest.erase(listNotifyQuest.begin() + index);
}
