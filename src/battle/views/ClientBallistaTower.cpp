// A crossbow on a frame. Its bolt goes through all on its way, to the end of its range.
#include "app/audio/AudioController.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/Projectile.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

class ClientBallistaTower : public ClientSoldier {
    static constexpr std::string_view LEVEL = "anim_attack", UP = "anim_attack_up", DOWN = "anim_attack_down";
    static constexpr float SAME_HEIGHT = 0.2f, FLIGHT_SECONDS = 0.2f;

    void Attack() override {
        const float higher =
            EnemyTarget_ ? transform().Position().y - EnemyTarget_->GetTransform()->transform.Position().y : 0;
        SetPlayAnimation(std::abs(higher) <= SAME_HEIGHT ? LEVEL : higher > 0 ? DOWN : UP, false);
    }
    void ShotArrow() override {
        const Vec2 own = transform().Position().xy(), target = EnemyTarget_->GetTransform()->transform.Position().xy();
        const Vec2 end = own + (target - own).Normalized() * Design_Data.Range;
        Launch(OfItsSide("BallistaArrow"), GetAttackModelCenterPos().xy(), end, FLIGHT_SECONDS, false);
    }
    void SetMarchingState() override {  // just after its fall
        ClientSoldier::SetMarchingState();
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_DEPLOY_BALLISTA, 1);
    }
    // Each movement is played once. It neither runs nor cheers, and a lost battle lets it fade.
    void SetPlayAnimation(std::string_view name, bool) override {
        if (name == Animation::RUN || name == Animation::VICTORY) return;
        if (Animation::IsDeath(name)) return FadeAway();
        skeleton_->SetAnimation(name, false).mixDuration = 0;
    }
    void SetFindState() override {
        LookForTarget();
        object().After(Design_Data.Attack_Speed, [this] {
            if (State == SOLDIER_STATE::FIND) SetPlayAnimation(Animation::STAND, false);
        });
    }
    void SetDeathAnimation() override {
        AudioController::Instance->PlaySoldierDieSound(Race, JobClass);
        SetPlayAnimationImmediately(Animation::DEATH_2, false);
    }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_TALL_ONE, {}); }
};
REGISTER_COMPONENT(ClientBallistaTower);

}  // namespace
