// Labels for developers, hidden until one of them switches them on.
#include "battle/client/AIOpponent.h"
#include "battle/client/GameManagerController.h"
#include "battle/net/NetworkServerController.h"
#include "engine/core/Routine.h"
#include "engine/ui/Label.h"

namespace {

// Who simulates, and how good the line is.
class RoleDebugText : public Component {
    void Enabled() override { StartRoutine(*this, UpdateCoroutine()); }

    Routine UpdateCoroutine() {
        constexpr float SECONDS = 2;
        while (true) {
            if (GameManagerController::Instance && GameManagerController::Instance->NetworkServer_GC)
                Get<Label>()->SetText(GameManagerController::Instance->NetworkServer_GC->RoleText());
            co_await Seconds{SECONDS};
        }
    }
};
REGISTER_COMPONENT(RoleDebugText);

// What the opponent has in mind.
class DebugAIText : public Component {
    void Update(float) override {
        const Ref<AIOpponent> opponent = AIOpponent::Instance;
        Get<Label>()->SetText(opponent && opponent->IsShowAICheatInfos ? opponent->StatusLine() : "");
    }
};
REGISTER_COMPONENT(DebugAIText);

}  // namespace
