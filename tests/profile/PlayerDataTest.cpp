/*
 * Exercises PlayerData on a profile in a scratch folder: how it is saved, loaded and repaired, and
 * how balances, ranks, cards, decks and chests change. Tests often set fields of the record
 * directly, call one rule and read the record or the file again. World::Step moves the frames
 * while now_ is the calendar, so either can go on without the other. Calling Start again stands
 * for closing the game and opening it on the same files. Tests that replace files by hand clear
 * the world first, so that no living profile writes over them.
 */
#include "profile/ChangeProfile.h"

#include <gtest/gtest.h>

#include "FullDisk.h"
#include "engine/core/Files.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TimeService.h"
#include "profile/GameDataHelper.h"
#include "profile/ProfileRepair.h"
#include "save/Record.h"

namespace fs = std::filesystem;
using enum SOLDIER_RACE;
using enum SOLDIER_CLASS;

namespace {

class Profile : public testing::Test {
protected:
    // The members declared below are ready before this body runs, so Start can already use the
    // clock and the folder.
    Profile() { Start(); }
    // Has to happen while the members still exist: the clock given to World reads now_, and a
    // profile that ends may still save into the folder.
    ~Profile() override { World::Clear(); }
    void Start() {
        // Ends the profile of an earlier start, which saves what is not yet on the disk.
        World::Clear();
        World::SetNow([this] { return now_; });
        Object::Create("profile")->Add<PlayerData>()->Initialize();
    }
    PlayerData& Data() { return *PlayerData::Instance; }
    userdata::SavedPlayerData& Player() { return ChangeProfile(); }
    // Climbs by the game's own rule: each pass fills the trophies up to the maximum of the current
    // rank and adds 0, which has to raise the rank or the loop would not end. The loop only
    // climbs, so ForceSetTrophy(0) must bring a higher rank down first. Tier and trophies are then
    // written without any rule.
    void SetRank(int rank, int tier, int trophies) {
        Data().ForceSetTrophy(0);
        while (Player().rankid() < rank) {
            Player().set_trophyexp(Player().design_data().maxranktrophyxp());
            Data().AddTrophyExp(0, false);
        }
        Player().set_ranklevel(tier);
        Player().set_trophyexp(trophies);
    }
    void WriteFile(const char* name, const google::protobuf::Message& record) {
        // A save still under way could otherwise replace the file written here.
        GameDataHelper::Finish();
        ASSERT_TRUE(Files::Write(folder_.path / name, EncodeRecord(record)));
    }
    // Reads what is stored, not what the living profile holds. A player file has to exist, since
    // the result is used unchecked.
    int CoinsOnDisk() {
        google::protobuf::Arena arena;
        return GameDataHelper::LoadPlayerData(arena)->coin();
    }
    // Counts 60 frames as a second, so 16 seconds are 960 steps. The calendar in now_ stands still
    // meanwhile.
    void Wait(int seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) World::Step();
    }

    int64_t now_ = 1'800'000'000;
    Files::ScratchFolder folder_;
};

}  // namespace

TEST_F(Profile, NewPlayerBeginsAndComesBack) {
    EXPECT_EQ(Player().level(), 1);
    EXPECT_EQ(Player().money(), 200);
    EXPECT_EQ(Player().coin(), 1000);
    EXPECT_EQ(Player().currenttutorialstep(), -1);
    EXPECT_EQ(Data().GetNumSoldierUnlocked(), 5);
    EXPECT_EQ(Data().GetCurrentMap(), MINI_MAP::HOLLY);
    EXPECT_EQ(Data().PlayerStuffDataFile->gameversion(), 3);
    EXPECT_EQ(Data().PlayerStuffDataFile->syncxp(), 30000);
    EXPECT_EQ(Player().playerid().size(), 36u);
    // The id has 36 characters, so this takes its last four.
    EXPECT_EQ(Player().playername(), "Guest" + Player().playerid().substr(32));

    const std::string name = Player().playername();
    Data().AddCoin(77);
    Data().SavePlayerData(true);
    Start();
    EXPECT_EQ(Player().playername(), name);
    EXPECT_EQ(Player().coin(), 1077);
}

