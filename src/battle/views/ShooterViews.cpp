// Casters, archers and throwers.
#include "battle/views/ClientShooter.h"

#include "battle/views/Aiming.h"
#include "battle/views/ParticleSystemAutoDestroy.h"
#include "battle/views/Projectile.h"

using Animation = SOLDIER_ANIMATION_NAME;

constexpr float BALLOONS_ARE_HIGHER = 0.35f;  // than other flyers
// Keeps the time of a volley arrow above zero, since Projectile divides the time flown by it.
constexpr float SHORTEST_FLIGHT = 0.1f;

// Aims at the body of the target and flies for as long as SecondsToHit gives for this distance. A
// weapon with a ring also marks the ground on landing, but not under a flyer.
void ClientShooter::ShotArrow() {
    const float distance = DistanceToTarget();
    const Ref<Projectile> shot =
        ShootAt(PointOnBody(EnemyTarget_), distance, SecondsToHit(weapon_.flight.Over(distance)));
    if (!shot || weapon_.ring.empty() || IsFlying(EnemyTarget_)) return;
    // Place and reach are copied as the shot leaves. The ring thus appears where the target stood
    // then, even if it has walked on or the shooter has a new target by the time of landing.
    shot->WhenLanded([ring = weapon_.ring, place = EnemyTarget_->Place(), reach = Design_Data.Area_Attack_Radius] {
        PlayOnGround(ring, place, reach);
    });
}

Ref<Projectile> ClientShooter::ShootAt(Vec2 impact, float distance, float seconds) {
    const std::string projectile =
        weapon_.isForEachSide ? OfItsSide(weapon_.projectile) : std::string(weapon_.projectile);
    // One depth serves for both ends, so the shot doesn't pass behind anything half-way. Against a
    // flyer it goes before everything, whatever the weapon says.
    const float z = IsFlying(EnemyTarget_) ? BEFORE_ALL : weapon_.z;
    // Beyond nearUpTo the flight counts as long and may rise in an arc.
    const Ref<Projectile> shot =
        Launch(projectile, {Muzzle(), z}, {impact, z}, seconds, distance > weapon_.flight.nearUpTo);
    if (shot && weapon_.isTooQuickWhenClose && distance <= weapon_.flight.closeUpTo) shot->HideArrowSprite();
    return shot;
}

// The point is given by the caller, and EnemyTarget_ only tells whether to aim higher. A target
// that is no soldier counts as no balloon. The distance is taken to the point as given, without
// the extra height.
void ClientShooter::ShotArrowToTargetPositions(Vec3 target) {
    const Ref<ClientSoldier> aimedAt = EnemyTarget_.As<ClientSoldier>();
    const bool isBalloon = aimedAt && aimedAt->JobClass == SOLDIER_CLASS::Balloon;
    const Vec2 impact = target.xy() + Vec2{0, isBalloon ? BALLOONS_ARE_HIGHER : 0};
    const float distance = Distance(transform().Position().xy(), target.xy());
    const Ref<Projectile> shot =
        ShootAt(impact, distance, std::max(SHORTEST_FLIGHT, SecondsToHit(weapon_.flight.Over(distance))));
    // Up to this distance only the trail is seen. Arrows at a balloon stay visible, as they still
    // have to climb to it.
    if (shot && !isBalloon && distance <= weapon_.volleyUnseenUpTo) shot->HideArrowSprite();
}

namespace {

// The match lets these shots fly no time: they leave so much earlier in the animation.
constexpr FlightTime HITS_AT_ONCE{.nearUpTo = 1.75f, .closeUpTo = 0.1f, .fromFar = 0, .fromNear = 0, .fromClose = 0};

class ClientPriest : public ClientShooter {
public:
    ClientPriest()
        : ClientShooter({.attack = Animation::ATTACK_1,
                         .projectile = "PriestAttackEff",
                         .flight = FLIGHT_TIME::HOLY_LIGHT,
                         .z = BEFORE_ALL,
                         .ring = "HolyRing"}) {}
};

class ClientShaman : public ClientShooter {
public:
    ClientShaman()
        : ClientShooter({.attack = Animation::ATTACK_2,
                         .projectile = "ShamanAttackEff",
                         .flight = FLIGHT_TIME::CURSE,
                         .z = BEFORE_ALL,
                         .ring = "HexRing"}) {}
    void SetMarchingState() override {
        ClientShooter::SetMarchingState();
        TakeOwnSize();
    }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_TALL_ONE, {}); }
};

class ClientDruid : public ClientShooter {
public:
    // Given by position: attack, projectile, flight and z, in the order in which the others name
    // them. The rest keeps its defaults.
    ClientDruid() : ClientShooter({Animation::ATTACK_1, "DruidMagic", FLIGHT_TIME::CURSE, BEFORE_ALL}) {}
};

