// What the AI sees of the field. All places are as if it stood on the right.
#include "ai/AIManager.h"
#include "ai/Squads.h"
#include "ai/ZavudireAI_P4.h"

using namespace Squads;

// Reads the field and answers the AI's questions about it: which state fits, who is near, and
// whose squads have cost more. The answers are worked out anew from both kingdoms at each call,
// and nothing here sets State_; the state methods only return a proposal. Helpers from Squads do
// the searching, counting and summing, with filters for squads and soldiers.
constexpr float NEARLY_FALLEN = 0.3f;  // of the castle's hit points
// In order: from the own front unit to the enemy wall, from an enemy to the own wall, and the x
// from which an enemy is on the AI's land.
constexpr float RUSH_DISTANCE = 1.5f, THREAT_DISTANCE = 2, OWN_BANK = 1.25f;

AI_STATE ZavudireAI_P4::GetStateDetail_1() const {
    const ServerPillar& enemyCastle = EnemyKingdom().GetMainPillar();
    // The order of the checks is the priority. A castle at 250 of 1000 hit points is attacked with
    // everything, even if an upgrade is ready or enemies are near.
    if (float(enemyCastle.GetCurrentHp()) < NEARLY_FALLEN * float(enemyCastle.GetMaxHp())) return AI_STATE::ALL_ATTACK;
    // An upgrade also goes before defence.
    if (CheckIsTimeForUpgrade()) return AI_STATE::WAIT_UPGRADE;
    if (CheckHaveEnemyInField()) return Kingdom().HasWall() ? AI_STATE::DEFEND : AI_STATE::DEAD_WALL;
    return EnemyKingdom().HasWall() ? AI_STATE::ATTACK : AI_STATE::ALL_ATTACK;
}

AI_STATE ZavudireAI_P4::GetRushAttackDetail() const {
    const std::optional<Vec2> front = GetFurthestPositionForRushAttack();
    const Vec2 wall = PlaceOf(EnemyKingdom().GetWallPillar().GetPosition());
    // Without a unit at the front there is no rush. With the wall at x = -2, a unit at -0.8 is 1.2
    // away and starts one, a unit at 0 does not; one already past the wall counts as near.
    return front && front->x - wall.x < RUSH_DISTANCE ? AI_STATE::RUSH_ATTACK : AI_STATE::ATTACK;
}

AI_STATE ZavudireAI_P4::DetectStateBaseOnSituationPercentage(const DesignHelper::AttackShare& share) const {
    // Drawn before the upgrade check, so a number is used up even when the upgrade wins.
    const bool attacks = Manager().Chance().Unit() < share.attackPercentage / 100;
    if (CheckIsTimeForUpgrade()) return AI_STATE::WAIT_UPGRADE;
    return attacks ? AI_STATE::ATTACK : AI_STATE::DEFEND;
}

bool ZavudireAI_P4::CheckIsTimeForUpgrade() const {
    return Kingdom().UpgradeManager.ReadyToUpgradeOnlyPoint();
}

bool ZavudireAI_P4::CheckDelayForUpgrade() const {
    // Depends on the state set last. With a maximum stamina of 10, the cooldown must be below 5.
    return Kingdom().Level < GAME_SETTING::MAX_LEVEL && State_ != AI_STATE::DEFEND &&
           Kingdom().UpgradeManager.CooldownUpgrade < Kingdom().StaminaManager.GetMaxStamina() / 2;
}

bool ZavudireAI_P4::CheckIsInAttackState() const {
    // Equal costs count as attacking, so two empty sides give true.
    return GetTeamSoldierTotalEnergy(Kingdom()) >= GetTeamSoldierTotalEnergy(EnemyKingdom());
}

bool ZavudireAI_P4::CheckHaveEnemy() const {
    return CountLiving(EnemyKingdom(), IsActive, Anybody) > 0;
}

bool ZavudireAI_P4::GetIsHaveEnemyOnLand() const {
    const ServerSoldier* const front = FindFront(EnemyKingdom(), IsActive, Anybody);
    // The most advanced enemy is enough: if it is not there yet, no other is.
    return front != nullptr && PlaceOf(front->GetPosition()).x >= OWN_BANK;
}

bool ZavudireAI_P4::GetIsWallUnderAttack() const {
    const ServerSoldier* const enemy = GetAtkUnitPosition();
    // Checked before the wall's position is read; a fallen wall is not under attack.
    if (enemy == nullptr || !Kingdom().HasWall()) return false;
    // Plain positions do here, since a distance is the same from either side.
    const Vec2 way = enemy->GetPosition().xy() - Kingdom().GetWallPillar().GetPosition().xy();
    return way.LengthSquared() < THREAT_DISTANCE * THREAT_DISTANCE;
}

int ZavudireAI_P4::GetNumEnemyInField() const {
    // An enemy exactly on the middle line is not counted yet.
    return CountLiving(EnemyKingdom(), IsActive,
                       [&](const ServerSoldier& soldier) { return PlaceOf(soldier.GetPosition()).x > 0; });
}

int ZavudireAI_P4::GetSoldierCount() const {
    return CountSoldiers(Kingdom());
}

int ZavudireAI_P4::GetEnemySoldierCount() const {
    return CountSoldiers(EnemyKingdom());
}

int ZavudireAI_P4::GetEnemyMeleeSoldierCount() const {
    return CountLiving(EnemyKingdom(), IsLiving, [](const ServerSoldier& soldier) { return soldier.GetIsMeleeType(); });
}

int ZavudireAI_P4::GetEnemyRangerSoldierCount() const {
    return CountLiving(EnemyKingdom(), IsLiving, [](const ServerSoldier& soldier) {
        // Spells are not counted as ranged soldiers.
        return soldier.GetIsRangerType() && soldier.Race != SOLDIER_RACE::Spell;
    });
}

int ZavudireAI_P4::GetTeamSoldierTotalEnergy(const ServerKingdom& kingdom) {
    return SumOfCosts(kingdom, IsLiving);
}

int ZavudireAI_P4::GetTeamSoldierTotalMeleeSoldiers(const ServerKingdom& kingdom) {
    return SumOfCosts(kingdom, [](const ServerTeamSoldier& team) { return IsLiving(team) && team.GetIsMeleeType(); });
}