TEST_F(Profile, SavesChangesWithoutBeingAsked) {
    Data().AddCoin(1);
    EXPECT_TRUE(Data().IsDataDirty());
    Wait(16);
    EXPECT_FALSE(Data().IsDataDirty());
    EXPECT_EQ(CoinsOnDisk(), 1001);

    // Set in the record itself instead of through a method such as AddCoin; the change has to be
    // noticed and saved all the same.
    Player().set_coin(7);
    EXPECT_FALSE(Data().IsOnDisk());
    Wait(16);
    EXPECT_EQ(CoinsOnDisk(), 7) << "a field that a rule has set";

    Data().AddCoin(1);
    // No step lies between this call and the reading, so the save has to be on the disk when it
    // returns.
    World::TellFocus(false);
    EXPECT_EQ(CoinsOnDisk(), 8) << "the game may never come back to the front";
}

// In a moment he may have another device in his hands.
TEST_F(Profile, WhoPutsTheDeviceDownHasSaved) {
    Wait(4);
    Input::FingerDown(0, {});
    Data().AddCoin(1);
    // With a finger down, 4 seconds bring no save. Once it is lifted, 3 are enough, much less than
    // the 16 allowed in the test before.
    Wait(4);
    EXPECT_EQ(CoinsOnDisk(), 1000);
    Input::FingerUp(0, {});
    Wait(3);
    EXPECT_EQ(CoinsOnDisk(), 1001);
}

TEST_F(Profile, NoOperationWritesHalfAnAction) {
    Data().AddCoin(-300);
    Data().UnlockCharacterCardPiece({Elf, Treant}, 1);
    Data().IncreaseSyncXp();
    // Three changes in a row have written nothing, because no frame has passed. A save between
    // them could have stored the price without the card.
    EXPECT_EQ(CoinsOnDisk(), 1000);
    Data().AddCoin(5);
    World::Step();
    // One step writes the whole action: 1000 - 300 + 5 = 705.
    EXPECT_EQ(CoinsOnDisk(), 705);
}

TEST_F(Profile, TellsOfASaveOnceItIsOnTheDisk) {
    // Lets the first save of the new player end, so that its notice is not counted below.
    Data().WaitForDisk();
    std::string told;
    Data().Saved.Add([&] { told += "saved "; });
    Data().SavedWithSync.Add([&] { told += "sync "; });
    // With false as the second argument only Saved is told, not SavedWithSync.
    Data().SavePlayerData(true, false);
    EXPECT_TRUE(Data().WaitForDisk());
    EXPECT_EQ(std::exchange(told, ""), "saved ");

    Data().AddCoin(1);
    {
        const FullDisk full;
        Data().SavePlayerData(true);
        EXPECT_FALSE(Data().WaitForDisk());
    }
    // A save that failed is announced to nobody. The wish for the sync outlives the failure, as
    // the later retry tells both.
    EXPECT_EQ(told, "");
    EXPECT_FALSE(Data().IsOnDisk());
    Wait(16);
    Data().WaitForDisk();
    EXPECT_EQ(told, "saved sync ") << "a full disk is tried again";
    EXPECT_TRUE(Data().IsOnDisk());
    EXPECT_EQ(CoinsOnDisk(), 1001);
}

TEST_F(Profile, SecondGameOnTheFolderEndsAndWritesNothing) {
    Data().AddCoin(500);
    World::Clear();
    {
        // The test holds the lock itself and so plays the part of the first game.
        const Files::FolderLock firstGame(folder_.path);
        ASSERT_FALSE(firstGame.IsRefused()) << "the folder is let go with the service";
        Start();
        EXPECT_TRUE(World::IsQuitting());
        // Losing the focus and clearing the world both save a normal profile; here neither may
        // touch the files of the first game.
        World::TellFocus(false);
        World::Clear();
    }
    Start();
    EXPECT_FALSE(World::IsQuitting());
    EXPECT_EQ(Player().coin(), 1500);
}

