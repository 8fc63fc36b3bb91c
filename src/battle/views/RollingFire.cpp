/*
 * Works out on this device where the ground burns after a cannon ball spell and shows it as a
 * single flame effect. Begin sets two clocks, one for the hit in the match and one for the landing
 * as it is seen. Update ages the fires, waits for the hit or rolls the ball on, and shows the
 * oldest fire once the seen ball is down. Hit and Roll add to the list through Light, while Show
 * alone starts or moves the flames.
 */
#include "battle/views/RollingFire.h"

#include <algorithm>

#include "battle/client/ClientCannon.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/ParticleSystemAutoDestroy.h"
#include "engine/core/Tween.h"

// The enemy of whoever cast the spell, not of this device: a spell from the other side looks for
// its targets in the home kingdom.
static Ref<ClientKingdom> EnemyOf(const ClientSoldier& spell) {
    const KingdomManagerClient& client = *GameManagerController::Instance->Client_GC;
    return GameManagerController::GetIsHome(spell.ClientID) ? client.EnemyKingdom() : client.HomeKingdom();
}

// In the match's order.
template <class Action>
static void ForEachInReach(const ClientSoldier& spell, Vec2 ball, Action action) {
    const Ser_Soldier& record = spell.Design_Data;
    const float lane = (record.Range + record.BoundRange) * ServerSoldier::LANE_SHARE;
    for (const Ref<ClientTeamSoldier>& squad : EnemyOf(spell)->Army) {
        // Squads still on their way in are left out, as are those on the wall and other spells.
        const bool isArriving =
            squad->State == TEAM_STATE::DEPLOY || (squad->State == TEAM_STATE::MARCHING && !squad->HasArrived());
        if (isArriving || squad->standsOnWall || squad->TeamRace == SOLDIER_RACE::Spell) continue;
        for (const Ref<ClientSoldier>& enemy : squad->Soldiers) {
            if (!enemy || enemy->IBattleObjectIsDead()) continue;
            const Vec2 place = enemy->Place();
            // Measured to the edge of the unit: with a radius of 1 and a bound of 0.2, a centre
            // 1.2 away is still reached. Across the way the lane sets a limit of its own.
            if (Distance(place, ball) <= record.Area_Attack_Radius + enemy->GetBoundRange() &&
                std::abs(place.y - ball.y) < lane)
                action(*enemy);
        }
    }
}

static bool IsAtBuilding(const ClientSoldier& spell, Vec2 ball) {
    return std::ranges::any_of(EnemyOf(spell)->Pillars, [&](const Ref<ClientPillar>& pillar) {
        return !pillar->IBattleObjectIsDead() && Distance(pillar->Place(), ball) <= spell.Design_Data.Range;
    });
}

// Puts out what is left of an earlier shot before the clocks are set, so the same object can serve
// one shot after another.
void RollingFire::Begin(const ClientSoldier& spell) {
    PutOut();
    roll_ = {};
    hasHit_ = false;
    const KingdomManagerClient& client = *GameManagerController::Instance->Client_GC;
    const ClientCannon& cannon = *client.GetKingdom(spell.ClientID)->Cannon;
    secondsToHit_ = CannonBallSpell::SecondsToHit(cannon.transform().Position().x - spell.Place().x);
    secondsToLand_ = cannon.SecondsOfSpell(spell.Place());
}

void RollingFire::Update(const ClientSoldier& spell, const ClientTeamSoldier& squad, float dt) {
    secondsToLand_ -= dt;
    for (Fire& fire : fires_) fire.secondsLeft -= dt;
    std::erase_if(fires_, [](const Fire& fire) { return fire.secondsLeft <= 0; });
    // The hit and the first roll never fall in the same step. After the hit, Roll runs only in
    // those steps in which roll_ reports true.
    if (hasHit_) {
        if (roll_.Update(dt)) Roll(spell);
    } else if (squad.HasArrived() && squad.Progress().secondsSinceArrival >= secondsToHit_) {
        hasHit_ = true;
        Hit(spell);
    }
    if (secondsToLand_ <= 0) Show(spell.Design_Data.Burning_Damage_Range);
}

void RollingFire::Hit(const ClientSoldier& spell) {
    const ClientSoldier* first = nullptr;
    ForEachInReach(spell, spell.Place(), [&](const ClientSoldier& enemy) {
        if (first == nullptr) first = &enemy;
    });
    // The first unit found decides alone: if it flies, nothing is lit, even with others on the
    // ground beside it. Buildings are asked only when no unit is in reach.
    const bool isLit = first != nullptr ? first->SoldierType != SOLDIER_TYPE::AIR : IsAtBuilding(spell, spell.Place());
    if (isLit) Light(spell, spell.Place());
}

void RollingFire::Roll(const ClientSoldier& spell) {
    const float forward = GameManagerController::GetIsHome(spell.ClientID) ? 1.0f : -1.0f;
    const Vec2 ball = spell.Place() + Vec2{forward * roll_.Way(), 0};
    // Several units in reach call Light with the same place, which keeps just one fire for it.
    ForEachInReach(spell, ball, [&](const ClientSoldier& enemy) {
        if (enemy.SoldierType != SOLDIER_TYPE::AIR) Light(spell, ball);
    });
    if (!IsAtBuilding(spell, ball)) return;
    // The older fires have to go, as Show follows the front of the list: the flames would
    // otherwise stay behind until those had burnt down. The new fire starts with its full duration
    // again.
    fires_.clear();
    Light(spell, ball);
}

void RollingFire::Light(const ClientSoldier& spell, Vec2 place) {
    // Only the newest fire is compared, which is enough for repeated calls within one step.
    if (fires_.empty() || fires_.back().place != place) fires_.push_back({place, spell.Design_Data.Duration});
}

void RollingFire::Show(float reach) {
    constexpr float ONE_STEP = 0.3f, STEP_SECONDS = 0.25f;
    if (fires_.empty()) return PutOut();
    const Vec2 place = fires_.front().place;
    if (flames_ && place == seenAt_) return;
    // A short move slides the burning flames along, while a longer one stops them and lights new
    // ones. From x = 2.0 to 2.2 they slide within 0.25 seconds; from 2.0 to 2.5 they are lit anew.
    const bool rollsOn = flames_ && Distance(place, seenAt_) <= ONE_STEP;
    if (rollsOn) {
        const float depth = flames_->transform.Position().z;
        Tween::Position(flames_, {place, depth}, STEP_SECONDS).Ease(Ease::Linear);
    } else {
        if (flames_) flames_->GetInChildren<Effect>()->Stop();
        flames_ = PlayOnGround("Ground_burning_CannonSpell", place, reach);
    }
    seenAt_ = place;
}

void RollingFire::PutOut() {
    fires_.clear();
    if (flames_) flames_->GetInChildren<Effect>()->Stop();
    // With no flames held, the next Show lights new ones even at the place where the last were
    // seen.
    flames_ = nullptr;
}
