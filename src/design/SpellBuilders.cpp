// Spells, the tower card and the castle's archers: deployed like units, but most of their values are fixed.
#include <algorithm>

#include "design/CardTables.h"
#include "design/SoldierData.h"
#include "design/UnitBuilders.h"
#include "design/UnitNames.h"
#include "design/UnitTables.h"

namespace design {
namespace {

// Common start for the spell builders below. Hit points, attack speed and size are the same at
// each level; a builder overwrites what it needs otherwise, as FrozenField does with Hp and
// Attack_Speed. The level is only recorded, since the caller has already picked the row.
Ser_Soldier Spell(SOLDIER_CLASS soldierClass, int level, int cost, Text target) {
    Ser_Soldier spell;
    spell.Race = SOLDIER_RACE::Spell;
    spell.JobClass = soldierClass;
    spell.SoldierType = SOLDIER_TYPE::SPELL;
    spell.Level = level;
    spell.Cost = cost;
    spell.Target_Types = DesignHelper::GetSoldierTypesFromString(target);
    spell.Hp = 999;
    spell.Attack_Speed = 0.01f;
    spell.Size = 1;
    spell.SpawnMaxField = true;
    return spell;
}

// Levels count from 1 and rows from 0, hence level - 1 here and in the other builders. A level
// below 1 ends in the std::out_of_range that Table::operator[] throws, since BuildSpellOrTower
// caps the level only from above.
Ser_Soldier FrozenField(int level) {
    const Frozen_Field& row = Rows<Frozen_Field>()[level - 1];
    Ser_Soldier spell = Spell(SOLDIER_CLASS::FrozenField, level, row.Cost, row.Target);
    spell.Hp = 1000;
    spell.Attack_Speed = 0.001f;
    spell.Range = spell.RangeFind = spell.Area_Attack_Radius = row.impact_aoe;
    spell.Deploy_Time = row.Deploy_Time;
    spell.Duration = row.slow_duration;
    spell.Attack_Speed_Buff = row.slow_atk;
    spell.Speed_Buff = row.slow_percent;
    spell.AoeDamageRange = 50;
    spell.BoundRange = 0.072f;
    spell.AttackFrames = 0.01f;
    spell.AttackDealDamageFrameIndex = 0.5f;
    spell.Lifetime = row.Life_time;
    spell.pathToLoadBluePrefab = spell.pathToLoadRedPrefab = "Prefabs/Chars/Tower/FrozenField/FrozenField";
    return spell;
}

// The next three show the other side's colour: their folders are named for whom the spell is aimed at.
Ser_Soldier PortalSpell(int level) {
    const Portal& row = Rows<Portal>()[level - 1];
    Ser_Soldier spell = Spell(SOLDIER_CLASS::Portal, level, row.Cost, row.Target);
    spell.MinDamage = spell.MaxDamage = row.Damage;
    spell.Range = spell.RangeBack = row.Range;
    spell.RangeFind = row.Range_Find;
    spell.Duration = row.Time_teleport;
    spell.Reduce_Damage_Per_Second = row.damage_per_second;
    // All three radii follow one column here. In CannonBall the burning range has a column of its
    // own and AoeDamageRange is fixed.
    spell.Burning_Damage_Range = spell.Area_Attack_Radius = spell.AoeDamageRange = row.Range_damge;
    spell.BoundRange = 0.5f;
    spell.AttackFrames = 3;
    spell.AttackDealDamageFrameIndex = 0.5f;
    spell.pathToLoadBluePrefab = "Prefabs/Chars/Tower/CannonBall/Red/PortalSpell";
    spell.pathToLoadRedPrefab = "Prefabs/Chars/Tower/CannonBall/Blue/PortalSpell";
    return spell;
}

Ser_Soldier CannonBall(int level) {
    const Cannonball& row = Rows<Cannonball>()[level - 1];
    Ser_Soldier spell = Spell(SOLDIER_CLASS::CannonBall, level, row.cost, row.target);
    spell.MinDamage = spell.MaxDamage = row.damage;
    spell.SpecialDamge = row.effetct_on_tower_base;
    // Range is half as large again as the other distances: an impact_aoe of 100 gives a Range of
    // 150, while RangeFind, RangeBack and Area_Attack_Radius are 100.
    spell.Range = static_cast<float>(row.impact_aoe) * 1.5f;
    spell.RangeFind = spell.RangeBack = spell.Area_Attack_Radius = row.impact_aoe;
    spell.Duration = row.ground_burning_duration;
    spell.Reduce_Damage_Per_Second = row.damage_per_second;
    spell.Burning_Damage_Range = row.burning_range;
    spell.Burning_Damage_Duration_Unit = row.duration_unit;
    spell.AoeDamageRange = 50;
    spell.BoundRange = 0.5f;
    spell.AttackFrames = 3;
    spell.AttackDealDamageFrameIndex = 0.5f;
    spell.pathToLoadBluePrefab = "Prefabs/Chars/Tower/CannonBall/Red/CannonBallSpell";
    spell.pathToLoadRedPrefab = "Prefabs/Chars/Tower/CannonBall/Blue/CannonBallSpell";
    return spell;
}

// Only cost, target, damage and instant_kill come from the table. Speed and distances are fixed
// here, so levels can't differ in them.
Ser_Soldier TheDeath(int level) {
    const Death& row = Rows<Death>()[level - 1];
    Ser_Soldier spell = Spell(SOLDIER_CLASS::TheDeath, level, row.cost, row.target);
    spell.MinDamage = spell.MaxDamage = row.damage;
    spell.SpecialDamge = row.instant_kill;
    spell.Speed = 200;
    spell.Range = spell.RangeFind = 100;
    spell.AoeDamageRange = 50;
    spell.BoundRange = 0.2f;
    spell.AttackFrames = 3;
    spell.AttackDealDamageFrameIndex = 0.5f;
    spell.pathToLoadBluePrefab = "Prefabs/Chars/Tower/CannonBall/Red/TheDeath";
    spell.pathToLoadRedPrefab = "Prefabs/Chars/Tower/CannonBall/Blue/TheDeath";
    return spell;
}

Ser_Soldier DefendingWave(int level) {
    const Defending_Wave& row = Rows<Defending_Wave>()[level - 1];
    Ser_Soldier spell = Spell(SOLDIER_CLASS::DefendingWave, level, row.Cost, row.Target);
    spell.Range = spell.RangeFind = row.pushback_range;
    spell.RangeBack = spell.Area_Attack_Radius = row.impact_aoe;
    // Range is still in design pixels, 100 to a world unit, and must be set before this line. A
    // pushback_range of 400 is 4 world units, which take 1 second at speed 4; with the half second
    // on top, Duration is 1.5.
    spell.Duration = spell.Range / 100 / DEFENDING_WAVE_SPEED + 0.5f;  // until it has rolled out
    spell.StunTime = row.stun_duration;
    spell.Speed_Spell = row.Move_Speed;
    spell.BoundRange = 0.072f;
    spell.AttackFrames = 0.01f;
    spell.Lifetime = row.Lifetime;
    spell.CanSpawnOnCastle = true;
    spell.pathToLoadBluePrefab = "Prefabs/Chars/Tower/DefendingWave/Blue/DefendingWave";
    spell.pathToLoadRedPrefab = "Prefabs/Chars/Tower/DefendingWave/Red/DefendingWave";
    return spell;
}

// Starts from a default record instead of Spell(), so Race, Size, Target_Types and the like have
// to be set here. The soldier type comes from the first row of Summary_Tower and is the same for
// each level.
Ser_Soldier BallistaTower(int level) {
    const Ballista_Tower& row = Rows<Ballista_Tower>()[level - 1];
    Ser_Soldier tower;
    tower.Race = SOLDIER_RACE::Tower;
    tower.JobClass = SOLDIER_CLASS::BallistaTower;
    tower.SoldierType = DesignHelper::GetSoldierTypeFromString(Rows<Summary_Tower>()[0].type);
    tower.Level = level;
    tower.Hp = row.hit_point;
    // The table's damage counts five times: 40 in the row gives 200 as both minimum and maximum.
    // SpecialDamge takes its column as it is.
    tower.MinDamage = tower.MaxDamage = 5 * row.damage;
    tower.SpecialDamge = row.tower_damge;
    tower.Attack_Speed = row.hit_speed;
    tower.Range = row.range;
    tower.RangeFind = row.range_find;
    tower.RangeBack = 250;
    tower.Deploy_Time = row.deploy_time;
    tower.Size = row.size;
    tower.Target_Types = DesignHelper::GetSoldierTypesFromString(row.target);
    tower.Cost = row.cost;
    tower.AoeDamageRange = 50;
    tower.BoundRange = 0.5f;
    tower.AttackFrames = tower.AttackDealDamageFrameIndex = 0.5f;
    tower.pathToLoadBluePrefab = "Prefabs/Chars/Tower/BallistaTower/Blue/BallistaTower";
    tower.pathToLoadRedPrefab = "Prefabs/Chars/Tower/BallistaTower/Red/BallistaTower";
    return tower;
}

// The two that every kingdom has from the beginning. They shoot a little farther than the wall on which they stand.
Ser_Soldier CastleArcher(int level) {
    // Main_Tower also feeds GetDesignPillarWall, so a change to its tower_dame or hit_speed alters
    // the wall and its archers alike.
    const Main_Tower& row = Rows<Main_Tower>()[level - 1];
    Ser_Soldier archer;
    archer.JobClass = SOLDIER_CLASS::BowMan;
    archer.SoldierType = SOLDIER_TYPE::TOWER;
    archer.Level = level;
    archer.Hp = 100;
    archer.MinDamage = archer.MaxDamage = row.tower_dame;
    archer.Attack_Speed = row.hit_speed;
    // A row range of 300 gives 335 here and 350 for RangeFind, which thus stays 15 design pixels
    // beyond Range.
    archer.Range = row.range + 35;
    archer.RangeFind = row.range + 50;
    archer.Size = 1;
    archer.Target_Types = DesignHelper::GetSoldierTypesFromString(row.target);
    archer.BoundRange = 0.072f;
    archer.AttackFrames = archer.AttackDealDamageFrameIndex = 0.5f;
    archer.pathToLoadBluePrefab = "Prefabs/Chars/Human/Blue/Bowman";
    archer.pathToLoadRedPrefab = "Prefabs/Chars/Human/Red/Bowman";
    return archer;
}

struct Kind {
    SOLDIER_RACE race;
    SOLDIER_CLASS soldierClass;
    Ser_Soldier (*build)(int level);
};
// The first entry that matches is taken, so each pair of race and class should stand here once.
// BowMan stands under NoneRace; with another race it isn't found here. A new spell or tower needs
// a builder above and a line here.
constexpr Kind KINDS[] = {
    {SOLDIER_RACE::NoneRace, SOLDIER_CLASS::BowMan, CastleArcher},
    {SOLDIER_RACE::Spell, SOLDIER_CLASS::FrozenField, FrozenField},
    {SOLDIER_RACE::Spell, SOLDIER_CLASS::Portal, PortalSpell},
    {SOLDIER_RACE::Spell, SOLDIER_CLASS::CannonBall, CannonBall},
    {SOLDIER_RACE::Spell, SOLDIER_CLASS::DefendingWave, DefendingWave},
    {SOLDIER_RACE::Spell, SOLDIER_CLASS::TheDeath, TheDeath},
    {SOLDIER_RACE::Tower, SOLDIER_CLASS::BallistaTower, BallistaTower},
};

}  // namespace

// Levels above 3 use the third row, and the record then says Level 3: a request for 5 builds from
// the row at index 2. A pair that KINDS lacks throws nothing and yields a default Ser_Soldier, so
// callers can tell that case only by the record's content.
Ser_Soldier BuildSpellOrTower(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level) {
    for (const Kind& kind : KINDS)
        if (kind.race == race && kind.soldierClass == soldierClass) return kind.build(std::min(level, 3));
    return {};
}

}  // namespace design
