/*
 * Adds two things to ZavudireAI_P4: a time limit on the opening, after which the AI attacks, and a
 * random choice between two ways of picking the enemy squad to answer.
 */
#include "ai/OstvaneAILevel.h"

#include "ai/AIManager.h"
#include "battle/sim/HostServerGameManager.h"
#include "engine/core/Text.h"

OstvaneAILevel_1::OstvaneAILevel_1() : LimitBeginningStateTime_(DesignHelper::GetDesignAILimitTimeForBeginning()) {}

void OstvaneAILevel_1::UpdateAI(float updateTime) {
    ZavudireAI_P4::UpdateAI(updateTime);
    // Lowered after the base has acted, so this frame's decisions still see the time left at its
    // start.
    LimitBeginningStateTime_ -= updateTime;
}

std::string OstvaneAILevel_1::StatusLine() const {
    const std::string selected(SelectedCard() != nullptr ? NameOf(SelectedCard()->Kind.SoldierClass) : "-1");
    return "AI LEVEL: " + std::to_string(AI_LEVEL) + "\nDelay Spawn: " + ::Text::Of(DelaySpawnTime_) +
           "\n State: " + std::string(NameOf(State_)) + "\n Selected: " + selected;
}

void OstvaneAILevel_1::HandleState() {
    if (State_ == AI_STATE::BEGINNING && LimitBeginningStateTime_ <= 0)
        SetState(AI_STATE::ATTACK);
    else
        ZavudireAI_P4::HandleState();
}

CharacterSoldierKind OstvaneAILevel_1::FindEnemySoldierToCounter() {
    // Drawn anew on each call, so the two ways can alternate within a battle.
    return Manager().Chance().Unit() <= 0.5f ? FindEnemySoldierToCounterBasePriority()
                                             : FindEnemySoldierToCounterBaseDeploy();
}

// Any squad, the wall's archers preferred.
CharacterSoldierKind OstvaneAILevel_1::FindEnemySoldierToCounterBaseDeploy() {
    constexpr int MOST_DRAWS = 12;
    const std::vector<ServerTeamSoldier*>& teams = EnemyKingdom().TeamSoldiers;
    if (teams.empty()) return {};
    const ServerTeamSoldier* team = nullptr;
    // Draws may repeat a squad, and the last one drawn stands if none was on the wall. With one
    // wall squad among four, all 12 miss it in about 3% of cases.
    for (int draw = 0; draw < MOST_DRAWS && (team == nullptr || !team->standsOnWall); ++draw)
        team = teams[size_t(Manager().Chance().Int(0, int(teams.size())))];
    return {team->TeamRace, team->TeamBestJob};
}
