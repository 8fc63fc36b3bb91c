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

BattleSetup BattleEntry::Prepare(Kind kind, Random& chance) {
    PlayerData& profile = *PlayerData::Instance;
    BattleSetup battle = PLAYER_SCENE_DATA::setup;
    battle.mode = kind == Kind::Lesson                             ? GAME_MODE::TUTORIAL
                  : kind == Kind::Ranked || kind == Kind::Friendly ? GAME_MODE::ONLINE
                                                                   : GAME_MODE::OFFLINE;
    battle.isTraining = kind == Kind::Training;
    battle.isWithoutReward = battle.isTraining || kind == Kind::Friendly;
    const bool isInCurrent =
        battle.isWithoutReward || kind == Kind::Lesson || (kind == Kind::Ranked && TakeUnplayedArena(profile));
    const MINI_MAP current = profile.GetCurrentMap();
    battle.arena = isInCurrent ? current : MINI_MAP(chance.Int(0, int(current) + 1));
    return battle;
}

BattleEntry::Road BattleEntry::CurrentRoad() {
    const int step = PlayerData::Instance->PlayerDataFile->currenttutorialstep();
    if (step <= TUTORIAL_MAIN_STEP::BATTLE_3) return Road::Lesson;
    return step <= TUTORIAL_MAIN_STEP::BATTLE_5 ? Road::Practice : Road::Search;
}

KingdomJoin BattleEntry::JoinOfPlayer(const BattleSetup& battle, const std::string& clientID, bool isHost) {
    const PlayerData& profile = *PlayerData::Instance;
    KingdomJoin join;
    join.clientID = clientID;
    join.isHost = isHost;
    join.name = profile.PlayerDataFile->playername();
    join.trophy = profile.PlayerDataFile->trophyexp();
    join.playerLevel = profile.PlayerDataFile->level();
    join.announce = Identity::Title();
    join.miniMap = battle.arena;
    for (size_t i = 0; i < battle.deck.size(); ++i) {
        const BattleSetup::Slot& slot = battle.deck[i];
        join.cards[i] = profile.GetCard(slot.race, slot.soldierClass);
        join.cards[i].SoldierSkinType = slot.skin;
    }
    return join;
}

bool BattleEntry::CanJoin() {
    Decks::HandOverToBattle();
    const std::vector<std::string> values = JoinOfPlayer(PLAYER_SCENE_DATA::setup, "me", true).Write(true);
    CommandList line;
    line.Add(COMMAND_ID::NEW_KINGDOM_JOIN, std::vector<Parameter>(values.begin(), values.end()));
    return KingdomJoin::Read(line[0]).has_value();
}

void BattleEntry::CountBattle() {
    Decks::CountPicks();
    AchievementManagerController::Instance->ReportEnterBattle();
    AchievementManagerController::Instance->SaveAchievements();
    DailyQuestController::Instance->CheckRefreshDailyQuestItem();  // it may be a few minutes past midnight
    DailyQuestController::Instance->ReportDailyQuestEnterOnlineBattle(1);
}