TEST_F(Profile, TellsNoFileFromOneThatCannotBeRead) {
    // A link to itself cannot be opened, whoever runs the test.
    const auto putOutOfReach = [&](const char* name) {
        fs::rename(folder_.path / name, folder_.path / (name + std::string(".kept")));
        fs::create_symlink(name, folder_.path / name);
    };
    const auto bringBack = [&](const char* name) {
        fs::rename(folder_.path / (name + std::string(".kept")), folder_.path / name);
    };
    EXPECT_EQ(Data().Origin(), ProfileOrigin::New);
    Data().WaitForDisk();
    Data().AddCoin(500);
    World::Clear();
    // With both copies out of reach the game cannot know whether there is a player. It has to
    // quit, since beginning a new one could replace a profile that is still there.
    for (const char* name : {"playerdata", "playerdata.previous"}) putOutOfReach(name);
    Start();
    EXPECT_TRUE(World::IsQuitting());
    World::Clear();
    for (const char* name : {"playerdata", "playerdata.previous"}) {
        ASSERT_TRUE(fs::is_symlink(folder_.path / name)) << name << " was moved or overwritten";
        bringBack(name);
    }
    Start();
    EXPECT_EQ(Data().Origin(), ProfileOrigin::Stored);
    EXPECT_EQ(Player().coin(), 1500);

    World::Clear();
    putOutOfReach("playerdata");
    Start();
    EXPECT_TRUE(World::IsQuitting()) << "the one before is no reason to leave the newest behind";

    World::Clear();
    // Now the newest file is truly absent and the one before can be opened but not decoded. That
    // is damage, so a new player may begin, and the bad file is kept under another name.
    fs::remove(folder_.path / "playerdata");
    ASSERT_TRUE(Files::Write(folder_.path / "playerdata.previous", "\x0a\x24 cut"));
    Start();
    EXPECT_EQ(Data().Origin(), ProfileOrigin::NewAfterDamage);
    EXPECT_TRUE(fs::exists(folder_.path / "playerdata.previous.unreadable1"));
}

TEST_F(Profile, AdoptsThreeRecordsTogether) {
    // Each record gets a mark of its own, coins in the player, sync points in the stuff and a card
    // in the decks, so that a record left behind would show.
    Player().set_coin(4242);
    Data().AddSyncXp(777);
    EQUIPPMENT_SLOTS::SOLDIER_CLASSES[2][0] = Gunner;
    Data().SavePlayerDeckData(2);
    Data().SetHighQuality(false);
    Data().WaitForDisk();
    ASSERT_TRUE(GameDataHelper::CopyDataToTemp());

    Data().ResetPlayerData();
    EQUIPPMENT_SLOTS::SOLDIER_CLASSES[2][0] = Giant;
    Data().SetActiveDeck(0);
    ASSERT_EQ(Player().coin(), 1000);
    ASSERT_TRUE(GameDataHelper::UpdateTempDataToRealData());
    EXPECT_FALSE(PlayerData::IsHighQuality());
    // The slots in play must follow at once: deck 2 is active again, and its first card is the
    // Gunner, not the Giant set after the copy.
    EXPECT_EQ(PLAYER_SCENE_DATA::SLOTS[0].soldierClass, Gunner);
    // Saving is stopped first, so that the next start finds what the adoption itself has written
    // and not a last save on closing.
    Data().StopSaving();
    Start();
    EXPECT_EQ(Player().coin(), 4242);
    EXPECT_EQ(Data().PlayerStuffDataFile->syncxp(), 30777);
    EXPECT_EQ(Data().PlayerDecksData->deckactiveindex(), 2);
    EXPECT_EQ(EQUIPPMENT_SLOTS::SOLDIER_CLASSES[2][0], Gunner);

    // One record cut to 9 bytes is enough for all three to be refused.
    fs::resize_file(GameDataHelper::GetGameTempDirectorySavePath() / "playerdecksdata", 9);
    EXPECT_FALSE(GameDataHelper::UpdateTempDataToRealData());
}

