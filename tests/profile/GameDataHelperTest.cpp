/*
 * Saves numbered states through GameDataHelper and reads them back, to show which copy a start of
 * the game takes after a kill, damage, a full disk or a deletion. State puts one number into three
 * records and Load returns the number found in each, so files of different saves show up as
 * unequal numbers. Save may return before the files are written; Finish waits for them and tells
 * whether it went well. The files lie in the fixture's scratch folder or, in the kill test, in
 * subfolders of it.
 */
#include "profile/GameDataHelper.h"

#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <thread>

#include <gtest/gtest.h>

#include "FullDisk.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "save/Record.h"
#include "save/userdata.pb.h"

namespace fs = std::filesystem;
using google::protobuf::Arena;

namespace {

// The three records of one moment of play: each carries the same number.
struct State {
    userdata::SavedPlayerData player;
    userdata::SavedPlayerStuffData stuff;
    userdata::PlayerDecks decks;

    explicit State(int number) {
        player.set_playerid("somebody");
        player.set_level(1);
        player.set_winnerannouncerindex(1);
        player.set_coin(number);
        // 32 entries make this record longer than the 100 bytes that FullDisk allows, while the
        // stuff record stays small.
        for (int i = 0; i < 32; ++i) player.add_equippedskintypes()->set_currentownedcardpieces(number);
        stuff.set_lastsyncfirebasestoragetime(1);
        stuff.set_syncxp(number);
        for (int i = 0; i < 3; ++i) decks.add_decks()->add_races(number);
    }
    void Save() const { GameDataHelper::Save(&player, &stuff, &decks); }
};

// The numbers that a start of the game finds; -1 for a file that is not there.
struct Found {
    int player, stuff, decks;
    bool operator==(const Found&) const = default;
};
Found Load() {
    Arena arena;
    const auto* player = GameDataHelper::LoadPlayerData(arena);
    const auto* stuff = GameDataHelper::LoadPlayerStuffData(arena);
    const auto* decks = GameDataHelper::LoadPlayerEquipmentDeckCard(arena);
    // The first race of the third deck stands for the whole record, so a decks file read here must
    // hold three decks with a race each, as State writes them.
    return {player ? player->coin() : -1, stuff ? int(stuff->syncxp()) : -1, decks ? decks->decks(2).races(0) : -1};
}

class SaveFiles : public testing::Test {
protected:
    // This body runs before the members are destroyed, so no save is under way any more when the
    // scratch folder goes.
    ~SaveFiles() override { GameDataHelper::Finish(); }
    void SaveAndWait(int number) {
        State(number).Save();
        ASSERT_TRUE(GameDataHelper::Finish());
    }
    void Overwrite(const char* file, const std::string& bytes) {
        std::ofstream(folder_ / file, std::ios::binary | std::ios::trunc) << bytes;
    }

    Files::ScratchFolder scratch_;
    // Refers into scratch_ and therefore has to be declared after it.
    const fs::path& folder_ = scratch_.path;
};

// Saves one state after another until it is killed, and tells in the pipe what was begun and what was done.
[[noreturn]] void PlayUntilKilled(int pipe, int number) {
    for (;; ++number) {
        // An even number tells of a save begun, the odd one after it of the same save done: state
        // 5 sends 10 and then 11, and half of either, rounded down, is 5.
        const int begun = 2 * number, done = begun + 1;
        // _exit ends the child at once, so it never returns into the test that fork has copied.
        // The parent then sees a normal exit instead of a kill and reports a failed save.
        if (write(pipe, &begun, sizeof begun) < 0) _exit(1);
        State(number).Save();
        if (!GameDataHelper::Finish() || write(pipe, &done, sizeof done) < 0) _exit(1);
    }
}

}  // namespace

