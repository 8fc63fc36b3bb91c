/*
 * Decides for a command whether its values can be read as its id needs them. IsWellFormed picks
 * the layout that belongs to the id, the layout's Read takes the values from a ValueReader, and
 * Demand states what must hold. The single-value readers check the limits of one value, the
 * layouts what must fit together, such as race and class. Values are taken by position, so a Read
 * must keep the order in which they are written.
 */
#include "battle/net/CommandValues.h"

#include <cmath>

#include "battle/net/CommandText.h"
#include "battle/net/KingdomJoin.h"
#include "battle/sim/BattlefieldLayout.h"
#include "battle/sim/KingdomGrowth.h"
#include "battle/sim/UnitFactory.h"
#include "design/Ser_Soldier.h"
#include "design/SoldierData.h"
#include "design/Structures.h"
#include "foundation/GameSetting.h"
#include "foundation/OthersWords.h"

// No sum of a few such numbers overflows.
constexpr int LARGEST_WHOLE = 100'000'000;
constexpr float LARGEST_REAL = 10'000;
constexpr int HIGHEST_SCORE = 3;

// ---- single values ----

bool ValueReader::HasNumber() const {
    // Looks at the next value without taking it. A text such as "inf" counts as a number here,
    // though Read then refuses it.
    return command_.ReadFloat(next_) || CommandText::IsEndlessNumber(command_.Text(next_));
}

void ValueReader::Read(int& value) {
    ClientNumber(value);
    Demand(value >= -LARGEST_WHOLE && value <= LARGEST_WHOLE);
}

// Takes any int, without the limit of Read: 100000001 passes here and fails there.
void ValueReader::ClientNumber(int& id) {
    // The position moves on even when the value is missing or malformed, so a call takes exactly
    // one place, and id becomes 0 rather than staying as it was.
    const std::optional<int> read = command_.ReadInt(next_++);
    Demand(read.has_value());
    id = read.value_or(0);
}

void ValueReader::Read(float& value) {
    const std::optional<float> read = command_.ReadFloat(next_++);
    // Not a number fails the comparison, and infinity is above the limit, so neither gets through.
    Demand(read && std::fabs(*read) <= LARGEST_REAL);
    value = read.value_or(0);
}

void ValueReader::Read(bool& value) {
    const std::optional<bool> read = command_.ReadBool(next_++);
    Demand(read.has_value());
    value = read.value_or(false);
}

void ValueReader::Read(std::string& text) {
    LongText(text);
    Demand(text.size() <= KingdomJoin::LONGEST_TEXT);
}

void ValueReader::LongText(std::string& text) {
    // Command::Text gives an empty string for a missing value, so only the count can tell that
    // from a text sent empty.
    Demand(Left() > 0);
    text = command_.Text(next_++);
}

void ValueReader::Name(std::string& name) {
    (*this)(name);
    name = OthersWords::NameInBattle(name);
}

namespace {
// The hit points of the castle at the highest level and highest player level, the most that Blow
// lets a single hit take.
struct StrongestCastle {
    int hitPoints;
    StrongestCastle() {
        const Ser_Pillar castle =
            DesignHelper::GetDesignPillarMain(GAME_SETTING::MAX_LEVEL, GAME_SETTING::MAX_PLAYER_LEVEL);
        hitPoints = HitPointsOf(castle);
    }
};
}  // namespace

void ValueReader::Blow(int& power) {
    (*this)(power);
    Demand(power >= 0 && power <= design::FromTables<StrongestCastle>().hitPoints);
}

// ---- values that must fit together ----

// Those that the tables have rows for; 0 counts as 1.
static bool AreLevels(int level, int cardUpgradeLevel) {
    return level >= 0 && level <= GAME_SETTING::MAX_LEVEL && cardUpgradeLevel >= 0 &&
           cardUpgradeLevel <= GAME_SETTING::CARD_UPGRADE_MAX_LEVEL;
}

static bool ComesOntoTheField(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    // A known pair of race and class is not enough: BowMan is refused with every race.
    return HasUnitKind(race, soldierClass) && soldierClass != SOLDIER_CLASS::BowMan;
}

