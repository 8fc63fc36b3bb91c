// How a squad comes onto the field. Every peer plays it for every squad and reports the end; the report of the host's
// own views lets the squad march.
#include "app/audio/AudioController.h"
#include "battle/client/CameraShake.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/GameManagerController.h"
#include "battle/sim/Arrival.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/ParticleSystemAutoDestroy.h"
#include "engine/scene/Pool.h"
#include "foundation/ExtensionHelper.h"

// The fall distance is in the squad's local space, since it is added to local positions.
constexpr float FALL_HEIGHT = 1.25f, FALL_SECONDS = 0.25f;
constexpr float SMOKE_SIZE = 0.5f, GIANT_SMOKE_SIZE = 1, PRESSED_BY_LANDING = 0.2f;

constexpr float RAISE_BEGINS = 0.05f;

constexpr float SPREAD_BEGINS = 0.02f, SPREAD_SECONDS = 1, GROW_SECONDS = 0.25f;

// The x part is an offset from the titan and is mirrored for the away side, while y is taken as it
// is, however high the titan stands.
constexpr Vec2 METEOR_START{8, 6.5f};  // x: from the titan, towards its own castle; y: on the field
constexpr float METEOR_SECONDS = 1.3f, TITAN_FADE_SECONDS = 0.2f, SHAKE_SECONDS = 0.3f, IMPACT_SIZE = 1.4f;
constexpr float SHADE_Z = 9.9f, SHADE_BEGINS = 0.25f;
constexpr float CRATER_SECONDS = 2, CRATER_FADE_SECONDS = 0.5f;

// The battle's own time: a paused battle waits.
template <class Action>
void ClientTeamSoldier::After(float seconds, Action action) {
    GameManagerController::Instance->OuterDelayMethod_GC.AddNewDelayMethod(
        [self = Ref<ClientTeamSoldier>(this), action] {
            // The action holds a reference to the squad instead of a bare pointer, so a squad that
            // has gone before the time is up is skipped.
            if (self) action(*self);
        },
        seconds);
}

void ClientTeamSoldier::SetMarchingState() {
    HideDisplayDeployClock(true);
    State = TEAM_STATE::MARCHING;
    TargetPosition = transform().Position();  // it stays until it is told a target
    // A squad without soldiers is left in the marching state, but it plays nothing and sends no
    // report. The methods below rely on this check when they take the first soldier.
    if (Soldiers.empty()) return;
    // One Arrival decides both how the squad comes and when it reports, so the animation and the
    // report follow the same plan.
    const Arrival arrival(Soldiers.front()->Design_Data, Soldiers.size(), Game().arrivalChance,
                          Game().Setup.IsLesson());
    switch (arrival.way) {
        case Arrival::Way::OnPost: break;
        case Arrival::Way::Fall: SetMarchingStateForNormalSoldiers(arrival); break;
        case Arrival::Way::Rise: SetMarchingStateForMinion(); break;
        case Arrival::Way::Spread: SetMarchingStateForBombShipMinion(); break;
        case Arrival::Way::Meteor: SetMarchingStateForTitan(); break;
    }
    // The report runs on its own timer and not at the end of a tween, so it also comes for squads
    // that have nothing to play, such as those on a post.
    After(arrival.secondsToReport, [](ClientTeamSoldier& team) { team.ReportArrival(); });
}

void ClientTeamSoldier::ReportArrival() {
    hasArrived_ = true;
    // Soldiers can die while the squad is still arriving, and those are not set marching.
    for (const Ref<ClientSoldier>& soldier : Soldiers)
        if (!soldier->IBattleObjectIsDead()) soldier->SetMarchingState();
    GameManagerController::Instance->SendCommand(COMMAND_ID::DEPLOY_COMPLETE, {ClientID, TeamID});
    if (TeamBestJob == SOLDIER_CLASS::Treant)
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_SPAWN_TREANT, 1);
}

// ---- squads of cards ----

void ClientTeamSoldier::SetMarchingStateForNormalSoldiers(const Arrival& arrival) {
    // Leaving here skips just the fall. The caller still sets the timer for the report.
    if (TeamRace == SOLDIER_RACE::Spell) return;  // it takes its time like others, but lies where it works
    for (size_t i = 0; i < Soldiers.size(); ++i) {
        const Ref<ClientSoldier> soldier = Soldiers[i];
        soldier->SetZLayerForSoldier();
        // The goal has to be read before the soldier is lifted. One that belongs at a height of 2
        // starts at 3.25 and comes down to 2.
        const Vec3 goal = soldier->transform().LocalPosition();
        soldier->transform().SetLocalPosition(goal + Vec3{0, FALL_HEIGHT, 0});
        // The soldier stays unseen until its own delay is over, otherwise it would hang in the air
        // while the others fall.
        soldier->GetSpineSkeleton().color.a = 0;
        // Delays are matched to soldiers by index, so the plan needs one for each soldier in the
        // list.
        Tween::LocalMove(&soldier->object(), goal, FALL_SECONDS)
            .Ease(Ease::OutCubic)
            .Delay(arrival.fallDelays[i])
            .OnStart([soldier] {
                if (soldier) soldier->GetSpineSkeleton().color.a = 1;
            })
            .Then([soldier] {
                if (!soldier) return;
                soldier->SetZLayerForSoldier();
                // Flyers end their fall here, without being pressed, raising smoke or making a
                // landing sound.
                if (soldier->SoldierType == SOLDIER_TYPE::AIR) return;
                soldier->GetSpineSkeleton().Press(PRESSED_BY_LANDING);
                // The same number sets the size of the smoke and goes to the sound: 1 for a giant,
                // 0.5 for the rest.
                const float size = soldier->JobClass == SOLDIER_CLASS::Giant ? GIANT_SMOKE_SIZE : SMOKE_SIZE;
                PlayEffect("smoke_hero_down", soldier->transform().Position(), size);
                // One soldier speaks for the squad, so the landing is not heard once for each of
                // them.
                if (soldier->SoldierID == 0) AudioController::Instance->PlaySound(Clip::Find("EFFECT_LANDING"), size);
            });
    }
}

