// Which of the two peers simulates a battle.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/NamedEnum.h"

NAMED_ENUM(NETWORK_STATE, NOT_CONNECT = 0, CONNECTING = 1, CONNECTED = 2, COMPARE_IDENTIFY = 3, AVAILABLE = 4,
           WAITING = 5);
NAMED_ENUM(NETWORK_ROLE, HOST = 0, CLIENT = 1);

// The line "0 IdentifyID Ping", with which a peer says who he is.
struct PeerIdentity {
    int identifyID = 0, ping = 0;

    bool IsOfAnother(int ownID) const { return identifyID != ownID && ping > 0; }
    std::string Write() const;
    static std::optional<PeerIdentity> Read(std::string_view line);
};

// The lower ping; between equal ones the lower id; the room's creator if those are equal too.
bool IsElectedHost(int ownPing, int ownIdentifyID, int otherPing, int otherIdentifyID, bool isRoomCreator);
