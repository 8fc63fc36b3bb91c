// What a guest can tell of his host's honesty: whether both sides could pay and own what is deployed, whether the blows
// at a building can have brought it down, whether he tells no more than a battle has to tell, whether time goes on, and
// whether our squads are let in. How single units fight is the host's word.
#pragma once

#include <array>
#include <optional>
#include <set>
#include <string_view>
#include <vector>

#include "battle/net/PeerAccount.h"

class Command;
namespace Values {
struct Pillar;
struct PillarInjure;
struct Soldier;
struct TeamStartDeploy;
}  // namespace Values

class HostBooks {
public:
    void Join(const KingdomJoin& join);
    // Ours is real time. The host's frames tell his, however late they come; it cannot run ahead. Says how he holds the
    // battle up, if he does.
    std::string_view Update(float dt);
    void BeginFrame(int32_t frameIndex);

    void ExpectSquad(int pendingID) { expected_.push_back({pendingID}); }  // we have asked for it
    void ExpectState() { awaitsState_ = true; }                            // we have asked for the whole of it
    // Books what he tells, or says why it cannot be.
    std::string_view Admit(const Command& told);

private:
    struct Squad {
        int teamID, soldiersLeft, worth;
    };
    struct Side {
        PeerAccount account;
        int points = 0;                       // that the other side's losses have brought
        std::array<float, 2> standing{1, 1};  // of castle and wall, the share of hit points that is left
        std::vector<Squad> squads;
        std::set<std::pair<int, int>> fallen;  // squad and soldier
    };
    struct Expected {
        int pendingID;
        float seconds = 0;
    };
    Side* Find(std::string_view clientID);
    Side& Own() { return *sides_[sides_[0]->account.IsHost() ? 1 : 0]; }
    Side& Other(const Side& side) { return *sides_[&side == &*sides_[0] ? 1 : 0]; }
    std::string_view Deploy(const Values::TeamStartDeploy& deploy);
    std::string_view Injure(const Values::PillarInjure& hit);
    std::string_view Injure(const Values::Soldier& victim, int currentHp);
    std::string_view Fell(const Values::Pillar& fallen);
    void Bury(const Values::Soldier& fallen);

    std::array<std::optional<Side>, 2> sides_;
    int32_t frame_ = 0;
    std::optional<int32_t> start_;  // the frame in which both were ready
    float secondsSinceJoins_ = 0, hostClock_ = 0, secondsHeldUp_ = 0, told_ = 0;
    std::vector<Expected> expected_;
    bool awaitsState_ = false, isOver_ = false;
};
