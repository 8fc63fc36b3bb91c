// A loss of one side brings the other one nearer to its next level. The player at this device collects his points on
// his screen; the other side has them in the match, if that runs here.
#pragma once

#include <string_view>
#include <vector>

class NetworkServerController;
namespace Values {
struct Soldier;
}

class LossRewards {
public:
    LossRewards();

    // Both answer with the points that the player at this device has won.
    // A unit is worth its points once, though a winged rider is told dead twice.
    int OfSoldier(const NetworkServerController& network, const Values::Soldier& fallen, int worth);
    static int OfPillar(const NetworkServerController& network, std::string_view clientID, int worth);

private:
    struct Unit {
        bool isOwn;
        int teamID, soldierID;
        bool operator==(const Unit&) const = default;
    };
    std::vector<Unit> paid_;
};
