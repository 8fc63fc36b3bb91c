// The end of a battle, and chests.
#include "Script.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "design/Chests.h"
#include "menu/chests/WinningChestController.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "menu/rules/Payout.h"
#include "profile/PlayerData.h"

PLAY_STEP(decide, "win|lose: waits for the battle to begin, and lets a castle fall") {
    game.WaitUntil([] { return GameManagerController::Instance && GameManagerController::Instance->HasStartBattle(); },
                   "a battle", 60);
    KingdomManagerClient& client = *GameManagerController::Instance->Client_GC;
    const std::string own = client.HomeKingdom()->ClientID, other = client.EnemyKingdom()->ClientID;
    words[0] == "win" ? client.EndGameProcess(other, 1, own, 3) : client.EndGameProcess(own, 1, other, 3);
}
PLAY_STEP(chest, ": the next chest of the cycle flies into the row") {
    PlayerData::Instance->CheckWinningChestReward();
    const int slot = Payout::PlaceChest();
    if (slot < 0) throw Driver::Failure("the row of chests is full");
    StartBattleTabGUINew::Instance->WinningChestGUIController->SetWinningChestSlot(slot);
    game.Wait(0.7f);
}
