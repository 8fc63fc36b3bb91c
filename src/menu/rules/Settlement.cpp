/*
 * Turns the outcome of a battle into changes of the profile. A battle that is counted goes through
 * Count(), which works out the rewards and adds them to the pending bonus fields, and then through
 * Close(), which saves. Battles broken off go through the forfeit and disconnect functions, which
 * hand their trophies to AddImmediateBonusAfterBattle() and save by themselves. The trophy figures
 * come from the reward row of the current map.
 */
#include "menu/rules/Settlement.h"

#include <algorithm>
#include <utility>

#include "ai/AIManager.h"
#include "design/Progression.h"
#include "engine/core/Settings.h"
#include "foundation/GameSetting.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"
#include "profile/Player.h"

static constexpr const char* UNSEEN_LOSS = "UnseenLoss";  // stored setting, 0: trophies

static PlayerData& Profile() {
    return *PlayerData::Instance;
}

static BattleRewardDesignData RewardRow() {
    return DesignHelper::GetDesignBattleRewardData(int(Profile().GetCurrentMap()));
}

static Settlement::Rewards RewardsOf(const Settlement::Outcome& outcome) {
    const BattleRewardDesignData row = RewardRow();
    // The _1 columns are for the underdog, the _2 columns for everyone else. A losing column of 30
    // becomes -30 trophies, while the coins of a loss are added like those of a win.
    if (outcome.isWin && outcome.isUnderdog) return {row.LevelWinningTrophy_1, row.LevelWinningCoin_1};
    if (outcome.isWin) return {row.LevelWinningTrophy_2, row.LevelWinningCoin_2};
    if (outcome.isUnderdog) return {-row.LevelLosingTrophy_1, row.LevelLosingCoin_1};
    return {-row.LevelLosingTrophy_2, row.LevelLosingCoin_2};
}

// Says whether the day has chests left.
static bool EarnChest(const BattleSetup& battle) {
    userdata::SavedPlayerData& player = ChangeProfile();
    Profile().CheckWinningChestRewardThisDay();
    // Asked before the chest is dealt with below, so the answer is the one this battle met, not
    // the one it leaves behind.
    const bool mayGiveChest = !Profile().CheckMaxWinningChestRewardPerDay();
    if (battle.IsLesson() || player.currenttutorialstep() < TUTORIAL_MAIN_STEP::BATTLE_6)
        Profile().CheckWinningChestTutorial();
    else
        Profile().CheckWinningChestReward();
    if (battle.mode == GAME_MODE::ONLINE) player.set_onwinonlinebattle(true);
    return mayGiveChest;
}

Settlement::Rewards Settlement::Count(const BattleSetup& battle, const Outcome& outcome) {
    userdata::SavedPlayerData& player = ChangeProfile();
    const bool hasRewards = !battle.isWithoutReward;
    if (outcome.isWin) {
        player.set_totalwin(player.totalwin() + 1);
    } else {
        player.set_totallose(player.totallose() + 1);
        player.set_losecountforranking(player.losecountforranking() + 1);
    }

    Rewards rewards = hasRewards ? RewardsOf(outcome) : Rewards{};
    const int owned = player.trophyexp() + player.bonustrophy();
    // With 12 trophies owned and a loss of 30, max(-30, -12) gives -12. Unpaid trophies count as
    // owned, so two losses before a payout cannot take more than there is. The inner max keeps a
    // negative sum from turning into a gain.
    rewards.trophies = std::max(rewards.trophies, -std::max(owned, 0));  // what he has not, he cannot lose
    rewards.areSlotsFull = Profile().IsCurrentWinningChestSlotsFull();
    if (hasRewards && outcome.isWin) rewards.mayGiveChest = EarnChest(battle);
    // These coins replace those of the row, even in a battle without reward, and such battles do
    // not reach AIManager.
    if (battle.isTraining || player.currenttutorialstep() <= TUTORIAL_MAIN_STEP::BATTLE_3)
        rewards.coins = DesignHelper::GetDesignTrainningBattleRewardCoin(outcome.isWin);
    else
        AIManager::CountBattle(player, outcome.isWin);
    // Has to follow the choice above, so that it strikes the training coins as well.
    if (outcome.isDisconnect) rewards.coins = 0;

    // On top of what an earlier battle has left unpaid.
    player.set_bonustrophy(player.bonustrophy() + rewards.trophies);
    player.set_bonuscoin(player.bonuscoin() + rewards.coins);
    if (hasRewards && !outcome.isDisconnect) player.set_bonuswallbreaks(player.bonuswallbreaks() + outcome.stars);
    return rewards;
}

void Settlement::Close() {
    userdata::SavedPlayerData& player = ChangeProfile();
    const int battles = player.syncstoragenumberbattles() + 1;
    // The count runs from 1 to the limit and starts again at 1: with a limit of 5, the battle
    // after the fifth stores 1, not 6.
    player.set_syncstoragenumberbattles(battles > GAME_SETTING::NUMBER_BATTLES_TO_UPLOAD_TO_STORAGE ? 1 : battles);
    Profile().SaveGain();
}

void Settlement::Forfeit(const BattleSetup& battle) {
    // The underdog's column is used here, whoever the opponent was.
    if (!battle.isWithoutReward) Profile().AddImmediateBonusAfterBattle(-RewardRow().LevelLosingTrophy_1, 0, 0, 0);
    Profile().SavePlayerData(true, true);
}

void Settlement::ForfeitUnseen(const BattleSetup& battle) {
    const int before = Player().trophyexp();
    Forfeit(battle);
    Profile().WaitForDisk();  // the account follows, and this may be the game's last moment
    // The difference records what was really taken, not what the row asks for: a fall from 100 to
    // 80 stores 20. If nothing was taken, 0 is stored, which TakeUnseenLoss() reads as none.
    Settings::Set(UNSEEN_LOSS, before - Player().trophyexp());
    Settings::Save();
}

int Settlement::TakeUnseenLoss() {
    const int trophies = Settings::Int(UNSEEN_LOSS);
    if (trophies == 0) return 0;
    Settings::Remove(UNSEEN_LOSS);
    Settings::Save();
    return trophies;
}

void Settlement::LoseByDisconnect(const BattleSetup& battle) {
    userdata::SavedPlayerData& player = ChangeProfile();
    if (!battle.isTraining) {
        // The test below sees the counters as this call leaves them. With a win count of 5 and a
        // drop limit of 3 the count then falls to 4; at 3 it would stay.
        AIManager::CountBattle(player, false);
        // The last loss of a row costs the step of an ordinary one, too.
        if (player.airankcontinuouswincount() == 0 && player.continuouswincount() > player.currentaidroplimit())
            player.set_continuouswincount(player.continuouswincount() - 1);
    }
    Forfeit(battle);
}

void Settlement::WinByDisconnect(const BattleSetup& battle) {
    if (!battle.isTraining) AIManager::CountBattle(ChangeProfile(), true);
    // The player gains what a forfeit costs, plus the bonus, where a negative one counts as 0: 20
    // from the row and a bonus of -1 give 20.
    const int trophies = RewardRow().LevelLosingTrophy_1 + std::max(0, PLAYER_SCENE_DATA::TROPHY_TOME_BOOK_BONUS);
    Profile().AddImmediateBonusAfterBattle(trophies, 0, 0, 0);
    Profile().SaveGain();
}
