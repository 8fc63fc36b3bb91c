// What the values of each command mean. Door, match and views all read a command into one of these first, and act only
// when all of it could be read:
//
//     if (const auto hit = ReadValues<Values::SoldierInjure>(command)) Show(hit->soldier, hit->currentHp);
//
// Places are in the host's coordinates. A negative id means "none".
#pragma once

#include <array>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "battle/net/Command.h"
#include "battle/sim/BuffEffect.h"
#include "engine/core/Math.h"

struct Ser_Soldier;

// Takes the values of a command one after another. One that is missing, unreadable or far beyond all that a battle
// knows spoils the whole.
class ValueReader {
public:
    explicit ValueReader(const Command& command) : command_(command) {}

    template <class... Value>
    void operator()(Value&... values) {
        (Read(values), ...);
    }
    // What is missing or no number keeps the value that it has.
    template <class... Value>
    void Leniently(Value&... values) {
        ((HasNumber() ? Read(values) : void(++next_)), ...);
    }
    void ClientNumber(int& id);  // a client id that travels as a number
    void LongText(std::string& text);
    void Name(std::string& name);  // as it may be shown
    void Blow(int& power);         // no more than a whole castle bears
    void Demand(bool isSound) { isSound_ = isSound_ && isSound; }

    size_t Left() const { return next_ < command_.Count() ? command_.Count() - next_ : 0; }
    bool IsSound() const { return isSound_; }

private:
    bool HasNumber() const;
    void Read(int& value);
    void Read(float& value);
    void Read(bool& value);
    void Read(std::string& text);
    void Read(Vec2& place) { (*this)(place.x, place.y); }
    void Read(Vec3& place) { (*this)(place.x, place.y, place.z); }
    template <class E>
    requires std::is_enum_v<E>
    void Read(E& member) {
        int number = 0;
        Read(number);
        member = static_cast<E>(number);
        Demand(int(member) == number && !NameOf(member).empty());
    }
    template <class Group>
    requires std::is_class_v<Group>
    void Read(Group& group) { group.Read(*this); }

    const Command& command_;
    size_t next_ = 0;
    bool isSound_ = true;
};

template <class Layout>
std::optional<Layout> ReadValues(const Command& command) {
    ValueReader in(command);
    Layout values;
    values.Read(in);
    if (!in.IsSound()) return std::nullopt;
    return values;
}

// Whether it is a command of the protocol, and can be read as what its id says.
bool IsWellFormed(const Command& command);

namespace Values {

// ---- who is meant; some commands say no more than that ----

struct Kingdom {
    std::string clientID;
    void Read(ValueReader& in) { in(clientID); }
};
struct Pillar {
    std::string clientID;
    int pillarID = -1;
    void Read(ValueReader& in) { in(clientID, pillarID); }
};
struct Team {
    std::string clientID;
    int teamID = -1;
    void Read(ValueReader& in) { in(clientID, teamID); }
};
struct Soldier {
    std::string clientID;
    int teamID = -1, soldierID = -1;
    void Read(ValueReader& in) { in(clientID, teamID, soldierID); }
};
// A unit, or with a pillar id a castle or wall.
struct Target : Soldier {
    int pillarID = -1;
    void Read(ValueReader& in) { in(clientID, teamID, soldierID, pillarID); }
};

// ---- inputs; a join is a KingdomJoin ----

struct Ready {
    std::string clientID, kingdomName;
    void Read(ValueReader& in) { in(clientID), in.Name(kingdomName); }
};
// Of a card: nobody asks for wall archers, or for what only units call up.
struct SpawnArmy {
    std::string clientID;
    int pendingID = 0;
    SOLDIER_RACE race{};
    SOLDIER_CLASS soldierClass{};
    int level = 1, cardUpgradeLevel = 1;
    Vec3 position;
    int targetTeamId = -1, targetSoldierId = -1;
    void Read(ValueReader& in);

