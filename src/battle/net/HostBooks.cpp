#include "battle/net/HostBooks.h"

#include "battle/sim/BattlefieldLayout.h"
#include "battle/sim/KingdomGrowth.h"
#include "design/DesignHelper.h"

constexpr size_t CASTLE = 0, WALL = 1;
// What he may tell: each command counts as one, and so does each heap of bytes that we have to keep. Honest battles
// need a third of it at most when twelve silent seconds come at once.
constexpr float TOLD_A_SECOND = 200, TOLD_AT_ONCE = 5000, BYTES_LIKE_ONE = 300;

void HostBooks::Join(const KingdomJoin& join) {
    std::optional<Side>& side = sides_[sides_[0] ? 1 : 0];
    side.emplace(join);
    if (!join.isHost) Expect(COMMAND_ID::CLIENT_SET_AVAIBLE_UPGRADE, join.clientID);
}

HostBooks::Side* HostBooks::Find(std::string_view clientID) {
    for (std::optional<Side>& side : sides_)
        if (side && side->account.ClientID() == clientID) return &*side;
    return nullptr;
}

Fault HostBooks::Update(float dt) {
    if (!sides_[1]) return {};
    secondsSinceJoins_ += dt;
    told_ = std::max(told_ - dt * TOLD_A_SECOND, 0.0f);
    if (!start_ || isOver_) return {};

    // Who keeps back the blows at his own buildings cannot be beaten. Two who only defend may fight for half an hour,
    // but hardly ever without a blow for so long.
    constexpr float LONGEST_PEACE = 15 * 60;
    if ((secondsUnhurt_ += dt) > LONGEST_PEACE) return "a battle without an end";
    constexpr float LONGEST_FRAME = 0.1f;  // who has slept himself has not waited
    constexpr float PATIENCE = 25;         // the line may be silent for twelve seconds, both ways
    const float waited = std::min(dt, LONGEST_FRAME);
    secondsHeldUp_ += waited;
    for (Expected& answer : expected_) answer.seconds += waited;
    if (secondsHeldUp_ > PATIENCE) return FaultOf("time stands still", {"since frame", frame_});
    if (expected_.empty() || expected_.front().seconds <= PATIENCE) return {};
    const Expected& missing = expected_.front();
    return FaultOf("no answer", {NameOf(missing.answer), missing.clientID, NameOf(missing.squad.soldierClass)});
}

void HostBooks::BeginFrame(int32_t frameIndex) {
    frame_ = frameIndex;
    if (!start_) return;
    const float now = std::min(float(frameIndex - *start_) / 60, secondsSinceJoins_);
    if (now <= hostClock_) return;
    constexpr float SLOWEST = 0.25f;  // of a host who is only slow
    const float dt = now - std::exchange(hostClock_, now);
    secondsHeldUp_ = std::max(secondsHeldUp_ - dt / SLOWEST, 0.0f);
    Other(Own()).account.Update(dt);
    Other(Own()).account.Hear();
    for (std::optional<Side>& side : sides_) side->account.UpdateSquads(dt);
}

// ---- what he must say ----

void HostBooks::Ask(const Command& input) {
    using enum COMMAND_ID;
    if (!sides_[1]) return;
    const Side& own = Own();
    const std::string& ownID = own.account.ClientID();
    switch (input.CommandID) {
        case READY_TO_FIGHT: return Expect(CLIENT_SET_KINGDOM_START_BATTLE, ownID);
        case SPAWN_ARMY:
            if (const auto squad = ReadValues<Values::SpawnArmy>(input))
                expected_.push_back({CLIENT_SET_TEAM_START_DEPLOY, ownID, *squad});
            return;
        case KINGDOM_UPGRADE: {
            // One that comes too early he may refuse.
            const auto asked = std::ranges::count(expected_, CLIENT_SET_UPGRADE, &Expected::answer);
            if (own.account.CanRise(int(asked) + 1, own.points)) Expect(CLIENT_SET_UPGRADE, ownID);
            return;
        }
        default: return;
    }
}

bool HostBooks::HasAskedFor(const Values::TeamStartDeploy& deploy) {
    constexpr float ROUNDING = 0.001f;
    // A level-up may have overtaken the squad.
    return IsExpected([&](const Expected& e) {
        return e.answer == COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY && e.squad.pendingID == deploy.pendingID &&
               e.squad.race == deploy.race && e.squad.soldierClass == deploy.soldierClass &&
               e.squad.level <= deploy.level && e.squad.cardUpgradeLevel == deploy.cardUpgradeLevel &&
               Distance(e.squad.position, deploy.position) < ROUNDING;
    });
}

// ---- what he says ----

Fault HostBooks::Admit(const Command& told) {
    using enum COMMAND_ID;
    const bool isShown = told.CommandID != CLIENT_SET_SOLDIER_TARGET;  // of which there are many a frame
    told_ += float(told.Bytes()) / BYTES_LIKE_ONE + float(isShown);
    if (told_ > TOLD_AT_ONCE) return "more than a battle has to tell";
    if (const Fault fault = Check(told); !fault.empty()) return fault;
    if (isShown && told.CommandID != CLIENT_SET_TEAM_START_DEPLOY)
        IsExpected([&](const Expected& e) { return e.answer == told.CommandID && told.Is(0, e.clientID); });
    return {};
}

