// Makes and keeps the game's one link, online::Link::Current: to the server that was chosen at launch, else to one
// inside the game.
#pragma once

#include <memory>

#include "foundation/GameService.h"

namespace online {
class Link;
class LocalServer;
class Route;
}  // namespace online

class ServerConnection : public SingleService<ServerConnection> {
public:
    // Set before the services are made.
    static inline std::shared_ptr<online::Route> route;  // none: the game's own server
    static inline bool isPlayed = false;  // the own server works beside the frames; in tools it answers in the next one

    bool mustSignInAgain = false;  // who had an account: the server no longer knows this device, or who he is

    static online::LocalServer* OwnServer();            // null when the game talks to another one
    static bool IsAlone() { return route == nullptr; }  // whatever its own server does: this game needs no network
    static bool IsDecided();                            // the first attempt to reach the server is over

    ServerConnection();
    ~ServerConnection() override;
    void Initialize() override;
    void Update(float dt) override;
    void Destroyed() override;

private:
    void ReportReach();
    void BecomeNewDevice();
    void AskToSignIn() { mustSignInAgain = true; }

    std::shared_ptr<online::LocalServer> ownServer_;
    std::unique_ptr<online::Link> link_;
    bool wasEverReached_ = false, hasComplained_ = false;
};
