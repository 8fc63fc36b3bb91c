// Throws a chain of axes; when all are thrown it waits for the next chain. In its rage it throws two at a time, without
// a pause.
#include "battle/views/Aiming.h"
#include "battle/views/ClientShooter.h"
#include "battle/views/Projectile.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

// Draws the axe thrower's attacks by mood: Calm waits until timeToAttack_ reaches attackSpeed_,
// Berserk attacks whenever isAttackOnce_ has been cleared, WithoutAxes does nothing. The axes
// leave later, in State_Event(), which counts them in thrown_ against NumberShoots.
// ResetChainsShot() starts a new chain in the Calm mood, while StartSkill() and EndSkill() leave
// thrown_ as it is.
class ClientSpearman : public ClientShooter {
    enum class Mood { Calm, Berserk, WithoutAxes };
    static constexpr float SECOND_FLIES_LONGER = 1.25f;

public:
    ClientSpearman()
        : ClientShooter({.attack = Animation::ATTACK_1,
                         .projectile = "ThrowerAxeWithIllusion",
                         .flight = FLIGHT_TIME::AXE,
                         .z = BEFORE_GROUND_UNITS}) {}

private:
    void Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team) override {
        ClientShooter::Initialize(soldierData, team);
        mood_ = Mood::Calm;
        thrown_ = 0;
    }
    void UpdateSoldierAttack(float updateTime) override {
        switch (mood_) {
            case Mood::WithoutAxes: return;
            case Mood::Berserk:
                if (isAttackOnce_ || thrown_ > Design_Data.NumberShoots) return;
                isAttackOnce_ = true;
                SetPlayAnimation(Animation::ATTACK_2, false);
                skeleton_->skeleton.Current()->trackTime = updateTime;  // the host's clock runs already
                return;
            case Mood::Calm:
                // The scale shortens the wait: with attackSpeed_ 1.2 and a scale of 1.5 the attack
                // starts after 0.8 seconds.
                timeToAttack_ += attackTimeScale_ * updateTime;
                if (timeToAttack_ < attackSpeed_ || isAttackOnce_) return;
                isAttackOnce_ = true;
                return Attack();
        }
    }
    void ShotArrow() override {}  // counted below
    void State_Event(const TrackEntry& entry, std::string_view event) override {
        ClientShooter::State_Event(entry, event);
        const bool isSecond = event == "deal_damage_2";
        if (event != EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE && !isSecond) return;
        // With NumberShoots 4, the events that find thrown_ at 0 to 3 throw and a fifth does not.
        // A flight of 0.4 seconds goes in as 0.5 for the second axe, so a pair does not land
        // together.
        if (thrown_ < Design_Data.NumberShoots) Shoot(false, isSecond ? SECOND_FLIES_LONGER : 1);
        // Counts the event even when Shoot() had no target and threw nothing.
        ++thrown_;
    }
    void Shoot(bool isStraight, float durationScale) {
        if (!EnemyTarget_) return;
        const float distance = DistanceToTarget();
        const Ref<Projectile> axe =
            ShootAt(PointOnBody(EnemyTarget_), distance, SecondsToHit(weapon_.flight.Over(distance) * durationScale));
        if (axe && isStraight) axe->FlyFlat();
    }
    void State_Complete(const TrackEntry& entry) override {
        // The base is not called, so the end of an attack neither clears isAttackOnce_ nor changes
        // the animation here.
        if (Animation::IsDeath(entry.Name())) DestroySoldier();
    }

    void StartSkill(Vec3 position) override {
        ClientShooter::StartSkill(position);
        mood_ = Mood::Berserk;
        // An attack begun in the Calm mood would otherwise hold back the first one of the rage.
        isAttackOnce_ = false;
    }
    void EndSkill(Vec3) override {
        mood_ = Mood::WithoutAxes;
        SetPlayAnimation(Animation::STAND, true);
    }
    void ResetChainsShot() override {
        mood_ = Mood::Calm;
        thrown_ = 0;
        timeToAttack_ = 0;
        isAttackOnce_ = false;
    }
    void SetAttackState(const BattleTarget& target, Vec3 soldierPosition, bool isHookAttack, int) override {
        ClientShooter::SetAttackState(target, soldierPosition, isHookAttack, 0);
        // In the rage each attack command from the host allows one more animation. In the other
        // moods this line leaves the flag alone.
        if (mood_ == Mood::Berserk) isAttackOnce_ = false;
    }
    void SetOnLoseTarget() override { EnemyTarget_ = {}; }
    void OnServerSoldierDoneAttack() override {
        ClientShooter::OnServerSoldierDoneAttack();
        FaceTarget();
    }

    Mood mood_ = Mood::Calm;
    int thrown_ = 0;  // in this chain
};
REGISTER_COMPONENT(ClientSpearman);

}  // namespace
