// What an AI opponent knows of the player whom it meets.
#pragma once

#include "design/Cards.h"
#include "foundation/TutorialSteps.h"

struct PlayerRecord {
    int ContinuousWinCount = 0;  // grows with wins, shrinks with losses: how strong an opponent must be
    int CurrentTutorialStep = TUTORIAL_MAIN_STEP::COMPLETED;
    MINI_MAP currentMap{};
    int Level = 1;
    int TrophyEXP = 0;
    Cards deck;  // with empty places

    bool IsInFirstBattles() const { return CurrentTutorialStep <= TUTORIAL_MAIN_STEP::BATTLE_5; }
};
