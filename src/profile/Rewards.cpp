// Chests for victories, tome books, stickers, and what was bought or shown of the offers.
#include <algorithm>

#include "design/Chests.h"
#include "design/QuestTables.h"
#include "profile/GameDay.h"
#include "profile/PlayerData.h"
#include "profile/TutorialChests.h"

namespace {

constexpr int EMPTY = int(WinningChestSlotState::EMPTY), WAITING = int(WinningChestSlotState::WAITING),
              COUNT_DOWN = int(WinningChestSlotState::COUNT_DOWN);

template <class Books>
void AddBook(Books& books, int id, int number) {
    auto book = std::ranges::find_if(books, [&](const auto& b) { return b.id() == id; });
    if (book == books.end()) {
        books.Add()->set_id(static_cast<decltype(book->id())>(id));
        book = books.end() - 1;
    }
    book->set_number(static_cast<int>(std::clamp<int64_t>(int64_t{book->number()} + number, 0, INT32_MAX)));
}

bool Holds(const google::protobuf::RepeatedField<int>& ids, int id) {
    return std::ranges::count(ids, id) > 0;
}

}  // namespace

void PlayerData::ResetCurrentWinningChestCycle() {
    const int cycle = DesignHelper::GetDesignWinningCycleId(PlayerDataFile->trophyexp());
    Change().set_currentwinningchestcount(0);
    Change().set_currentwinningchestcycleid(cycle);
    Change().set_currentmaxwinningchestincycle(DesignHelper::GetDesignMaxWinningChestInCycle(cycle));
}

int PlayerData::GetWinningChestThreshHold() {
    return GameDay::End();
}
int PlayerData::GetDailyDealThreshHold() {
    return GameDay::End();
}

void PlayerData::CheckWinningChestRewardThisDay() {
    if (!GameDay::IsOver(PlayerDataFile->currentdaybegincountwinningchestreward())) return;
    Change().set_currentwinningchestrewardthisday(0);
    Change().set_currentdaybegincountwinningchestreward(GetWinningChestThreshHold());
}

bool PlayerData::CheckMaxWinningChestRewardPerDay() const {
    return PlayerDataFile->currentwinningchestrewardthisday() >= GAME_SETTING::MAX_WINNING_CHEST_REWARD_PER_DAY;
}

void PlayerData::CheckWinningChestReward() {
    EarnChest(true);
}
void PlayerData::CheckWinningChestRewardNotCount() {
    EarnChest(false);
}

void PlayerData::EarnChest(bool isCounted) {
    userdata::SavedPlayerData& player = Change();
    CheckWinningChestRewardThisDay();
    if (IsCurrentWinningChestSlotsFull()) return;
    if (CheckMaxWinningChestRewardPerDay()) return player.clear_bonuswinningchestitemdata();
    const auto nextChest = [&] {
        return DesignHelper::GetDesignWinningChestId(player.currentwinningchestcycleid(),
                                                     player.currentwinningchestcount());
    };
    if (nextChest() < 0) ResetCurrentWinningChestCycle();  // the tables have a shorter cycle now
    const int chest = nextChest();
    player.set_currentwinningchestcount(player.currentwinningchestcount() + isCounted);
    player.set_currentwinningchestrewardthisday(player.currentwinningchestrewardthisday() + isCounted);
    if (nextChest() < 0) ResetCurrentWinningChestCycle();
    const ChestDesignInfo info = DesignHelper::GetDesignChestInfo(chest, int(GetCurrentMap()), Random::Shared());
    SetPendingChest(info, isCounted ? int(GetCurrentMap()) : info._land_id, -1);
}

void PlayerData::CheckWinningChestTutorial() {
    DesignHelper::GetDesignTutorialWinningChest(Random::Shared());
}

void PlayerData::SetPendingChest(const ChestDesignInfo& chest, int land, int tutorialChest) {
    userdata::WinningChestItemData pending;
    pending.set_chestid(chest._id);
    pending.set_landid(land);
    pending.set_fastbuyprice(DesignHelper::GetDesignGetChestFastOpenPriceRatio());
    pending.set_rewardcoin(chest.Coins());
    pending.set_tutorialchestid(tutorialChest);
    *Change().mutable_bonuswinningchestitemdata() = pending;
}

