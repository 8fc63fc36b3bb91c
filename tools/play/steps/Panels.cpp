/*
 * Gives the player a standing and a past, and fills the leaderboard and the battle log with other
 * people. Trophies decide the player's arena and victories, while the invented rivals and
 * opponents draw on one shared list of names. Rivals are written straight to the game's own
 * server, so that server must be running, and past battles are saved into the data folder, where
 * the next menu finds them. The player's own score takes the game's usual way to the leaderboard.
 */
#include "Script.h"
#include "design/Cards.h"
#include "design/Progression.h"
#include "foundation/TimeService.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RealtimeDatabaseController.h"
#include "online/link/DirectRoute.h"
#include "profile/ChangeProfile.h"
#include "save/BattleFolders.h"

// Names in several scripts, one in capitals, and one with a markup tag that is never closed. Steps
// take them in turn by the remainder of the index.
constexpr const char* NAMES[] = {"Rowena", "IRON DUKE", "Мстислав", "별빛기사", "<color=red>Bob", "آرش", "Grimbeard"};

PLAY_STEP(veteran, "TROPHIES: the player has that many, some victories and favourite cards") {
    PlayerData& profile = *PlayerData::Instance;
    const MINI_MAP arena = DesignHelper::GetCurrentMapBaseOnTrophyExp(words.Int(0));
    profile.SetCurrentMap(arena);
    profile.CheckMapNewUnlock(arena);  // he has been welcomed there
    profile.ForceSetTrophy(words.Int(0));
    // One victory for every 20 trophies, so 1000 trophies give 50.
    ChangeProfile().set_totalwin(words.Int(0) / 20);
    profile.IncreaseNumDeployOfSoldier(SOLDIER_RACE::Human, SOLDIER_CLASS::Giant);
    profile.IncreaseNumDeployOfSoldier(SOLDIER_RACE::Elf, SOLDIER_CLASS::Huntress);
}

PLAY_STEP(rivals, "N: so many others stand on the leaderboard, 150 trophies apart") {
    for (int i = 1; i <= words.Int(0); ++i) {
        const LeaderboardDatabaseNode rival{"rival" + std::to_string(i), NAMES[size_t(i) % std::size(NAMES)], 150 * i};
        Script::OwnServer().SetValue("LEADERBOARDS/" + rival.UserID, rival.ToJson());
    }
}

PLAY_STEP(fought, "N: the log of the next menu has so many battles, without their commands") {
    const auto& cards = ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS;
    for (int i = 0; i < words.Int(0); ++i) {
        userdata::SavedBattleData commands;
        userdata::SavedBattleResultData result;
        result.set_homename(PlayerData::Instance->PlayerDataFile->playername());
        result.set_clientname(NAMES[size_t(i) % std::size(NAMES)]);
        // The two scores add up to 3 and repeat every four battles: 3 to 0, 2 to 1, 1 to 2, 0 to
        // 3. The log thus shows victories and defeats.
        result.set_homeclientscores(3 - i % 4);
        result.set_clientscores(i % 4);
        result.set_hometrophy(900);
        result.set_clienttrophy(400 * i);
        // The age grows with the cube of the index, so a short log covers seconds, hours and days:
        // 40 seconds, then about 67 minutes, 9 hours and 30 hours.
        result.set_creationtime(TimeService::GetDeviceTimeStamp() - 40 - 4000 * i * i * i);
        for (size_t slot = 0; slot < 9; ++slot) {
            const CharacterSoldierKind &own = cards[slot], &other = cards[(5 * size_t(i) + 3 * slot) % cards.size()];
            result.add_homeclientraces(int(own.SoldierRace));
            result.add_homeclientclasses(int(own.SoldierClass));
            result.add_homeskintypes(slot == 1);
            result.add_clientraces(int(other.SoldierRace));
            result.add_clientclasses(int(other.SoldierClass));
            result.add_clientskintypes(0);
        }
        BattleFolders(Files::DataFolder()).Save(commands, result, nullptr);
    }
}

PLAY_STEP(submit, ": writes the player's trophies to the leaderboard") {
    FirebaseModuleManagerController::Instance->RealtimeDatabase_GC->SubmitScoreToLeaderBoard(
        PlayerData::Instance->PlayerDataFile->trophyexp());
}
