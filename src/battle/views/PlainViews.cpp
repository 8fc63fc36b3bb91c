// Units that fight hand to hand, or shoot without anything that flies: little more than their own skeleton.
#include "battle/views/ClientSoldier.h"

#include "app/audio/AudioController.h"
#include "battle/client/ClientWall.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

class ClientSwordman : public ClientSoldier {
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_MAN, {}); }
};
class ClientLancer : public ClientSoldier {
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_MAN, {}); }
};
class ClientRider : public ClientSoldier {
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_RIDER, {}); }
};
class ClientSkeleton : public ClientSoldier {
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_MAN, {}); }
    void Attack() override { SetPlayAnimation(Animation::ATTACK_2, false); }
};
class ClientGrove : public ClientSoldier {
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_MAN, {}); }
};
class ClientGunner : public ClientSoldier {
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_MAN, {}); }
};
class ClientGladiator : public ClientSoldier {
    void Attack() override { SetPlayAnimation(Animation::ATTACK_1, false); }
};

REGISTER_COMPONENT(ClientSwordman);
REGISTER_COMPONENT(ClientLancer);
REGISTER_COMPONENT(ClientRider);
REGISTER_COMPONENT(ClientSkeleton);
REGISTER_COMPONENT(ClientGrove);
REGISTER_COMPONENT(ClientGunner);
REGISTER_COMPONENT(ClientGladiator);

// After a run-up its blow is a charge, and the gate feels the first one of each fight most.
class ClientGiant : public ClientSoldier {
    static constexpr float DISTANCE_FIRST_ATTACK = 0.3f;
    static constexpr float CHARGE_SHAKE = 1, BLOW_SHAKE = 0.5f;

    void Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team) override {
        ClientSoldier::Initialize(soldierData, team);
        runUp_ = 0;
        isFirstAttack_ = true;
    }
    void UpdateSoldierMarching(float updateTime) override {
        ClientSoldier::UpdateSoldierMarching(updateTime);
        runUp_ += speed_ * updateTime;
    }
    void UpdateSoldierFind(float updateTime) override {
        ClientSoldier::UpdateSoldierFind(updateTime);
        runUp_ += speed_ * updateTime;
    }
    void SetAttackState(const BattleTarget& target, Vec3 soldierPosition, bool isHookAttack, int) override {
        ClientSoldier::SetAttackState(target, soldierPosition, isHookAttack, 0);
        isFirstAttack_ = true;
    }
    void Attack() override {
        SetPlayAnimation(runUp_ >= DISTANCE_FIRST_ATTACK ? Animation::ATTACK_1 : Animation::ATTACK_2, false);
        runUp_ = 0;
    }
    void State_Event(const TrackEntry& entry, std::string_view event) override {
        ClientSoldier::State_Event(entry, event);
        const std::string_view name = event.substr(0, event.find('_'));
        const Ref<ClientWall> wall = EnemyTarget_.As<ClientWall>();
        if (name == "atk1" && isFirstAttack_) {
            isFirstAttack_ = false;
            if (wall) wall->ShakeGate(CHARGE_SHAKE);
        }
        if (name == "atk2" && wall) wall->ShakeGate(BLOW_SHAKE);
    }
    void SetDeathAnimation() override {
        AudioController::Instance->PlaySoldierDieSound(Race, JobClass);
        SetPlayAnimation(Animation::DEATH_2, false);
    }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_RIDER, {}); }

    float runUp_ = 0;  // walked since the last blow
    bool isFirstAttack_ = true;
};
REGISTER_COMPONENT(ClientGiant);

}  // namespace
