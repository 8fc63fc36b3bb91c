// The end of a battle, step by step: the field, the profile, the record, the screen.
#include "app/audio/AudioController.h"
#include "battle/client/BattleReports.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FinishedBattle.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/client/SpawnController.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/StatisticsController.h"
#include "battle/hud/results/GUIEndBattle.h"
#include "battle/net/NetworkServerController.h"
#include "design/EconomyTables.h"
#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "foundation/Guarded.h"
#include "foundation/PlayerSceneData.h"
#include "online/AnalyticGoogleController.h"
#include "profile/PlayerData.h"
#include "save/BattleFolders.h"
#include "tutorial/rules/TutorialProgress.h"

constexpr float SECONDS_TO_END_SCREEN = 3, MUSIC_FADE_SECONDS = 3;

static void LogToFirebase(bool isWin) {
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    const std::string rank = Text::Upper(design::Rows<design::Rank>()[player.rankid()].name);
    const BattleSetup::Deck& slots = Game().Setup.deck;
    int deploys = 0;
    // The total has to be known before the loop below can work out any slot's share.
    for (const BattleSetup::Slot& slot : slots) deploys += slot.usedInBattle;
    for (size_t i = 0; i < slots.size(); ++i) {
        // The first four slots are reported even when empty, later ones only when they hold a
        // class.
        if (i >= 4 && slots[i].soldierClass == SOLDIER_CLASS::NoneClass) continue;
        // With 12 deploys in all, a slot used 3 times gets 0.25. Without any deploy the share is
        // 0, which avoids dividing by zero.
        const float share = deploys < 1 ? 0 : float(slots[i].usedInBattle) / float(deploys);
        AnalyticGoogleController::LogEventHeroIfno(rank, slots[i].race, slots[i].soldierClass, isWin, share);
    }
    AnalyticGoogleController::LogEventBattleInfo(rank, player.numbattleaday(), Game().Setup.mode != GAME_MODE::ONLINE,
                                                 isWin);
}

static Settlement::Rewards Settle(const ClientKingdom& home, const ClientKingdom& enemy, bool isWin, bool disconnect) {
    // Scores must already be final here. The underdog test is strict: 900 trophies against 1000
    // count, 1000 against 1000 do not.
    const Settlement::Rewards rewards =
        Settlement::Count(Game().Setup, {.isWin = isWin,
                                         .stars = home.Scores,
                                         .isUnderdog = home.KingdomTrophyScore < enemy.KingdomTrophyScore,
                                         .isDisconnect = disconnect});
    Guarded("battle: the tutorial's step", [] { TutorialProgress::EndBattle(Game().Setup); });
    Guarded("battle: quests and achievements", [&] { BattleReports::End(home, enemy, isWin); });
    Settlement::Close();
    // A battle that ended by disconnection is settled but not saved as a record.
    if (!disconnect) Guarded("<>===## SAVE BATTLE RESULT ERROR", [&] { SaveFinishedBattle(home, enemy); });
    GameManagerController::Instance->NetworkServer_GC->SetLocalScore(isWin ? 1 : -1);
    LogToFirebase(isWin);
    return rewards;
}

// A replay shows those that were stored with its battle.
static void HandOverStatistics(const ClientKingdom& home, const ClientKingdom& enemy, bool disconnect) {
    GUIEndBattle& screen = GUIController::Instance->EndScreen();
    StatisticsController& statistics = *StatisticsController::Instance;
    // Without ready statistics the screen is assigned none, neither live nor stored.
    if (!statistics.IsReady()) return;
    // A disconnection shows 0 for the home side in the statistics only; home.Scores itself stays
    // as it is.
    statistics.SetEndBattleData(home.KingdomName, enemy.KingdomName, disconnect ? 0 : home.Scores, enemy.Scores);
    if (!GameManagerController::IsIntoReplayMode()) return screen.AssignData(statistics.GetFullStatisticData());
    const BattleFolders folders(Files::DataFolder());
    // If nothing was stored under this id, the screen is left without assigned data.
    if (const auto stored = folders.LoadDataStatisticById(PLAYER_SCENE_DATA::REPLAY_BATTLE_ID))
        screen.AssignData(*stored);
}