Fault HostBooks::Check(const Command& told) {
    using enum COMMAND_ID;
    switch (told.CommandID) {
        case CLIENT_READY_START_BATTLE: start_ = frame_; return {};
        case CLIENT_SET_TEAM_START_DEPLOY: return Deploy(*ReadValues<Values::TeamStartDeploy>(told));
        case CLIENT_SET_SOLDIER_DEATH_STATE: Bury(*ReadValues<Values::Soldier>(told)); return {};
        case CLIENT_SET_SOLDIER_INJURE_STATE: return Injure(*ReadValues<Values::SoldierInjure>(told));
        case CLIENT_CANNON_BALL_DROPPED: {
            const auto ball = *ReadValues<Values::CannonBallDropped>(told);
            Fault fault;
            for (const Values::SoldierHp& hit : ball.hits)
                if (fault.empty()) fault = Injure(hit.soldier, hit.currentHp);
            return fault;
        }
        case CLIENT_SET_PILLAR_INJURE_STATE: return Injure(*ReadValues<Values::PillarInjure>(told));
        case CLIENT_SET_PILLAR_DESTROYED: return Fell(*ReadValues<Values::Pillar>(told));
        case CLIENT_SET_UPGRADE: return Rise(told.Text(0));
        case CLIENT_SET_AVAIBLE_UPGRADE: return told.Bool(1) ? "" : "no level-up has to wait";
        case CLIENT_SET_SOLDIER_FETCHER_TARGETS:
        case CLIENT_SET_SOLDIER_HUNTRESS_TARGETS:
            told_ += float(ReadValues<Values::SoldierVolley>(told)->targets.size());  // an arrow each
            return {};
        case CLIENT_SET_SOLDIER_SKILL_STATE: return Call(ReadValues<Values::SoldierSkill>(told)->soldier);
        case CLIENT_STATISTICS_KILL_SOLDIER: return CountKill(told.Text(0));
        case CLIENT_STATISTICS_DMG_BUILDING: return CountDamage(ReadValues<Values::DmgBuilding>(told)->damage);
        case CLIENT_SET_PILLAR_MAIN_DESTROYED: return End(*ReadValues<Values::MainPillarDestroyed>(told));
        case CLIENT_SET_GAME_STATE_DATA: return std::exchange(awaitsState_, false) ? "" : "nobody has asked";
        default: return {};
    }
}

Fault HostBooks::Deploy(const Values::TeamStartDeploy& deploy) {
    Side* const side = Find(deploy.clientID);
    if (side == nullptr) return "nobody's squad";
    const Values::SpawnArmy spawn{deploy.clientID, deploy.pendingID,        deploy.race,    deploy.soldierClass,
                                  deploy.level,    deploy.cardUpgradeLevel, deploy.position};
    // A number that comes again would bring no points.
    constexpr int OF_WALL_ARCHERS = 1;
    if (deploy.teamID <= (side->squads.empty() ? OF_WALL_ARCHERS : side->squads.back().teamID))
        return FaultOf("an old number", {deploy.teamID});
    const bool otherWallStands = Other(*side).buildings[WALL].left > 0;
    if (deploy.pendingID == deploy.SUMMONED) {
        if (const Fault fault = side->account.Summon(spawn, otherWallStands); !fault.empty()) return fault;
    } else if (side == &Own()) {
        if (!HasAskedFor(deploy)) return "nobody has asked";
        side->account.PutDown(spawn);  // paid for when we asked
    } else if (const Fault fault = side->account.Deploy(spawn, otherWallStands); !fault.empty()) {
        return fault;
    }
    const Ser_Soldier record = side->account.RecordOf(spawn);
    side->squads.push_back({deploy.teamID, std::max(record.Size, 1), record.UpgradePointReward, deploy.soldierClass,
                            PeerAccount::CallsOthers(record)});
    return {};
}

Fault HostBooks::Rise(std::string_view clientID) {
    Side* const side = Find(clientID);
    if (side == nullptr) return "nobody";
    if (const Fault fault = side->account.LevelUp(side->points); !fault.empty()) return fault;
    for (Building& building : side->buildings) {
        const int all = side->account.HitPoints(&building == &side->buildings[CASTLE]);
        building.left = HitPointsAfterRise(building.left, building.all, all);
        building.all = all;
    }
    return {};
}

void HostBooks::Bury(const Values::Soldier& fallen) {
    Side* const side = Find(fallen.clientID);
    if (side == nullptr) return;
    const auto squad = std::ranges::find(side->squads, fallen.teamID, &Squad::teamID);
    if (squad == side->squads.end() || fallen.soldierID < 0 || fallen.soldierID >= squad->size) return;
    // A rider falls twice.
    if (!side->buried.emplace(fallen.teamID, fallen.soldierID).second) return;
    Other(*side).points += squad->worth;
    side->account.Bury(squad->kind);
}