TEST_F(Profile, RulesDoNotRestOnStoredNonsense) {
    Player().set_trophyexp(50);
    // If this stored minimum were taken as the floor, a loss of 20 from 50 trophies could not end
    // at 30.
    Player().mutable_design_data()->set_minranktrophyxp(5'000'000);
    Player().set_currentwinningchestcycleid(4);
    Player().set_maxremainstaminaforenterbattle(-3);
    Start();
    Data().AddTrophyExp(-20, false);
    EXPECT_EQ(Player().trophyexp(), 30);
    Data().CheckWinningChestReward();
    EXPECT_GE(Player().bonuswinningchestitemdata().chestid(), 0);
    EXPECT_GT(Player().maxremainstaminaforenterbattle(), 0);
}

TEST_F(Profile, KeepsWhatAnOlderOrBrokenProfileHolds) {
    userdata::SavedPlayerData stored;
    stored.set_playerid("old");
    stored.set_level(40);
    stored.set_coin(-5);
    stored.set_totalwin(10);
    stored.set_totallose(3);
    stored.set_rankid(6);
    auto* card = stored.add_equippedskintypes();
    card->set_soldierrace(userdata::ELF);
    card->set_soldierclass(userdata::TREANT);
    card->set_cardupgradelevel(4);
    auto* unknown = stored.add_equippedskintypes();
    unknown->set_soldierrace(static_cast<userdata::SOLDIER_RACE>(9));
    unknown->set_soldierclass(static_cast<userdata::SOLDIER_CLASS>(99));
    stored.add_bonussoldierraces(1);
    World::Clear();
    // The checksums and older copies go too. Without checksums the files written by hand are taken
    // if they decode.
    fs::remove_all(folder_.path);
    WriteFile("playerdata", stored);
    userdata::SavedPlayerStuffData stuff;
    stuff.set_gameversion(2);
    WriteFile("playerstuffdata", stuff);
    userdata::PlayerDecks decks;
    decks.add_decks()->add_races(1);
    decks.set_deckactiveindex(7);
    WriteFile("playerdecksdata", decks);
    Start();

    EXPECT_EQ(Player().playerid(), "old");
    // Values out of range are brought to the nearest one allowed: level 40 becomes 13, -5 coins
    // become 0, and the active deck 7 becomes 2, the last of three.
    EXPECT_EQ(Player().level(), 13);
    EXPECT_EQ(Player().coin(), 0);
    EXPECT_EQ(Player().trophyexp(), 190) << "counted anew from victories and defeats";
    EXPECT_EQ(Player().rankid(), 0) << "goes with the trophies";
    EXPECT_EQ(Player().currentwinningchestitems_size(), 4);
    EXPECT_EQ(Player().playerachievement_size(), 55);
    EXPECT_EQ(Data().GetCard(Elf, Treant).CardUpgradeLevel, 4);
    EXPECT_EQ(Data().GetNumSoldierUnlocked(), 2) << "a card of a later version stays";
    // Reckoned from the corrected level 13, not from the stored 40.
    EXPECT_EQ(Data().PlayerStuffDataFile->syncxp(), 13 * 30000);
    EXPECT_EQ(Data().PlayerDecksData->deckactiveindex(), 2);
    // The stored file had one deck with a single race; the missing decks and their 8 places are
    // filled in.
    EXPECT_EQ(Data().PlayerDecksData->decks(2).skins_size(), 8);

    Data().StopSaving();
    google::protobuf::Arena arena;
    EXPECT_EQ(GameDataHelper::LoadPlayerData(arena)->trophyexp(), 190) << "the migration is written at once";
    EXPECT_EQ(GameDataHelper::LoadPlayerStuffData(arena)->gameversion(), 3);
}

TEST_F(Profile, RecordsHeldByOthersOutliveTheProfile) {
    // Points into the record that Adopt is about to replace. The old record has to stay in memory,
    // or reading this reference at the end would touch freed memory.
    const userdata::AchievementData& held = Player().playerachievement(3);
    const userdata::SavedPlayerData copy = Player();
    Data().Adopt(copy, *Data().PlayerStuffDataFile, *Data().PlayerDecksData);
    Data().AddCoin(1);
    EXPECT_EQ(held.achievementid(), 3);
}

