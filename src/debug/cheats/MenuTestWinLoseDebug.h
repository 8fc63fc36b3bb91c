// Two tallies to keep count by hand, and a button that wipes everything that the game has stored.
#pragma once

#include <filesystem>

#include "debug/DebugPanel.h"

class MenuTestWinLoseDebug : public DebugPanel {
public:
    void Created() override;

    // Deletes the files in it and below it. Folders stay, and a link is deleted, never followed.
    static void EmptyFoldier(const std::filesystem::path& folder);

private:
    void OnWinFullScoresBtnTouch() { ShowTallies(WinNumber + 1, LoseNumber); }
    void OnLoseBtnTouch() { ShowTallies(WinNumber, LoseNumber + 1); }
    void OnDeleteDataTouch() { ReturnToBegin(); }
    void ReturnToBegin();
    void ShowTallies(int wins, int losses);

    Ref<Label> WinTxt, LoseTxt;
    int WinNumber = 0, LoseNumber = 0;
};
