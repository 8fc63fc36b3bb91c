// Spells have no body while their card is dragged and deployed: they show where they will work.
#include "app/audio/AudioController.h"
#include "battle/client/GameManagerController.h"
#include "battle/net/NetworkServerController.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/ParticleSystemAutoDestroy.h"
#include "battle/views/RollingFire.h"
#include "design/SoldierData.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

// Keeps the body hidden and shows a preview of the area from Initialize until the deployment is
// done. Derived spells say how large that area is and what happens afterwards. Orders meant for
// walking units are turned into nothing or, for deaths, into a fade.
class ClientSpell : public ClientSoldier {
protected:
    // Not one of the names that IsAttack knows, so State_Complete does not send the spell back to
    // standing after a round.
    static constexpr std::string_view EFFECT_ANIM = "anim_attack";
    static constexpr Color DANGER{1, 0.3f, 0.25f, 1};  // an enemy's target: run

    void Created() override {
        ClientSoldier::Created();
        // The child is needed: SetRangePreview uses it without a test. Only the ring below it may
        // be absent.
        preview_ = object().Find("Preview");
    }
    void Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team) override {
        ClientSoldier::Initialize(soldierData, team);
        // Comes after the base has set the unit up; the body stays hidden until a derived class
        // enables it.
        skeleton_->SetEnabled(false);
        SetRangePreview(true);
    }
    void SetDeployState() override {
        ClientSoldier::SetDeployState();
        SetRangePreview(true);
    }
    void OnDeployStateDone() override { SetRangePreview(false); }
    // The size is worked out on every call, so the preview follows the present Design_Data. The
    // ring's colour tells the player's side from the enemy's.
    void SetRangePreview(bool isActive) {
        const Vec2 size = PreviewSize();
        preview_->transform.SetLocalScale({size.x, size.y, 1});
        preview_->SetActive(isActive);
        if (const Ref<Object> ring = preview_->Find("Ring"))
            ring->Get<SkeletonRenderer>()->color = GameManagerController::GetIsHome(ClientID) ? Color{} : DANGER;
    }
    // The full width and height, not radii; they go straight into the preview's scale.
    virtual Vec2 PreviewSize() const = 0;  // across

    // Whatever other units do in between, a spell works until it fades.
    void SetPlayAnimation(std::string_view name, bool) override {
        // Runs, stands and victories are dropped. Each of the death names leads to the same fade,
        // so Lose and FallOnItsBack end a spell too.
        if (Animation::IsDeath(name)) FadeAway();
    }
    // Replaces the sound and the fall of a soldier; the timer in FadeAway then destroys the view.
    void SetDeathAnimation() override { FadeAway(); }
    // A spell neither flashes nor sparks when hit. Injure still brings its bar up to date.
    void InjureAnimation() override {}
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_TALL_ONE, {}); }

    Ref<Object> preview_;
};

// Lies on the field and works there.
class ClientAreaSpell : public ClientSpell {
protected:
    // Both values reach from the middle outwards and are doubled: a range of 3 and a radius of 2
    // give a preview of 6 by 4.
    Vec2 PreviewSize() const override { return Vec2{Design_Data.Range, Design_Data.Area_Attack_Radius} * 2; }
    // The preview goes before the effect appears. Alpha is set to 1 because an earlier fade may
    // have left it at 0.
    void OnDeployStateDone() override {
        ClientSpell::OnDeployStateDone();
        skeleton_->SetEnabled(true);
        skeleton_->color.a = 1;
        // Asks the skeleton directly, since this class's SetPlayAnimation would drop the name.
        // That also passes by Begin, so the loop gets no change of pace and no shifted start.
        skeleton_->SetAnimation(EFFECT_ANIM, true).mixDuration = 0;
    }
};
class ClientFrozenField : public ClientAreaSpell {
    void OnDeployStateDone() override {
        ClientAreaSpell::OnDeployStateDone();
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_DEPLOY_FROZEN_FIELD, 1);
    }
};
// Adds nothing to an area spell, but needs a type of its own to be registered under.
class ClientPortal : public ClientAreaSpell {};

// The host's own view asks its cannon for the shot; everyone sees it when the host tells of it.
class ClientCannonBallSpell : public ClientSpell {
    // Taken as full sizes here, not doubled as for an area spell.
    Vec2 PreviewSize() const override { return {Design_Data.Range, Design_Data.Area_Attack_Radius}; }
    void SetDeployState() override {
        ClientSpell::SetDeployState();
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_DEPLOY_CANNON, 1);
        ShootSpellCannon();
        // Begins on every machine that shows the spell, while the shot above is asked for only
        // where the match itself runs.
        fire_.Begin(*this);
    }
    void UpdateSoldier(float updateTime) override {
        ClientSpell::UpdateSoldier(updateTime);
        // Moved on after the base's update, with the same time step.
        fire_.Update(*this, *team_, updateTime);
    }
    void Reset() override {
        // Put out before the base resets the view, so that no fire stays behind from the last use.
        // SetDeathState keeps the same order.
        fire_.PutOut();
        ClientSpell::Reset();
    }
    void SetDeathState() override {
        fire_.PutOut();
        ClientSpell::SetDeathState();
    }
    // Finds the caster's kingdom in the host's match. Each step passes a null on, so one test of
    // own covers a missing network, a missing match and an unknown client.
    void ShootSpellCannon() {
        const NetworkServerController* const network = GameManagerController::Instance->NetworkServer_GC.get();
        const HostServerGameManager* const match = network != nullptr ? network->HostGameManager() : nullptr;
        ServerKingdom* const own = match != nullptr ? match->GetKingdom(ClientID) : nullptr;
        if (own == nullptr) return;
        // Ends up as the client of the kingdom that is not the caster's; with more than two
        // kingdoms the last such one would count.
        std::string target;
        for (const std::unique_ptr<ServerKingdom>& kingdom : match->ServerKingdoms)
            if (kingdom.get() != own) target = kingdom->ClientID;
        own->Cannon->AttackToPosition(transform().Position(), target);
    }

    RollingFire fire_;
};

