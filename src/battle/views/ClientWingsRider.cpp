// An orc on a flying beetle. Hit for the last time it falls from the saddle and goes on as one of the horde, if it
// lives.
#include "app/audio/AudioController.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/views/ClientShooter.h"
#include "battle/views/DruidMagicRope.h"
#include "battle/views/ParticleSystemAutoDestroy.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

// Draws two skeletons as one unit while isRising_ holds: SetPlayAnimation() starts matching
// animations on rider and beetle, and LateUpdate() copies the rider's colours to the beetle. The
// first SetDeathState() clears the flag and drops the rider to the ground, where Land() finishes
// the change. From then on animations, death and upgrades take the way of a unit on foot. Reset()
// and Enabled() put the pair together again for the next use.
class ClientWingsRider : public ClientShooter {
    static constexpr float FALL_SECONDS = 0.25f, VANISH_SECONDS = 0.2f, DUST_SIZE = 0.5f, SADDLE_HEIGHT = 0.39f;
    static constexpr std::string_view PET_ATTACK = "anim_attack_2_air";

public:
    ClientWingsRider()
        : ClientShooter({.attack = Animation::ATTACK_1,
                         .projectile = "HarpoonSmall",
                         .flight = FLIGHT_TIME::HARPOON,
                         .z = BEFORE_GROUND_UNITS,
                         .isTooQuickWhenClose = true}) {}

private:
    // The beetle is drawn by the view's own object, the rider sits on one of its bones.
    Ref<SkeletonRenderer> FindSkeleton() const override { return object().Find("Rider")->Get<SkeletonRenderer>(); }
    void Created() override {
        pet_ = Get<SkeletonRenderer>();
        saddle_ = object().Find("Rider")->Get<BoneFollower>();
        pet_->skeleton.completed.Add(this, &ClientWingsRider::Pet_State_Complete);
        ClientShooter::Created();
        // Read after the base's Created(), since this class does not set goldenParticles_ itself.
        // Land() and Reset() both reckon from this stored place.
        sparklePlace_ = goldenParticles_->transform.LocalPosition();
    }
    void Enabled() override {
        // Must come before the animation: a view whose last user had fallen would otherwise play
        // the one for a unit on foot and leave the beetle out.
        isRising_ = true;
        saddle_->SetEnabled(true);
        SetPlayAnimation(Animation::STAND, true);
    }

    void SetPlayAnimation(std::string_view name, bool isLoop) override {
        if (!isRising_) return ClientShooter::SetPlayAnimation(name, isLoop);
        if (CheckIsPlayingAnimation("anim_victory_air")) return;
        struct Both {
            std::string_view rider, pet;
            float timeScale;
        };
        // A name that is none of these four, such as a death, makes both fall.
        const Both both = Animation::IsAttack(name)    ? Both{"anim_attack_2_air", PET_ATTACK, attackTimeScale_}
                          : name == Animation::RUN     ? Both{"anim_run_air", Animation::RUN, speedScale_}
                          : name == Animation::STAND   ? Both{"anim_stand_air", Animation::STAND, 1}
                          : name == Animation::VICTORY ? Both{"anim_victory_air", Animation::VICTORY, 1}
                                                       : Both{"anim_falling_down", Animation::DEATH_2, 1};
        // Starting the run again would throw the loop back to its first frame.
        if (name == Animation::RUN && CheckIsPlayingAnimation(both.rider)) return;
        TrackEntry& entry = skeleton_->SetAnimation(both.rider, isLoop);
        // The rider changes pose at once, without a blend from the last animation.
        entry.mixDuration = 0;
        entry.timeScale = both.timeScale;
        pet_->SetAnimation(both.pet, isLoop).timeScale = both.timeScale;
    }
    void State_Complete(const TrackEntry& entry) override {
        // The attack in the saddle has a name of its own, so its end is handled here. Standing
        // goes through SetPlayAnimation() and so brings the beetle back to rest too.
        if (entry.Name() == "anim_attack_2_air")
            SetPlayAnimation(Animation::STAND, true);
        else
            ClientShooter::State_Complete(entry);
    }
    void Pet_State_Complete(const TrackEntry& entry) {
        // The beetle is hidden only when its fall has played to the end; Reset() shows it again.
        if (entry.Name() == Animation::DEATH_2) pet_->SetEnabled(false);
    }

    // Both look alike whoever changes them: half transparent while they are deployed, red when hit.
    void LateUpdate(float) override {
        // After the fall the beetle keeps the last colours it was given, and the rider's no longer
        // reach it.
        if (!isRising_) return;
        pet_->color = skeleton_->color;
        pet_->tint = skeleton_->tint;
    }
    void ChangeSkin(SOLDIER_SKIN_TYPE skinType) override {
        ClientShooter::ChangeSkin(skinType);
        // After the base, so that the beetle takes over the look the rider has now.
        pet_->SetLook(skeleton_->Look());
    }

    // Goes by the saddle instead of SoldierType, which the fall does not change here.
    bool IsOnFoot() const override { return !isRising_; }
    // What floats over his head, and what holds him, is as much higher as his saddle.
    Vec3 Seat() const { return {0, isRising_ ? skeleton_->transform().LocalPosition().y : 0}; }
    Vec3 GetRopeLocalPosition() const override { return ClientShooter::GetRopeLocalPosition() + Seat(); }
    Vec3 GetAttackDownIconLocalPosition() const override {
        return ClientShooter::GetAttackDownIconLocalPosition() + Seat();
    }
    void UpdateSoldierAttack(float updateTime) override {
        ClientShooter::UpdateSoldierAttack(updateTime);
        // Turns him on every update of an attack, so that he keeps facing a target that moves.
        FaceTarget();
    }

