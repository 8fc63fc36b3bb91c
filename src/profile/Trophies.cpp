// Trophies, the rank that they give, and the arena in which the player fights.
#include <algorithm>
#include <utility>

#include "design/DesignTexts.h"
#include "design/Progression.h"
#include "design/Ranks.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"
#include "profile/PlayerData.h"

void PlayerData::TrophySet(int trophies) {
    Change().set_trophyexp(trophies);
    Change().set_trophyexphighest(std::max(trophies, PlayerDataFile->trophyexphighest()));
}

void PlayerData::RefreshThresholds() {
    *Change().mutable_design_data() =
        DesignHelper::GetDesignPlayerData(PlayerDataFile->level(), PlayerDataFile->rankid());
}

void PlayerData::SetRankOfTrophies() {
    const DesignHelper::RankInfo rank = DesignHelper::GetDesignRankInfoFromTrophyExp(PlayerDataFile->trophyexp());
    Change().set_rankid(rank.rankId);
    Change().set_ranklevel(rank.rankLevel);
    RefreshThresholds();
    UpdateUnlockMap(PlayerDataFile->trophyexp());
}

void PlayerData::ForceSetTrophy(int trophies) {
    trophies = std::max(0, trophies);
    Log::Warning("trophies set from " + std::to_string(PlayerDataFile->trophyexp()) + " to " +
                 std::to_string(trophies));
    Change().set_trophyexp(trophies);
    Change().set_trophyexphighest(trophies);
    SetRankOfTrophies();
}

bool PlayerData::AddTrophyExp(int trophyExp, bool forceDownRank) {
    if (std::exchange(isNotQuitter, false)) trophyExp = 0;
    if (trophyExp < 0) LoseTrophies(trophyExp, forceDownRank);
    const bool hasRisen = trophyExp >= 0 && GainTrophies(trophyExp);
    UpdateUnlockMap(PlayerDataFile->trophyexp());
    if (trophyExp >= 0) TrophiesGained(trophyExp);
    return hasRisen;
}

void PlayerData::LoseTrophies(int trophyExp, bool forceDownRank) {
    userdata::SavedPlayerData& player = Change();
    const int left = player.trophyexp() + trophyExp;
    if (left < Thresholds().minranktrophyxp()) {
        if (!forceDownRank) return TrophySet(Thresholds().minranktrophyxp());
        if (player.rankid() > 0) {
            player.set_rankid(player.rankid() - 1);
            player.set_ranklevel(2);
        }
        RefreshThresholds();
    }
    TrophySet(std::max(0, left));
    if (left < Thresholds().minranktrophylevel_2())
        player.set_ranklevel(0);
    else if (left < Thresholds().minranktrophylevel_3())
        player.set_ranklevel(1);
}

// One rank or one tier at a time.
bool PlayerData::GainTrophies(int trophyExp) {
    userdata::SavedPlayerData& player = Change();
    if (player.rankid() >= GAME_SETTING::MAX_RANK_LEVEL - 1) {
        TrophySet(Thresholds().maxranktrophyxp());
        return false;
    }
    const int sum = static_cast<int>(std::min<int64_t>(int64_t{player.trophyexp()} + trophyExp, INT32_MAX));
    TrophySet(sum);
    if (sum >= Thresholds().maxranktrophyxp()) {
        player.set_rankid(player.rankid() + 1);
        player.set_ranklevel(0);
        RefreshThresholds();
        return true;
    }
    const bool isNextTier = (player.ranklevel() == 0 && sum >= Thresholds().minranktrophylevel_2()) ||
                            (player.ranklevel() == 1 && sum >= Thresholds().minranktrophylevel_3());
    if (isNextTier) player.set_ranklevel(player.ranklevel() + 1);
    return isNextTier;
}

void PlayerData::UpdateUnlockMap(int trophyExp) {
    if (trophyExp < DesignHelper::GetTroyphyExpUnlockToMap(0)) return;
    userdata::SavedPlayerData& player = Change();
    const MINI_MAP before = GetCurrentMap(), arena = DesignHelper::GetCurrentMapBaseOnTrophyExp(trophyExp);
    SetCurrentMap(arena);
    const bool isFirstTime = player.highestunlockedmap() < static_cast<int>(arena);
    if (isFirstTime) {
        player.set_highestunlockedmap(static_cast<int>(arena));
        player.set_hasnewunlockedmap(true);
        player.set_needradomcardatnewmap(true);
    }
    if (arena == before) return;
    AddNews(userdata::News::NEW_ARENA).set_isfirsttime(isFirstTime);
    ArenaChanged(arena);
}

int PlayerData::GetTrophyExpBaseOnWinLose() {
    const userdata::SavedPlayerData& player = *PlayerDataFile;
    const BattleRewardDesignData reward = DesignHelper::GetDesignBattleRewardData(int(GetCurrentMap()));
    const int64_t score = int64_t{player.totalwin()} * reward.LevelWinningTrophy_1 -
                          int64_t{player.losecountforranking()} * reward.LevelLosingTrophy_1;
    if (score >= 0) return static_cast<int>(std::min<int64_t>(score, INT32_MAX));
    // Defeats below nothing are forgiven.
    Change().set_losecountforranking(
        static_cast<int>(player.losecountforranking() + score / reward.LevelLosingTrophy_1));
    return 0;
}

void PlayerData::ReduceRank(int numRank) {
    if (PlayerDataFile->rankid() - numRank < 0) return;
    Change().set_rankid(PlayerDataFile->rankid() - numRank);
    Change().set_ranklevel(0);
    RefreshThresholds();
    TrophySet(Thresholds().minranktrophyxp());
}

void PlayerData::ReduceRankLevel(int numRankLevel) {
    const int tier = PlayerDataFile->ranklevel() - numRankLevel;
    if (tier < 0) return;
    Change().set_ranklevel(tier);
    if (tier == 0) TrophySet(Thresholds().minranktrophyxp());
    if (tier == 1) TrophySet(Thresholds().minranktrophylevel_2());
}

MINI_MAP PlayerData::GetCurrentMap() const {
    return PlayerDataFile->unlockmap_size() > 0 ? static_cast<MINI_MAP>(PlayerDataFile->unlockmap(0)) : MINI_MAP::HOLLY;
}

void PlayerData::PutInOnlyArena(MINI_MAP arena) {
    Change().clear_unlockmap();
    Change().add_unlockmap(static_cast<int>(arena));
}

void PlayerData::SetCurrentMap(MINI_MAP mapID) {
    PutInOnlyArena(mapID);
    SaveAtEndOfFrame();
}

void PlayerData::AddNewMap(MINI_MAP mapID) {
    Change().add_unlockmap(static_cast<int>(mapID));
}

bool PlayerData::IsMapUnlocked(MINI_MAP mapId) const {
    return std::ranges::count(PlayerDataFile->unlockmap(), static_cast<int>(mapId)) > 0;
}

bool PlayerData::CheckMapNewUnlock(MINI_MAP mapID) {
    if (PlayerDataFile->landmaxunlocked() >= static_cast<int>(mapID)) return false;
    Change().set_landmaxunlocked(static_cast<int>(mapID));
    return true;
}

void PlayerData::IncreaseBreakWallCount() {
    Change().set_numbreakwall(PlayerDataFile->numbreakwall() + 1);
}
void PlayerData::IncreaseBreakCastleCount() {
    Change().set_numbreakcastle(PlayerDataFile->numbreakcastle() + 1);
}
