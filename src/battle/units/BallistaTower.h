// A standing tower. Its bolts fly on through the target and pierce all on their way, each once.
#pragma once

#include <array>
#include <vector>

#include "battle/sim/ServerSoldier.h"

class BallistaTower : public ServerSoldier {
public:
    void UpdateSoldier(float updateTime) override;
    void Attack() override;

private:
    struct BallistaArrow {
        Vec3 begin_position, destination_position;
        float current_move_time = 0;            // left of its flight; 0: idle
        std::vector<int> hitted_enemy_id_list;  // in this flight
    };
    void UpdateArrow(BallistaArrow& arrow, float updateTime);
    void CheckArrowHit(BallistaArrow& arrow, Vec3 position);

    static constexpr int MAX_ARROW = 5;
    std::array<BallistaArrow, MAX_ARROW> arrow_list_;
};
