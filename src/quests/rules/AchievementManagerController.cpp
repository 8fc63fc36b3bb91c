/*
 * Counts progress towards the stars of each achievement and pays gems when one is claimed. The
 * records live in the profile, and every method looks its record up by id there, while targets and
 * rewards come from the design tables. The three Report methods differ in how they treat a full or
 * falling count, but all write through SetProgress, which announces the moment a star becomes
 * claimable. A claim moves the record on to its next level.
 */
#include "quests/rules/AchievementManagerController.h"

#include <algorithm>

#include "design/Lookup.h"
#include "profile/ChangeProfile.h"

REGISTER_COMPONENT(AchievementManagerController);

namespace {

using Record = userdata::AchievementData;

// Points into the profile's own list, so it's meant for use at once and not for keeping. Null if
// the profile has no such record.
const Record* Find(int achievementID) {
    for (const Record& record : AchievementManagerController::PlayerAchievements())
        if (record.achievementid() == achievementID) return &record;
    return nullptr;
}

// Straight from the row: every blow of a battle may ask, and a whole Achievement holds texts.
int TargetOf(const Record& record) {
    const auto* row = design::RowAt<design::Achievement>(record.achievementid());
    const int level = record.currentlevel();
    if (row == nullptr || level < 0 || level >= ACHIEVEMENT::MAX_LEVEL) return 0;
    // The level counts from 0, so a record at level 0 works towards lv1 and one at level 2 towards
    // lv3.
    return std::array{row->lv1, row->lv2, row->lv3}[size_t(level)];
}

bool IsClaimable(const Record& record) {
    // gotreward is set only after the last star; between stars it stays false and the count alone
    // decides.
    return !record.gotreward() && record.currentprocesscount() >= TargetOf(record);
}

}  // namespace

void AchievementManagerController::Initialize() {
    PlayerData::Instance->GemsChanged.Add(this, &AchievementManagerController::OnGemsChanged);
    PlayerData::Instance->CardReceived.Add(this, &AchievementManagerController::ReportRecieveNewUnit);
    isInitDone = true;
}

const AchievementManagerController::Records& AchievementManagerController::PlayerAchievements() {
    return PlayerData::Instance->PlayerDataFile->playerachievement();
}

std::vector<int> AchievementManagerController::ListedAchievements() {
    std::vector<int> listed;
    for (const Record& record : PlayerAchievements())
        if (!ACHIEVEMENT::IsOutOfReach(record.achievementid())) listed.push_back(record.achievementid());
    return listed;
}

Record AchievementManagerController::GetAchievementData(int achievementID) {
    const Record* record = Find(achievementID);
    return record ? *record : Record{};
}

// The first call for an id builds the design data and caches it; later calls copy that and bring
// the copy to the wanted level. The cached entry itself keeps the level it was built for. levelAdd
// looks past the current level: 1 gives the data of the next star. Reward flag and count always
// come from the profile.
Achievement AchievementManagerController::GetAchievement(int achievementID, int levelAdd) {
    const Record data = GetAchievementData(achievementID);
    const int level = data.currentlevel() + levelAdd;
    const auto [first, isNew] = dictAchievements.try_emplace(achievementID);
    if (isNew) first->second = DesignHelper::GetDesignAchievementData(achievementID, level);
    Achievement achievement = first->second;
    // Only an entry that really holds this achievement is brought up to date.
    if (!isNew && achievement.AchievementID == achievementID)
        DesignHelper::UpdateDesignDataAchievement(achievement, level);
    achievement.GotReward = data.gotreward();
    achievement.ProcessCount = data.currentprocesscount();
    return achievement;
}

bool AchievementManagerController::IsKeepingProcessAchievement(int achievementID) {
    constexpr int KEPT[] = {ACHIEVEMENT::GREAT_LORD,       ACHIEVEMENT::THE_WEALTHY,    ACHIEVEMENT::FOR_THE_HORDE,
                            ACHIEVEMENT::CALL_OF_DUTY,     ACHIEVEMENT::UNDER_THE_MOON, ACHIEVEMENT::SKELETAL_REIGN,
                            ACHIEVEMENT::PRECIOUS_TREASURE};
    return std::ranges::count(KEPT, achievementID) > 0;
}