bool PlayerData::IsCurrentWinningChestSlotsFull() const {
    return std::ranges::none_of(PlayerDataFile->currentwinningchestitems(),
                                [](const auto& chest) { return chest.state() == EMPTY; });
}

int PlayerData::SetCurrentWinningChestSlotData(const userdata::WinningChestItemData& data) {
    for (int i = 0; i < PlayerDataFile->currentwinningchestitems_size(); ++i) {
        if (PlayerDataFile->currentwinningchestitems(i).state() != EMPTY) continue;
        SetNewCurrentWinningChestSlotData(i, data);
        Change().mutable_currentwinningchestitems(i)->set_state(WAITING);
        return i;
    }
    return -1;
}
void PlayerData::SetNewCurrentWinningChestSlotData(int index, const userdata::WinningChestItemData& data) {
    *Change().mutable_currentwinningchestitems(index) = data;
}
void PlayerData::ResetCurrentWinningChestSlot(int index) {
    Change().mutable_currentwinningchestitems(index)->set_state(EMPTY);
}
int PlayerData::GetWinningChestSlotsCountdownIndex() const {
    for (int i = 0; i < PlayerDataFile->currentwinningchestitems_size(); ++i)
        if (PlayerDataFile->currentwinningchestitems(i).state() == COUNT_DOWN) return i;
    return -1;
}

void PlayerData::AddXpTomeBook(XP_TOME_BOOK id, int number) {
    AddBook(*Change().mutable_playerxptomebookremain(), int(id), number);
    SaveAtEndOfFrame();
}
void PlayerData::AddTrophyTomeBook(TROPHY_TOME_BOOK id, int number) {
    AddBook(*Change().mutable_playertrophytomebookremain(), int(id), number);
    SaveAtEndOfFrame();
}

void PlayerData::UnlockStickerSet(STICKER_SET id) {
    if (Holds(PlayerDataFile->unlockablestickersets(), int(id))) return;
    Change().add_unlockablestickersets(static_cast<userdata::STICKER_SET>(id));
}

void PlayerData::AddUsedSticker(STICKER_SET set, const std::string& name) {
    auto& used = *Change().mutable_usedstickers();
    for (int i = 0; i < used.size(); ++i)
        if (int(used[i].setid()) == int(set) && used[i].animnameid() == name) {
            used.DeleteSubrange(i, 1);
            break;
        }
    userdata::Sticker& newest = *used.Add();
    newest.set_setid(userdata::STICKER_SET(set));
    newest.set_animnameid(name);
    if (used.size() > GAME_SETTING::MAX_SAVE_USED_STICKER) used.DeleteSubrange(0, 1);
}

bool PlayerData::IsGemPromotionHasFirstPurchase(int gemPromotionId) const {
    return Holds(PlayerDataFile->currentgempromotionfirstpurchaseitems(), gemPromotionId);
}
bool PlayerData::IsPromotionLandPackPurchased(int promotionLandPackId) const {
    return Holds(PlayerDataFile->promotionlandpackowneditems(), promotionLandPackId);
}
bool PlayerData::IsPromotionLandPackFirstShow(int promotionLandPackId) const {
    return !Holds(PlayerDataFile->promotionlandpackshoweditems(), promotionLandPackId);
}
bool PlayerData::IsPromotionLevelPackPurchased(int promotionLevelPackId) const {
    return Holds(PlayerDataFile->promotionlevelpackowneditems(), promotionLevelPackId);
}
bool PlayerData::IsPromotionLevelPackFirstShow(int promotionLevelPackId) const {
    return !Holds(PlayerDataFile->promotionlevelpackshoweditems(), promotionLevelPackId);
}

int PlayerData::GetCurrentDailyRewardCurrentDay() const {
    const int days = design::Rows<design::Daily_Reward>().size();
    return (PlayerDataFile->dailycurrentday() - 1) % days + 1;
}
