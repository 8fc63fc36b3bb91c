#include "design/GameDesignScriptableObject.h"

#include "design/Tables.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "foundation/GameSetting.h"

namespace fs = std::filesystem;

REGISTER_COMPONENT(GameDesignScriptableObject);

static fs::path DesignFolder() {
    return Files::DataFolder() / "DSG";
}

fs::path GameDesignScriptableObject::VersionFolder() {
    return DesignFolder() / std::to_string(GAME_SETTING::LASTEST_VERSION);
}

void GameDesignScriptableObject::Initialize() {
    std::error_code unknown;
    if (fs::exists(VersionFolder() / "gdab", unknown)) ReloadScripableObject();
    SingleService::Initialize();
}

void GameDesignScriptableObject::Update(float) {
    if (!needsReload_ || design::KeepTables::AnyLives()) return;
    needsReload_ = false;
    ReloadScripableObject();
}

void GameDesignScriptableObject::ReloadScripableObject() {
    std::optional<std::string> bundle = Files::Read(VersionFolder() / "gdab");
    if (!bundle || !design::ReplaceTables(*std::move(bundle))) {
        Log::Warning("Failed to load AssetBundle!");
        return;
    }
    Log::Info("<>===###: Load new assetBundle design from storage; Version: " +
              std::to_string(GAME_SETTING::LASTEST_VERSION));

    std::error_code failed;
    std::vector<fs::path> olderVersions;
    for (const fs::directory_entry& entry : fs::directory_iterator(DesignFolder(), failed))
        if (entry.is_directory(failed) && entry.path() != VersionFolder()) olderVersions.push_back(entry.path());
    for (const fs::path& folder : olderVersions) fs::remove_all(folder, failed);
}
