// How strong an AI opponent is: its level, and what the level means.
#pragma once

#include <optional>

#include "ai/PlayerRecord.h"
#include "engine/core/Random.h"

struct Limits {
    int min = 1, max = 1;  // both included
    bool operator==(const Limits&) const = default;
    int Draw(Random& chance) const { return chance.Int(min, max + 1); }
};

struct AIReaction {
    float minReaction = 0, maxReaction = 0;  // seconds between two deploys
    int num_enemy_force_deploy = 0;
    float force_deploy_delay = 0;
};

struct FindMatchPercent {
    int ai = 0, human = 0;
    int findMatchMinTime = 0, findMatchMaxTime = 0;  // seconds
};
struct FindMatchInfo {
    int onlineTimeOut = 0;  // seconds
    int max_level_offset = 0, max_land_offset = 0;
};

// The cards of a range of unlock levels.
struct AICharacterGroup {
    int EndLevelIndex = 0;
    Cards Characters;
};

namespace DesignHelper {

Limits GetDesignAILimitLevelsBaseOnWinCount(int winCount);
int GetAIWinCountLimit(int otherwise);  // the win count never grows beyond it
int GetDesignMaxAILevel();

// During the tutorial its own waits replace those of the level.
AIReaction GetDesignAIReactionSlowLimits(int levelAI, int tutorialStep);
int GetDesignAILevelForBattleComponent(int AILevel);  // the player level of the AI's castle
int GetDesignAISoldierCardUpgradeLevelBaseOnAILevel(int aiLevel, const CharacterSoldierKind& kind, Random& chance);

// Seconds that an AI may wait before its first squad, and that the opening lasts at most.
float GetDesignBeginningWaitingForAWhile(Random& chance);
float GetDesignAILimitTimeForBeginning();

// Other ways to choose a level or a deck, for who needs them.
int GetDesignAILevelBaseOnUserLevel(int playerLevel);
Limits GetDesignAILimitLevelsBaseOnPlayerLevel(int playerLevel);
std::optional<Limits> GetDesignAILimitLevelsBaseOnCardPower(int cardPower);
constexpr int DESIGN_UNLOCK_LOW_RANK = 0, DESIGN_UNLOCK_HIGH_RANK = 1;
AICharacterGroup GetDesignAIData(int level, int rank, Random& chance);
// The player's, give or take an offset.
int GetDesignTrophyScore(int playerTrophies, Limits offset, Random& chance);

FindMatchPercent GetDesignFindMatchPercent(int playerLevel);
FindMatchInfo GetDesignFindMatchInfo();

}  // namespace DesignHelper
