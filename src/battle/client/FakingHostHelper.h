// The guest of an online battle whose host is gone runs the match from now on. All that he knows of it is what his
// views show.
#pragma once

class ClientKingdom;
class HostServerGameManager;
class ServerKingdom;

struct FakingHostHelper {
    static void CloneHost(HostServerGameManager& host);  // a match that is still empty

private:
    static void CloneKingdomFromThisClient(HostServerGameManager& cloningHost, const ClientKingdom& kingdom);
    static void CloneTeams(ServerKingdom& cloningKingdom, const ClientKingdom& kingdom);
};
