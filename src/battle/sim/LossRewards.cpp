/*
 * Turns the death of a unit or the loss of a building into upgrade points for the side that did
 * not suffer it. Both public methods end in Pay, which either returns the points to the caller or
 * books them in the match; units first pass a list of those already paid.
 */
#include "battle/sim/LossRewards.h"

#include <algorithm>

#include "battle/net/CommandValues.h"
#include "battle/net/NetworkServerController.h"

constexpr size_t DEAD_OF_A_LONG_BATTLE = 2048;

static int Pay(const NetworkServerController& network, std::string_view loserID, int points) {
    // The opponent's loss is returned as points for this device. An own loss always returns 0, and
    // without a match or a second kingdom here nothing is booked.
    if (loserID != network.ClientID()) return points;
    const HostServerGameManager* const match = network.HostGameManager();
    if (ServerKingdom* const other = match != nullptr ? match->GetOtherKingdom(loserID) : nullptr)
        other->UpgradeManager.AddUpgradePoint(points);
    return 0;
}

LossRewards::LossRewards() {
    paid_.reserve(DEAD_OF_A_LONG_BATTLE);
}

int LossRewards::OfSoldier(const NetworkServerController& network, const Values::Soldier& fallen, int worth) {
    // The side belongs to the key because each kingdom numbers its squads by itself, so both can
    // have a team 3 with a soldier 0.
    const Unit unit{fallen.clientID == network.ClientID(), fallen.teamID, fallen.soldierID};
    if (std::ranges::find(paid_, unit) != paid_.end()) return 0;
    paid_.push_back(unit);
    return Pay(network, fallen.clientID, worth);
}

int LossRewards::OfPillar(const NetworkServerController& network, std::string_view clientID, int worth) {
    // Buildings are not remembered: each call pays, so a loss must be reported once.
    return Pay(network, clientID, worth);
}
