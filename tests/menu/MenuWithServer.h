// The menu of a game whose way to its server a test can break.
#pragma once

#include "Driver.h"
#include "MenuTour.h"
#include "engine/core/Files.h"
#include "online/ServerConnection.h"
#include "online/link/DirectRoute.h"

struct MenuWithServer {
    MenuWithServer() {
        ServerConnection::route = route;
        MenuTour::StartInMenu(game);
        ServerConnection::route = nullptr;
    }

    const Files::ScratchFolder folder;
    const std::shared_ptr<online::DirectRoute> route = std::make_shared<online::DirectRoute>(
        std::make_shared<online::LocalServer>(folder.path, online::LocalServer::Pace::Stepped));
    Driver game{{.mayLogErrors = true}};
};
