/*
 * Gives eight titan classes one behaviour. On landing, the enemies in reach are hurt and stunned;
 * later attacks hit the target and pass the same reach test on to StrikeBesideTarget to pick who
 * else is struck. A change to that test therefore alters both the landing and the ordinary hits.
 */
#include "battle/units/BaseTitan.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/Strikes.h"

static const UnitKind<BaseTitan> THORNBARK{SOLDIER_RACE::Titan, SOLDIER_CLASS::Thornbark};
static const UnitKind<BaseTitan> GRAVEBONE{SOLDIER_RACE::Titan, SOLDIER_CLASS::Gravebone};
static const UnitKind<BaseTitan> FROSTMAW{SOLDIER_RACE::Titan, SOLDIER_CLASS::Frostmaw};
static const UnitKind<BaseTitan> EMBERHORN{SOLDIER_RACE::Titan, SOLDIER_CLASS::Emberhorn};
static const UnitKind<BaseTitan> THORNBARK_SMALL{SOLDIER_RACE::Titan, SOLDIER_CLASS::ThornbarkSmall};
static const UnitKind<BaseTitan> GRAVEBONE_SMALL{SOLDIER_RACE::Titan, SOLDIER_CLASS::GraveboneSmall};
static const UnitKind<BaseTitan> FROSTMAW_SMALL{SOLDIER_RACE::Titan, SOLDIER_CLASS::FrostmawSmall};
static const UnitKind<BaseTitan> EMBERHORN_SMALL{SOLDIER_RACE::Titan, SOLDIER_CLASS::EmberhornSmall};

constexpr float LEAN = 0.8f;  // how far it bends over towards its target

void BaseTitan::OnDeployCompleted() {
    ForEachEnemy([this](ServerSoldier& enemy) {
        if (!CheckIntoSoldierAttackRange(enemy)) return;
        enemy.Injure(Damage, AsAttacker());
        enemy.AddBuff({BUFF_EFFECT_TYPE::DEBUFF_TITAN_STUNNING, Design_Data.StunTime}, AsBuffGiver());
    });
}

void BaseTitan::Attack() {
    HitTarget();
    StrikeBesideTarget(*this, AsAttacker(),
                       [this](ServerSoldier& enemy) { return CheckIntoSoldierAttackRange(enemy); });
}

bool BaseTitan::CheckIntoSoldierAttackRange(ServerSoldier& targetSoldier) {
    Vec2 from = GetPosition().xy();
    // For anyone but the target, reach is measured from a point shifted towards the target. A
    // titan at x 5 with its target at x 7 measures from 5.8; with the target at x 3, or exactly at
    // 5, it measures from 4.2. Without a target its own position counts.
    if (EnemyTarget_ != nullptr && EnemyTarget_ != &targetSoldier)
        from.x += EnemyTarget_->GetPosition().x > from.x ? LEAN : -LEAN;
    const Vec2 to = targetSoldier.GetPosition().xy() + targetSoldier.BoundOffset;
    // The sizes of both sides add to the reach, and the edge counts: BoundRange 1, Range 2 and an
    // enemy's BoundRange of 0.5 allow a distance of 3.5, if the lane fits too.
    return Distance(from, to) <= BoundRange + Range + targetSoldier.BoundRange &&
           IsInLane(targetSoldier.GetPosition().y);
}