int AchievementManagerController::GetTotalCanGetRewardAchievement() const {
    return int(std::count_if(PlayerAchievements().begin(), PlayerAchievements().end(), IsClaimable));
}

// ---- claims ----

bool AchievementManagerController::Claim(int achievementID) {
    const Record* record = Find(achievementID);
    if (record == nullptr || !IsClaimable(*record)) return false;
    // Read before the update, which raises the level; afterwards this would be the reward of the
    // next star.
    const int gems = GetAchievement(achievementID).GemeReward;
    UpdateAchievement(achievementID);
    PlayerData::Instance->ClaimBonusAchievement(gems);  // last: the balance then counts for the next star
    PlayerData::Instance->SavePlayerData(true);
    return true;
}

void AchievementManagerController::UpdateAchievement(int achievementID) {
    // Needs an existing record, as Find's result isn't checked here; Claim has done that before
    // calling.
    Record& record = ChangePart(*Find(achievementID));
    record.set_currentlevel(record.currentlevel() + 1);
    // Tested after the step up, so it becomes true with the claim of the last star and closes the
    // achievement for good.
    record.set_gotreward(record.currentlevel() >= ACHIEVEMENT::MAX_LEVEL);
    // Most counts start from 0 for each star. The kept ones go on, so a count of 30 claimed at a
    // target of 20 is still 30 towards the next.
    if (!IsKeepingProcessAchievement(achievementID)) record.set_currentprocesscount(0);
}

void AchievementManagerController::SaveAchievements() {
    PlayerData::Instance->SaveAtEndOfFrame();
    Saved();
}

// ---- progress ----

void AchievementManagerController::SetProgress(const Record& record, int count) {
    // An unchanged count leaves the profile untouched and announces nothing.
    if (record.currentprocesscount() == count) return;
    const bool wasClaimable = IsClaimable(record);
    ChangePart(record).set_currentprocesscount(count);
    // Reached fires only on the step from not claimable to claimable, not on each later report.
    // The second test sees the new count because the change is made in the record itself.
    if (!wasClaimable && IsClaimable(record)) Reached();
}

// Adds to the count but stops at the target, and ignores reports while a star waits to be claimed.
// With 8 of 10 and a report of 5 the sum is 13, 10 is stored and TargetPassed is called; a report
// of 2 reaches 10 exactly and doesn't call it.
void AchievementManagerController::ReportAchievement(int achievementID, int numbercount) {
    const Record* record = Find(achievementID);
    if (record == nullptr || record->gotreward() || IsClaimable(*record)) return;
    // Summed in 64 bits, so a large report can't overflow before it is cut to the range from 0 to
    // the target.
    const int64_t sum = int64_t{record->currentprocesscount()} + numbercount;
    const int target = TargetOf(*record);
    SetProgress(*record, int(std::min<int64_t>(std::max<int64_t>(sum, 0), target)));
    if (sum > target) TargetPassed();
}

void AchievementManagerController::ReportAchievementReplace(int achievementID, int numberCount) {
    const Record* record = Find(achievementID);
    if (record == nullptr) return;
    // Sets the count instead of adding, so it can also fall: 80 of 100 followed by 40 becomes 40.
    // Once claimable it doesn't fall, so 100 of 100 stays at 100 and the star isn't lost.
    const int least = IsClaimable(*record) ? record->currentprocesscount() : 0;
    SetProgress(*record, std::max(least, numberCount));
}

void AchievementManagerController::ReportAchievementKeepOldProcess(int achievementID, int numberCount) {
    // Adds with no stop at the target, even while a star waits, so the surplus counts on. The sum
    // is only kept within the range of an int.
    if (const Record* record = Find(achievementID))
        SetProgress(*record, int(std::clamp<int64_t>(int64_t{record->currentprocesscount()} + numberCount, INT32_MIN,
                                                     INT32_MAX)));
}
