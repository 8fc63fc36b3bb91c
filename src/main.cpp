// The game itself.
#include <cstdio>
#include <cstdlib>
#include <string>

#include "app/Services.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/Settings.h"
#include "engine/platform/App.h"
#include "engine/platform/SoundDevice.h"
#include "engine/scene/Scenes.h"
#include "foundation/LocalizeService.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "foundation/TutorialSteps.h"
#include "online/ServerConnection.h"
#include "online/link/Route.h"
#include "profile/PlayerData.h"

static bool ChooseServer(const std::string& address) {
    ServerConnection::isPlayed = true;
    if (address.empty()) return true;
    const auto route = online::RouteTo(address);
    if (!route.Ok()) std::fprintf(stderr, "crestfall: %s\n", route.message.c_str());
    ServerConnection::route = route.value;
    return route.Ok();
}

int main(int argc, char** argv) {
    Vec2 size{1600, 900};
    std::string scene = SCENE_NAME::GAMEPLAY, language;
    std::string server;
    bool isOffscreen = false, isReplay = false, isLogged = false;
    float seconds = 0;
    const auto takeSeed = [](const std::string& text) {
        PLAYER_SCENE_DATA::BATTLE_SEED = std::strtoull(text.c_str(), nullptr, 10);
        return true;
    };
    CommandLine line("./run", "Crestfall");
    line.Option("--size", size, "of the window: 1600x900");
    line.Option("--scene", scene, "begins there: Gallery");
    line.Flag("--demo", PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF, "both sides play by themselves");
    line.Flag("--replay", isReplay, "the last battle once more");
    line.Option("--seed", takeSeed, "always the same battle");
    line.Option("--ai", PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT, "how strong the opponent is, 1 to 60");
    line.Option("--language", language, "and from now on: en kr de fr ru fa");
    line.Option("--server", server, "plays there: the address that ./tool server has printed");
    line.Flag("--log", isLogged, "tells what happens");
    line.Flag("--offscreen", isOffscreen, "without a window and without sound");
    line.Option("--seconds", seconds, "ends by itself");
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;

    Log::SetEnabled(isLogged);
    if (isReplay) scene = SCENE_NAME::REPLAY;
    if (!language.empty()) {
        Settings::Set(PLAYER_PREF::AppLanguage, language);
        Settings::Set(PLAYER_PREF::AppLanguageSelectType, int(LocalizeService::LanguageSelectType::CUSTOM));
    }
    if (!Content::Read("scenes/" + scene + ".plan")) {
        std::fprintf(stderr, "there is no scene called %s\n", scene.c_str());
        return 2;
    }
    if (!ChooseServer(server)) return 2;
    try {
        App app(isOffscreen ? Screen::Offscreen : Screen::Window, size);
        if (!isOffscreen) SoundDevice::Open();
        StartServices();
        // Who begins with a battle has left the lessons out.
        PlayerData::Instance->PlayerDataFile->set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
        Scenes::Load(scene);
        app.Run(seconds);
        World::Clear();
        ServerConnection::route = nullptr;
        Settings::Save();
        SoundDevice::Close();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