    // The first command to die is the fall. The host sends a second one when nobody has healed it meanwhile.
    void SetDeathState() override {
        if (!isRising_) return ClientShooter::SetDeathState();
        pet_->SetAnimation(Animation::DEATH_2, false);
        // Cleared before the steps below, so that they find a unit on foot: Seat() gives no height
        // any more, and SetPlayAnimation() leaves the beetle's fall alone.
        isRising_ = false;
        SetPlayAnimationImmediately(Animation::STAND, true);
        // A rope that holds him stays, but is set up anew for a Horde and at the place without the
        // height of the saddle.
        if (rope_) rope_->Initialize(Debuff_Rope_Position, SOLDIER_CLASS::Horde, this);
        using enum BUFF_EFFECT_TYPE;
        // Only these end with the fall. The slowing effects are not in the list; Land() moves them
        // down to him.
        for (const BUFF_EFFECT_TYPE buff :
             {DEBUFF_ATTACK_DOWN, DEBUFF_STUNNING, DEBUFF_BEAST_STUNNING, DEBUFF_TITAN_STUNNING, BUFF_SPEED,
              DRAGON_ELECTRIC_LIGHT, PRISM_HOOK_EFFECT})
            RemoveBuffEffect(buff);
        SetOnLoseTarget();
        // Not DEATH: IBattleObjectIsDead() must stay false, as the unit goes on fighting on foot.
        State = SOLDIER_STATE::STAND;
        AudioController::Instance->PlaySoldierDieSound(Race, JobClass);
        // Must be off before the move, or the saddle's bone would keep pulling him back up.
        saddle_->SetEnabled(false);
        // Down to the origin of the view, which is its place on the ground. He keeps his own z, so
        // his depth in the drawing does not change.
        Tween::LocalMove(&skeleton_->object(), {0, 0, skeleton_->transform().LocalPosition().z}, FALL_SECONDS)
            .Ease(Ease::InCubic)
            .Then([this] { Land(); });
    }
    void Land() {
        PlayEffect("smoke_hero_down", transform().Position(), DUST_SIZE);
        // Reckoned from the stored place, not the present one, so the height is never taken off
        // twice: a y of 0.9 becomes 0.51.
        goldenParticles_->transform.SetLocalPosition(sparklePlace_ - Vec3{0, SADDLE_HEIGHT, 0});
        for (const std::string_view kept :
             {BUFF_EFFECT_PREFAB_NAME::SLOW_DOWN_DEBUFF_NAME, BUFF_EFFECT_PREFAB_NAME::FROZEN_SLOW_EFECT})
            if (const Ref<Object> worn = object().Find(kept)) worn->transform.SetLocalPosition(BodyPoint());
    }
    // A lost battle: both fall, and nobody sees him land.
    void Lose() override {
        // Called while isRising_ still holds, so that a death animation started there makes the
        // beetle fall as well.
        ClientShooter::Lose();
        if (!isRising_) return;
        // Also stops LateUpdate() from copying colours, so the fade below takes the rider alone
        // and the beetle's fall stays visible.
        isRising_ = false;
        skeleton_->AlphaTo(0, VANISH_SECONDS).Ease(Ease::Linear);
    }
    void SetDeathAnimation() override {
        // The sound of a Horde, because the rider's own was played at the fall.
        AudioController::Instance->PlaySoldierDieSound(Race, SOLDIER_CLASS::Horde);
        SetPlayAnimation(Animation::DEATH, false);
    }
    void Upgrade(const Ser_Soldier& upgradeData) override {
        const Ref<ClientKingdom> kingdom = GameManagerController::Instance->Client_GC->GetKingdom(ClientID);
        if (isRising_ || !kingdom) return ClientShooter::Upgrade(upgradeData);
        // On foot he gets the Horde's record for the same unit level and card level, not the
        // rider's values that came in. In the saddle, or when no kingdom is found for ClientID,
        // the given record is used as it is.
        ClientShooter::Upgrade(kingdom->GetUnitRecord(SOLDIER_RACE::Orc, SOLDIER_CLASS::Horde, upgradeData.Level,
                                                      upgradeData.CardUpgradeData.Level));
    }
    void Reset() override {
        ClientShooter::Reset();
        // The next user must not inherit a fall that is still under way.
        Tween::DropAll(skeleton_->transform());
        goldenParticles_->transform.SetLocalPosition(sparklePlace_);
        pet_->SetEnabled(true);
        // LateUpdate() stopped at the fall, so the beetle may still carry the red of the last hit.
        pet_->color = {};
        pet_->tint = {};
    }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_MAN, isRising_ ? Vec3{0, 0.45f, 0} : Vec3{}); }

    Ref<SkeletonRenderer> pet_;
    Ref<BoneFollower> saddle_;
    Vec3 sparklePlace_;  // in the saddle
    // True all the time he is in the saddle, not just while going up. Cleared by the fall or a
    // lost battle, and set again only in Enabled().
    bool isRising_ = true;
};
REGISTER_COMPONENT(ClientWingsRider);

}  // namespace
