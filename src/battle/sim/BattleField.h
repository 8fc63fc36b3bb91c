// All that the simulation and its protocol ask of the scene around them. The battle scene implements it; headless, a
// peer answers with the same geometry and timings (sim/HeadlessBattle.h).
#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Math.h"

class Command;

class BattleField {
public:
    virtual ~BattleField() = default;

    // Whether the straight way crosses a fence of a side whose wall stands, as the views know it: they learn of a
    // wall's fall a few frames after the simulation.
    virtual bool CheckLineIntersectWithFence(Vec2 from, Vec2 to) const = 0;
    // Whether a square of this side touches any fence, also one of a fallen wall.
    virtual bool CheckSoldierIntersectWithFence(Vec2 position, float side) const = 0;
    virtual float MaxCastleLimitX() const = 0;
    virtual float MaxHomeLimitX() const = 0;
    // A tutorial holds all squads.
    virtual bool IsPausingSquads() const { return false; }

    // The role of this peer is settled: its views build their kingdom and send NEW_KINGDOM_JOIN.
    virtual void InitializeKingdom(const std::string& clientID, bool isHost) = 0;
    // One command of the stream, for the views.
    virtual void OnExecuteCommands(int32_t frameIndex, const Command& command) = 0;
};
