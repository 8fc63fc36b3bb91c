// What each card of both decks has achieved in this battle. Fed from the command stream, so both peers and a replay
// count the same.
#pragma once

#include <span>

#include "foundation/CharacterSoldierKind.h"
#include "foundation/GameService.h"
#include "save/userdata.pb.h"

class StatisticsController : public SingleService<StatisticsController> {
public:
    using UnitStatistics = userdata::UnitStatisticsInformation;

    // A new battle begins; its decks may differ in length.
    void Initialize(std::span<const CharacterSoldierKind> playerSoldiers,
                    std::span<const CharacterSoldierKind> enemySoldiers);
    using SingleService::Initialize;
    // False from a battle's set-up to its start: what is held then is the last battle's.
    void SetReady(bool isReady) { isReady_ = isReady; }
    bool IsReady() const { return isReady_; }

    // A unit that is no card of that side, a minion, counts nothing.
    void StatisticDeploy(int count, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);
    void StatisticKill(int count, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);
    void StatisticDmgBuilding(int damage, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);
    void StatisticTotalEnergy(float energy, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);

    void SetEndBattleData(const std::string& playerName, const std::string& enemyName, int playerScore, int enemyScore);
    const userdata::StatisticsInformation& GetFullStatisticData() const { return data_; }
    // Null before the first battle.
    const UnitStatistics* GetPlayerBestUnitStatistic()
        const;  // most kills; the first of the deck when several have them
    const UnitStatistics* FindPlayerUnitStatistic(SOLDIER_CLASS unitClass) const;

private:
    UnitStatistics* Find(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);

    userdata::StatisticsInformation data_;
    bool isReady_ = false;
};