// An arrow glides along its way; then ghostly shields run as far as they push.
class ClientDefendingWave : public ClientSpell {
    static constexpr float ARROW_WIDTH = 1, ARROW_GAP = 0.4f;
    // Seconds of one round: hidden until 0.5, fully shown at 0.8, gliding from 0.8 to 1.8, fading
    // again from 1.5 on, and hidden from 1.8 to 2.
    static constexpr float PAUSE = 0.5f, FADE = 0.3f, GLIDE = 1, CYCLE = 2;
    static constexpr float WAVE_SPEED = DEFENDING_WAVE_SPEED * 2, BELOW = 0.2f, WAVE_FRONT = 0.33f;

    // The upgrade is given in hundredths: an AddRange of 50 makes a range of 3 into 3.5.
    float GetRange() const { return Design_Data.Range + float(Design_Data.CardUpgradeData.AddRange) / 100; }
    float GetRangeBack() const { return Design_Data.RangeBack + Design_Data.CardUpgradeData.AddRangeBack / 100; }
    Vec2 PreviewSize() const override { return {GetRangeBack(), GetRangeBack()}; }

    void Update(float dt) override {
        // Time stands still while the preview is hidden, so the arrow goes on from where it was
        // when shown again.
        if (!preview_->IsActiveSelf()) return;
        time_ = std::fmod(time_ + dt, CYCLE);
        const bool hasRoom = GetRange() > ARROW_WIDTH;  // else it stays where it is and pulses
        // The arrow's middle stays this far from both ends. A range of 3 lets it glide from 0.9 to
        // 2.1; with a range of 1 both ends are 0.5. Up to a range of 1.8 max keeps the last point
        // from falling behind the first.
        const float first = ARROW_WIDTH / 2 + (hasRoom ? ARROW_GAP : 0), last = std::max(first, GetRange() - first);
        preview_->transform.SetLocalPosition({Lerp(first, last, Clamp01((time_ - PAUSE - FADE) / GLIDE)), 0, 0});
        // The smaller of the rising and the falling ramp. At 0.65 s the first gives 0.5, at 1.65 s
        // the second does; outside of them the value is negative and clamped to 0.
        const float shown = std::min((time_ - PAUSE) / FADE, (PAUSE + FADE + GLIDE - time_) / FADE);
        preview_->Get<SkeletonRenderer>()->color.a = Clamp01(shown);
    }
    // The match pushes when it has heard of the arrival.
    void SetMarchingState() override {
        ClientSpell::SetMarchingState();
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_DEPLOY_DEFENDING_WAVE, 1);
        ShootWave();
    }
    void ShootWave() {
        // The home side pushes towards positive x, the other towards negative x. All distances
        // along the way are multiplied by this sign.
        const float side = GameManagerController::GetIsHome(ClientID) ? 1.0f : -1.0f, width = GetRangeBack();
        const Vec3 base = transform().Position() - Vec3{0, BELOW, 0};
        Log::Info("[Defending wave] - Range: " + Text::Of(Design_Data.Range) +
                  " - Width: " + Text::Of(Design_Data.RangeBack) +
                  " - Add range:" + std::to_string(Design_Data.CardUpgradeData.AddRange));
        const Ref<Object> wave = PlayEffect(OfItsSide("DefendingWaveEffect"), base - Vec3{side * GetRange() / 2, 0, 0});
        if (!wave) return;
        // A negative x scale mirrors the shields for the other side.
        wave->transform.SetLocalScale({side * width, width, 1});
        // The wave starts half a range behind the spell and ends at reach. With a range of 4 and a
        // width of 3 the diagonal is 5, less 0.33 * 3 = 0.99, so reach is 4.01. The way is then 2
        // + 4.01, and dividing it by the speed keeps the pace equal for every size.
        const float reach = Vec2{GetRange(), width}.Length() - WAVE_FRONT * width,
                    seconds = (GetRange() / 2 + reach) / WAVE_SPEED;
        Tween::Position(wave, base + Vec3{side * reach, 0, 0}, seconds).Ease(Ease::Linear);
        // Stops the effect just as the movement ends. The timer belongs to the wave, not to the
        // spell.
        wave->After(seconds, [effect = wave->GetInChildren<Effect>()] { effect->Stop(); });
    }

    // Stays at or above 0 and below CYCLE.
    float time_ = 0;
};

// The unnamed namespace hides these classes from other sources, so registration is what makes them
// known to the engine. ClientSpell is left out because it is abstract.
REGISTER_COMPONENT(ClientFrozenField);
REGISTER_COMPONENT(ClientPortal);
REGISTER_COMPONENT(ClientCannonBallSpell);
REGISTER_COMPONENT(ClientDefendingWave);

}  // namespace
