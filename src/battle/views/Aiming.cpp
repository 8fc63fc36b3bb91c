/*
 * Picks random end points for shots, by kind of target. The kind is found by casting: the cast
 * gives an empty reference for any other kind, so a target may be neither flying nor a structure.
 */
#include "battle/views/Aiming.h"

#include "battle/client/ClientPillar.h"
#include "battle/views/ClientSoldier.h"
#include "engine/core/Random.h"

constexpr float CASTLE_SHARE = 0.85f;  // of its hit area: its corners are air
constexpr float FLYERS_ARE_HIGHER = 0.88f;

bool IsFlying(const BattleTarget& target) {
    const Ref<ClientSoldier> soldier = target.As<ClientSoldier>();
    return soldier && soldier->SoldierType == SOLDIER_TYPE::AIR;
}

bool IsStructure(const BattleTarget& target) {
    return bool(target.As<ClientPillar>());
}

Vec2 PointOnBody(const BattleTarget& target) {
    const auto chance = [](float from, float to) { return Random::Shared().Real(from, to); };
    const Vec2 place = target->GetTransform()->transform.Position().xy();
    const Vec2 centre = place + target->GetBoundOffset().xy();
    const float size = target->GetBoundRange();
    if (const Ref<ClientPillar> structure = target.As<ClientPillar>()) {
        // A wall is hit along a vertical line through its own x; only the height varies.
        if (!structure->IsMainPillar) return {place.x, centre.y + chance(-size, size)};
        const float half = size * CASTLE_SHARE;
        return centre + Vec2{chance(-half, half), chance(-half, half)};
    }
    // Units are hit above the centre of their bounds: with a size of 0.5, between 0.5 and 1
    // higher, and a flyer between 1.38 and 1.88.
    return centre + Vec2{chance(-size, size), chance(size, 2 * size) + (IsFlying(target) ? FLYERS_ARE_HIGHER : 0)};
}
