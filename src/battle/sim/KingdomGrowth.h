// What of a kingdom grows in a battle: its level, both meters, and what its buildings are at each level. The match, the
// views and a player without a screen each have one for each side that they know.
#pragma once

#include <array>
#include <string>

#include "battle/sim/StaminaObject.h"
#include "design/Ser_Pillar.h"

struct KingdomJoin;

class KingdomGrowth {
public:
    std::string ClientID;
    int KingdomPlayerLevel = 1;
    int Level = 1;  // in this battle
    StaminaObject StaminaManager;
    UpgradeObject UpgradeManager;

    // At the first level.
    void Begin(const std::string& clientID, int playerLevel, bool isLesson);
    // One level up, as far as there is one: false at the last. Points beyond those needed carry over; asked for too
    // early, the missing ones are owed.
    bool Rise();
    bool RiseInLesson();  // with a cooldown, and all points begin anew

    // The castle and the wall that join, in the host's coordinates.
    static std::array<Ser_Pillar, 2> BuildingsOf(const KingdomJoin& join, int kingdomID, bool isHost);
    Ser_Pillar CastleRecord() const;  // at today's level

private:
    bool RaiseLevel();
};

// With what the player's level adds.
int HitPointsOf(const Ser_Pillar& building);
int PowerOf(const Ser_Pillar& building);
// A building that rises keeps the share that is left. Halves go to the even neighbour.
int HitPointsAfterRise(int hitPoints, int all, int newAll);
