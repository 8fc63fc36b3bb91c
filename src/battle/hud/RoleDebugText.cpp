// Who simulates, and how good the line is: a label for developers, hidden until one of them switches it on.
#include "battle/client/GameManagerController.h"
#include "battle/net/NetworkServerController.h"
#include "engine/core/Routine.h"
#include "engine/ui/Label.h"

namespace {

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

}  // namespace
