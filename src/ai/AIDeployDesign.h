// Where an AI puts its cards: the deploy rules, and the places on the field that they and the AI use.
#pragma once

#include <array>
#include <vector>

#include "engine/core/Math.h"
#include "foundation/CharacterSoldierKind.h"

NAMED_ENUM(AI_STATE, INIT = 0, WAIT_UPGRADE = 1, ATTACK = 2,
           DEFEND = 3,      // an enemy stands on the AI's half
           DEAD_WALL = 4,   // the same once its own wall has fallen
           ALL_ATTACK = 5,  // the enemy's wall has fallen, or his castle is nearly down
           RUSH_ATTACK = 6, RUSH_DEFEND = 7, BEGINNING = 8);

// Seen from an anchor. TOP and BOTTOM are fixed places.
NAMED_ENUM(AI_POSITION_TARGET, FRONT = 0, NEAR = 1, BEHIND = 2, SIDE = 3, MAX_RANGE = 4, DIRECT = 5, TOP = 6,
           BOTTOM = 7);

// The anchor.
NAMED_ENUM(AI_DEPLOY_PLACE, GROUP_OF_MELEE = 0, GROUP_OF_RANGE = 1, THE_WALL = 2, TANKER = 3,
           FARTHEST_UNIT_WHICH_ATK_TOWER = 4, ATK_UNIT = 5, THE_CASTLE = 6, ATK_MELEE_ENEMY = 7, ATK_RANGE_ENEMY = 8,
           FIELD = 9);

struct AIDeployDesign {
    CharacterSoldierKind Kind;  // one of race Titan serves all titans
    AI_STATE State{};
    AI_POSITION_TARGET PositionTarget{};
    AI_DEPLOY_PLACE DeployPlace{};

    bool operator==(const AIDeployDesign&) const = default;
};

namespace DesignHelper {
// In the order of the table.
std::vector<AIDeployDesign> GetDesignAIPositionTarget(const CharacterSoldierKind& kind);
AIDeployDesign GetAIDeployDesignDataFromDesign(int rowIndex);
}  // namespace DesignHelper

// Rows of the battlefield's table: areas, so that squads don't all come to one spot. An AI thinks as if it stood on the
// right.
struct AIPlaces {
    AIPlaces();
    Rect beforeOwnWall, atOwnCastle, beforeEnemyWall;
    std::array<Rect, 2> top, bottom;  // in ATTACK, in ALL_ATTACK
    std::array<Rect, 3> rangerDefence;
    Rect topBand, bottomBand;  // only their heights count
};