void Values::SpawnArmy::Read(ValueReader& in) {
    in(clientID);
    in.Leniently(pendingID, race, soldierClass, level, cardUpgradeLevel, position.x, position.y, position.z,
                 targetTeamId, targetSoldierId);
    // A class that belongs to another class's card is refused: only the class that stands for its
    // own card can be asked for.
    in.Demand(ComesOntoTheField(race, soldierClass) && DesignHelper::GetCardOfUnit(soldierClass) == soldierClass);
    in.Demand(AreLevels(level, cardUpgradeLevel));
    const float farthest = BattlefieldLayout::Get().maxMapSpawnX;
    // One limit serves x and y, in both directions; if it were 12, it would admit -12 to 12.
    in.Demand(std::fabs(position.x) <= farthest && std::fabs(position.y) <= farthest);
}

Values::SpawnArmy Values::SpawnArmy::Of(const std::string& clientID, int pendingID, const Ser_Soldier& unit,
                                        Vec3 hostsPlace) {
    // A titan's card level is the player's.
    return {clientID, pendingID, unit.Race, unit.JobClass, unit.Level, unit.CardUpgradeData.Level, hostsPlace};
}

// The same eleven places in the order in which Read takes them; change both together. Enums go out
// as ints, and clientID as a view, so the array must not outlive this object.
std::array<Parameter, 11> Values::SpawnArmy::Write() const {
    return {clientID,   pendingID,  race,       soldierClass, level,          cardUpgradeLevel,
            position.x, position.y, position.z, targetTeamId, targetSoldierId};
}

void Values::TeamStartDeploy::Read(ValueReader& in) {
    in(clientID, pendingID, teamID, race, soldierClass, level, cardUpgradeLevel, position);
    // Unlike SpawnArmy, this accepts a class that is not its own card.
    in.Demand(teamID >= 0 && ComesOntoTheField(race, soldierClass) && AreLevels(level, cardUpgradeLevel));
}

void Values::MainPillarDestroyed::Read(ValueReader& in) {
    in(crushedClientID, crushedScore, winClientID, winScore);
    for (const int score : {crushedScore, winScore}) in.Demand(score >= 0 && score <= HIGHEST_SCORE);
}

void Values::SoldierBuff::Read(ValueReader& in) {
    // The type, four facts about the giver and its three parent ids.
    constexpr size_t AFTER_THE_SOLDIER = 8;
    in(soldier);
    // The giver's client id may be left out. With 9 values left the first is that id; with 8 the
    // type follows at once.
    if (in.Left() > AFTER_THE_SOLDIER) in(giverClientID.emplace());
    in(type, giver.race, giver.soldierClass, giver.level, giver.cardUpgradeLevel);
    in.ClientNumber(giver.parentClientId);
    in(giver.parentTeamId, giver.parentSoldierId);
    in.Demand(AreLevels(giver.level, giver.cardUpgradeLevel));
}

void Values::SoldierVolley::Read(ValueReader& in) {
    constexpr size_t MOST = 16;
    in(soldier);
    // Two values for each target, so 32 at most. With 33 the demand fails, and IsSound then keeps
    // the loop from filling targets.
    in.Demand(in.Left() <= 2 * MOST);
    while (in.IsSound() && in.Left() >= 2) in(targets.emplace_back());
}

// A hit is begun only while four values are left; with none after the client id the list of hits
// stays empty.
void Values::CannonBallDropped::Read(ValueReader& in) {
    in(clientID);
    while (in.Left() >= 4) in(hits.emplace_back());
}

// ---- which command has which ----

template <class Layout>
static bool Reads(const Command& command) {
    return ReadValues<Layout>(command).has_value();
}

