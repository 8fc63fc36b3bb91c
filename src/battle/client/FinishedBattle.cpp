/*
 * Puts a battle that has begun into the log on this device so that it can be played again. The
 * pipe already holds the commands; it is given the players, then the result of both sides, and
 * last writes everything together with the statistics.
 */
#include "battle/client/FinishedBattle.h"

#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/hud/StatisticsController.h"
#include "battle/net/NetworkServerController.h"
#include "battle/net/PipeCommandController.h"
#include "engine/core/Files.h"
#include "save/BattleFolders.h"

// Filled by position: the order must match the fields of BattleSide.
static BattleSide SideOf(const ClientKingdom& kingdom) {
    return {kingdom.ClientID,           kingdom.KingdomName,  kingdom.KingdomAnnounce, kingdom.Scores,
            kingdom.KingdomTrophyScore, kingdom.SoldierRaces, kingdom.SoldierClasses,  kingdom.SoldierSkinTypes};
}

void SaveFinishedBattle(const ClientKingdom& home, const ClientKingdom& enemy) {
    StatisticsController& statistics = *StatisticsController::Instance;
    if (!statistics.IsReady()) return;  // it has not begun: nothing to count or to play again
    if (Game().Setup.IsReplay() || Game().Setup.IsLesson() || Game().Setup.isTraining) return;
    PipeCommandController& pipe = *GameManagerController::Instance->PipeCommand_GC;
    // A guest who took over the match has the host's role by now, but is still recorded as the
    // guest he was.
    const bool wasHost =
        GameManagerController::GetIsHost() && !GameManagerController::Instance->NetworkServer_GC->IsFakingHost();
    pipe.SetClientIDsToData(home.ClientID, enemy.ClientID, wasHost, home.KingdomTrophyScore, enemy.KingdomTrophyScore);
    pipe.SetBattleResultData(SideOf(home), SideOf(enemy));
    pipe.SaveBattleData(BattleFolders(Files::DataFolder()), &statistics.GetFullStatisticData());
}
