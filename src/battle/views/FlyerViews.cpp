// Angels, balloons and machines: what flies, and what burns where its shots land.
#include "battle/views/Aiming.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/GroundFire.h"
#include "battle/views/ParticleSystemAutoDestroy.h"
#include "battle/views/Projectile.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

// It goes on flying while it looks for a target.
class ClientFlyer : public ClientSoldier {
protected:
    void SetFindState() override { LookForTarget(); }
    void SetPositionAndVelocity(Vec3 position, Vec3 velocity) override {
        // The sign of the way still to go gives the direction, so it is measured before the base
        // class receives the new position.
        Face(position.x - transform().Position().x);
        ClientSoldier::SetPositionAndVelocity(position, velocity);
    }
    void Attack() override {
        // One clip is for targets in the air, the other for those on the ground. Subclasses that
        // have a single attack override this.
        SetPlayAnimation(IsFlying(EnemyTarget_) ? Animation::ATTACK_1 : Animation::ATTACK_2, false);
    }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_FLYER, FLYERS_LIGHT_PLACE); }
};

class ClientAngel : public ClientFlyer {
    // No projectile flies: the effect appears at once on the body of the target.
    void ShotArrow() override { PlayEffect(OfItsSide("AngelAttackEff"), {PointOnBody(EnemyTarget_), BEFORE_ALL}); }
};

// Machines burst where they are hit for the last time.
class ClientMachine : public ClientFlyer {
protected:
    void OnDeath() override {
        // Read before the base class handles the death, so that the explosion sits where the body
        // was at that moment.
        const Vec2 body = transform().ToWorld(BodyPoint().xy());
        ClientFlyer::OnDeath();
        PlayEffect("air_explosion_01", {body, BEFORE_ALL});
    }
};

class ClientCore : public ClientMachine {
    static constexpr float DRAWN_LANE = 4.2f;

    bool IsHighAbove() const override { return true; }
    void Attack() override {
        // Scales the "lane" of the skeleton to the damage width in the record: a width of 2.1
        // against the drawn 4.2 gives a factor of 0.5. It is set anew with each attack, before the
        // clip starts.
        skeleton_->skeleton.Stretch("lane", Design_Data.Burning_Damage_Range_Width / DRAWN_LANE);
        SetPlayAnimation(Animation::ATTACK_2, false);
    }
};

// One rain of bullets at a time, which stays where its target was.
class ClientHelicopter : public ClientMachine {
    void Attack() override { SetPlayAnimation(Animation::ATTACK_2, false); }
    void ShotArrow() override {
        // Shots that come while the rain still plays add nothing, and the rain does not move to a
        // new target.
        if (rain_ && rain_->GetInChildren<Effect>()->IsPlaying()) return;
        const float reach = Design_Data.Burning_Damage_Range;
        rain_ = PlayOnGround("HelicopterRain", EnemyTarget_->Place(), reach);
        // PlayOnGround scales both axes by reach; a helicopter that is mirrored needs the same
        // size with x negated.
        if (rain_ && transform().Scale().x < 0) rain_->transform.SetLocalScale({-reach, reach, 1});
    }
    void OnDeath() override {
        ClientMachine::OnDeath();
        // The rain ends with its helicopter. Dropping the reference lets a pooled helicopter start
        // its next life without the old rain.
        if (rain_) rain_->GetInChildren<Effect>()->Stop();
        rain_ = nullptr;
    }

    Ref<Object> rain_;
};

class ClientBombShip : public ClientMachine {
    void ShotArrow() override {
        const Vec3 impact{PointOnBody(EnemyTarget_), BEFORE_ALL};
        const Ref<Projectile> shot = Launch("DragonFireBullet", {Muzzle(), BEFORE_ALL}, impact, SecondsToHit(0), false);
        if (!shot) return;
        // In the air the shot ends in an explosion; only a target on the ground leaves fire
        // behind.
        if (IsFlying(EnemyTarget_)) return shot->SetImpact("DragonFireBulletExplosion");
        // The place is copied at launch, so the fire starts there even if the target has moved on
        // or gone. The ship may itself be gone before the shot lands, hence the check of self.
        shot->WhenLanded([self = Ref<ClientSoldier>(this), below = EnemyTarget_->Place()] {
            if (self) GroundFire::Light(*self, below, self->Design_Data.Duration);
        });
    }
};

