/*
 * Writes and parses the identity line and elects the host by comparing ping and id.
 */
#include "battle/net/NetworkRole.h"

#include "engine/core/Text.h"

std::string PeerIdentity::Write() const {
    return "0 " + std::to_string(identifyID) + " " + std::to_string(ping);
}

std::optional<PeerIdentity> PeerIdentity::Read(std::string_view line) {
    const size_t blank = line.find(' ', 2);
    if (!line.starts_with("0 ") || blank == line.npos) return std::nullopt;
    const std::optional<int> id = Text::ToInt(line.substr(2, blank - 2)), ping = Text::ToInt(line.substr(blank + 1));
    if (!id || !ping) return std::nullopt;
    return PeerIdentity{*id, *ping};
}

bool IsElectedHost(int ownPing, int ownIdentifyID, int otherPing, int otherIdentifyID, bool isRoomCreator) {
    // Pairs compare the ping first: 40 with id 7 wins over 55 with id 2, and at equal pings id 2
    // wins over id 7.
    const std::pair own(ownPing, ownIdentifyID), other(otherPing, otherIdentifyID);
    return own == other ? isRoomCreator : own < other;
}