Fault HostBooks::Injure(const Values::SoldierInjure& hit) {
    if (!CanBeOf(hit.blow)) return "nobody's blow";
    return Injure(hit.soldier, hit.currentHp);
}

// Each falls once: achievements count it.
Fault HostBooks::Injure(const Values::Soldier& victim, int currentHp) {
    Side* const side = Find(victim.clientID);
    if (side == nullptr) return {};
    const std::pair soldier{victim.teamID, victim.soldierID};
    if (side->fallen.contains(soldier)) return "he has fallen already";
    if (currentHp > 0) return {};
    side->fallen.insert(soldier);
    Expect(COMMAND_ID::CLIENT_SET_SOLDIER_DEATH_STATE, victim.clientID);  // which brings points
    return {};
}

Fault HostBooks::Injure(const Values::PillarInjure& hit) {
    Side* const side = Find(hit.pillar.clientID);
    if (side == nullptr || hit.pillar.pillarID < 0 || hit.pillar.pillarID > 1) return "nobody's building";
    if (!CanBeOf(hit.blow)) return "nobody's blow";
    Building& building = side->buildings[size_t(hit.pillar.pillarID)];
    if (building.left <= 0) return "it has fallen already";
    if (hit.maxHp != building.all) return FaultOf("not its hit points", {hit.maxHp, "instead of", building.all});
    if (hit.currentHp != building.left - hit.blow.power)
        return FaultOf("not what the blow takes", {hit.currentHp, "of", building.left, "after", hit.blow.power});
    if (countedDamage_ > hit.blow.power) return FaultOf("more than the blow", {countedDamage_, "in the statistics"});
    // Nobody reaches the castle while the wall stands, but for one spell.
    const bool isFenced = hit.pillar.pillarID == int(CASTLE) && side->buildings[WALL].left > 0;
    if (isFenced && hit.blow.soldierClass != SOLDIER_CLASS::CannonBall) return "through the wall";
    if (const Fault fault = Other(*side).account.Strike(hit.blow); !fault.empty()) return fault;
    countedDamage_ = 0;
    building.left = hit.currentHp;
    if (side != &Own() && hit.blow.power > 0) secondsUnhurt_ = 0;
    if (hit.currentHp <= 0) Expect(COMMAND_ID::CLIENT_SET_PILLAR_DESTROYED, hit.pillar.clientID);
    return {};
}

Fault HostBooks::Fell(const Values::Pillar& fallen) {
    Side* const side = Find(fallen.clientID);
    if (side == nullptr || fallen.pillarID < 0 || fallen.pillarID > 1) return "nobody's building";
    Building& building = side->buildings[size_t(fallen.pillarID)];
    if (building.left > 0) return "the building stands";
    if (std::exchange(building.hasFallen, true)) return "it has fallen already";
    if (fallen.pillarID == int(WALL))
        Other(*side).points += DesignHelper::GetDesignPillarWall(1, 1).TownerUpgradePointReward;
    else
        Expect(COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED, fallen.clientID);
    return {};
}

Fault HostBooks::End(const Values::MainPillarDestroyed& end) {
    const Side* const crushed = Find(end.crushedClientID);
    if (crushed == nullptr || crushed->buildings[CASTLE].left > 0) return "the castle stands";
    if (Other(*crushed).buildings[CASTLE].left <= 0) return "the other castle has fallen first";
    const auto ofWall = [](const Side& loser) { return loser.buildings[WALL].left > 0 ? 0 : 1; };
    if (end.winScore != 2 + ofWall(*crushed) || end.crushedScore != ofWall(Other(*crushed)))
        return FaultOf("other stars",
                       {end.winScore, end.crushedScore, "instead of", 2 + ofWall(*crushed), ofWall(Other(*crushed))});
    isOver_ = true;
    return {};
}

// ---- what achievements count ----

// Who burns, or passes a spark on, strikes his own side.
bool HostBooks::CanBeOf(const Values::Blow& blow) const {
    const auto isHis = [&](const std::optional<Side>& side) {
        return side && std::ranges::count(side->squads, blow.soldierClass, &Squad::kind) > 0;
    };
    if (blow.soldierClass == SOLDIER_CLASS::Shaman && blow.power == 0) return false;  // his always hurt
    return blow.soldierClass == SOLDIER_CLASS::NoneClass || blow.soldierClass == SOLDIER_CLASS::BowMan ||
           std::ranges::any_of(sides_, isHis);
}

Fault HostBooks::Call(const Values::Soldier& summoner) {
    Side* const side = Find(summoner.clientID);
    if (side == nullptr) return {};
    const auto squad = std::ranges::find(side->squads, summoner.teamID, &Squad::teamID);
    return squad != side->squads.end() && squad->callsOthers ? side->account.Call() : "";
}

Fault HostBooks::CountKill(std::string_view clientID) {
    Side* const side = Find(clientID);
    if (side == nullptr) return {};
    if (side->kills >= std::ssize(Other(*side).fallen)) return "nobody has fallen";
    ++side->kills;
    return {};
}

Fault HostBooks::CountDamage(int damage) {
    if (countedDamage_ > 0) return "more than the blow";
    countedDamage_ = damage;
    return {};
}