    // What a game asks for when its player puts a squad down: of all inputs, both doors expect just this one.
    static SpawnArmy Of(const std::string& clientID, int pendingID, const Ser_Soldier& unit, Vec3 hostsPlace);
    std::array<Parameter, 11> Write() const;
};
struct Stamina {
    std::string clientID;
    float stamina = 0, theTime = 0;
    void Read(ValueReader& in) { in(clientID, stamina, theTime); }
};

// ---- the battle and its kingdoms ----

struct ReadyStartBattle {
    std::string hostName, clientName;
    void Read(ValueReader& in) { in.Name(hostName), in.Name(clientName); }
};
struct MainPillarDestroyed {
    std::string crushedClientID, winClientID;
    int crushedScore = 0, winScore = 0;
    void Read(ValueReader& in);
};
struct Upgrade {
    std::string clientID;
    int level = 1;
    void Read(ValueReader& in) { in(clientID, level); }
};
struct AvaibleUpgrade {
    std::string clientID;
    bool isAvaible = false;
    void Read(ValueReader& in) { in(clientID, isAvaible); }
};
struct GameState {
    std::string text;  // net/StateSnapshot.h
    void Read(ValueReader& in) { in.LongText(text); }
};

// ---- castles, walls and cannons ----

struct Blow {
    int power = 0;
    bool isSoldier = false;
    SOLDIER_RACE race{};
    SOLDIER_CLASS soldierClass{};
    void Read(ValueReader& in) { in.Blow(power), in(isSoldier, race, soldierClass); }
};
struct PillarInjure {
    Pillar pillar;
    Blow blow;
    int currentHp = 0, maxHp = 0;
    void Read(ValueReader& in) { in(pillar, blow, currentHp, maxHp); }
};
struct PillarFoundTarget {
    Pillar pillar;
    Soldier target;
    void Read(ValueReader& in) { in(pillar, target); }
};
struct CannonAttack {
    std::string clientID;
    Soldier target;
    void Read(ValueReader& in) { in(clientID, target); }
};
struct CannonSpell {
    std::string clientID, targetClientID;
    Vec3 position;
    void Read(ValueReader& in) { in(clientID, targetClientID, position); }
};

// ---- squads ----

struct TeamStartDeploy {
    static constexpr int SUMMONED = -10;  // the pending id of a squad that a unit has called up
    std::string clientID;
    int pendingID = 0, teamID = 0;
    SOLDIER_RACE race{};
    SOLDIER_CLASS soldierClass{};
    int level = 1, cardUpgradeLevel = 1;
    Vec3 position;
    void Read(ValueReader& in);
};
struct TeamTarget {
    Team team;
    Vec2 position;
    Target target;
    void Read(ValueReader& in) { in(team, position, target); }
};
struct TeamDirection {
    Team team;
    Vec2 direction;
    void Read(ValueReader& in) { in(team, direction); }
};
struct TeamArrange {
    Team team;
    float duration = 0;
    void Read(ValueReader& in) { in(team, duration); }
};

// ---- soldiers ----

struct SoldierAttack {
    Soldier soldier;
    Target target;
    Vec2 position;  // the attacker's
    bool isHookAttack = false;
    int currentNumBullet = 0;
    void Read(ValueReader& in) {
        in(soldier, target.clientID, target.pillarID, target.teamID, target.soldierID);
        in(position, isHookAttack, currentNumBullet);
    }
};
struct SoldierTarget {
    Soldier soldier;
    Vec2 position, offset;
    Target target;
    void Read(ValueReader& in) { in(soldier, position, offset, target); }
};
struct SoldierChangeTarget {
    Soldier soldier, target;
    void Read(ValueReader& in) { in(soldier, target); }
};
struct SoldierInjure {
    Soldier soldier;
    Blow blow;
    int attackerPillarID = -1;
    int currentHp = 0, maxHp = 0;
    void Read(ValueReader& in) { in(soldier, blow, attackerPillarID, currentHp, maxHp); }
};
struct SoldierHp {
    Soldier soldier;
    int currentHp = 0;
    void Read(ValueReader& in) { in(soldier, currentHp); }
};
struct SoldierSkill {
    Soldier soldier;
    Vec2 position;
    void Read(ValueReader& in) { in(soldier, position); }
};
struct SoldierPushBack {
    Soldier soldier;
    Vec3 position;
    void Read(ValueReader& in) { in(soldier, position); }
};
struct SoldierMotion {
    Soldier soldier;
    Vec3 velocity, position;
    void Read(ValueReader& in) { in(soldier, velocity, position); }
};
struct SoldierVolley {
    Soldier soldier;
    std::vector<Vec2> targets;
    void Read(ValueReader& in);
};
struct SoldierBuff {
    Soldier soldier;
    std::optional<std::string> giverClientID;  // only in the longer form
    BUFF_EFFECT_TYPE type{};
    BuffGiver giver;
    void Read(ValueReader& in);
};
struct SoldierRemoveBuff {
    Soldier soldier;
    BUFF_EFFECT_TYPE type{};
    void Read(ValueReader& in) { in(soldier, type); }
};
struct CannonBallDropped {
    std::string clientID;
    std::vector<SoldierHp> hits;
    void Read(ValueReader& in);
};
struct DmgBuilding {
    Soldier attacker;
    int damage = 0;
    void Read(ValueReader& in) { in(attacker), in.Blow(damage); }
};
struct TalentSkill {
    std::string placeID, talentID;
    Soldier soldier;
    Target enemy;
    void Read(ValueReader& in) { in(placeID, talentID, soldier, enemy); }
};

}  // namespace Values
