// Over a battle against the AI: ends it either way, and shows what the opponent has in mind.
#include "battle/client/AIOpponent.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/NetworkServerController.h"
#include "battle/sim/HostServerGameManager.h"

class AIDebugPanel : public Component {
public:
    void Describe(Fields& f) override {
        f.Operation("Win", [] { OnBtnForceWinLoseOfflineBattle(true); });
        f.Operation("Lose", [] { OnBtnForceWinLoseOfflineBattle(false); });
        f.Operation("OnBtnShowHideAIInfos", OnBtnShowHideAIInfos);
    }

private:
    // The battle screen's DebugAIText follows the flag.
    static void OnBtnShowHideAIInfos() {
        if (const Ref<AIOpponent> ai = AIOpponent::Instance) ai->IsShowAICheatInfos = !ai->IsShowAICheatInfos;
    }

    static void OnBtnForceWinLoseOfflineBattle(bool isWin) {
        if (!GameManagerController::Instance) return;
        KingdomManagerClient& client = *GameManagerController::Instance->Client_GC;
        const Ref<ClientKingdom> crushed = isWin ? client.EnemyKingdom() : client.HomeKingdom();
        const Ref<ClientKingdom> winner = isWin ? client.HomeKingdom() : client.EnemyKingdom();
        if (!crushed || !winner) return;
        int crushedScore = 0;
        if (HostServerGameManager* match = GameManagerController::Instance->NetworkServer_GC->HostGameManager()) {
            crushedScore = match->GetKingdom(crushed->ClientID)->NumberScore;
            match->IsCompleteBattle = true;
        }
        client.EndGameProcess(crushed->ClientID, crushedScore, winner->ClientID, 3);
    }
};
REGISTER_COMPONENT(AIDebugPanel);
