// Units whose blows are more than a blow: charges, waves, slashes, fires.
#include "app/audio/AudioController.h"
#include "battle/client/ClientWall.h"
#include "battle/client/GameManagerController.h"
#include "battle/units/Bandit.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/GroundFire.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

// After a run-up its blow is a charge.
class ClientCharger : public ClientSoldier {
    // Distance walked since the last blow from which on the next one is a charge.
    static constexpr float DISTANCE_FIRST_ATTACK = 0.3f;

protected:
    void Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team) override {
        ClientSoldier::Initialize(soldierData, team);
        runUp_ = 0;
    }
    // Walking counts in both moving states, here and in UpdateSoldierFind. At a speed of 1.5,
    // three steps of 0.1 s add up to 0.45, which is enough for a charge.
    void UpdateSoldierMarching(float updateTime) override {
        ClientSoldier::UpdateSoldierMarching(updateTime);
        runUp_ += speed_ * updateTime;
    }
    void UpdateSoldierFind(float updateTime) override {
        ClientSoldier::UpdateSoldierFind(updateTime);
        runUp_ += speed_ * updateTime;
    }
    void Attack() override {
        // The fixed choice replaces the random one of the base. The run-up is used up by the blow
        // whichever it was, so a unit that stays in place goes on with ATTACK_2.
        SetPlayAnimation(runUp_ >= DISTANCE_FIRST_ATTACK ? Animation::ATTACK_1 : Animation::ATTACK_2, false);
        runUp_ = 0;
    }

private:
    float runUp_ = 0;  // walked since the last blow
};

// A charger in all respects; only its light for a new level has a size of its own.
class ClientCavalry : public ClientCharger {
    void ShowUpgradeEffect() override { CreateLevelUpEffect({0.3f, 0.3f, 1}, {}); }
};

// Targets that are not a wall are left alone, so callers need not look at what they hit.
void ShakeGate(const BattleTarget& target, float strength) {
    if (const Ref<ClientWall> wall = target.As<ClientWall>()) wall->ShakeGate(strength);
}
constexpr float CHARGE_SHAKE = 1, BLOW_SHAKE = 0.5f;

// "atk1_heavy" is an "atk1".
std::string_view KindOf(std::string_view event) {
    // Without an underscore find returns npos, and substr then gives the whole name. The result
    // points into the event's own characters and must not outlive them.
    return event.substr(0, event.find('_'));
}

// The gate feels the first charge of each fight most.
class ClientGiant : public ClientCharger {
    void Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team) override {
        ClientCharger::Initialize(soldierData, team);
        isFirstAttack_ = true;
    }
    void SetAttackState(const BattleTarget& target, Vec3 soldierPosition, bool isHookAttack, int) override {
        // The number of bullets is not passed on; the base always gets 0.
        ClientCharger::SetAttackState(target, soldierPosition, isHookAttack, 0);
        isFirstAttack_ = true;
    }
    // The base comes first and deals with the hit itself. Then the first "atk1" shakes the gate
    // with 1 and clears the flag, later ones do nothing, and each "atk2" shakes it with 0.5.
    void State_Event(const TrackEntry& entry, std::string_view event) override {
        ClientCharger::State_Event(entry, event);
        if (KindOf(event) == "atk1" && isFirstAttack_) {
            isFirstAttack_ = false;
            ShakeGate(EnemyTarget_, CHARGE_SHAKE);
        }
        if (KindOf(event) == "atk2") ShakeGate(EnemyTarget_, BLOW_SHAKE);
    }
    // Chooses the second death animation; the rest of the way, from fade to removal, stays that of
    // the base.
    void SetDeathAnimation() override { FallOnItsBack(); }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_RIDER, {}); }

    bool isFirstAttack_ = true;
};

// The ground rolls away from its fists.
class ClientBeast : public ClientSoldier {
    void Created() override {
        ClientSoldier::Created();
        // Both the child and its effect must exist; nothing later tests wave_.
        wave_ = object().Find("Wave")->Get<Effect>();
    }
    void Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team) override {
        ClientSoldier::Initialize(soldierData, team);
        // The wave is drawn as far as the blow reaches, counted from the unit's middle: a bound of
        // 0.3, a range of 0.5 and a damage range of 1.2 make a scale of 2.
        const float reach = Design_Data.BoundRange + Design_Data.Range + Design_Data.AoeDamageRange;
        wave_->transform().SetLocalScale({reach, reach, 1});
    }
    void Attack() override { SetPlayAnimation(Animation::ATTACK_2, false); }
    void State_Event(const TrackEntry& entry, std::string_view event) override {
        ClientSoldier::State_Event(entry, event);
        if (KindOf(event) == "atk1") ShakeGate(EnemyTarget_, CHARGE_SHAKE);
        if (KindOf(event) != "atk2") return;
        ShakeGate(EnemyTarget_, BLOW_SHAKE);
        // Reached by "atk2" alone, as the test above has left for every other event.
        wave_->Restart();
    }
    void SetDeathAnimation() override { FallOnItsBack(); }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_RIDER, {}); }

    Ref<Effect> wave_;
};