// Ids with equal values share a layout. The switch names ids one by one and has no default, which
// lets a compiler warn when a new one is not handled.
bool IsWellFormed(const Command& c) {
    using enum COMMAND_ID;
    using namespace Values;
    switch (c.CommandID) {
        case READY: return Reads<Ready>(c);
        case NEW_KINGDOM_JOIN: return KingdomJoin::Read(c).has_value();
        case SPAWN_ARMY: return Reads<SpawnArmy>(c);

        case READY_TO_FIGHT:
        case KINGDOM_UPGRADE:
        case CLIENT_SET_KINGDOM_START_BATTLE:
        case CLIENT_SET_CANNON_BALL_FINDING_STATE: return Reads<Kingdom>(c);
        case UPDATE_STAMINA_PROCESS:
        case CLIENT_SET_UPDATE_STAMINA_PROCESS: return Reads<Stamina>(c);
        case CLIENT_SET_UPGRADE: return Reads<Upgrade>(c);
        case CLIENT_SET_AVAIBLE_UPGRADE: return Reads<AvaibleUpgrade>(c);
        case CLIENT_READY_START_BATTLE: return Reads<ReadyStartBattle>(c);
        case CLIENT_SET_PILLAR_MAIN_DESTROYED: return Reads<MainPillarDestroyed>(c);
        case CLIENT_SET_GAME_STATE_DATA: return Reads<GameState>(c);

        case CLIENT_SET_PILLAR_DESTROYED:
        case CLIENT_SET_PILLAR_LOST_TARGET: return Reads<Pillar>(c);
        case CLIENT_SET_PILLAR_FOUND_TARGET: return Reads<PillarFoundTarget>(c);
        case CLIENT_SET_PILLAR_INJURE_STATE: return Reads<PillarInjure>(c);
        case CLIENT_SET_CANNON_BALL_ATTACK_STATE: return Reads<CannonAttack>(c);
        case CLIENT_SET_ATTACK_SPELL_CANNON_BALL: return Reads<CannonSpell>(c);
        case CLIENT_CANNON_BALL_DROPPED: return Reads<CannonBallDropped>(c);

        case DEPLOY_COMPLETE:
        case CLIENT_SET_TEAM_DEATH_STATE:
        case CLIENT_SET_TEAM_FIGHTING_STATE: return Reads<Team>(c);
        case CLIENT_SET_TEAM_START_DEPLOY: return Reads<TeamStartDeploy>(c);
        case CLIENT_SET_TEAM_TARGET: return Reads<TeamTarget>(c);
        case CLIENT_SET_TEAM_TARGET_DIRECTION: return Reads<TeamDirection>(c);
        case CLIENT_SET_TEAM_ARRANGE: return Reads<TeamArrange>(c);

        case CLIENT_SET_SOLDIER_FIND_STATE:
        case CLIENT_SET_SOLDIER_STAND_STATE:
        case CLIENT_SET_SOLDIER_DEPLOY_STATE:
        case CLIENT_SET_SOLDIER_DEATH_STATE:
        case CLIENT_SET_SOLDIER_LOSE_TARGET:
        case CLIENT_SET_SOLDIER_SPEARMAN_RESET_CHAINS:
        case CLIENT_SET_SOLDIER_DONE_ATTACK: return Reads<Soldier>(c);
        case CLIENT_SET_SOILDER_ATTACK_STATE: return Reads<SoldierAttack>(c);
        case CLIENT_SET_SOLDIER_TARGET: return Reads<SoldierTarget>(c);
        case CLIENT_SET_SOLDIER_CHANGE_TARGET: return Reads<SoldierChangeTarget>(c);
        case CLIENT_SET_SOLDIER_INJURE_STATE: return Reads<SoldierInjure>(c);
        case CLIENT_REFRESH_HP: return Reads<SoldierHp>(c);
        case CLIENT_SET_SOLDIER_SKILL_STATE:
        case CLIENT_SET_SOLDIER_END_SKILL_STATE: return Reads<SoldierSkill>(c);
        case CLIENT_SET_SOLDIER_BUFF_EFFECT: return Reads<SoldierBuff>(c);
        case CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT: return Reads<SoldierRemoveBuff>(c);
        case CLIENT_SET_SOLDIER_FETCHER_TARGETS:
        case CLIENT_SET_SOLDIER_HUNTRESS_TARGETS: return Reads<SoldierVolley>(c);
        case CLIENT_SET_SOILDER_POSITION_VELOCITY: return Reads<SoldierMotion>(c);
        case CLIENT_SET_POSITION_PUSH_BACK: return Reads<SoldierPushBack>(c);
        case CLIENT_TALENT_SKILL_ACTIVE: return Reads<TalentSkill>(c);

        case CLIENT_STATISTICS_KILL_SOLDIER: return Reads<Target>(c);
        case CLIENT_STATISTICS_DMG_BUILDING: return Reads<DmgBuilding>(c);

        // No peer sends these.
        case INITIALIZE:
        case SPAWN_ARMY_AND_UPDATE_POSITION:
        case COMPLETE_BATTLE:
        case CLIENT_SET_KINGDOM_CRUSH:
        case CLIENT_SET_TEAM_START_DEPLOY_AND_UPDATE_POS: break;
    }
    // Also reached by numbers that no enumerator has, since the text readers let any id from 0 to
    // 255 through.
    return false;
}