TEST_F(Profile, BalancesStayInRange) {
    struct Case {
        int before, change, after;
    };
    // A balance stops at both ends: 3 - 5 gives 0, and INT32_MAX - 1 + 5 gives INT32_MAX instead
    // of overflowing.
    for (const Case& c : {Case{3, -5, 0}, {0, 0, 0}, {1, 0, 1}, {25, -10, 15}, {INT32_MAX - 1, 5, INT32_MAX}}) {
        Player().set_coin(c.before);
        Player().set_money(c.before);
        Data().AddCoin(c.change);
        Data().AddGems(c.change);
        EXPECT_EQ(Player().coin(), c.after);
        EXPECT_EQ(Player().money(), c.after);
    }
    Player().set_maxremainstaminaforenterbattle(5);
    Player().set_remainstaminaforenterbattle(3);
    // 3 + 4 would be 7, but the maximum set above is 5; taking 9 from that stops at 0.
    Data().AddStaminaForEnterBattle(4);
    EXPECT_EQ(Player().remainstaminaforenterbattle(), 5);
    Data().AddStaminaForEnterBattle(-9);
    EXPECT_EQ(Player().remainstaminaforenterbattle(), 0);
}

TEST_F(Profile, ExperienceBringsOneLevelAtATime) {
    Player().set_level(3);
    Player().set_levelxp(90);
    Player().mutable_design_data()->set_nextlevelexppoint(100);
    // 90 + 10 just reaches the 100 needed, while the 9 really added next stop at 99.
    EXPECT_TRUE(Data().CheckCanIncreaseLevel(10));
    EXPECT_FALSE(Data().IncreasePlayerXP(9));
    // 99 + 241 = 340; the level costs 100 and the other 240 are kept towards the next.
    EXPECT_TRUE(Data().IncreasePlayerXP(241));
    EXPECT_EQ(Player().level(), 4);
    EXPECT_EQ(Player().levelxp(), 240);

    Player().set_level(12);
    Player().mutable_design_data()->set_nextlevelexppoint(240);
    // The 240 points kept from before already meet the new need, so even a gain of 0 raises the
    // level. At 13 no amount raises it further.
    EXPECT_TRUE(Data().IncreasePlayerXP(0));
    EXPECT_FALSE(Data().IncreasePlayerXP(1'000'000'000));
    EXPECT_EQ(Player().level(), 13);
}

TEST_F(Profile, TrophiesMoveTheRank) {
    // Rank 1 begins at 300 trophies. From 310, a loss of 20 leads to 290 and the top tier of rank
    // 0 if canDrop is true, and stops at 300 if not. A call moves one tier at most: 310 + 400 =
    // 710 reaches tier 1, and only the next call, even with 0, reaches tier 2. On the way down 500
    // still belongs to tier 1 and 499 does not. Rank 8 goes back to 10000000 at the first gain
    // after it is reached.
    struct Case {
        const char* name;
        int rank, tier, trophies, change;
        bool canDrop;
        int rankAfter, tierAfter, trophiesAfter;
        bool hasRisen;
    };
    // clang-format off
    const Case cases[] = {
        {"reaches the next rank",        0, 0, 290,      9,    false, 1, 0, 299,      true},
        {"falls a rank",                 1, 0, 310,      -20,  true,  0, 2, 290,      false},
        {"stops at the floor",           1, 0, 310,      -20,  false, 1, 0, 300,      false},
        {"nothing below nothing",        0, 0, 10,       -30,  true,  0, 0, 0,        false},
        {"one tier at a time",           1, 0, 310,      400,  false, 1, 1, 710,      true},
        {"the next tier without a gain", 1, 1, 710,      0,    false, 1, 2, 710,      true},
        {"a tier down",                  1, 2, 710,      -20,  true,  1, 1, 690,      false},
        {"the end of the middle tier",   1, 1, 520,      -20,  true,  1, 1, 500,      false},
        {"the top of the lowest tier",   1, 1, 520,      -21,  true,  1, 0, 499,      false},
        {"the highest rank",             7, 2, 9999990,  30,   false, 8, 0, 10000020, true},
        {"holds its one score",          8, 0, 10000020, 5,    false, 8, 0, 10000000, false},
        {"falls from the highest rank",  8, 0, 10000000, -50,  true,  7, 2, 9999950,  false},
    };
    // clang-format on
    for (const Case& c : cases) {
        SetRank(c.rank, c.tier, c.trophies);
        EXPECT_EQ(Data().AddTrophyExp(c.change, c.canDrop), c.hasRisen) << c.name;
        EXPECT_EQ(Player().rankid(), c.rankAfter) << c.name;
        EXPECT_EQ(Player().ranklevel(), c.tierAfter) << c.name;
        EXPECT_EQ(Player().trophyexp(), c.trophiesAfter) << c.name;
    }
    SetRank(1, 0, 310);
    // The flag swallows one change only: the first 25 are dropped, the second make 310 into 335.
    Data().isNotQuitter = true;
    Data().AddTrophyExp(25, true);
    EXPECT_EQ(Player().trophyexp(), 310) << "the opponent had left";
    Data().AddTrophyExp(25, true);
    EXPECT_EQ(Player().trophyexp(), 335);
}

TEST_F(Profile, TrophiesLeadToTheArena) {
    std::vector<MINI_MAP> shown;
    int packs = 0;
    // Added first on purpose: the listener after it must still be called.
    Data().ArenaChanged.Add([](MINI_MAP) { throw std::runtime_error("a screen that fails stops nothing"); });
    Data().ArenaChanged.Add([&](MINI_MAP) {
        // The arena has to be changed already when listeners are told, as they ask for it here.
        shown.push_back(Data().GetCurrentMap());
        packs += Data().CheckMapNewUnlock(Data().GetCurrentMap());
    });
    Data().AddTrophyExp(300, false);
    EXPECT_EQ(Data().GetCurrentMap(), MINI_MAP::ICE);
    EXPECT_TRUE(Player().hasnewunlockedmap());
    // 300 trophies open the second arena; 280 lead back to the first and 300 to the second again.
    // That makes three notices but a single pack, since the arena is new only once.
    Data().AddTrophyExp(-20, true);
    Data().AddTrophyExp(20, false);
    EXPECT_EQ(shown, (std::vector{MINI_MAP::ICE, MINI_MAP::HOLLY, MINI_MAP::ICE}));
    EXPECT_EQ(packs, 1);
    EXPECT_EQ(Player().highestunlockedmap(), 1);

    ASSERT_EQ(Player().waitingnews_size(), 1) << "the menu tells of the last one";
    Data().ForgetNews(&Player().waitingnews(0));
    EXPECT_FALSE(Data().HasNews(userdata::News::NEW_ARENA));
}

TEST_F(Profile, CardsComeInPiecesAndRise) {
    const CharacterSoldierKind treant{Elf, Treant}, balloon{Human, Balloon};
    EXPECT_FALSE(Data().UnlockCharacterCardPiece(treant, 0));
    EXPECT_FALSE(Data().IsUnlockCard(treant));
    // The first of the 5 pieces unlocks the card, so 4 are left; zero pieces above unlock nothing.
    EXPECT_TRUE(Data().UnlockCharacterCardPiece(treant, 5));
    EXPECT_EQ(Data().GetCard(Elf, Treant).CurrentOwnedCardPieces, 4) << "one piece is the card itself";
    EXPECT_TRUE(Data().GetNewUnit().IsSameCard(treant));
    EXPECT_TRUE(Data().UnlockCharacterCardPiece(balloon, 1));
    EXPECT_EQ(Data().GetSoldierSkinType(Human, Balloon), SOLDIER_SKIN_TYPE::Golden) << "everybody owns its golden skin";

    // The answer is false because the card is owned already, though the pieces still count: 4 +
    // 1000 = 1004, and the upgrade below is paid from them.
    EXPECT_FALSE(Data().UnlockCharacterCardPiece(treant, 1000));
    EXPECT_EQ(Data().CountAllUpgradableCard(), 1);
    Data().UnlockCharacterCard(treant);
    EXPECT_EQ(Data().GetCard(Elf, Treant).CardUpgradeLevel, 2);
    EXPECT_LT(Data().GetCard(Elf, Treant).CurrentOwnedCardPieces, 1004);

    // Taking away the first new unit brings up the next one, the balloon.
    Data().RemoveNewUnit(Elf, Treant);
    EXPECT_TRUE(Data().GetNewUnit().IsSameCard(balloon));
    Data().AddToNotifyUnitList(treant, true);
    EXPECT_EQ(Player().newupgradableunits_size(), 1);
    Data().RefreshNewUnitList();
    EXPECT_EQ(Data().GetNewUnit(), CharacterSoldierKind{});
}

TEST_F(Profile, UseOfCardsIsCounted) {
    // Picked in an order that is not sorted, so 5, 3, 2, 1 cannot come from the order of entry.
    for (const auto& [soldierClass, times] : {std::pair{Swordman, 1}, {Gunner, 3}, {Giant, 2}, {Cavalry, 5}})
        for (int i = 0; i < times; ++i) Data().IncreaseNumPickOfSoldier(Human, soldierClass);
    Data().IncreaseNumDeployOfSoldier(Human, Giant);
    std::vector<int> order;
    for (const auto& info : Data().GetMostPickSoldiers()) order.push_back(info.totalpicktobattle());
    EXPECT_EQ(order, (std::vector{5, 3, 2, 1}));
    ASSERT_EQ(Data().GetMostDeploySoldiers(1).size(), 1u);
    EXPECT_EQ(Data().GetMostDeploySoldiers(1)[0].soldierclass(), userdata::GIANT);
    // Giant has the only deployment. He changes places with Swordman, who came first, so Gunner
    // keeps the second place; moving the others down by one would put Swordman there.
    EXPECT_EQ(Data().GetMostDeploySoldiers(2)[1].soldierclass(), userdata::GUNNER)
        << "the first went to the Giant's place";
}

TEST_F(Profile, DecksKeepTheirCardsAndTheChoice) {
    EQUIPPMENT_SLOTS::SOLDIER_RACES[1][0] = Elf;
    EQUIPPMENT_SLOTS::SOLDIER_CLASSES[1][0] = Treant;
    Data().SetActiveDeck(1);
    Start();
    EXPECT_EQ(Data().PlayerDecksData->deckactiveindex(), 1);
    EXPECT_EQ(PLAYER_SCENE_DATA::SLOTS[0].soldierClass, Treant);
    // Changing deck 1 and making it active leaves the first card of deck 0 alone.
    EXPECT_EQ(EQUIPPMENT_SLOTS::SOLDIER_CLASSES[0][0], Swordman);
}

TEST_F(Profile, VictoriesBringChestsUntilTheDayIsFull) {
    // Victories 0 to 19 bring the 20 chests of a day. The 21st must also clear the chest offered
    // before, or the field would still be set.
    for (int victory = 0; victory < 21; ++victory) {
        Data().CheckWinningChestReward();
        EXPECT_EQ(Player().has_bonuswinningchestitemdata(), victory < 20) << victory;
    }
    now_ += TimeService::DAY_SECONDS;
    Data().CheckWinningChestReward();
    ASSERT_TRUE(Player().has_bonuswinningchestitemdata());
    // The count of the day begins anew, so this victory is the first.
    EXPECT_EQ(Player().currentwinningchestrewardthisday(), 1);
    EXPECT_GT(Player().bonuswinningchestitemdata().rewardcoin(), 0);

    // The four slots fill in order, and -1 tells that none is left.
    for (const int slot : {0, 1, 2, 3, -1})
        EXPECT_EQ(Data().SetCurrentWinningChestSlotData(Player().bonuswinningchestitemdata()), slot);
    Player().clear_bonuswinningchestitemdata();
    Data().CheckWinningChestReward();
    EXPECT_FALSE(Player().has_bonuswinningchestitemdata()) << "no slot is free";
    // A slot emptied in the middle is the next to be filled.
    Data().ResetCurrentWinningChestSlot(2);
    EXPECT_EQ(Data().SetCurrentWinningChestSlotData({}), 2);
}

TEST_F(Profile, ChestCycleStartsAgainWithItsLastChest) {
    Player().set_trophyexp(400);
    // One short of the end: the next victory is number 240, which closes the cycle, sets the count
    // to 0 and opens cycle 1 with 500 chests.
    Player().set_currentwinningchestcount(239);
    Data().CheckWinningChestReward();
    EXPECT_EQ(Player().currentwinningchestcount(), 0);
    EXPECT_EQ(Player().currentwinningchestcycleid(), 1);
    EXPECT_EQ(Player().currentmaxwinningchestincycle(), 500);
    EXPECT_EQ(Player().bonuswinningchestitemdata().chestid(), 2);
}

// The operator publishes other tables between two victories.
TEST_F(Profile, EveryVictoryBringsAChestThatExists) {
    Player().set_trophyexp(0);
    Player().set_currentwinningchestcycleid(0);
    Player().set_currentwinningchestcount(100'000);
    Player().set_currentmaxwinningchestincycle(200'000);
    for (int victory = 0; victory < 3; ++victory) {
        Data().CheckWinningChestReward();
        EXPECT_GE(Player().bonuswinningchestitemdata().chestid(), 0) << victory;
    }
    // The count begins anew instead of going on to 100,003, so three victories leave it at 3.
    EXPECT_EQ(Player().currentwinningchestcount(), 3);
}

// What a newer game has stored, an older one would cut down.
TEST_F(Profile, OfALaterVersionStaysAsItIs) {
    // Both records are copied, because clearing the world ends the profile that holds them.
    userdata::SavedPlayerStuffData stuff = *Data().PlayerStuffDataFile;
    stuff.set_gameversion(GAME_SETTING::LASTEST_VERSION + 1);
    userdata::SavedPlayerData player = Player();
    // Above the 13 to which an ordinary start lowers the level, so any repair that reached the
    // disk would show.
    player.set_level(20);
    World::Clear();
    // The checksums belong to the files before; the records written by hand would not match them.
    fs::remove(folder_.path / GameDataHelper::CHECKSUMS);
    WriteFile("playerstuffdata", stuff);
    WriteFile("playerdata", player);
    Start();
    EXPECT_TRUE(IsOfLaterVersion(Data().PlayerStuffDataFile));
    // A change, a save asked for and the closing of the game each give a reason to write; none may
    // reach the file.
    Data().AddCoin(1);
    Data().SavePlayerData(true);
    World::Clear();
    google::protobuf::Arena arena;
    EXPECT_EQ(GameDataHelper::LoadPlayerData(arena)->level(), 20);
}

TEST_F(Profile, OnlyRealTimeCountsAsPlayed) {
    const int64_t before = Player().totalplayedtimeticks();
    // The calendar leaps by 400 days while only 2 seconds of frames pass.
    now_ += 400 * TimeService::DAY_SECONDS;
    Wait(2);
    Data().SavePlayerData(true);
    // Ten million ticks are a second, so this expects 2 seconds, give or take a tenth.
    EXPECT_NEAR(double(Player().totalplayedtimeticks() - before), 2e7, 1e6);
}

TEST_F(Profile, ADeviceThatLiesUntouchedIsNotPlayed) {
    const auto secondsPlayed = [&](float seconds) {
        const int64_t before = Player().totalplayedtimeticks();
        Wait(seconds);
        Data().SavePlayerData(true);
        return double(Player().totalplayedtimeticks() - before) / 1e7;
    };
    // Without a touch the counting ends within the first 20 seconds. The second minute begins in
    // that state and adds nothing.
    EXPECT_LT(secondsPlayed(60), 20);
    EXPECT_NEAR(secondsPlayed(60), 0, 0.1);
    Input::FingerDown(0, {});
    EXPECT_NEAR(secondsPlayed(60), 60, 0.1) << "a finger rests on it";
    Input::FingerUp(0, {});
}

TEST_F(Profile, LoginCalendarRepeats) {
    // The calendar has 28 days, counted from 1: day 29 shows 1 again, and day 56 shows 28, where a
    // bare remainder would give 0.
    for (const auto& [day, shown] : {std::pair{1, 1}, {28, 28}, {29, 1}, {56, 28}, {57, 1}}) {
        Player().set_dailycurrentday(day);
        EXPECT_EQ(Data().GetCurrentDailyRewardCurrentDay(), shown);
    }
}
