// Who reaches out for an enemy: the dragon with its lightning, the prism with its hook.
#include "battle/client/ClientWall.h"
#include "battle/units/FlightTime.h"
#include "battle/views/Aiming.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/TwoPointBeam.h"
#include "engine/scene/Pool.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

// Flies on while it looks for a target. From its first victim the lightning goes on to others, which the host tells.
class ClientDragon : public ClientSoldier {
    static constexpr float STRIKES_BEFORE = 0.03f;  // the tip needs so long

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
    void SetFindState() override { LookForTarget(); }
    void SetDeathAnimation() override { FallOnItsBack(); }
    void OnDeath() override {
        ClientSoldier::OnDeath();
        sparks_->Play();
    }
    void Lose() override {
        ClientSoldier::Lose();
        sparks_->Play();
    }
    void Reset() override {
        ClientSoldier::Reset();
        sparks_->Clear();
    }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_FLYER, {0, 0.8f, 0}); }

    Ref<Effect> sparks_;  // its lightning leaves the dead body
};

// Throws a hook at an enemy, waits until it holds, and pulls itself there.
class ClientPrism : public ClientSoldier {
    static constexpr float ARRIVED = 0.1f;

    void Attack() override { SetPlayAnimation(isHookAttack_ ? Animation::ATTACK_3 : Animation::ATTACK_2, false); }
    void ShotArrow() override {
        if (!isHookAttack_) return;
        isHookAttack_ = false;
        if (!hook_) ThrowHook();
        EnemyTarget_ = {};
    }
    void ThrowHook() {
        const Ref<Object> taken = Pool::Take(BUFF_EFFECT_PREFAB_NAME::PRISM_HOOK_EFFECT_NAME, &object());
        if (!taken) return;
        taken->transform.SetPosition({Muzzle(), transform().Position().z - 1});
        hook_ = taken->Get<TwoPointBoneHook>();
        hooked_ = EnemyTarget_;
        hook_->Play(hooked_->GetTransform());
    }
    void UpdateSoldierFind(float updateTime) override {
        if (hook_ && EnemyTarget_ && EnemyTarget_ != hooked_) hook_->Stop();  // on to the next one, and on foot
        if (!hook_) return ClientSoldier::UpdateSoldierFind(updateTime);
        if (!hook_->IsEffectDone() || !EnemyTarget_) return;
        const float walkingSpeed = speed_;
        speed_ *= Design_Data.Hook_Speed_Multiply;
        ClientSoldier::UpdateSoldierFind(updateTime);
        speed_ = walkingSpeed;
        if (Distance(Place(), EnemyTarget_->Place() + enemyOffsetPosition_) <= ARRIVED) hook_->Stop();
    }
    void UpdateSoldier(float updateTime) override {
        ClientSoldier::UpdateSoldier(updateTime);
        skeleton_->skeleton.Hide(hook_ ? "item_near" : "");  // his anchor is on its way
    }

    Ref<TwoPointBoneHook> hook_;
    BattleTarget hooked_;
};

REGISTER_COMPONENT(ClientDragon);
REGISTER_COMPONENT(ClientPrism);

}  // namespace