// ---- squads that units call ----

void ClientTeamSoldier::SetMarchingStateForMinion() {
    After(RAISE_BEGINS, [](ClientTeamSoldier& team) {
        for (const Ref<ClientSoldier>& soldier : team.Soldiers) {
            soldier->SetZLayerForSoldier();
            soldier->GetSpineSkeleton().color.a = 1;
            soldier->SetPlayAnimation(SOLDIER_ANIMATION_NAME::RAISE, false);
        }
    });
}

void ClientTeamSoldier::SetMarchingStateForBombShipMinion() {
    for (const Ref<ClientSoldier>& soldier : Soldiers) {
        const float side = soldier->transform().LocalScale().x < 0 ? -1.0f : 1.0f;
        // The scale is tiny but not zero, because its sign still has to tell which way the soldier
        // faces when the delayed step reads it back.
        soldier->transform().SetLocalScale({0.01f * side, 0.01f, 0.01f});
    }
    After(SPREAD_BEGINS, [](ClientTeamSoldier& team) {
        for (const Ref<ClientSoldier>& soldier : team.Soldiers) {
            soldier->SetZLayerForSoldier();
            soldier->GetSpineSkeleton().color.a = 1;
            // This is read after the layer is set and before the soldier is moved, so it holds the
            // final depth as well as the place to fly to.
            const Vec3 place = soldier->transform().LocalPosition();
            const float side = soldier->transform().LocalScale().x < 0 ? -1.0f : 1.0f;
            // The start is the ground's own offset turned round: an offset of (0.1, -0.3) gives
            // (-0.1, 0.3). The depth is kept, so the layer stays as it was set.
            soldier->transform().SetLocalPosition({-soldier->Ground()->transform.LocalPosition().xy(), place.z});
            Tween::LocalMove(&soldier->object(), place, SPREAD_SECONDS).Ease(Ease::OutExpo);
            // The soldier reaches full size after a quarter of a second, while the flight lasts a
            // whole one. The mirrored side is kept in x.
            Tween::Scale(&soldier->object(), {side, 1, 1}, GROW_SECONDS).Ease(Ease::OutExpo);
        }
    });
}

// ---- titans ----

static void LeaveCrater(Vec3 place) {
    const Ref<Object> crater = Pool::Take("TitanCrater");
    crater->transform.SetLocalPosition(place);
    const Ref<SkeletonRenderer> mark = crater->Get<SkeletonRenderer>();
    // Craters are used again and the last use faded this one to 0, so it has to be made visible
    // first. It goes back to the pool after 2 + 0.5 = 2.5 seconds.
    mark->color.a = 1;
    mark->AlphaTo(0, CRATER_FADE_SECONDS).Delay(CRATER_SECONDS).Ease(Ease::Linear).Then([crater] {
        Pool::GiveBack(crater);
    });
}

void ClientTeamSoldier::SetMarchingStateForTitan() {
    const Ref<ClientSoldier> titan = Soldiers.front();
    titan->GetSpineSkeleton().SetEnabled(
        false);  // not seen before the impact, though the host may set it marching earlier
    titan->SetZLayerForSoldier();
    const Vec3 place = titan->transform().Position();
    const float side = GameManagerController::GetIsHome(ClientID) ? 1.0f : -1.0f;

    const Ref<Object> shade = Pool::Take("TitanShade");
    shade->transform.SetPosition({place.xy(), SHADE_Z});
    // A shade from the pool may still have the full size of its last use. It grows from a quarter
    // to full size in the time that the meteor flies, so both are done at the impact.
    shade->transform.SetLocalScale({SHADE_BEGINS, SHADE_BEGINS, 1});
    Tween::Scale(shade, 1, METEOR_SECONDS).Ease(Ease::InQuad).Then([shade] { Pool::GiveBack(shade); });

    const Ref<Object> meteor = Pool::Take("TitanMeteor");
    // For a titan at x = 3 the meteor starts at x = -5 on the home side and at x = 11 on the
    // other.
    meteor->transform.SetPosition({place.x - METEOR_START.x * side, METEOR_START.y, place.z});
    ExtensionHelper::SetLocalScaleX(meteor->transform, side);
    // The place is captured as a value, so the meteor comes down there even if the titan moves or
    // is gone by then.
    Tween::Position(meteor, place, METEOR_SECONDS).Ease(Ease::InCubic).Then([meteor, titan, place] {
        Log::Info("Titan deploy complete!!!");
        Pool::GiveBack(meteor);
        if (CameraShake::instance) CameraShake::instance->ShakeCamera(SHAKE_SECONDS);
        PlayEffect("TitanMeteorExplosion", place, IMPACT_SIZE);
        LeaveCrater(place);
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->TITAN_ON_GROUND, 1);
        // What comes before this belongs to the impact and plays in any case. The rest needs a
        // titan that still exists.
        if (!titan) return;
        titan->GetSpineSkeleton().SetEnabled(true);
        titan->GetSpineSkeleton().Press(PRESSED_BY_LANDING);
        // The skeleton is switched on just above, so the fade is told to begin at 0 and not at
        // whatever alpha it had.
        titan->GetSpineSkeleton().AlphaTo(1, TITAN_FADE_SECONDS).From(0).Ease(Ease::Linear);
    });
}
