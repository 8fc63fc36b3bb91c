// A standing tower. Its bolts fly on through the target and pierce all on their way, each once.
#pragma once

#include <array>
#include <vector>

#include "battle/sim/ServerSoldier.h"

class BallistaTower : public ServerSoldier {
public:
    void UpdateSoldier(float updateTime) override;
    void Attack() override;

    // Strikes the buildings close to the target without a bolt, the nearer ones later. The tower's own shots do
    // without.
    void CheckAttackForPillars(const std::vector<std::unique_ptr<ServerPillar>>& pillars, float distToTarget);
    float GetTimeToTarget(const IServerBattleObject& target, float distToTarget) const;

private:
    struct BallistaArrow {
        Vec3 begin_position, destination_position;
        using EnemyId = std::pair<int, int>;        // squad and number; of a building -1 and which
        float current_move_time = 0;                // left of its flight; 0: idle
        std::vector<EnemyId> hitted_enemy_id_list;  // in this flight
        bool IsHittedEnemy(EnemyId enemyId) const;
    };
    void UpdateArrows(float updateTime);
    void CheckArrowHit(BallistaArrow& arrow, Vec3 position);
    int DamageToBuildings() const;

    static constexpr int MAX_ARROW = 5;
    std::array<BallistaArrow, MAX_ARROW> arrow_list_;
};
