// An achievement's treasure: one trophy book, of a level that chance chooses.
#pragma once

#include <span>
#include <string>

#include "engine/core/Object.h"

struct Sprite;

class TreasureBonusManager : public Component {
public:
    static inline Ref<TreasureBonusManager> Instance;  // none outside the menu

    struct Treasure {  // as a reward screen shows it
        const Sprite* sprite;
        std::string title, description;
    };

    void Created() override { Instance = this; }

    Treasure UnlockTreasureAchievement(int achievementID);  // the same for all of them
    // The largest threshold below a roll of 1 to 100; without one, the last.
    static int GetItemInArrayBasedOnPercentage(std::span<const int> itemArray, int roll);
};