TEST_F(SaveFiles, AreTheLastStateOrTheOneBeforeWheneverTheGameIsKilled) {
    constexpr int SAVES = 1000, KILLS = 200;
    struct Game {  // several play side by side: each waits for the disk most of the time
        fs::path folder;
        int lastSaved = 0;
        pid_t process = 0;
        int told = 0;
    };
    std::vector<Game> games(16);
    for (size_t i = 0; i < games.size(); ++i) games[i].folder = folder_ / std::to_string(i);
    Random chance(7);
    // Each round kills 16 games, so 200 kills take 13 rounds; the rounds go on until there are
    // enough saves as well.
    for (int saves = 0, kills = 0; saves < SAVES || kills < KILLS;) {
        for (Game& game : games) {
            // Chosen before the fork, so that the child inherits the folder.
            Files::UseDataFolder(game.folder);
            int pipes[2];
            ASSERT_EQ(pipe(pipes), 0);
            game.process = fork();
            ASSERT_GE(game.process, 0);
            if (game.process == 0) PlayUntilKilled(pipes[1], game.lastSaved + 1);
            // The parent must give up its writing end before the next fork. Otherwise the pipe
            // would stay open after the child's death, and the reading loop below would wait
            // forever.
            close(pipes[1]);
            game.told = pipes[0];
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        for (Game& game : games) {
            std::this_thread::sleep_for(std::chrono::microseconds(chance.Int(0, 3000)));
            kill(game.process, SIGKILL);
            ++kills;
            int status = 0;
            waitpid(game.process, &status, 0);
            EXPECT_TRUE(WIFSIGNALED(status)) << "a save failed";
            // A child killed before its first message leaves both at the old number, and then the
            // files must not have changed.
            int begun = game.lastSaved, done = game.lastSaved;
            for (int told; read(game.told, &told, sizeof told) == sizeof told;)
                (told % 2 == 0 ? begun : done) = told / 2;
            close(game.told);

            Files::UseDataFolder(game.folder);
            const Found found = Load();
            const int state = std::max(0, found.player);
            if (state > 0) {
                EXPECT_EQ(found, (Found{state, state, state})) << "files of different saves";
            }
            // If 7 was saved last and the pipe tells 16, 17 and 18, then 8 is done and 9 is begun:
            // the files may hold 8 or 9. An 8 that is lost or a state never begun fails here.
            EXPECT_GE(state, done);
            EXPECT_LE(state, begun);
            saves += state - game.lastSaved;
            game.lastSaved = state;
        }
        // Asked only after the round, when each child has been killed and waited for.
        ASSERT_FALSE(HasFailure());
    }
}

TEST_F(SaveFiles, DamagedFileGivesWayToTheCopyBeforeAndIsKept) {
    const std::string whole = EncodeRecord(State(2).player);
    struct Case {
        const char* name;
        std::string bytes;
    };
    // A protobuf message cut between two fields is still a valid message, so decoding alone would
    // not reject the last case.
    const Case cases[] = {{"empty", ""},
                          {"noise", "\xff\xfe noise"},
                          {"zeros", std::string(whole.size(), '\0')},
                          {"cut inside a field", whole.substr(0, 5)},
                          {"cut between two fields", whole.substr(0, 14)}};
    for (const Case& c : cases) {
        fs::remove_all(folder_);
        SaveAndWait(1);
        SaveAndWait(2);
        Overwrite("playerdata", c.bytes);
        // Only the damaged record goes back to the first save; the other two stay at the second.
        EXPECT_EQ(Load(), (Found{1, 2, 2})) << c.name;
        EXPECT_EQ(Files::Read(folder_ / "playerdata.unreadable1"), c.bytes) << c.name;
        EXPECT_EQ(Load().player, 1) << c.name << ", second start";
        SaveAndWait(3);
        EXPECT_EQ(Load(), (Found{3, 3, 3})) << c.name;
    }
}

// One digit of the purse: protobuf reads it without a word.
TEST_F(SaveFiles, DamageThatStillDecodesIsNoticed) {
    SaveAndWait(1);
    SaveAndWait(2);
    std::string changed = EncodeRecord(State(2).player);
    // The purse of 2 is a single byte of that value. Putting 7 in its place keeps the length and
    // all other fields, so the record still decodes.
    changed[changed.find(char(2))] = 7;
    Overwrite("playerdata", changed);
    EXPECT_EQ(Load().player, 1);
    EXPECT_EQ(Files::Read(folder_ / "playerdata.unreadable1"), changed);

    Overwrite("playersums", "noise");
    Overwrite("playerdata", changed);
    EXPECT_EQ(Load().player, 7) << "without checksums all is taken that decodes";
}

TEST_F(SaveFiles, WithoutAnyReadableCopyThereIsNone) {
    EXPECT_EQ(Load(), (Found{-1, -1, -1}));
    SaveAndWait(1);
    // After a single save there is no copy before it to fall back on.
    Overwrite("playerdata", "noise");
    EXPECT_EQ(Load().player, -1);
    EXPECT_EQ(Files::Read(folder_ / "playerdata.unreadable1"), "noise");
}

TEST_F(SaveFiles, FullDiskLeavesTheOldSave) {
    SaveAndWait(1);
    {
        const FullDisk full;
        const State second(2);
        second.Save();
        EXPECT_FALSE(GameDataHelper::Finish());
        GameDataHelper::Save(nullptr, &second.stuff, nullptr);
        EXPECT_FALSE(GameDataHelper::Finish()) << "one small file would fit, but not what belongs to it";
    }
    EXPECT_EQ(Load(), (Found{1, 1, 1}));
    const State third(3);
    // The second state no longer exists here, so the 2 in player and decks can only come from what
    // GameDataHelper has kept of the refused save. The stuff of the third state replaces the one
    // that was waiting.
    GameDataHelper::Save(nullptr, &third.stuff, nullptr);
    EXPECT_TRUE(GameDataHelper::Finish());
    EXPECT_EQ(Load(), (Found{2, 3, 2})) << "what was refused goes along";
}

TEST_F(SaveFiles, NoCopyBringsADeletedPlayerBack) {
    SaveAndWait(1);
    State(2).Save();  // still on its way
    GameDataHelper::DeletePlayerData();
    // Neither the 2 that was on its way nor the older 1 may come back as the player; the other two
    // records are not deleted.
    EXPECT_EQ(Load(), (Found{-1, 2, 2}));
    EXPECT_TRUE(SaveGameHelper::DeleteSaveGame(folder_ / GameDataHelper::DATA_PLAYER_SAVE_GAME))
        << "it is gone already";
}
