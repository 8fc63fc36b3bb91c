// What the disk has damaged costs no more than it held, and the player is told.
#include <gtest/gtest.h>

#include "../profile/FullDisk.h"
#include "Script.h"
#include "foundation/NativeService.h"
#include "profile/ChangeProfile.h"

namespace fs = std::filesystem;

namespace {

DriverOptions InFolder(const fs::path& folder) {
    DriverOptions options;
    options.data = folder;
    options.mayLogErrors = true;  // the damage itself
    return options;
}

// Flips bits in every seventh byte, from the first on, and keeps the length. XOR with a value
// other than zero changes each byte it touches, but a second call would restore the file.
void Spoil(const fs::path& file) {
    std::string bytes = Files::Read(file).value();
    for (size_t i = 0; i < bytes.size(); i += 7) bytes[i] = char(bytes[i] ^ 0x55);
    Files::Write(file, bytes);
}

// Waits for the disk, so that the outcome of the save is settled when the caller looks.
void SaveCoins() {
    PlayerData::Instance->AddCoin(5);
    PlayerData::Instance->SavePlayerData(true);
    PlayerData::Instance->WaitForDisk();
}

}  // namespace

TEST(DamagedFiles, CostWhatTheyHeldAndNoMore) {
    const struct {
        const char* name;
        std::function<void(const fs::path&)> damage;
        // Null in told means that the player must see no dialog, and keptAs is then not read.
        // Otherwise keptAs is the path, within the data folder, where the damaged file must still
        // be found.
        const char *told, *keptAs;
        int coins;
    } cases[] = {
        {"own server", [](const fs::path& f) { Spoil(f / "server/server.sqlite"); }, "accounts on this device",
         "server/server.sqlite.unreadable1", 7777},
        {"own server's folder",
         [](const fs::path& f) {
             // A plain file now holds the folder's name, so the server can neither open nor create
             // anything beneath it.
             fs::remove_all(f / "server");
             Files::Write(f / "server", "no folder");
         },
         nullptr, nullptr, 7777},
        {"device's secret, lost", [](const fs::path& f) { fs::remove(f / "device-secret"); }, nullptr, nullptr, 7777},
        {"device's secret, changed", [](const fs::path& f) { Spoil(f / "device-secret"); }, nullptr, nullptr, 7777},
        {"last save", [](const fs::path& f) { Spoil(f / "playerdata"); }, "play on from the one before",
         "playerdata.unreadable1", 5555},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const Files::ScratchFolder folder;
        Driver game(InFolder(folder.path));
        // Leaves a save with 5555 coins behind. With the 7777 set below, the last save and the one
        // before it differ, and the coins at the end show which one was read.
        Script::Run(game, "menu; purse 5 5555; wait 1; quit; menu");
        PlayerData::Instance->WaitForDisk();
        ChangeProfile().set_coin(7777);  // one save, by the end of the game, holds it
        game.Quit();
        // Must happen between Quit and Start: a running game could write its files again over the
        // damage.
        c.damage(folder.path);
        game.Start();
        if (c.told) {
            game.WaitFor("NativeDialog/Yes");
            game.ExpectText("NativeDialog", c.told);
            // The dialog names the file without its folder, for example server.sqlite.unreadable1.
            game.ExpectText("NativeDialog", fs::path(c.keptAs).filename());
            game.Tap("NativeDialog/Yes");
            EXPECT_TRUE(fs::exists(folder.path / c.keptAs));
        }
        game.WaitFor("FightBtn");
        // Leaves time for a late window, which would cover the button or show up as an unexpected
        // dialog.
        game.Wait(8);
        EXPECT_TRUE(game.CanTap("FightBtn")) << "something covers the menu";
        EXPECT_FALSE(game.Find("NativeDialog"));
        EXPECT_EQ(PlayerData::Instance->PlayerDataFile->coin(), c.coins);
    }
}

TEST(DamagedFiles, ANewKingdomBeginsWithAWord) {
    const Files::ScratchFolder folder;
    Driver game(InFolder(folder.path));
    Script::Run(game, "menu; wait 1; quit");
    // With the save before the last ruined as well, there is nothing to fall back on, unlike in
    // the "last save" case above.
    for (const char* name : {"playerdata", "playerdata.previous"}) Files::Write(folder.path / name, "noise");
    game.Start();
    game.WaitFor("NativeDialog/Yes");
    game.ExpectText("NativeDialog", "a new one begins");
    game.ExpectText("NativeDialog", "playerdata.unreadable1");  // the newer of the two
    game.Wait(5);
    EXPECT_TRUE(game.Find("NativeDialog")) << "the lesson waits";
}

TEST(DamagedFiles, ARefusedSaveIsToldOnceInTheMenu) {
    const Files::ScratchFolder folder;
    Driver game(InFolder(folder.path));
    Script::Run(game, "menu");
    {
        // The disk stays full until the end of this block, so the long wait below runs while
        // saving is still impossible, and the dialog must not return.
        const FullDisk full;
        SaveCoins();
        game.WaitFor("NativeDialog/Yes");
        game.ExpectText("NativeDialog", "no room left");
        game.Tap("NativeDialog/Yes");
        game.Wait(40);
        EXPECT_FALSE(game.Find("NativeDialog"));
    }
    // With room again, this save succeeds and ends the first trouble.
    SaveCoins();
    EXPECT_TRUE(PlayerData::Instance->IsOnDisk());
    game.Wait(2);
    // A disk that fills up anew after a good save is news, so the player is told a second time.
    const FullDisk full;
    SaveCoins();
    game.WaitFor("NativeDialog/Yes");
}
