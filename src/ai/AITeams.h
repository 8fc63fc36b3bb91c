// The decks of AI opponents.
#pragma once

#include "ai/PlayerRecord.h"
#include "engine/core/Random.h"

constexpr TalentBranchIndices AI_TALENTS{1, 1, 1};  // of all cards that an AI brings

namespace DesignHelper {

// A deck against the player's: four cards that go together, four that answer his, and the empty places for titans.
// The cards have the levels of the AI's level.
Cards GetDesignAITeamFollowLand(const PlayerRecord& player, int aiLevel, Random& chance);

// One of the designers' own decks of eight.
Cards GetDesignReadyTeam(int playerLevel, Random& chance);
float GetDesignPercentForReadyTeam();  // 0 to 1

}  // namespace DesignHelper
