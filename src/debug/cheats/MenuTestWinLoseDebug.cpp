/*
 * Counts wins and losses by hand and can return the game to a new player's state. Both tallies
 * pass through ShowTallies, which keeps the numbers and their labels together. They live only in
 * this object and have no effect on the profile.
 */
#include "debug/cheats/MenuTestWinLoseDebug.h"

#include "profile/PlayerData.h"

namespace fs = std::filesystem;

REGISTER_COMPONENT(MenuTestWinLoseDebug);

void MenuTestWinLoseDebug::Created() {
    DebugPanel::Created();
    AddHeading("Tallies");
    WinTxt = AddRow("Victories", {{"More", "+", [this] { OnWinFullScoresBtnTouch(); }}});
    LoseTxt = AddRow("Defeats", {{"More", "+", [this] { OnLoseBtnTouch(); }}});
    AddRow("All stored data", {{"Delete", "Delete", [this] { OnDeleteDataTouch(); }}});
    ShowTallies(0, 0);
}

void MenuTestWinLoseDebug::ShowTallies(int wins, int losses) {
    WinNumber = wins;
    LoseNumber = losses;
    WinTxt->SetText("Win " + std::to_string(WinNumber));
    LoseTxt->SetText("Lose " + std::to_string(LoseNumber));
}

void MenuTestWinLoseDebug::ReturnToBegin() {
    ShowTallies(0, 0);
    PlayerData& profile = *PlayerData::Instance;
    // Must come before the deletion, or a write still under way could put a file back into the
    // emptied folder.
    profile.WaitForDisk();
    EmptyFoldier(Files::DataFolder());
    profile.PlayerDecksData = nullptr;  // or the new player would be saved with the old decks
    profile.ResetPlayerData();          // the menu is built anew for him
}

void MenuTestWinLoseDebug::EmptyFoldier(const fs::path& folder) try {
    std::vector<fs::path> subfolders;
    // The entries are collected first, so that nothing is removed from a folder while it is being
    // iterated.
    for (const fs::directory_entry& entry : std::vector(fs::directory_iterator(folder), {})) {
        // symlink_status looks at the link itself, so a link to a folder counts as no directory
        // and goes to the remove branch.
        if (fs::is_directory(entry.symlink_status()))
            subfolders.push_back(entry);
        else
            fs::remove(entry);
    }
    // Each call catches its own errors: a failure in one subfolder is logged and its siblings are
    // still emptied, but a failure among the files above skips all subfolders of this folder.
    for (const fs::path& subfolder : subfolders) EmptyFoldier(subfolder);
} catch (const fs::filesystem_error& error) {
    Log::Error(std::string("<>### DEBUG ERROR: ") + error.what());
}
