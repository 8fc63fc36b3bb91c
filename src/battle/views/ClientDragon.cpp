// Flies on while it looks for a target. From its first victim the lightning goes on to others, which the host tells.
#include "battle/units/FlightTime.h"
#include "battle/views/Aiming.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/TwoPointBeam.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

class ClientDragon : public ClientSoldier {
    static constexpr float STRIKES_BEFORE = 0.03f;  // the tip needs so long
    static constexpr float LIES_THERE = 1;          // seconds, until its last sparks are out

    void Created() override {
        ClientSoldier::Created();
        sparks_ = object().Find("Sparks")->Get<Effect>();
    }
    void Attack() override {
        SetPlayAnimation(IsFlying(EnemyTarget_) ? Animation::ATTACK_1 : Animation::ATTACK_2, false);
    }
    void State_Event(const TrackEntry& entry, std::string_view event) override {
        ClientSoldier::State_Event(entry, event);
        if (event != "fire_attack" || !EnemyTarget_) return;
        object().After(SecondsToHit(FLIGHT_TIME::LIGHTNING.Over(DistanceToTarget())) - STRIKES_BEFORE,
                       [this, target = EnemyTarget_] {
                           if (target && !IBattleObjectIsDead()) ShootLightning(PointOnBody(target));
                       });
    }
    void ShootLightning(Vec2 target) {
        if (object().Find(BUFF_EFFECT_PREFAB_NAME::DRAGON_ATTACK_ELECTTRIC_NAME)) return;  // one at a time
        TwoPointElectricLight::Strike(Muzzle(), target, &object());
    }
    void SetFindState() override { LookForTarget(); }
    void SetDeathAnimation() override { FallOnItsBack(); }
    void OnDeath() override {
        ClientSoldier::OnDeath();
        sparks_->Play();
    }
    void Lose() override {
        ClientSoldier::Lose();
        hasLost_ = true;
        sparks_->Play();
    }
    void DestroySoldier() override {
        const bool hasFallen = State == SOLDIER_STATE::DEATH || hasLost_;
        if (!hasFallen) return ClientSoldier::DestroySoldier();
        if (std::exchange(isLeaving_, true)) return;
        sparks_->Stop();
        object().After(LIES_THERE, [this] { ClientSoldier::DestroySoldier(); });
    }
    void Reset() override {
        hasLost_ = isLeaving_ = false;
        ClientSoldier::Reset();
        sparks_->Clear();
    }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_FLYER, {0, 0.8f, 0}); }

    Ref<Effect> sparks_;  // its lightning leaves the dead body
    bool hasLost_ = false, isLeaving_ = false;
};
REGISTER_COMPONENT(ClientDragon);

}  // namespace
