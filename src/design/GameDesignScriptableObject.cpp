/*
 * Brings downloaded tables into use and keeps the file for the next start. A download is first
 * tried in memory and only then renamed over the tables in use, so a file that fails to load never
 * replaces one that worked. After the start, new tables wait for TakeWaiting, which a scene change
 * to the menu calls.
 */
#include "design/GameDesignScriptableObject.h"

#include "design/Tables.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/scene/Scenes.h"
#include "foundation/GameSetting.h"
#include "foundation/StoredSettings.h"

namespace fs = std::filesystem;

REGISTER_COMPONENT(GameDesignScriptableObject);

static fs::path DesignFolder() {
    return Files::DataFolder() / "DSG";
}

fs::path GameDesignScriptableObject::VersionFolder() {
    return DesignFolder() / std::to_string(GAME_SETTING::LASTEST_VERSION);
}

static fs::path TablesInUse() {
    return GameDesignScriptableObject::VersionFolder() / "gdab";
}

fs::path GameDesignScriptableObject::Download() {
    return VersionFolder() / "gdab.untried";
}

void GameDesignScriptableObject::Initialize() {
    // A download comes first; the tables of an earlier run follow if there is none or it fails.
    // With neither file, nothing is loaded and no warning is logged.
    if (!TakeDownload() && !Files::IsAbsent(TablesInUse())) ReloadScripableObject();
    Scenes::Unloaded.Add(this, &GameDesignScriptableObject::OnSceneLeft);
    SingleService::Initialize();
}

// Nothing of the menu is there yet.
void GameDesignScriptableObject::OnSceneLeft(const std::string&) {
    if (Scenes::Current() == SCENE_NAME::MENU) TakeWaiting();
}

void GameDesignScriptableObject::TakeWaiting() {
    // While a KeepTables lives the flag stays set, so a later call tries again.
    if (!needsReload_ || design::KeepTables::AnyLives()) return;
    needsReload_ = false;
    TakeDownload();
}

bool GameDesignScriptableObject::TakeDownload() {
    std::optional<std::string> bundle = Files::Read(Download());
    if (!bundle) return false;
    std::error_code failed;
    if (!design::ReplaceTables(*std::move(bundle))) {
        Log::Warning("Failed to load AssetBundle! The tables stay as they are.");
        // Removed, or each start would try the same faulty file again.
        fs::remove(Download(), failed);
        return false;
    }
    fs::rename(Download(), TablesInUse(), failed);
    OnTaken();
    return true;
}

void GameDesignScriptableObject::ReloadScripableObject() {
    std::optional<std::string> bundle = Files::Read(TablesInUse());
    if (bundle && design::ReplaceTables(*std::move(bundle))) return OnTaken();
    Log::Warning("Failed to load AssetBundle!");
}

void GameDesignScriptableObject::OnTaken() {
    Taken();
    Log::Info("<>===###: Load new assetBundle design from storage; Version: " +
              std::to_string(GAME_SETTING::LASTEST_VERSION));

    std::error_code failed;
    // Gathered first and removed afterwards, so that the directory does not change under its
    // iterator. Any folder but the current version's goes.
    std::vector<fs::path> olderVersions;
    for (const fs::directory_entry& entry : fs::directory_iterator(DesignFolder(), failed))
        if (entry.is_directory(failed) && entry.path() != VersionFolder()) olderVersions.push_back(entry.path());
    for (const fs::path& folder : olderVersions) fs::remove_all(folder, failed);
}
