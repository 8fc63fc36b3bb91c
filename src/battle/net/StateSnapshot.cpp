/*
 * Copies a running battle into plain records, turns them into JSON text and reads such text back.
 * WriteState goes from match to kingdoms, teams and soldiers through the Export functions, where
 * Put checks each number against its field. ToJson and FromJson then walk the records by the same
 * ListFields, so a field named there once is both written and read. A number that does not fit or
 * a damaged text ends the whole work with nothing rather than with half a state.
 */
#include "battle/net/StateSnapshot.h"

#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

#include "battle/sim/HostServerGameManager.h"

using Json = nlohmann::ordered_json;

namespace {

// Each record lists its fields once, in the order of its text.
template <class Visit>
void ListFields(SoldierJSONData& d, Visit visit) {
    // The comma operator runs the visits from left to right, and ordered_json keeps that order in
    // the text. A field that is missing here is neither written nor read.
    visit("SoldierID", d.SoldierID), visit("State", d.State), visit("CurrentHP", d.CurrentHP);
    visit("PositionX", d.PositionX), visit("PositionY", d.PositionY), visit("PositionZ", d.PositionZ);
    visit("DirectionX", d.DirectionX), visit("DirectionY", d.DirectionY), visit("DirectionZ", d.DirectionZ);
    visit("FrameToAttack", d.FrameToAttack), visit("EnemyTargetClientID", d.EnemyTargetClientID);
    visit("EnemyTargetPillarID", d.EnemyTargetPillarID), visit("EnemyTargetTeamID", d.EnemyTargetTeamID);
    visit("EnemyTargetSoldierID", d.EnemyTargetSoldierID);
}
template <class Visit>
void ListFields(TeamJSONData& d, Visit visit) {
    visit("TeamID", d.TeamID), visit("State", d.State), visit("DeployingTime", d.DeployingTime);
    visit("PositionX", d.PositionX), visit("PositionY", d.PositionY), visit("PositionZ", d.PositionZ);
    visit("soldiers", d.soldiers);
}
template <class Visit>
void ListFields(PillarJSONData& d, Visit visit) {
    visit("PillarID", d.PillarID), visit("State", d.State), visit("CurrentHp", d.CurrentHp);
    visit("AttackLimitTime", d.AttackLimitTime), visit("AttackTime", d.AttackTime);
    visit("EnemyTargetClientID", d.EnemyTargetClientID), visit("EnemyTargetTeamID", d.EnemyTargetTeamID);
    visit("EnemyTargetSoldierID", d.EnemyTargetSoldierID);
}
template <class Visit>
void ListFields(StaminaJSONData& d, Visit visit) {
    visit("CurrentStamina", d.CurrentStamina), visit("MaxStamina", d.MaxStamina);
    visit("StaminaPerTotalTime", d.StaminaPerTotalTime), visit("TotalTimeUpdate", d.TotalTimeUpdate);
    visit("EnergyPerTime", d.EnergyPerTime);
}
template <class Visit>
void ListFields(KingdomJSONData& d, Visit visit) {
    visit("ClientID", d.ClientID), visit("KingdomID", d.KingdomID), visit("CurrentTime", d.CurrentTime);
    visit("stamina", d.stamina), visit("TeamSoldiers", d.TeamSoldiers), visit("Pillars", d.Pillars);
}
template <class Visit>
void ListFields(KingdomManagerJSONData& d, Visit visit) {
    visit("Kingdoms", d.Kingdoms);
}

template <class T>
Json ToJson(T& value);
template <class T>
void FromJson(const Json& json, T& value);

// These two traits let the functions below tell lists and optionals from records at compile time.
template <class T>
struct IsList : std::false_type {};
template <class T>
struct IsList<std::vector<T>> : std::true_type {};
template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {};

// The order of the cases matters: optionals and vectors are classes too and have no ListFields, so
// they are caught before the records. A string is also a class, but goes on to the last case as a
// plain value. The reference is not const because ListFields serves reading as well.
template <class T>
Json ToJson(T& value) {
    if constexpr (IsOptional<T>::value) {
        // An empty optional becomes null instead of being left out, which keeps the places of its
        // neighbours in a list.
        return value ? ToJson(*value) : Json();
    } else if constexpr (IsList<T>::value) {
        Json list = Json::array();
        for (auto& entry : value) list.push_back(ToJson(entry));
        return list;
    } else if constexpr (std::is_class_v<T> && !std::is_same_v<T, std::string>) {
        Json record = Json::object();
        ListFields(value, [&](const char* name, auto& field) { record[name] = ToJson(field); });
        return record;
    } else {
        return value;
    }
}

template <class T>
void FromJson(const Json& json, T& value) {
    if constexpr (IsOptional<T>::value) {
        // Null leaves the optional as it was, which is empty for a fresh record. Otherwise emplace
        // first makes a value with defaults, and the fields found in the text replace them.
        if (!json.is_null()) FromJson(json, value.emplace());
    } else if constexpr (IsList<T>::value) {
        // Entries are appended, so the list must be empty at the start. A null among optionals
        // still takes up a place.
        for (const Json& entry : json) FromJson(entry, value.emplace_back());
    } else if constexpr (std::is_class_v<T> && !std::is_same_v<T, std::string>) {
        ListFields(value, [&](const char* name, auto& field) {
            if (json.contains(name)) FromJson(json.at(name), field);
        });
    } else {
        // A value of the wrong kind, such as text for a number, throws here and is caught in
        // ReadState.
        json.get_to(value);
    }
}

// Thrown by Put and caught in WriteState, so that one bad value gives up the whole text.
struct DoesNotFit {};

template <class Small, class Number>
void Put(Small& field, Number value) {
    // Cut before the check, so 32767.9 still fits an int16_t as 32767. A position of 12.349
    // arrives as 1234.9 and is stored as 1234, while one of 400 arrives as 40000 and is refused.
    const double whole = std::trunc(double(value));
    if (whole < std::numeric_limits<Small>::min() || whole > std::numeric_limits<Small>::max()) throw DoesNotFit();
    field = Small(whole);
}

SoldierJSONData ExportPlayerToNetworkData(const ServerSoldier& soldier) {
    SoldierJSONData data;
    const Vec3 position = soldier.GetPosition();
    Put(data.SoldierID, soldier.SoldierID);
    Put(data.State, int(soldier.State()));
    Put(data.CurrentHP, soldier.GetCurrentHP());
    Put(data.PositionX, position.x * 100);
    Put(data.PositionY, position.y * 100);
    Put(data.FrameToAttack, soldier.GetTimeToAttack() * 100);
    // Without a target the defaults stay: an empty client and -1 for the three numbers.
    if (const IServerBattleObject* const target = soldier.GetEnemyTarget()) {
        data.EnemyTargetClientID = target->GetClientId();
        Put(data.EnemyTargetPillarID, target->GetIBattleObjectPillarId());
        Put(data.EnemyTargetTeamID, target->GetIBattleObjectTeamId());
        Put(data.EnemyTargetSoldierID, target->GetIBattleObjectSoldierId());
    }
    return data;
}

TeamJSONData ExportTeamToNetworkData(const ServerTeamSoldier& team) {
    TeamJSONData data;
    Put(data.TeamID, team.TeamID);
    Put(data.State, int(team.State()));
    Put(data.PositionX, team.Position().x * 100);
    Put(data.PositionY, team.Position().y * 100);
    Put(data.PositionZ, team.Position().z * 100);
    for (const ServerSoldier* soldier : team.Soldiers) {
        // The place is added before the soldier is looked at, so an entry has the same index as in
        // team.Soldiers. Of three soldiers with the second dead, the list holds a record, an empty
        // place and a record.
        data.soldiers.emplace_back();
        if (!soldier->IBattleObjectIsDead()) data.soldiers.back() = ExportPlayerToNetworkData(*soldier);
    }
    return data;
}

PillarJSONData ExportPillarToNetWorkData(const ServerPillar& pillar) {
    PillarJSONData data;
    Put(data.PillarID, pillar.PillarID);
    Put(data.State, int(pillar.State));
    Put(data.CurrentHp, pillar.GetCurrentHp());
    Put(data.AttackLimitTime, pillar.GetAttackLimitTime() * 100);
    // Cut before the multiplication: 3.7 seconds become 300, where the limit above would keep 370.
    Put(data.AttackTime, std::trunc(pillar.GetAttackTime()) * 100);  // whole seconds
    return data;
}

StaminaJSONData ExportToNetworkData(const StaminaObject& stamina) {
    StaminaJSONData data;
    Put(data.CurrentStamina, stamina.GetCurrentStamina());
    Put(data.MaxStamina, stamina.GetMaxStamina());
    // At this scale 0.05 is stored as 500, and the greatest value that fits is 3.2767.
    Put(data.StaminaPerTotalTime, stamina.GetStaminaPerTotalTime() * 10000);
    Put(data.TotalTimeUpdate, stamina.GetTotalTimeUpdate());
    return data;
}

KingdomJSONData ExportKingdomToNetworkData(const ServerKingdom& kingdom) {
    KingdomJSONData data;
    data.ClientID = kingdom.ClientID;
    Put(data.KingdomID, kingdom.KingdomID);
    data.stamina = ExportToNetworkData(kingdom.StaminaManager);
    for (const ServerTeamSoldier* team : kingdom.TeamSoldiers) {
        // As with soldiers, a dead team keeps its place so that the index still fits
        // kingdom.TeamSoldiers.
        data.TeamSoldiers.emplace_back();
        if (team->State() != TEAM_STATE::DEATH) data.TeamSoldiers.back() = ExportTeamToNetworkData(*team);
    }
    // Pillars have no empty places: each is written whatever its State.
    for (const std::unique_ptr<ServerPillar>& pillar : kingdom.Pillars)
        data.Pillars.push_back(ExportPillarToNetWorkData(*pillar));
    return data;
}

KingdomManagerJSONData GetHostNetworkData(const HostServerGameManager& match) {
    KingdomManagerJSONData data;
    for (const std::unique_ptr<ServerKingdom>& kingdom : match.ServerKingdoms)
        data.Kingdoms.push_back(ExportKingdomToNetworkData(*kingdom));
    return data;
}

}  // namespace

std::optional<std::string> WriteState(const HostServerGameManager& match) {
    try {
        KingdomManagerJSONData data = GetHostNetworkData(match);
        // The -1 puts everything on one line. With replace, bytes that are not valid UTF-8 become
        // a substitute character; the default would throw an exception that the handler below does
        // not catch.
        return ToJson(data).dump(-1, ' ', false, Json::error_handler_t::replace);
    } catch (DoesNotFit) {
        return std::nullopt;
    }
}

std::optional<KingdomManagerJSONData> ReadState(std::string_view text) {
    try {
        KingdomManagerJSONData data;
        // Parsing and reading throw exceptions of the same base class. What was read up to then is
        // local and is dropped with it.
        FromJson(Json::parse(text), data);
        return data;
    } catch (const Json::exception&) {
        return std::nullopt;
    }
}
