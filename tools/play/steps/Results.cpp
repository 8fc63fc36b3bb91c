// The end of a battle, and chests.
#include "Script.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/NetworkServerController.h"
#include "battle/sim/HostServerGameManager.h"
#include "design/Chests.h"
#include "menu/chests/WinningChestController.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "menu/rules/Payout.h"
#include "profile/PlayerData.h"

// Waits for the start and not only for the battle's object, since the kingdoms are needed below.
PLAY_STEP(decide, "win|lose: waits for the battle to begin, and lets a castle fall") {
    game.WaitUntil([] { return GameManagerController::Instance && GameManagerController::Instance->HasStartBattle(); },
                   "a battle", 60);
    KingdomManagerClient& client = *GameManagerController::Instance->Client_GC;
    const std::string own = client.HomeKingdom()->ClientID, other = client.EnemyKingdom()->ClientID;
    // The kingdom that falls comes first, with 1, then the winner with 3. Losing swaps the two ids
    // and leaves the numbers where they are.
    words[0] == "win" ? client.EndGameProcess(other, 1, own, 3) : client.EndGameProcess(own, 1, other, 3);
}
PLAY_STEP(raze, "home|enemy castle|wall [LEFT]: a blow of the match, which leaves so many hit points") {
    game.WaitUntil([] { return GameManagerController::Instance && GameManagerController::Instance->HasStartBattle(); },
                   "a battle", 60);
    GameManagerController& battle = *GameManagerController::Instance;
    const std::string home = battle.Client_GC->HomeKingdom()->ClientID,
                      enemy = battle.Client_GC->EnemyKingdom()->ClientID;
    const bool isHome = words[0] == "home";
    // Hit points are changed in the match itself, which runs only at the host. A guest has none
    // and gets a message instead.
    HostServerGameManager* const match = battle.NetworkServer_GC->HostGameManager();
    if (match == nullptr) throw Driver::Failure("the match is at the other player, who hosts");
    // The comparison serves as the index: false is 0, the castle, and true is 1, the wall.
    ServerPillar& pillar = *match->GetKingdom(isHome ? home : enemy)->Pillars[words[1] == "wall"];
    Attacker attacker;
    attacker.clientID = isHome ? enemy : home;
    // The blow is the difference to what shall remain: with 2400 hit points and LEFT 100 it is
    // 2300. Without LEFT it takes all of them.
    pillar.Injure(pillar.GetCurrentHp() - (words.Count() > 2 ? words.Int(2) : 0), attacker);
}
PLAY_STEP(chest, ": the next chest of the cycle flies into the row") {
    PlayerData::Instance->CheckWinningChestReward();
    // A negative slot means that no place was free. The chest is in the profile's row before the
    // screen is told which slot to show.
    const int slot = Payout::PlaceChest();
    if (slot < 0) throw Driver::Failure("the row of chests is full");
    StartBattleTabGUINew::Instance->WinningChestGUIController->SetWinningChestSlot(slot);
    game.Wait(0.7f);
}