// Reloads when the host counts no rocket any more. The clip of it is stretched to the time that it takes.
class ClientBazooka : public ClientMachine {
    static constexpr std::string_view RELOAD = "anim_reload";
    static constexpr float ROCKET_SECONDS = 0.2f;

    void Attack() override {
        // With no rocket left, this attack becomes the reload and fires nothing.
        if (currentNumBullet_ < 1) {
            SetPlayAnimation(RELOAD, false);
            TrackEntry& entry = *skeleton_->skeleton.Current();
            // A clip of 1 second with a ReloadTime of 2 runs at 0.5 and so fills the 2 seconds. A
            // ReloadTime of 0 leaves the clip at its own speed and avoids a division by zero.
            if (Design_Data.ReloadTime > 0) entry.timeScale = entry.Length() / Design_Data.ReloadTime;
            return;
        }
        SetPlayAnimation(Animation::ATTACK_2, false);
        // Counted when the attack clip starts, not when ShotArrow launches the rocket.
        --currentNumBullet_;
    }
    void ShotArrow() override {
        const Vec3 impact{PointOnBody(EnemyTarget_), BEFORE_ALL};
        const Ref<Projectile> shot =
            Launch(OfItsSide("Rocket"), {Muzzle(), BEFORE_ALL}, impact, SecondsToHit(ROCKET_SECONDS), false);
        if (!shot) return;
        if (IsFlying(EnemyTarget_)) return shot->SetImpact("DragonFireBulletExplosion");
        // Place and radius are copied, so the flash needs neither the shooter nor the target to be
        // there at landing.
        shot->WhenLanded([place = EnemyTarget_->Place(), reach = Design_Data.Area_Attack_Radius] {
            PlayOnGround("RocketFlash", place, reach);
        });
    }
    void State_Complete(const TrackEntry& entry) override {
        ClientSoldier::State_Complete(entry);
        // Only a reload that has run to its end refills the rockets; until then the count stays
        // below 1 and a further Attack would start the reload again.
        if (entry.Name() != RELOAD) return;
        currentNumBullet_ = Design_Data.MaxNumAmmo;
        SetPlayAnimation(Animation::STAND, true);
    }
};

// Nothing is left of it but its explosion.
class ClientBalloon : public ClientSoldier {
    static constexpr float BOMB_SECONDS = 0.5f, BODY_HEIGHT = 1.2f;

    void Attack() override { SetPlayAnimation(Animation::ATTACK_1, false); }
    void ShotArrow() override {
        // Aims at the position of the target's object rather than at a point on its body, as the
        // bomb falls to the ground.
        const Vec2 below = EnemyTarget_->GetTransform()->transform.Position().xy();
        Launch("Bomb", {Muzzle(), BEFORE_GROUND_UNITS}, {below, BEFORE_GROUND_UNITS}, SecondsToHit(BOMB_SECONDS),
               false);
    }
    void OnDeath() override {
        // The explosion is an object of its own, so it stays visible when the balloon's skeleton
        // is made transparent below.
        PlayEffect("balloon_explosion", {GetAttackModelCenterPos().xy(), BEFORE_ALL});
        ClientSoldier::OnDeath();
        skeleton_->color.a = 0;
    }
    Vec3 GetAttackModelCenterPos() const override { return transform().Position() + Vec3{0, BODY_HEIGHT, 0}; }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_FLYER, {0, 0.8f, 0}); }
};

// The unnamed namespace hides these classes from other files, so they are registered here.
// ClientFlyer and ClientMachine serve as bases and have no entry.
REGISTER_COMPONENT(ClientAngel);
REGISTER_COMPONENT(ClientCore);
REGISTER_COMPONENT(ClientHelicopter);
REGISTER_COMPONENT(ClientBombShip);
REGISTER_COMPONENT(ClientBazooka);
REGISTER_COMPONENT(ClientBalloon);

}  // namespace
