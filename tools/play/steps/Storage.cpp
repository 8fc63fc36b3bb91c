// What disks do to saved games.
#include "Script.h"
#include "engine/core/Files.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"

PLAY_STEP(spoil, "FILE...: between two runs, bytes of these files of the data folder change") {
    if (game.IsRunning()) throw Driver::Failure("the game is still running");
    for (const std::string& name : words.all) {
        const std::filesystem::path file = Files::DataFolder() / name;
        std::string bytes = Files::Read(file).value_or("");
        for (size_t i = 0; i < bytes.size(); i += 7) bytes[i] = char(bytes[i] ^ 0x55);
        Files::Write(file, bytes);
    }
    game.options.mayLogErrors = true;  // the game names the damage
}

PLAY_STEP(refuse_saves, ": from now on the disk takes none") {
    PlayerData::Instance->WaitForDisk();  // a save that still runs would take it away
    // A file where a folder must be.
    Files::Write(Files::DataFolder() / GameDataHelper::COMPLETE_SAVE, "");
    game.options.mayLogErrors = true;
}
