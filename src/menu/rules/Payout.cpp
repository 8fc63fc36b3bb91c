/*
 * Moves the pending rewards of a battle out of the bonus fields of the profile, one kind per
 * method. Each payment first asks its Has method and returns an empty result when nothing is
 * pending, so a second call in a row pays nothing. PayAll() runs them one after the other and
 * keeps only the answer about the rank.
 */
#include "menu/rules/Payout.h"

#include "menu/rules/DailyChests.h"
#include "profile/ChangeProfile.h"
#include "profile/Player.h"
#include "quests/rules/DailyQuestController.h"

static PlayerData& Profile() {
    return *PlayerData::Instance;
}
bool Payout::HasTrophies() {
    // Unlike coins and stars, pending trophies can be negative after a defeat, so the test is for
    // anything but zero.
    return Player().bonustrophy() != 0;
}
bool Payout::HasCoins() {
    return Player().bonuscoin() > 0;
}
bool Payout::HasStars() {
    return Player().bonuswallbreaks() > 0;
}
bool Payout::HasChest() {
    return Player().has_bonuswinningchestitemdata();
}

bool Payout::IsPending() {
    return HasTrophies() || HasCoins() || HasStars() || HasChest();
}

bool Payout::PayTrophies() {
    if (!HasTrophies()) return false;
    const int trophies = Player().bonustrophy();
    ChangeProfile().set_bonustrophy(0);
    const bool isRankUp = Profile().AddTrophyExp(trophies, true);
    if (isRankUp) Profile().AddNews(userdata::News::RANK_UP);
    return isRankUp;
}

int Payout::PayCoins() {
    if (!HasCoins()) return 0;
    const int coins = Player().bonuscoin();
    ChangeProfile().set_bonuscoin(0);
    Profile().AddCoin(coins);
    return coins;
}

Payout::Stars Payout::PayStars() {
    if (!HasStars()) return {};
    Stars stars{.won = Player().bonuswallbreaks()};
    ChangeProfile().set_bonuswallbreaks(0);
    Profile().IncreaseBreakWallCount();
    // Three stars count once as a wall and once as a castle, one star only as a wall.
    if (stars.won >= 2) Profile().IncreaseBreakCastleCount();
    if (StarChest::IsUsedUp()) return stars;

    stars.fitting = StarChest::AddStars(stars.won);
    DailyQuestController::Instance->ReportDailyQuestCollectStar(stars.won);
    Profile().SavePlayerData(true);
    return stars;
}

int Payout::PlaceChest() {
    if (!HasChest()) return -1;
    const int slot = Profile().SetCurrentWinningChestSlotData(Player().bonuswinningchestitemdata());
    // Cleared only now, because the record handed over above is read from this very field.
    ChangeProfile().clear_bonuswinningchestitemdata();
    return slot;
}

bool Payout::PayAll() {
    const bool isRankUp = PayTrophies();
    PayCoins();
    PayStars();
    PlaceChest();
    return isRankUp;
}
