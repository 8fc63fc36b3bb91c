// Takes in downloaded design tables: the file "gdab" in the folder of this version, below the design folder.
#pragma once

#include <filesystem>

#include "foundation/GameService.h"

class GameDesignScriptableObject : public SingleService<GameDesignScriptableObject> {
public:
    static std::filesystem::path VersionFolder();

    // After a download. The tables are replaced between two frames, once no battle needs the old ones.
    void SetNeedUpdateFromAssetBundle() { needsReload_ = true; }

    void Initialize() override;  // takes what an earlier run has downloaded
    void Update(float dt) override;

private:
    void ReloadScripableObject();
    bool needsReload_ = false;
};
