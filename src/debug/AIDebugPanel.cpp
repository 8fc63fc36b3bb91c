// Over a battle against the AI: ends it either way, and shows what the opponent has in mind.
#include "battle/client/AIOpponent.h"
#include "battle/client/GameManagerController.h"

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
        if (GameManagerController::Instance) Game().Exit.ForceEndGameFromMenu(isWin ? -1 : 0);
    }
};
REGISTER_COMPONENT(AIDebugPanel);
