// Takes in downloaded design tables: the file "gdab" in the folder of this version, below the design folder. A download
// lies beside it until these tables have been taken, so that a faulty one never costs the last good ones.
#pragma once

#include <filesystem>

#include "engine/core/Event.h"
#include "foundation/GameService.h"

class GameDesignScriptableObject : public SingleService<GameDesignScriptableObject> {
public:
    Event<> Taken;  // new tables are in use

    static std::filesystem::path VersionFolder();
    static std::filesystem::path Download();

    // After a download. The tables are replaced between two frames, once no battle needs the old ones.
    void SetNeedUpdateFromAssetBundle() { needsReload_ = true; }

    void Initialize() override;  // takes what an earlier run has downloaded
    void Update(float dt) override;

private:
    bool TakeDownload();
    void ReloadScripableObject();
    void OnTaken();
    bool needsReload_ = false;
};
