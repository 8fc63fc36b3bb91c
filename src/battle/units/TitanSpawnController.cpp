/*
 * Picks the titan class for an arena and level, and asks the host for one such unit. SpawnTitan
 * runs its arena and level through GetTitanSoldierClass and sends the result as a SPAWN_ARMY
 * command; it creates no unit itself. GetStackPower turns the stack count into a share.
 */
#include "battle/units/TitanSpawnController.h"

#include "battle/net/NetworkServerController.h"
#include "design/Structures.h"

constexpr int BIG_TITAN_LEVEL = 3;
constexpr int PENDING_ID = -1111;  // no deploy input waits for it: the views build the squad from the host's command

SOLDIER_CLASS TitanSpawnController::GetTitanSoldierClass(MINI_MAP mapID, int level) {
    // On ICE, level 2 gives FrostmawSmall and level 3 gives Frostmaw.
    const bool isBig = level >= BIG_TITAN_LEVEL;
    switch (mapID) {
        case MINI_MAP::HOLLY: return isBig ? SOLDIER_CLASS::Thornbark : SOLDIER_CLASS::ThornbarkSmall;
        case MINI_MAP::ICE: return isBig ? SOLDIER_CLASS::Frostmaw : SOLDIER_CLASS::FrostmawSmall;
        case MINI_MAP::MARSH: return isBig ? SOLDIER_CLASS::Gravebone : SOLDIER_CLASS::GraveboneSmall;
        case MINI_MAP::VOLCANO:
        case MINI_MAP::SPACETOWN: return isBig ? SOLDIER_CLASS::Emberhorn : SOLDIER_CLASS::EmberhornSmall;
    }
    // Reached by a map that has no case above, whatever the level.
    return SOLDIER_CLASS::NoneClass;
}

void TitanSpawnController::SpawnTitan(MINI_MAP mapID, const std::string& clientID, Vec3 position, int titanLevel) {
    network_.SendCommandToServerPipeCommand(
        COMMAND_ID::SPAWN_ARMY, {clientID, PENDING_ID, SOLDIER_RACE::Titan, GetTitanSoldierClass(mapID, titanLevel),
                                 NumberPowerStack_ + 1, 1, position.x, position.y, position.z});
}

float TitanSpawnController::GetStackPower() const {
    return DesignHelper::GetTitanStateUpgrade() / 100 * float(NumberPowerStack_);
}
