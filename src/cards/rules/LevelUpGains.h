// What a new player level does for castle, gate and titan.
#pragma once

#include <array>

struct LevelUpGains {
    struct Value {
        int before = 0;     // at the kingdom's first level
        int increase = 0;   // the largest at any level of the kingdom
        int increment = 0;  // as the player's level names it
        int after = 0;

        void UpdateCounting(float valueAdd);  // `before` comes as close as this to `after`, and never passes it
    };
    struct Defender {
        Value hitPoints, damage;
    };
    std::array<Defender, 3> defenders;  // castle, gate, titan

    static LevelUpGains Of(int newLevel);
};
