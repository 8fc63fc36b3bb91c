// Treants and necromancers call their minions: meanwhile they stand still, and their squad waits for them.
#include <cmath>
#include "app/audio/AudioController.h"
#include "battle/views/ClientSoldier.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

// The time between StartSkill and EndSkill is held in isSummoning_: it stops the soldier's own
// updates, asks the squad to stop marching and lets the summon event through. Subclasses decide in
// OnSummoned what is seen and heard at that event.
class ClientSummoner : public ClientSoldier {
protected:
    void Created() override {
        ClientSoldier::Created();
        // The object needs a child named "Summoning" that carries an Effect; the methods below use
        // sign_ without asking whether it is there.
        sign_ = object().Find("Summoning")->Get<Effect>();
    }
    void Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team) override {
        ClientSoldier::Initialize(soldierData, team);
        // A flag left from an earlier summoning would keep UpdateSoldier from running.
        isSummoning_ = false;
    }
    void StartSkill(Vec3 position) override {
        ClientSoldier::StartSkill(position);
        // Set before the animation starts, so its summon_key event already finds the flag set.
        isSummoning_ = true;
        SetPlayAnimation(Animation::ATTACK_2, false);
    }
    // Clearing the flag is what lets UpdateSoldier and the squad go on; the end of the animation
    // alone does not.
    void EndSkill(Vec3) override {
        isSummoning_ = false;
        sign_->Stop();
    }
    void State_Event(const TrackEntry& entry, std::string_view event) override {
        ClientSoldier::State_Event(entry, event);
        if (event == "summon_key" && isSummoning_) OnSummoned();  // a blow may look the same
    }
    virtual void OnSummoned() = 0;
    void UpdateSoldier(float updateTime) override {
        if (!isSummoning_) ClientSoldier::UpdateSoldier(updateTime);
    }
    bool IsInStateNeedStopMarching() const override { return isSummoning_; }
    void OnDeath() override {
        ClientSoldier::OnDeath();
        sign_->Clear();
    }

    Ref<Effect> sign_;
    bool isSummoning_ = false;
};

class ClientTreant : public ClientSummoner {
    void SetMarchingState() override {
        ClientSummoner::SetMarchingState();
        TakeOwnSize();
    }
    // The sign starts with the event itself, whereas the necromancer's is already playing from the
    // start of the skill.
    void OnSummoned() override {
        sign_->Restart();
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_SUMMON_BUSH_TREANT, 1);
    }
    void SetDeathAnimation() override { FallOnItsBack(); }
};

class ClientNecromancer : public ClientSummoner {
    // ATTACK_1 without a choice, since ATTACK_2 is the animation of the summoning.
    void Attack() override { SetPlayAnimation(Animation::ATTACK_1, false); }
    void StartSkill(Vec3 position) override {
        ClientSummoner::StartSkill(position);
        sign_->Play();
    }
    void OnSummoned() override {
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_SUMMON_SKELETON_SUMMONER, 1);
    }
    void ShowUpgradeEffect() override { CreateLevelUpEffect({0.3f, 0.3f, 1}, {}); }
};

// Nothing is seen of them until they rise from the ground.
class ClientMinion : public ClientSoldier {
    void Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team) override {
        ClientSoldier::Initialize(soldierData, team);
        // Must follow the base call, so that an animation started there does not stay visible. The
        // next animation that is set brings the minion into sight.
        skeleton_->skeleton.SetEmptyAnimation();
    }
};
class ClientTreantMinion : public ClientMinion {};
class ClientNecromancerMinion : public ClientMinion {};

REGISTER_COMPONENT(ClientTreant);
REGISTER_COMPONENT(ClientNecromancer);
REGISTER_COMPONENT(ClientTreantMinion);
REGISTER_COMPONENT(ClientNecromancerMinion);

}  // namespace
