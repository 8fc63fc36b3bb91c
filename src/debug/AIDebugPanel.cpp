// Over a battle against the AI: ends it either way, and shows what the opponent has in mind.
#include "battle/client/AIOpponent.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/NetworkServerController.h"
#include "battle/sim/HostServerGameManager.h"
#include "engine/ui/Label.h"
#include "foundation/VellUtil.h"

class AIDebugPanel : public Component {
public:
    void Describe(Fields& f) override {
        f("DebugAIText", DebugAIText, Needed);
        f.Operation("Win", [] { OnBtnForceWinLoseOfflineBattle(true); });
        f.Operation("Lose", [] { OnBtnForceWinLoseOfflineBattle(false); });
        f.Operation("OnBtnShowHideAIInfos", [this] { OnBtnShowHideAIInfos(); });
    }

    void Update(float) override {
        if (AIOpponent::Instance && AIOpponent::Instance->IsShowAICheatInfos)
            DebugAIText->SetText(AIOpponent::Instance->StatusLine());
    }

private:
    void OnBtnShowHideAIInfos() {
        if (!AIOpponent::Instance) return;
        bool& isShown = AIOpponent::Instance->IsShowAICheatInfos;
        isShown = !isShown;
        DebugAIText->color = isShown ? Color{} : VellUtil::COLOR_ZERO_ALPHA;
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

    Ref<Label> DebugAIText;
};
REGISTER_COMPONENT(AIDebugPanel);
