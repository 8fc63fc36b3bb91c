// Takes in downloaded design tables: the file "gdab" in the folder of this version, below the design folder. A download
// lies beside it until these tables have been taken, so that a faulty one never costs the last good ones.
//
// New tables bring new prices. So they come when none is on the screen: behind the loading screen, before the menu is
// built, and when a search for an opponent begins, who must have the same ones.
#pragma once

#include <filesystem>

#include "engine/core/Event.h"
#include "foundation/GameService.h"

class GameDesignScriptableObject : public SingleService<GameDesignScriptableObject> {
public:
    Event<> Taken;  // new tables are in use: what shows anything of the old ones is to be built anew

    static std::filesystem::path VersionFolder();
    static std::filesystem::path Download();

    void SetNeedUpdateFromAssetBundle() { needsReload_ = true; }  // after a download
    void TakeWaiting();                                           // unless a battle needs the old ones

    void Initialize() override;  // takes what an earlier run has downloaded

private:
    void OnSceneLeft(const std::string&);
    bool TakeDownload();
    void ReloadScripableObject();
    void OnTaken();
    bool needsReload_ = false;
};
