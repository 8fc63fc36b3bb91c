// Throws a hook at an enemy, waits until it holds, and pulls himself there.
#include "app/audio/AudioController.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/TwoPointBeam.h"
#include "engine/scene/Pool.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

class ClientPrism : public ClientSoldier {
    static constexpr float ARRIVED = 0.1f;

    void Attack() override { SetPlayAnimation(isHookAttack_ ? Animation::ATTACK_3 : Animation::ATTACK_2, false); }
    void State_Event(const TrackEntry&, std::string_view event) override {
        if (event != EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE) return;
        AudioController::Instance->PlaySoldierAtkSound(Race, JobClass);
        if (!isHookAttack_ || !EnemyTarget_) return;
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
    // Told of the hook as a buff, he lets go when it is done or taken from him, wherever he is.
    void RemoveBuffEffect(BUFF_EFFECT_TYPE type) override {
        if (type == BUFF_EFFECT_TYPE::PRISM_HOOK_EFFECT && IsHaveBuff(type) && hook_) hook_->Stop();
        ClientSoldier::RemoveBuffEffect(type);
    }
    void UpdateSoldier(float updateTime) override {
        ClientSoldier::UpdateSoldier(updateTime);
        if (hook_ && hook_->IsEffectDone() && IsHaveBuff(BUFF_EFFECT_TYPE::PRISM_HOOK_EFFECT)) hook_->Stop();
        skeleton_->skeleton.Hide(hook_ ? "item_near" : "");  // his anchor is on its way
    }

    Ref<TwoPointBoneHook> hook_;
    BattleTarget hooked_;
};
REGISTER_COMPONENT(ClientPrism);

}  // namespace
