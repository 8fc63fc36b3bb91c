#include "menu/rules/BattleEntry.h"

#include "battle/net/KingdomJoin.h"
#include "cards/rules/Decks.h"
#include "engine/core/Random.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TutorialSteps.h"
#include "menu/rules/Identity.h"
#include "profile/ChangeProfile.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"

static bool TakeUnplayedArena(PlayerData& profile) {
    if (!profile.PlayerDataFile->hasnewunlockedmap()) return false;
    ChangeProfile().set_hasnewunlockedmap(false);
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

KingdomJoin BattleEntry::JoinOfPlayer(const std::string& clientID, bool isHost) {
    const PlayerData& profile = *PlayerData::Instance;
    KingdomJoin join;
    join.clientID = clientID;
    join.isHost = isHost;
    join.name = profile.PlayerDataFile->playername();
    join.trophy = profile.PlayerDataFile->trophyexp();
    join.playerLevel = profile.PlayerDataFile->level();
    join.announce = Identity::Title();
    join.miniMap = PLAYER_SCENE_DATA::SELECTED_MINI_MAP;
    for (size_t i = 0; i < PLAYER_SCENE_DATA::SLOTS.size(); ++i) {
        const PLAYER_SCENE_DATA::Slot& slot = PLAYER_SCENE_DATA::SLOTS[i];
        join.cards[i] = profile.GetCard(slot.race, slot.soldierClass);
        join.cards[i].SoldierSkinType = slot.skin;
    }
    return join;
}

bool BattleEntry::CanJoin() {
    Decks::HandOverToBattle();
    const std::vector<std::string> values = JoinOfPlayer("me", true).Write(true);
    CommandList line;
    line.Add(COMMAND_ID::NEW_KINGDOM_JOIN, std::vector<Parameter>(values.begin(), values.end()));
    return KingdomJoin::Read(line[0]).has_value();
}

void BattleEntry::CountBattle() {
    Decks::CountPicks();
    AchievementManagerController::Instance->ReportEnterBattle();
    AchievementManagerController::Instance->SaveAchievements();
    DailyQuestController::Instance->ReportDailyQuestEnterOnlineBattle(1);
}
