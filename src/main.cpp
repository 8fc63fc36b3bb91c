// The game itself.
#include <cstdio>
#include <cstdlib>
#include <string>

#include "ai/AIManager.h"
#include "debug/DebugConsole.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Content.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Settings.h"
#include "engine/core/Text.h"
#include "engine/platform/App.h"
#include "engine/platform/SoundDevice.h"
#include "engine/scene/Scenes.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "foundation/TutorialSteps.h"
#include "online/ServerConnection.h"
#include "online/link/Route.h"
#include "profile/PlayerData.h"
#include "profile/ProfileRepair.h"
#include "startup/Services.h"
#include "tutorial/rules/TutorialProgress.h"

// A save that fails is no secret, also without --log.
static void PrintError(LogLevel, std::string_view line) {
    std::fprintf(stderr, "crestfall: %.*s\n", int(line.size()), line.data());
}

// What keeps the game from being played. Who has started it from a desktop reads no error output, and the system's own
// box has no Korean, Russian or Persian letters.
static int EndWith(const char* textKey, const char* english, bool isSeen) {
    std::fprintf(stderr, "crestfall: %s\n", english);
    if (!isSeen) return 1;
    try {
        App app(Screen::Window, {960, 540});
        const Ref<LocalizeService> texts = Object::Create("Texts")->Add<LocalizeService>();
        texts->Initialize();
        NativeDialog::Alert("Crestfall", texts->GetText(textKey), texts->GetText("OK"), World::Quit);
        app.Run();
        World::Clear();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
    }
    return 1;
}

static bool ChooseServer(const std::string& address) {
    ServerConnection::isPlayed = true;
    if (address.empty()) return true;
    const auto route = online::RouteTo(address);
    if (!route.Ok()) std::fprintf(stderr, "crestfall: %s\n", route.message.c_str());
    ServerConnection::route = route.value;
    return route.Ok();
}

static void ChooseLanguage(const std::string& code) {
    Settings::Set(PLAYER_PREF::AppLanguage, code);
    Settings::Set(PLAYER_PREF::AppLanguageSelectType, int(LocalizeService::LanguageSelectType::CUSTOM));
    Settings::Save();
}

// In a data folder of its own, which gets the player's language and recorded battles and nothing else.
static void StartAsGuest(const std::string& scene, std::optional<Files::ScratchFolder>& folder) {
    namespace fs = std::filesystem;
    const fs::path players = Files::DataFolder();
    const std::string language = Settings::Text(PLAYER_PREF::AppLanguage);
    folder.emplace();
    Settings::Reload();
    if (!language.empty()) ChooseLanguage(language);
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(players, error))
        if (const fs::path name = entry.path().filename(); Text::ToInt(name.string()))
            fs::copy(entry.path(), folder->path / name, error);

    StartServices();
    TutorialProgress::Reach(TUTORIAL_MAIN_STEP::COMPLETED);
    Scenes::Load(scene);
}

int main(int argc, char** argv) {
    Vec2 size;
    std::string scene, language, server;
    bool isOffscreen = false, isReplay = false, isLogged = false, isDebugged = false;
    float seconds = 0;
    const auto takeSeed = [](const std::string& text) {
        PLAYER_SCENE_DATA::setup.seed = std::strtoull(text.c_str(), nullptr, 10);
        return true;
    };
    CommandLine line("./run", "Crestfall");
    line.Option("--size", size, "of the window: 1600x900; else it takes two thirds of the desktop");
    line.Option("--scene", scene, "begins there, as a guest whose progress is not kept: Gallery");
    line.Flag("--demo", PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF, "both sides play by themselves");
    line.Flag("--replay", isReplay, "the last battle once more");
    line.Option("--seed", takeSeed, "always the same battle");
    line.Option("--ai", PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT, "how strong the opponent is, 1 to 60");
    line.Option("--language", language, "and from now on: en kr de fr ru fa");
    line.Option("--server", server, "plays there: the address that ./tool server has printed");
    line.Flag("--log", isLogged, "tells what happens");
    line.Flag("--debug", isDebugged, "with the log, the options page (F1), the cheats and the AI's buttons");
    line.Flag("--offscreen", isOffscreen, "without a window and without sound");
    line.Option("--seconds", seconds, "ends by itself");
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;

    Log::SetEnabled(isLogged || isDebugged);
    AIManager::IS_TRACED = isLogged;
    std::optional<Log::SinkGuard> errors;
    if (!isLogged && !isDebugged) errors.emplace(PrintError);
    if (PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF && scene.empty()) scene = SCENE_NAME::GAMEPLAY;
    if (isReplay) scene = SCENE_NAME::REPLAY;
    if (scene.empty() && Files::FolderLock(Files::DataFolder()).IsRefused())
        return EndWith("already_running", "the game is running already", !isOffscreen);
    if (!Content::Read(std::string("scenes/") + SCENE_NAME::LOGO_SCENE + ".plan")) {
        constexpr const char* MESSAGE = "The game's own files are missing: install it again.";
        std::fprintf(stderr, "crestfall: %s\n", MESSAGE);
        if (!isOffscreen) App::Tell("Crestfall", MESSAGE);
        return 1;
    }
    if (!language.empty() && !Content::Read("localize/lang_" + language + ".txt")) {
        std::fprintf(stderr, "there is no language called %s, only en kr de fr ru fa\n", language.c_str());
        return 2;
    }
    if (!language.empty()) ChooseLanguage(language);
    if (!scene.empty() && !Content::Read("scenes/" + scene + ".plan")) {
        std::fprintf(stderr, "there is no scene called %s\n", scene.c_str());
        return 2;
    }
    if (!ChooseServer(server)) return 2;
    try {
        std::optional<App> app(std::in_place, isOffscreen ? Screen::Offscreen : Screen::Window, size);
        if (!isOffscreen) SoundDevice::Open();
        std::optional<Files::ScratchFolder> guestFolder;
        scene.empty() ? StartGame() : StartAsGuest(scene, guestFolder);
        if (isDebugged) DebugConsole::Install();
        app->Run(seconds);
        const bool hasGivenUp = PlayerData::Instance && PlayerData::Instance->IsSavingStopped() &&
                                !IsOfLaterVersion(PlayerData::Instance->PlayerStuffDataFile);
        World::Clear();
        Settings::Save();
        ServerConnection::route = nullptr;
        SoundDevice::Close();
        app.reset();
        if (!hasGivenUp) return 0;
        return EndWith("save_out_of_reach", "the saved game cannot be read just now, nothing was changed",
                       !isOffscreen);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
