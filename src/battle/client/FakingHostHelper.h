// The guest of an online battle whose host is gone runs the match from now on. All that he knows of it is what his
// views show.
#pragma once

class ClientKingdom;
class ClientPillar;
class HostServerGameManager;
class ServerKingdom;
class ServerPillar;

struct FakingHostHelper {
    static void CloneHost(HostServerGameManager& host);  // a match that is still empty

private:
    static void CloneKingdomFromThisClient(HostServerGameManager& cloningHost, const ClientKingdom& kingdom);
    static void ClonePillar(ServerPillar& cloningPillar, const ClientPillar& pillar);
    static void CloneTeams(ServerKingdom& cloningKingdom, const ClientKingdom& kingdom);
};