static void ShowEndScreen() {
    Guarded("<>===### ERROR END BATTLE", [] { GameManagerController::Instance->NetworkServer_GC->StopConnecting(); });
    Log::Info("<>===### Battle End PlayEndBattleAnim");
    // This may run seconds after the battle ended, so the GUI is checked again before it is used.
    if (GUIController::Instance) GUIController::Instance->PlayEndBattleAnim();
}

// The winner's id is left unnamed because it is not used: whoever was not crushed has won.
void KingdomManagerClient::EndGameProcess(const std::string& crushedClientID, int crushedNumberScore,
                                          const std::string&, int winNumberScore, bool disconnect) {
    GameManagerController& game = *GameManagerController::Instance;
    const Ref<ClientKingdom> home = Kingdom, enemy = EnemyKingdom();
    // The phase is set to Over a few lines below, so a second call stops here and nothing is
    // settled or counted twice.
    if (game.CurrentPhase() == GameManagerController::Phase::Over || !home || !enemy) return;
    const bool isWin = home->ClientID != crushedClientID, isReplay = GameManagerController::IsIntoReplayMode();
    const Ref<ClientKingdom> winner = isWin ? home : enemy, crushed = isWin ? enemy : home;
    game.Enter(GameManagerController::Phase::Over);
    // Whatever speed the replay ran at, the ending plays at normal speed.
    if (isReplay) World::SetTimeScale(1);
    AudioController& audio = *AudioController::Instance;
    audio.ResetAudioInGame();
    audio.StopCastleBreakFireSound();
    audio.FadeOutMusic(MUSIC_FADE_SECONDS);
    game.Spawner_GC->ClearSpawnningSoldier();
    for (const Ref<ClientTeamSoldier>& team : game.Spawner_GC->WaitingTeams()) team->HideTeamInTheEnd();
    // The clock stops before BattleTime is read for the log at the end.
    BattleTimeManager.StopRunning();
    // Both scores are written before Lose and Victory, and before the statistics, the settlement
    // and the end screen, which read them from the kingdoms.
    crushed->Scores = crushedNumberScore;
    winner->Scores = winNumberScore;
    crushed->Lose();
    winner->Victory();

    GUIController& hud = *GUIController::Instance;
    Guarded("battle: statistics", [&] { HandOverStatistics(*home, *enemy, disconnect); });
    // A replay gets empty rewards and skips Settle, so watching one neither settles the battle
    // again nor saves it again.
    const Settlement::Rewards rewards = isReplay ? Settlement::Rewards{} : Settle(*home, *enemy, isWin, disconnect);
    hud.player.ResetSlots();
    hud.SetState(StateGUIBattle::RESULT);  // nothing is left to give up while the castle falls
    // This comes after the settlement because the screen needs its rewards.
    hud.EndScreen().Initialize({home->KingdomName, home->KingdomAnnounce, home->Scores},
                               {enemy->KingdomName, enemy->KingdomAnnounce, enemy->Scores}, isWin, rewards);
    // After a disconnection the screen comes at once; otherwise it waits 3 seconds. The connection
    // is stopped in the same step, so it too stays until then.
    if (disconnect)
        ShowEndScreen();
    else
        game.OuterDelayMethod_GC.AddNewDelayMethod(ShowEndScreen, SECONDS_TO_END_SCREEN);
    // Lessons stop here and leave no battle time in the analytics.
    if (Game().Setup.IsLesson()) return;
    Log::Info("<>===### Battle time = " + Text::Of(BattleTimeManager.BattleTime));
    // The cast drops the fraction: 184.7 is logged as 184.
    AnalyticGoogleController::LogEventBattleTime(PlayerData::Instance->PlayerDataFile->level(),
                                                 int(BattleTimeManager.BattleTime));
}
