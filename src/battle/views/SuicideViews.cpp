// Who fights once: bats that burst, and the spirit that comes for one life.
#include "app/audio/AudioController.h"
#include "battle/views/Aiming.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/HealthDisplay.h"
#include "battle/views/ParticleSystemAutoDestroy.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

// Its one attack ends it: nothing turns it away, and no death is played.
class ClientSuicide : public ClientSoldier {
protected:
    // The base sets the soldier up first; then the flag is cleared, so a soldier set up again can
    // search and attack as at the start.
    void Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team) override {
        ClientSoldier::Initialize(soldierData, team);
        isInSuicideState_ = false;
    }
    // Once the attack has begun, a request to look for a target is dropped, so the burst runs on
    // to its end in State_End.
    void SetFindState() override {
        if (!isInSuicideState_) ClientSoldier::SetFindState();
    }
    // The end of any other animation changes nothing. When an attack ends in a stun, the flag is
    // cleared, and SetFindState and Attack work again; otherwise the finished attack itself sets
    // the state to DEATH.
    void State_End(const TrackEntry& entry) override {
        if (entry.Name() != Animation::ATTACK_1 && entry.Name() != Animation::ATTACK_2) return;
        if (isStunning_)
            isInSuicideState_ = false;  // interrupted: it begins anew
        else
            State = SOLDIER_STATE::DEATH;
    }
    // Goes straight to DestroySoldier and leaves out ClientSoldier::OnDeath.
    void OnDeath() override { DestroySoldier(); }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_FLYER, FLYERS_LIGHT_PLACE); }

    bool isInSuicideState_ = false;
};

class ClientBat : public ClientSuicide {
protected:
    // The flag makes repeated calls harmless to the running animation: a second Attack returns
    // before it could start it again.
    void Attack() override {
        if (isInSuicideState_) return;
        isInSuicideState_ = true;
        SetPlayAnimation(ChooseAttack(), false);
    }
    virtual std::string_view ChooseAttack() const = 0;
    virtual Vec2 BurstsAhead(bool isAtStructure) const = 0;  // of its body, unless its target flies
    void State_Event(const TrackEntry& entry, std::string_view event) override {
        ClientSuicide::State_Event(entry, event);
        if (event == EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE) PlayExplosionEffectParticle();
    }
    // Before the attack it dies as the base has it. During the attack only the state and the
    // health display change here, so the attack animation is not replaced.
    void SetDeathState() override {
        if (!isInSuicideState_) return ClientSuicide::SetDeathState();
        State = SOLDIER_STATE::DEATH;
        if (healthDisplay_) healthDisplay_->DisplayHealth(false, true);
    }
    // The explosion comes first, because BurstPoint reads this object's transform and target, and
    // the base call then destroys the soldier.
    void OnDeath() override {
        PlayExplosionEffectParticle();
        ClientSuicide::OnDeath();
    }
    void PlayExplosionEffectParticle() {
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_SLOW_ELECTRIC, 1);
        PlayEffect("BombShipEMPExplosion", {BurstPoint(), BEFORE_ALL});
    }
    // Three cases. A target on the ground, once the attack has begun, gives a point on its body. A
    // structure, or a ground target before the attack, gives this body's point moved by
    // BurstsAhead. With no target or a flying one it is the body's own point.
    Vec2 BurstPoint() const {
        const bool isStructure = EnemyTarget_ && IsStructure(EnemyTarget_);
        const bool isOnGround = EnemyTarget_ && !isStructure && !IsFlying(EnemyTarget_);
        if (isInSuicideState_ && isOnGround) return PointOnBody(EnemyTarget_);  // its swoop has ended there
        const Vec2 ahead = isStructure || isOnGround ? BurstsAhead(isStructure) : Vec2{};
        // The offset is added before ToWorld, so it turns with the object: for ClientBombBat at a
        // structure, 1.5 along its own x axis, whichever way that points.
        return transform().ToWorld(BodyPoint().xy() + ahead);
    }
};

class ClientBombBat : public ClientBat {
    Vec2 BurstsAhead(bool isAtStructure) const override { return isAtStructure ? Vec2{1.5f, 0} : Vec2{1, 0.3f}; }
    // ATTACK_2 is only for targets on the ground; without a target, or against structures and
    // flyers, it is ATTACK_1.
    std::string_view ChooseAttack() const override {
        return !EnemyTarget_ || IsStructure(EnemyTarget_) || IsFlying(EnemyTarget_) ? Animation::ATTACK_1
                                                                                    : Animation::ATTACK_2;
    }
    // Sets the flag itself instead of going through Attack, so ATTACK_1 is played whatever the
    // target is, and later calls of Attack do nothing.
    void StartSkill(Vec3) override {
        isInSuicideState_ = true;
        SetPlayAnimation(Animation::ATTACK_1, false);
    }
};

class ClientBombShipMinion : public ClientBat {
    Vec2 BurstsAhead(bool) const override { return {0.5f, 0.2f}; }
    // Unlike ClientBombBat, it plays ATTACK_2 against structures too.
    std::string_view ChooseAttack() const override {
        return !EnemyTarget_ || IsFlying(EnemyTarget_) ? Animation::ATTACK_1 : Animation::ATTACK_2;
    }
    void StartSkill(Vec3 position) override {
        ClientBat::StartSkill(position);
        State = SOLDIER_STATE::ATTACK;
        // Comes after the base call, so that ATTACK_1 has the last word.
        SetPlayAnimation(Animation::ATTACK_1, false);
    }
};

// Hovers whatever it is asked to do, until it strikes.
class ClientTheDeath : public ClientSuicide {
    static constexpr std::string_view STRIKE = "anim_attack";

    bool IsHighAbove() const override { return true; }
    void Attack() override { ClientSuicide::SetPlayAnimation(STRIKE, false); }  // at its own pace
    void StartSkill(Vec3) override {
        isInSuicideState_ = true;
        SetPlayAnimation(Animation::ATTACK_1, false);
    }
    // Reduces every request to two animations: any attack name plays STRIKE, all others loop
    // STAND. ATTACK_1 thus becomes STRIKE at attackTimeScale_, while a request for walking leaves
    // a running STAND untouched instead of starting it over. Attack calls the base version
    // directly and so skips the time scale.
    void SetPlayAnimation(std::string_view name, bool isLoop) override {
        const bool isAttack = Animation::IsAttack(name);
        if (!isAttack && CheckIsPlayingAnimation(Animation::STAND)) return;
        ClientSuicide::SetPlayAnimation(isAttack ? STRIKE : Animation::STAND, isLoop || !isAttack);
        // The time scale belongs to the current track, so it can be set only after the strike has
        // been put there.
        if (isAttack) skeleton_->skeleton.Current()->timeScale = attackTimeScale_;
    }
    void SetDeathState() override { State = SOLDIER_STATE::DEATH; }
};

REGISTER_COMPONENT(ClientBombBat);
REGISTER_COMPONENT(ClientBombShipMinion);
REGISTER_COMPONENT(ClientTheDeath);

}  // namespace
