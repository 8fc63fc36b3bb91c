#include "menu/rules/BattleEntry.h"

#include "cards/rules/Decks.h"
#include "engine/core/Random.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TutorialSteps.h"
#include "profile/PlayerData.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"

static bool TakeUnplayedArena(PlayerData& profile) {
    if (!profile.PlayerDataFile->hasnewunlockedmap()) return false;
    profile.PlayerDataFile->set_hasnewunlockedmap(false);
    profile.SavePlayerData();
    return true;
}

void BattleEntry::Prepare(Kind kind, Random& chance) {
    PlayerData& profile = *PlayerData::Instance;
    const bool isWithoutReward = kind == Kind::Friendly || kind == Kind::Training;
    const bool isInCurrent = isWithoutReward || (kind == Kind::Ranked && TakeUnplayedArena(profile));
    const MINI_MAP current = profile.GetCurrentMap();
    PLAYER_SCENE_DATA::SELECTED_MINI_MAP = isInCurrent ? current : MINI_MAP(chance.Int(0, int(current) + 1));
    PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD = isWithoutReward;
    PLAYER_SCENE_DATA::IS_PLAY_TRAINNING = kind == Kind::Training;
}

BattleEntry::Road BattleEntry::CurrentRoad() {
    const int step = PlayerData::Instance->PlayerDataFile->currenttutorialstep();
    if (step <= TUTORIAL_MAIN_STEP::BATTLE_3) return Road::Lesson;
    return step <= TUTORIAL_MAIN_STEP::BATTLE_5 ? Road::Practice : Road::Search;
}

void BattleEntry::CountBattle() {
    Decks::CountPicks();
    AchievementManagerController::Instance->ReportEnterBattle();
    AchievementManagerController::Instance->SaveAchievements();
    DailyQuestController::Instance->ReportDailyQuestEnterOnlineBattle(1);
}
