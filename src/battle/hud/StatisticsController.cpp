/*
 * Keeps one running tally per card for both decks of a battle and hands it out as a single
 * protobuf message. Initialize wipes that message and adds a record for each card, in deck order;
 * the counting methods then look a record up by side, race and class and add to it.
 * SetEndBattleData adds names and scores to the same message, so it has to come after Initialize,
 * which would erase them. The lookups return pointers into the message, and the next Initialize
 * changes what they point at.
 */
#include "battle/hud/StatisticsController.h"

#include "design/DesignHelper.h"
#include "save/StoredCard.h"

REGISTER_COMPONENT(StatisticsController);

using Records = google::protobuf::RepeatedPtrField<userdata::UnitStatisticsInformation>;

static void Fill(Records& records, std::span<const CharacterSoldierKind> cards) {
    for (const CharacterSoldierKind& card : cards) {
        userdata::UnitStatisticsInformation& record = *records.Add();
        WriteCard(card, *record.mutable_kind());
        record.set_cost(DesignHelper::GetDesignSoldierData(card).Cost);
    }
}

// Does not touch isReady_: the caller says through SetReady when the new counts may be read.
void StatisticsController::Initialize(std::span<const CharacterSoldierKind> playerSoldiers,
                                      std::span<const CharacterSoldierKind> enemySoldiers) {
    data_.Clear();
    Fill(*data_.mutable_playerunitstatistics(), playerSoldiers);
    Fill(*data_.mutable_enemyunitstatistics(), enemySoldiers);
}

// Compares race and class alone, so the other fields of a card play no part, and of two equal
// cards the first collects everything. The casts to int are there because the message has enums of
// its own.
StatisticsController::UnitStatistics* StatisticsController::Find(SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                                                 bool isPlayer) {
    for (UnitStatistics& record :
         isPlayer ? *data_.mutable_playerunitstatistics() : *data_.mutable_enemyunitstatistics())
        if (int(record.kind().soldierrace()) == int(race) && int(record.kind().soldierclass()) == int(soldierClass))
            return &record;
    return nullptr;
}

void StatisticsController::StatisticDeploy(int count, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer) {
    if (UnitStatistics* const record = Find(race, soldierClass, isPlayer))
        record->set_deployednumber(record->deployednumber() + count);
}

void StatisticsController::StatisticKill(int count, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer) {
    if (UnitStatistics* const record = Find(race, soldierClass, isPlayer))
        record->set_killenemynumber(record->killenemynumber() + count);
}

// The sum is kept as a float, which holds whole numbers exactly up to 16,777,216.
void StatisticsController::StatisticDmgBuilding(int damage, SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                                bool isPlayer) {
    if (UnitStatistics* const record = Find(race, soldierClass, isPlayer))
        record->set_dmgbuilding(record->dmgbuilding() + float(damage));
}

void StatisticsController::StatisticTotalEnergy(float energy, SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                                bool isPlayer) {
    if (UnitStatistics* const record = Find(race, soldierClass, isPlayer))
        record->set_totalenergy(record->totalenergy() + energy);
}

void StatisticsController::SetEndBattleData(const std::string& playerName, const std::string& enemyName,
                                            int playerScore, int enemyScore) {
    data_.set_playername(playerName);
    data_.set_enemyname(enemyName);
    data_.set_playerscore(playerScore);
    data_.set_enemyscore(enemyScore);
}

const StatisticsController::UnitStatistics* StatisticsController::GetPlayerBestUnitStatistic() const {
    const UnitStatistics* best = nullptr;
    // Only a strictly higher count replaces the best: kills of 3, 5 and 5 give the second card,
    // and a deck without kills gives its first.
    for (const UnitStatistics& record : data_.playerunitstatistics())
        if (best == nullptr || record.killenemynumber() > best->killenemynumber()) best = &record;
    return best;
}

// Unlike Find, this ignores the race.
const StatisticsController::UnitStatistics* StatisticsController::FindPlayerUnitStatistic(
    SOLDIER_CLASS unitClass) const {
    for (const UnitStatistics& record : data_.playerunitstatistics())
        if (int(record.kind().soldierclass()) == int(unitClass)) return &record;
    return nullptr;
}
