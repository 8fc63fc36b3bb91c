#include "battle/units/Bowman.h"

#include "battle/sim/ServerKingdom.h"
#include "battle/sim/ServerTeamSoldier.h"
#include "battle/sim/UnitFactory.h"
#include "design/Structures.h"

static const UnitKind<Bowman> kindBowman{SOLDIER_RACE::NoneRace, SOLDIER_CLASS::BowMan};

constexpr float TIME_TO_COME_TARGET = 0.2f;

// With what the player's level adds to the damage of his walls.
static Ser_Soldier OnWallOf(const ServerKingdom& kingdom, Ser_Soldier archer) {
    archer.CardUpgradeData.AddDamage =
        DesignHelper::GetDesignPillarWall(archer.Level, kingdom.KingdomPlayerLevel).AddMainTowerDamage;
    return archer;
}

void Bowman::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) {
    ServerSoldier::Initialize(OnWallOf(teamController.Kingdom(), soldierData), teamController);
}

void Bowman::Upgrade(const Ser_Soldier& upgradeData) {
    ServerSoldier::Upgrade(OnWallOf(FindMykingdom(), upgradeData));
}

void Bowman::UpdateSoldierFind(float) {
    // It cannot walk: who is in sight but out of reach must not keep it from others.
    Design_Data.RangeFind = Range;
    if (!HasLivingTarget()) EnemyTarget_ = GetNearestEnemyTarget();
    if (EnemyTarget_ == nullptr || EnemyTarget_->AsSoldier() == nullptr || !CheckIntoAttackRange(EnemyTarget_)) {
        EnemyTarget_ = nullptr;
        return;
    }
    ChangeFromFindToAttackState();
    TellAttackState(*EnemyTarget_);
}

void Bowman::Attack() {
    const IServerBattleObject* const aimedAt = EnemyTarget_;
    Later(TIME_TO_COME_TARGET, [this, aimedAt] {
        if (!IsStillTarget(aimedAt)) return;
        // The wall gets the honour.
        Attacker wall = AsAttacker();
        wall.race = SOLDIER_RACE::NoneRace;
        wall.soldierClass = SOLDIER_CLASS::NoneClass;
        wall.pillarID = WALL_PILLAR_ID;
        EnemyTarget_->IBattleObjectInjure(Damage, wall);
    });
}
