// What a guest can tell of his host's honesty: whether the host could pay and own what he deploys, whether the blows at
// a building can have brought it down, whether he tells no more than a battle has to tell, whether time goes on, and
// whether he says in time what an honest host must say. How single units fight is the host's word.
//
// Each command is checked first and booked then. After one that cannot be, the books are closed (net/Door.h).
#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <set>
#include <string_view>
#include <vector>

#include "battle/net/CommandValues.h"
#include "battle/net/PeerAccount.h"

class HostBooks {
public:
    void Join(const KingdomJoin& join);
    // Ours is real time. The host's frames tell his, however late they come; it cannot run ahead. Says how he holds the
    // battle up, if he does.
    Fault Update(float dt);
    void BeginFrame(int32_t frameIndex);

    void Ask(const Command& input);              // he must answer, unless he may refuse it
    void AskForState() { awaitsState_ = true; }  // the whole of it; he need not
    // Books what he tells, or says why it cannot be.
    Fault Admit(const Command& told);

private:
    struct Squad {
        int teamID, size, worth;
        SOLDIER_CLASS kind;
        bool callsOthers;
    };
    using Soldiers = std::set<std::pair<int, int>>;  // squad and soldier
    struct Building {
        int all, left = all;  // hit points, as told
        bool hasFallen = false;
    };
    struct Side {
        explicit Side(const KingdomJoin& join)
            : account(join), buildings{Building{account.HitPoints(true)}, Building{account.HitPoints(false)}} {}

        PeerAccount account;
        std::array<Building, 2> buildings;  // castle and wall
        int points = 0;                     // that the other side's losses have brought
        std::vector<Squad> squads;
        Soldiers fallen, buried;
        int kills = 0;  // in the statistics
    };
    struct Expected {
        COMMAND_ID answer;
        std::string clientID;     // its first value
        Values::SpawnArmy squad;  // of a deploy
        float seconds = 0;
    };
    Side* Find(std::string_view clientID);
    Side& Own() { return *sides_[sides_[0]->account.IsHost() ? 1 : 0]; }
    Side& Other(const Side& side) { return *sides_[&side == &*sides_[0] ? 1 : 0]; }
    void Expect(COMMAND_ID answer, const std::string& clientID) { expected_.push_back({answer, clientID, {}}); }
    template <class Test>
    bool IsExpected(Test fits) {  // no longer, then
        const auto found = std::ranges::find_if(expected_, fits);
        const bool isFound = found != expected_.end();
        if (isFound) expected_.erase(found);
        return isFound;
    }
    Fault Check(const Command& told);
    bool HasAskedFor(const Values::TeamStartDeploy& deploy);
    Fault Rise(std::string_view clientID);
    Fault Deploy(const Values::TeamStartDeploy& deploy);
    Fault Injure(const Values::PillarInjure& hit);
    Fault Injure(const Values::SoldierInjure& hit);
    Fault Injure(const Values::Soldier& victim, int currentHp);
    Fault Fell(const Values::Pillar& fallen);
    void Bury(const Values::Soldier& fallen);
    bool CanBeOf(const Values::Blow& blow) const;
    Fault Call(const Values::Soldier& summoner);
    Fault CountKill(std::string_view clientID);
    Fault CountDamage(int damage);
    Fault End(const Values::MainPillarDestroyed& end);

    std::array<std::optional<Side>, 2> sides_;
    int32_t frame_ = 0;
    std::optional<int32_t> start_;  // the frame in which both were ready
    float secondsSinceJoins_ = 0, hostClock_ = 0, secondsHeldUp_ = 0, told_ = 0;
    float secondsUnhurt_ = 0;  // his castle and his wall
    int countedDamage_ = 0;    // in the statistics, of a blow that must follow
    std::vector<Expected> expected_;
    bool awaitsState_ = false, isOver_ = false;
};
