// One server and any number of devices, of which one at a time runs the game's services.
#pragma once

#include <gtest/gtest.h>

#include "design/GameDesignScriptableObject.h"
#include "engine/core/Files.h"
#include "engine/core/Input.h"
#include "engine/core/Settings.h"
#include "engine/core/World.h"
#include "engine/scene/Template.h"
#include "foundation/EventSystemService.h"
#include "foundation/LocalizeService.h"
#include "foundation/PlayerSceneData.h"
#include "online/AuthenticationController.h"
#include "online/CloudSave.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/PlatformAccounts.h"
#include "online/ServerConnection.h"
#include "online/ServerNotices.h"
#include "online/link/DirectRoute.h"
#include "profile/ChangeProfile.h"

class Devices : public testing::Test {
protected:
    ~Devices() override {
        Stop();
        Files::UseDataFolder(folder.path);
        Settings::Reload();
    }

    // As far as the end of the splash screen.
    void Start(const std::string& device, online::DirectRoute::Trouble trouble = {}) {
        Stop();
        World::SetNow([this] { return now; });
        Files::UseDataFolder(folder.path / device);
        Settings::Reload();
        PLAYER_SCENE_DATA::setup = {};
        ServerConnection::route = route = std::make_shared<online::DirectRoute>(server);
        route->trouble = std::move(trouble);
        Object::Create("Events")->Add<EventSystemService>()->Initialize();
        Object::Create("Texts")->Add<LocalizeService>()->Initialize();
        Object::Create("Design")->Add<GameDesignScriptableObject>()->Initialize();
        Object::Create("Profile")->Add<PlayerData>()->Initialize();
        for (const Ref<GameService>& service : Instantiate(Template::Find("OnlineServices"))->GetAll<GameService>()) {
            service->Initialize();
            for (int frame = 0; !service->isInitDone; ++frame) {
                ASSERT_LT(frame, 600) << "a service holds up the start";
                World::Step();
            }
        }
        ServerNotices::Instance->CheckBanThisUser();
        ServerNotices::Instance->CheckResetTrophyThisUser();
        Settle();
    }
    void Stop() {
        World::Clear();
        Settings::Save();
        ServerConnection::route = nullptr;
    }
    void Kill() {
        Profile().StopSaving();
        Stop();
    }

    // Until a few questions have been answered one after the other, and saves have reached the disk.
    void Settle(int frames = 20) {
        for (int frame = 0; frame < frames; ++frame) {
            Profile().WaitForDisk();
            World::Step();
        }
    }
    void Wait(float seconds) { Settle(int(seconds * 60)); }
    void Touch() {
        Input::FingerDown(0, {});
        Settle(1);
        Input::FingerUp(0, {});
        Settle();
    }

    void WaitPlaying(float seconds) {
        for (; seconds > 0; seconds -= 10) {
            Touch();
            Wait(std::min(seconds, 10.0f));
        }
    }

    void SignIn(const std::string& name, bool isNew) {
        FacebookManagerController::Instance->SetLoginCallback([](bool isLoggedIn) {
            if (isLoggedIn) Backend().Authentication_GC->FirebaseSignIn({}, AUTHENTICATION_METHOD::Facebook);
        });
        FacebookManagerController::Instance->Submit(name, "a good password", isNew);
        Settle();
    }
    void Operate(const std::vector<std::string>& words) {
        const online::Result<std::string> done = server->Operate(words);
        ASSERT_TRUE(done.Ok()) << done.message;
    }

    static FirebaseModuleManagerController& Backend() { return *FirebaseModuleManagerController::Instance; }
    static PlayerData& Profile() { return *PlayerData::Instance; }
    static userdata::SavedPlayerData& Player() { return ChangeProfile(); }
    static std::string UserId() { return AuthenticationController::SignedInId(); }

    // Refusals are everyday here; an exception is not.
    Log::SinkGuard log{[](LogLevel, std::string_view line) { EXPECT_EQ(line.find(" failed: "), line.npos) << line; }};
    int64_t now = 1799056800;
    Files::ScratchFolder folder;
    std::shared_ptr<online::LocalServer> server =
        std::make_shared<online::LocalServer>(folder.path / "server", online::LocalServer::Pace::Stepped);
    std::shared_ptr<online::DirectRoute> route;
};