class ClientVoid : public ClientShooter {
    // How long the bolt should be seen to fly. It stays apart from weapon_.flight, which the base
    // hands to SecondsToHit and which has to remain 0 here.
    static constexpr FlightTime BOLT{
        .nearUpTo = 1.75f, .closeUpTo = 0.1f, .fromFar = 0.3f, .fromNear = 0.15f, .fromClose = 0.1f};

public:
    ClientVoid()
        : ClientShooter({.attack = Animation::ATTACK_2,
                         .projectile = "VoidAttackEff",
                         .flight = HITS_AT_ONCE,
                         .z = BEFORE_ALL,
                         .isForEachSide = true}) {}
    // On a short way it leaves so much later, or it would crawl.
    void ShotArrow() override {
        // If SecondsToHit(0) gives 0.4 and the bolt needs 0.15 at this distance, it leaves 0.25
        // seconds later. When there is nothing to wait for, it leaves at once.
        const float wait = SecondsToHit(0) - BOLT.Over(DistanceToTarget());
        if (wait <= 0) return ClientShooter::ShotArrow();
        object().After(wait, [this] {
            // The target may be gone by now, or the attack broken off, by a stun for example. Then
            // no bolt leaves.
            if (EnemyTarget_ && CheckIsPlayingAnimation(Animation::ATTACK_2)) ClientShooter::ShotArrow();
        });
    }
};

// Turns with its target all the time.
class ClientHorde : public ClientShooter {
public:
    ClientHorde()
        : ClientShooter({.attack = Animation::ATTACK_2,
                         .projectile = "HarpoonSmall",
                         .flight = FLIGHT_TIME::HARPOON,
                         .z = BEFORE_GROUND_UNITS,
                         .isTooQuickWhenClose = true}) {}
    void UpdateSoldierAttack(float updateTime) override {
        // The base goes first, so the turn follows whatever target it has settled on in this step.
        ClientShooter::UpdateSoldierAttack(updateTime);
        FaceTarget();
    }
};

// Keeps her bow up between two shots. The host tells where each arrow of a volley comes down.
class ClientHuntress : public ClientShooter {
public:
    ClientHuntress()
        : ClientShooter({.attack = Animation::ATTACK_3,
                         .projectile = "HuntressArrow",
                         .flight = HITS_AT_ONCE,
                         .z = BEFORE_GROUND_UNITS,
                         .isForEachSide = true,
                         .volleyUnseenUpTo = 0.5f}) {}

    // Takes the place of the base's state altogether: she looks for a target and no animation is
    // started here.
    void SetFindState() override { LookForTarget(); }
    void OnServerSoldierDoneAttack() override {
        ClientShooter::OnServerSoldierDoneAttack();
        FaceTarget();
    }
    void SetPlayAnimation(std::string_view name, bool isLoop) override {
        // Only STAND is held back, and only during ATTACK_3. Any other animation goes through and
        // ends the pose.
        if (name == Animation::STAND && CheckIsPlayingAnimation(Animation::ATTACK_3)) return;
        ClientShooter::SetPlayAnimation(name, isLoop);
    }
    void SetDeathAnimation() override { FallOnItsBack(); }
};

// The host tells where each of its arrows comes down. Its bow burns while an arrow is on it.
class ClientFletcher : public ClientShooter {
    static constexpr float FAR = 2, MUCH_HIGHER = 2;

public:
    ClientFletcher()
        : ClientShooter({Animation::ATTACK_1, "FletcherArrow", FLIGHT_TIME::FIRE_ARROW, BEFORE_GROUND_UNITS}) {}

    void Created() override {
        ClientShooter::Created();
        // Found once here, since the states and animation events below use it directly.
        flame_ = object().Find("Flame")->Get<Effect>();
    }
    // Height is looked at before distance: from 2.5 above its target it takes ATTACK_3 however far
    // away that is. On level ground, 3 units away gives ATTACK_2 and 1.5 gives ATTACK_1, which
    // also serves when there is no target.
    void Attack() override {
        std::string_view attack = Animation::ATTACK_1;
        if (EnemyTarget_) {
            const float higher = transform().Position().y - EnemyTarget_->GetTransform()->transform.Position().y;
            if (higher > MUCH_HIGHER)
                attack = Animation::ATTACK_3;
            else if (DistanceToTarget() > FAR)
                attack = Animation::ATTACK_2;
        }
        SetPlayAnimation(attack, false);
    }
    // Left empty so that the base's single shot isn't added to the arrows that come through
    // ShotArrowToTargetPositions.
    void ShotArrow() override {}
    void State_Event(const TrackEntry& entry, std::string_view event) override {
        ClientShooter::State_Event(entry, event);
        // An event can still arrive from an animation after death, and must not light the bow that
        // OnDeath has put out.
        if (event == "bow_flame_on" && State != SOLDIER_STATE::DEATH) flame_->Play();
        if (event == "bow_flame_off") flame_->Stop();
    }
    void SetDeployState() override {
        ClientShooter::SetDeployState();
        flame_->Play();
    }
    void OnDeath() override {
        ClientShooter::OnDeath();
        // Put out here, as the event that ends the flame may not come once the attack is broken
        // off.
        flame_->Stop();
    }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_TALL_ONE, {}); }

private:
    Ref<Effect> flame_;
};

REGISTER_COMPONENT(ClientPriest);
REGISTER_COMPONENT(ClientShaman);
REGISTER_COMPONENT(ClientDruid);
REGISTER_COMPONENT(ClientVoid);
REGISTER_COMPONENT(ClientHorde);
REGISTER_COMPONENT(ClientHuntress);
REGISTER_COMPONENT(ClientFletcher);

}  // namespace
