// The game itself. See USAGE.
#include <cstdio>
#include <cstdlib>
#include <string>

#include "app/Services.h"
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
#include "profile/PlayerData.h"

constexpr const char* USAGE =
    "usage: ./run [options]\n"
    "  --size 1600x900   of the window\n"
    "  --scene Gallery   begins there; a battle otherwise\n"
    "  --demo            both sides play by themselves\n"
    "  --replay          the last battle once more\n"
    "  --seed 7          always the same battle\n"
    "  --ai 20           how strong the opponent is, 1 to 60; else he grows with you\n"
    "  --language fa     and from now on: en kr de fr ru fa\n"
    "  --log             tells what happens\n"
    "  --offscreen       without a window and without sound\n"
    "  --seconds 10      ends by itself\n";

// Options are read from left to right, so a later one overrides an earlier one: after --replay,
// --scene still changes the scene. An option that takes a value moves i past it only when the
// value was accepted.
int main(int argc, char** argv) {
    Vec2 size{1600, 900};
    std::string scene = "GameScene";
    bool isOffscreen = false;
    double seconds = 0;
    // Off before the options are read, so that --log can turn it on again.
    Log::SetEnabled(false);
    for (int i = 1; i < argc; ++i) {
        const std::string option = argv[i];
        // The last argument has an empty value. A lone "--seed" therefore fails its own test,
        // falls through to the last branch and ends with the usage and exit code 2.
        const char* value = i + 1 < argc ? argv[i + 1] : "";
        if (option == "--size" && std::sscanf(value, "%fx%f", &size.x, &size.y) == 2)
            ++i;
        else if (option == "--seconds" && std::sscanf(value, "%lf", &seconds) == 1)
            ++i;
        else if (option == "--scene" && *value)
            scene = value, ++i;
        else if (option == "--seed" && *value)
            PLAYER_SCENE_DATA::BATTLE_SEED = std::strtoull(value, nullptr, 10), ++i;
        else if (option == "--replay")
            scene = SCENE_NAME::REPLAY;
        else if (option == "--ai" && *value)
            PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT = std::atoi(value), ++i;
        else if (option == "--demo")
            PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = true;
        else if (option == "--language" && *value) {
            Settings::Set(PLAYER_PREF::AppLanguage, value);
            Settings::Set(PLAYER_PREF::AppLanguageSelectType, int(LocalizeService::LanguageSelectType::CUSTOM));
            ++i;
        } else if (option == "--offscreen")
            isOffscreen = true;
        else if (option == "--log")
            Log::SetEnabled(true);
        else {
            // --help has no branch of its own: it lands here like an unknown option, and only the
            // exit code differs.
            std::printf("%s", USAGE);
            return option == "--help" ? 0 : 2;
        }
    }
    // Asked before the App is made, so a misspelt scene ends with a message and code 2 and opens
    // no window.
    if (!Content::Read("scenes/" + scene + ".plan")) {
        std::fprintf(stderr, "there is no scene called %s\n", scene.c_str());
        return 2;
    }
    try {
        App app(isOffscreen ? Screen::Offscreen : Screen::Window, size);
        if (!isOffscreen) SoundDevice::Open();
        StartServices();
        // Who begins with a battle has left the lessons out.
        PlayerData::Instance->PlayerDataFile->set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
        Scenes::Load(scene);
        app.Run(seconds);
        // The app still lives here: it is destroyed only at the end of the try block, after the
        // world is cleared.
        World::Clear();
        Settings::Save();
        SoundDevice::Close();
    } catch (const std::exception& error) {
        // By now app has been destroyed by the unwinding. An exception skips whatever was left of
        // the try block, saving the settings and closing the sound device included.
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
