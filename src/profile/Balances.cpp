// Coins, gems and talent stones, stamina, experience and levels.
#include <algorithm>

#include "engine/core/Log.h"
#include "foundation/TimeService.h"
#include "profile/Payment.h"
#include "profile/PlayerData.h"
#include "save/StoredCard.h"

static int Sum(int balance, int change) {
    return static_cast<int>(std::clamp<int64_t>(int64_t{balance} + change, 0, INT32_MAX));
}

void PlayerData::AddCoin(int number) {
    Change().set_coin(Sum(PlayerDataFile->coin(), number));
}

void PlayerData::AddTalentStone(int number) {
    Change().set_talentstone(Sum(PlayerDataFile->talentstone(), number));
}

void PlayerData::AddGiftMoney(int value) {
    Change().set_money(Sum(PlayerDataFile->money(), value));
}

void PlayerData::AddGems(int number) {
    AddGiftMoney(number);
    GemsChanged(number, PlayerDataFile->money());
}

static void AddStamina(userdata::SavedPlayerData& player, int stamina) {
    const int most = std::max(0, player.maxremainstaminaforenterbattle());
    player.set_remainstaminaforenterbattle(std::min(Sum(player.remainstaminaforenterbattle(), stamina), most));
}

void PlayerData::AddStaminaForEnterBattle(int stamina) {
    AddStamina(Change(), stamina);
}

void PlayerData::RefillStamina(int stamina) {
    SavePlayerData(false, false);
    AddStamina(Unmarked(PlayerDataFile), stamina);
    Unmarked(PlayerDataFile).set_lastesttimegivestamina(TimeService::GetCurrentTimeStamp());
}

void PlayerData::AddImmediateBonusAfterBattle(int bonusTrophy, int coin, int talentStone, int stamina) {
    Log::Info("battle left early: trophies " + std::to_string(bonusTrophy) + ", coins " + std::to_string(coin));
    AddCoin(coin);
    AddTalentStone(talentStone);
    AddStaminaForEnterBattle(stamina);
    IncreaseSyncXp();
    AddTrophyExp(bonusTrophy, false);
}

void PlayerData::ClaimBonusAchievement(int gems) {
    AddGems(gems);
    SaveAtEndOfFrame();
}

void PlayerData::ClaimUltimateThankYouReward() {
    Change().set_isclaimedultimatethankyoureward(true);
    WriteCard({GAME_SETTING::ULTIMATE_THANKYOU_SOLDIER_RACE, GAME_SETTING::ULTIMATE_THANKYOU_SOLDIER_CLASS,
               GAME_SETTING::ULTIMATE_THANKYOU_SOLDIER_SKIN_TYPE},
              *Change().add_unlockultimateskintypes());
    ThankYouRewardClaimed();
}

void PlayerData::setOnBonusCharacter(const std::vector<Card>& bonusKinds) {
    Change().set_ishavebonuscharacters(true);
    for (const Card& card : bonusKinds) {
        Change().add_bonussoldierraces(static_cast<int>(card.SoldierRace));
        Change().add_bonussoldierclasses(static_cast<int>(card.SoldierClass));
    }
}
void PlayerData::SetOffBonusCharacter() {
    Change().set_ishavebonuscharacters(false);
    Change().clear_bonussoldierraces();
    Change().clear_bonussoldierclasses();
}

bool PlayerData::CheckCanIncreaseLevel(int64_t xp) const {
    return PlayerDataFile->level() < GAME_SETTING::MAX_PLAYER_LEVEL &&
           PlayerDataFile->levelxp() + xp >= PlayerDataFile->design_data().nextlevelexppoint();
}

bool PlayerData::IncreasePlayerXP(int64_t xp) {
    userdata::SavedPlayerData& player = Change();
    if (player.level() >= GAME_SETTING::MAX_PLAYER_LEVEL) return false;
    const bool isNextLevel = CheckCanIncreaseLevel(xp);
    player.set_levelxp(player.levelxp() + xp);
    if (!isNextLevel) return false;
    player.set_level(player.level() + 1);
    player.set_ishavebonus(true);
    if (player.level() < GAME_SETTING::MAX_PLAYER_LEVEL) {
        player.set_levelxp(player.levelxp() - player.design_data().nextlevelexppoint());
        RefreshThresholds();
    }
    Log::Info("player: level " + std::to_string(player.level()));
    return true;
}

void PlayerData::DecreasePlayerLevel(int numlevel) {
    if (PlayerDataFile->level() - numlevel <= 0) return;
    Change().set_levelxp(0);
    Change().set_level(PlayerDataFile->level() - numlevel);
    RefreshThresholds();
}

void PlayerData::AddSyncXp(int64_t syncXp) {
    Unmarked(PlayerStuffDataFile).set_syncxp(PlayerStuffDataFile->syncxp() + syncXp);
    SaveAtEndOfFrame(false);
}

void PlayerData::IncreaseSyncGameProcessPerBattle(int number) {
    Unmarked(PlayerStuffDataFile)
        .set_syncgameprocessperbattle(PlayerStuffDataFile->syncgameprocessperbattle() + number);
    SaveAtEndOfFrame(false);
}

void PlayerData::UpdateLastSyncFirebaseStorageTime() {
    Unmarked(PlayerStuffDataFile).set_lastsyncfirebasestoragetime(TimeService::GetCurrentTimeStamp());
    SaveAtEndOfFrame(false);
}

Payment Pay(Purse purse, int64_t price, int64_t shownPrice) {
    PlayerData& profile = *PlayerData::Instance;
    const userdata::SavedPlayerData& player = *profile.PlayerDataFile;
    if (price < 0) return Payment::Refused;
    if (price != shownPrice) return Payment::Repriced;
    const int64_t balance = purse == Purse::Coins  ? player.coin()
                            : purse == Purse::Gems ? player.money()
                                                   : player.talentstone();
    if (balance < price) return Payment::TooDear;
    if (price == 0) return Payment::Done;
    switch (purse) {
        case Purse::Coins: profile.AddCoin(int(-price)); break;
        case Purse::Gems: profile.AddGems(int(-price)); break;
        case Purse::TalentStones: profile.AddTalentStone(int(-price)); break;
    }
    return Payment::Done;
}