// Cuts a circle through all who stand around it.
class ClientAxe : public ClientSoldier {
    void Created() override {
        ClientSoldier::Created();
        slash_ = object().Find("Slash")->Get<Effect>();
    }
    void Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team) override {
        ClientSoldier::Initialize(soldierData, team);
        // The circle grows with both values: a radius of 1 and a range of 0.5 give a scale of 1.5.
        const float reach = Design_Data.Area_Attack_Radius + Design_Data.Range;
        slash_->transform().SetLocalScale({reach, reach, 1});
    }
    void Attack() override { SetPlayAnimation(Animation::ATTACK_1, false); }
    void State_Event(const TrackEntry& entry, std::string_view event) override {
        ClientSoldier::State_Event(entry, event);
        // No name is tested here, so each event starts the slash anew, not only the one that deals
        // damage. Keep that in mind before adding events to any of its animations.
        slash_->Restart();
    }

    Ref<Effect> slash_;
};

// His spear sends a cut through all before him; on arrival he calls all around him to hurry.
class ClientCentaurus : public ClientSoldier {
    static constexpr float CUT_BEGINS = 0.5f, CUT_SECONDS = 0.2f, CUT_FRONT = 0.25f;

    void Created() override {
        ClientSoldier::Created();
        cut_ = object().Find("WindCutter")->Get<Effect>();
    }
    void Attack() override { SetPlayAnimation(Animation::ATTACK_1, false); }
    void State_Event(const TrackEntry& entry, std::string_view event) override {
        ClientSoldier::State_Event(entry, event);
        // The base also returns early for other events, but only from its own function, so the
        // test is needed again here.
        if (event != EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE) return;
        const float reach = Design_Data.Area_Attack_Radius + Design_Data.Range;
        const Vec3 place = cut_->transform().LocalPosition();
        // The last flight left the cut at its far end, so it has to be put back first. Height and
        // depth stay as they are.
        cut_->transform().SetLocalPosition({CUT_BEGINS, place.y, place.z});
        // With a radius of 1.5 and a range of 0.5 the cut flies from 0.5 to 2 - 0.25 = 1.75 in 0.2
        // s.
        Tween::LocalMove(&cut_->object(), {reach - CUT_FRONT, place.y, place.z}, CUT_SECONDS);
        cut_->Restart();
    }
    // Stands and plays the call once. It is neither an attack nor a death, so State_Complete
    // starts nothing after it; the next order has to.
    void OnDeployStateDone() override {
        State = SOLDIER_STATE::STAND;
        SetPlayAnimation(Animation::CAST_SKILL, false);
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_CENTAURUS_BUFF, 1);
    }

    Ref<Effect> cut_;
};

// Comes down in a fire and waits in it until it has burnt out.
class ClientBandit : public ClientSoldier {
    static constexpr std::string_view LANDING = "anim_landing";

    void Attack() override { SetPlayAnimation(Animation::ATTACK_1, false); }
    void OnDeployStateDone() override {
        SetPlayAnimation(LANDING, false);
        GroundFire::Light(*this, Place(), Bandit::SecondsOfFire(Design_Data));
        isCastSkill_ = true;
        // Standing is what follows if no order comes during the wait; this also clears what an
        // earlier landing left behind.
        then_ = Animation::STAND;
        GameManagerController::Instance->OuterDelayMethod_GC.AddNewDelayMethod(
            [self = Ref<ClientBandit>(this)] {
                // The view may be gone when the delay is over, or the wait may have been ended
                // already.
                if (!self || !self->isCastSkill_) return;
                // Has to be cleared before the next line, or SetPlayAnimation would store the name
                // again instead of playing it.
                self->isCastSkill_ = false;
                // If something else has begun meanwhile, such as a death, it is not cut short.
                if (self->CheckIsPlayingAnimation(LANDING)) self->SetPlayAnimation(self->then_, true);
            },
            Design_Data.Duration);
    }
    // Orders to stand or run wait for the fire's end.
    void SetPlayAnimation(std::string_view name, bool isLoop) override {
        // The latest of these orders wins. Attacks and deaths pass at once. Only a view of the
        // name is kept, so its characters must last until the wait is over, as those of the
        // constants do.
        if (isCastSkill_ && (name == Animation::STAND || name == Animation::RUN))
            then_ = name;
        else
            ClientSoldier::SetPlayAnimation(name, isLoop);
    }
    void UpdateSoldier(float updateTime) override {
        // Skips the base's whole update during the wait, not just its movement.
        if (!isCastSkill_) ClientSoldier::UpdateSoldier(updateTime);
    }

    std::string_view then_ = Animation::STAND;
};

// ClientCharger is not registered: it serves only as the base of the first two.
REGISTER_COMPONENT(ClientCavalry);
REGISTER_COMPONENT(ClientGiant);
REGISTER_COMPONENT(ClientBeast);
REGISTER_COMPONENT(ClientAxe);
REGISTER_COMPONENT(ClientCentaurus);
REGISTER_COMPONENT(ClientBandit);

}  // namespace
