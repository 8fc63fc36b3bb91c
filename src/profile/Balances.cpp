// Coins, gems and talent stones, stamina, experience and levels.
#include <algorithm>

#include "engine/core/Log.h"
#include "profile/PlayerData.h"
#include "profile/ProfileScreens.h"
#include "save/StoredCard.h"

static int Sum(int balance, int change) {
    return static_cast<int>(std::clamp<int64_t>(int64_t{balance} + change, 0, INT32_MAX));
}

void PlayerData::AddCoin(int number) {
    PlayerDataFile->set_coin(Sum(PlayerDataFile->coin(), number));
}

void PlayerData::AddTalentStone(int number) {
    PlayerDataFile->set_talentstone(Sum(PlayerDataFile->talentstone(), number));
}

void PlayerData::AddGems(int number) {
    PlayerDataFile->set_money(Sum(PlayerDataFile->money(), number));
    ProgressReports::Get().ReportIncreaseGem(number, PlayerDataFile->money());
    if (number < 0) ProgressReports::Get().ReportSpendGem(number);
}

void PlayerData::AddStaminaForEnterBattle(int stamina) {
    const int most = std::max(0, PlayerDataFile->maxremainstaminaforenterbattle());
    PlayerDataFile->set_remainstaminaforenterbattle(
        std::min(Sum(PlayerDataFile->remainstaminaforenterbattle(), stamina), most));
}

void PlayerData::AddImmediateBonusAfterBattle(int bonusTrophy, int coin, int talentStone, int stamina) {
    Log::Info("battle left early: trophies " + std::to_string(bonusTrophy) + ", coins " + std::to_string(coin));
    AddCoin(coin);
    AddTalentStone(talentStone);
    AddStaminaForEnterBattle(stamina);
    PlayerStuffDataFile->set_syncxp(PlayerStuffDataFile->syncxp() + 1);
    AddTrophyExp(bonusTrophy, false);
}

void PlayerData::ClaimBonusAchievement(int gems) {
    AddGems(gems);
    SavePlayerData(true);
}

void PlayerData::ClaimUltimateThankYouReward() {
    PlayerDataFile->set_isclaimedultimatethankyoureward(true);
    WriteCard({GAME_SETTING::ULTIMATE_THANKYOU_SOLDIER_RACE, GAME_SETTING::ULTIMATE_THANKYOU_SOLDIER_CLASS,
               GAME_SETTING::ULTIMATE_THANKYOU_SOLDIER_SKIN_TYPE},
              *PlayerDataFile->add_unlockultimateskintypes());
    ProfileScreens::Get().RemoveStarterPromotion();
    SavePlayerData();
}

void PlayerData::setOnBonusCharacter(const std::vector<Card>& bonusKinds) {
    PlayerDataFile->set_ishavebonuscharacters(true);
    for (const Card& card : bonusKinds) {
        PlayerDataFile->add_bonussoldierraces(static_cast<int>(card.SoldierRace));
        PlayerDataFile->add_bonussoldierclasses(static_cast<int>(card.SoldierClass));
    }
}
void PlayerData::SetOffBonusCharacter() {
    PlayerDataFile->set_ishavebonuscharacters(false);
    PlayerDataFile->clear_bonussoldierraces();
    PlayerDataFile->clear_bonussoldierclasses();
}

bool PlayerData::CheckCanIncreaseLevel(int64_t xp) const {
    return PlayerDataFile->level() < GAME_SETTING::MAX_PLAYER_LEVEL &&
           PlayerDataFile->levelxp() + xp >= PlayerDataFile->design_data().nextlevelexppoint();
}

bool PlayerData::IncreasePlayerXP(int64_t xp) {
    userdata::SavedPlayerData& player = *PlayerDataFile;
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
    PlayerDataFile->set_levelxp(0);
    PlayerDataFile->set_level(PlayerDataFile->level() - numlevel);
    RefreshThresholds();
}

void PlayerData::AddSyncXp(int64_t syncXp) {
    PlayerStuffDataFile->set_syncxp(PlayerStuffDataFile->syncxp() + syncXp);
    SavePlayerStuffData();
}

void PlayerData::IncreaseSyncGameProcessPerBattle(int number) {
    PlayerStuffDataFile->set_syncgameprocessperbattle(PlayerStuffDataFile->syncgameprocessperbattle() + number);
    SavePlayerStuffData();
}
