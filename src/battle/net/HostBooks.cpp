#include "battle/net/HostBooks.h"

#include <algorithm>

#include "battle/net/CommandValues.h"
#include "battle/sim/BattlefieldLayout.h"
#include "design/DesignHelper.h"

constexpr size_t CASTLE = 0, WALL = 1;
// Of what he tells. The fiercest battles need half of it, also when twelve silent seconds come at once.
constexpr float TOLD_A_SECOND = 200, TOLD_AT_ONCE = 3000;

void HostBooks::Join(const KingdomJoin& join) {
    std::optional<Side>& side = sides_[sides_[0] ? 1 : 0];
    side.emplace(PeerAccount(join));
}

HostBooks::Side* HostBooks::Find(std::string_view clientID) {
    for (std::optional<Side>& side : sides_)
        if (side && side->account.ClientID() == clientID) return &*side;
    return nullptr;
}

std::string_view HostBooks::Update(float dt) {
    if (!sides_[1]) return {};
    secondsSinceJoins_ += dt;
    told_ = std::max(told_ - dt * TOLD_A_SECOND, 0.0f);
    Own().account.Update(dt);
    if (!start_ || isOver_) return {};

    constexpr float LONGEST_FRAME = 0.1f;  // who has slept himself has not waited
    constexpr float PATIENCE = 25;         // the line may be silent for twelve seconds, both ways
    const float waited = std::min(dt, LONGEST_FRAME);
    secondsHeldUp_ += waited;
    for (Expected& squad : expected_) squad.seconds += waited;
    if (secondsHeldUp_ > PATIENCE) return "time stands still";
    return !expected_.empty() && expected_.front().seconds > PATIENCE ? "our squads are not let in" : "";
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
}

std::string_view HostBooks::Admit(const Command& told) {
    using enum COMMAND_ID;
    if (told.CommandID == CLIENT_SET_SOLDIER_TARGET) return {};  // many a frame, and nothing to show
    if (++told_ > TOLD_AT_ONCE) return "more than a battle has to tell";
    switch (told.CommandID) {
        case CLIENT_READY_START_BATTLE: start_ = frame_; return {};
        case CLIENT_SET_TEAM_START_DEPLOY: return Deploy(*ReadValues<Values::TeamStartDeploy>(told));
        case CLIENT_SET_SOLDIER_DEATH_STATE: Bury(*ReadValues<Values::Soldier>(told)); return {};
        case CLIENT_SET_SOLDIER_INJURE_STATE: {
            const auto hit = *ReadValues<Values::SoldierInjure>(told);
            return Injure(hit.soldier, hit.currentHp);
        }
        case CLIENT_CANNON_BALL_DROPPED: {
            std::string_view fault;
            for (const Values::SoldierHp& hit : ReadValues<Values::CannonBallDropped>(told)->hits)
                if (fault.empty()) fault = Injure(hit.soldier, hit.currentHp);
            return fault;
        }
        case CLIENT_SET_PILLAR_INJURE_STATE: return Injure(*ReadValues<Values::PillarInjure>(told));
        case CLIENT_SET_PILLAR_DESTROYED: return Fell(*ReadValues<Values::Pillar>(told));
        case CLIENT_SET_UPGRADE: {
            Side* const side = Find(told.Text(0));
            return side != nullptr ? side->account.LevelUp(side->points) : "nobody";
        }
        case CLIENT_SET_PILLAR_MAIN_DESTROYED: {
            const Side* const crushed = Find(told.Text(0));
            isOver_ = crushed != nullptr && crushed->standing[CASTLE] <= 0;
            return isOver_ ? "" : "the castle stands";
        }
        case CLIENT_SET_GAME_STATE_DATA: return std::exchange(awaitsState_, false) ? "" : "nobody has asked";
        default: return {};
    }
}

std::string_view HostBooks::Deploy(const Values::TeamStartDeploy& deploy) {
    Side* const side = Find(deploy.clientID);
    if (side == nullptr) return "nobody's squad";
    const Values::SpawnArmy spawn{deploy.clientID, deploy.pendingID,        deploy.race,    deploy.soldierClass,
                                  deploy.level,    deploy.cardUpgradeLevel, deploy.position};
    const std::string_view fault = deploy.pendingID == deploy.SUMMONED
                                       ? side->account.Summon(spawn)
                                       : side->account.Deploy(spawn, Other(*side).standing[WALL] > 0);
    if (!fault.empty()) return fault;
    if (side == &Own()) std::erase_if(expected_, [&](const Expected& e) { return e.pendingID == deploy.pendingID; });
    const Ser_Soldier record = side->account.RecordOf(spawn);
    side->squads.push_back({deploy.teamID, std::max(record.Size, 1), record.UpgradePointReward});
    return {};
}

void HostBooks::Bury(const Values::Soldier& fallen) {
    Side* const side = Find(fallen.clientID);
    if (side == nullptr) return;
    const auto squad = std::ranges::find(side->squads, fallen.teamID, &Squad::teamID);
    if (squad == side->squads.end() || squad->soldiersLeft == 0) return;
    --squad->soldiersLeft;
    Other(*side).points += squad->worth;
}

// Each falls once: achievements count it.
std::string_view HostBooks::Injure(const Values::Soldier& victim, int currentHp) {
    Side* const side = Find(victim.clientID);
    if (side == nullptr) return {};
    const std::pair soldier{victim.teamID, victim.soldierID};
    if (side->fallen.contains(soldier)) return "he has fallen already";
    if (currentHp <= 0) side->fallen.insert(soldier);
    return {};
}

std::string_view HostBooks::Injure(const Values::PillarInjure& hit) {
    Side* const side = Find(hit.pillar.clientID);
    if (side == nullptr || hit.pillar.pillarID < 0 || hit.pillar.pillarID > 1) return "nobody's building";
    const size_t building = size_t(hit.pillar.pillarID);
    if (side->standing[building] <= 0) return "it has fallen already";
    const Ser_Pillar weakest =
        building == CASTLE ? DesignHelper::GetDesignPillarMain(1, 1) : DesignHelper::GetDesignPillarWall(1, 1);
    constexpr float ROUNDING = 0.01f;  // a level-up keeps the share, in whole hit points
    const float all = float(hit.maxHp);
    if (hit.maxHp < weakest.MaxHp || float(hit.currentHp + hit.blow.power) / all < side->standing[building] - ROUNDING)
        return "more than the blow";
    side->standing[building] = float(hit.currentHp) / all;
    return Other(*side).account.Strike(hit.blow.power);
}

std::string_view HostBooks::Fell(const Values::Pillar& fallen) {
    Side* const side = Find(fallen.clientID);
    if (side == nullptr || fallen.pillarID < 0 || fallen.pillarID > 1) return "nobody's building";
    if (side->standing[size_t(fallen.pillarID)] > 0) return "the building stands";
    if (fallen.pillarID == int(WALL))
        Other(*side).points += DesignHelper::GetDesignPillarWall(1, 1).TownerUpgradePointReward;
    return {};
}
