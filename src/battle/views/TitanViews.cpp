// Titans come in a meteor: nothing is seen of them before it bursts.
#include "battle/views/ClientSoldier.h"
#include "battle/views/HealthDisplay.h"

namespace {

class ClientBaseTitan : public ClientSoldier {
    static constexpr float LATEST_SIGHT = 0.6f;

    void SetMarchingState() override {
        State = SOLDIER_STATE::MARCHING;
        object().After(LATEST_SIGHT, [this] { skeleton_->color.a = 1; });
    }
    void OnDeath() override {
        ClientSoldier::OnDeath();
        if (healthDisplay_) healthDisplay_->Reset();
    }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_TALL_ONE, {}); }
};
REGISTER_COMPONENT(ClientBaseTitan);

}  // namespace
