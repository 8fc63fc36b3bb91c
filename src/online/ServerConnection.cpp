#include "online/ServerConnection.h"

#include <cstdio>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Settings.h"
#include "foundation/StoredSettings.h"
#include "online/link/DirectRoute.h"
#include "online/link/Link.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(ServerConnection);

ServerConnection::ServerConnection() = default;
ServerConnection::~ServerConnection() = default;

online::LocalServer* ServerConnection::OwnServer() {
    return Instance ? Instance->ownServer_.get() : nullptr;
}
bool ServerConnection::IsDecided() {
    const online::Link* const link = online::Link::Current;
    return link == nullptr || link->Reachability() != online::Link::Reach::Unknown;
}

void ServerConnection::Initialize() {
    isInitDone = true;  // a game whose own server cannot start is played without
    std::shared_ptr<online::Route> way = route;
    try {
        if (way == nullptr) {
            using Pace = online::LocalServer::Pace;
            ownServer_ = std::make_shared<online::LocalServer>(Files::DataFolder() / "server",
                                                               isPlayed ? Pace::Threads : Pace::Stepped);
            way = std::make_shared<online::DirectRoute>(ownServer_);
        }
    } catch (...) {
        return LogFailure("the game's own server");
    }
    link_ = std::make_unique<online::Link>(std::move(way), PlayerData::GetDeviceId(), Files::DataFolder());
    link_->readsOurClock = ownServer_ != nullptr;
    online::Link::Current = link_.get();
    link_->ReachabilityChanged.Add(this, &ServerConnection::ReportReach);
    link_->SecretRefused.Add(this, &ServerConnection::BecomeNewDevice);
    link_->UserForgotten.Add(this, &ServerConnection::AskToSignIn);
}

void ServerConnection::BecomeNewDevice() {
    Settings::Remove(PLAYER_PREF::DeviceId);
    link_->BecomeDevice(PlayerData::GetDeviceId());
    Log::Warning("the server did not know this device's secret: from now on it is a new device");
    AskToSignIn();
}

void ServerConnection::ReportReach() {
    if (link_->IsReachable()) {
        wasEverReached_ = true;
        return Log::Info("the server answers");
    }
    const std::string line = "the server does not answer: " + link_->WhyUnreachable();
    Log::Warning(line);
    // The address may be mistyped, and players see no log.
    if (isPlayed && !wasEverReached_ && !std::exchange(hasComplained_, true))
        std::fprintf(stderr, "crestfall: %s\n", line.c_str());
}

void ServerConnection::Update(float) {
    if (link_) link_->Update();
}

void ServerConnection::Destroyed() {
    link_.reset();
    ownServer_.reset();
    SingleService::Destroyed();
}
