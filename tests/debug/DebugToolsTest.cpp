/*
 * Drives the debugging tools through a running game. A test usually starts a Driver, sends it a
 * script of taps, waits and typed text, and then looks at the world or at the profile that File
 * returns. The folder test and the physics test need no game and call the code directly.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "Script.h"
#include "ai/AIManager.h"
#include "battle/client/GameManagerController.h"
#include "debug/cheats/MenuTestWinLoseDebug.h"
#include "debug/options/DebugOptions.h"
#include "debug/trials/PhysicsScene.h"
#include "design/Cards.h"
#include "engine/core/World.h"
#include "engine/core/WorldState.h"
#include "engine/ui/Label.h"
#include "foundation/PlayerSceneData.h"
#include "profile/ChangeProfile.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/ShopItems.h"

namespace fs = std::filesystem;

// The common way to the cheats: the menu scene entered with debug on, then three taps on the
// button. The game stays there, so that a second script can go on from it.
static constexpr const char* TO_CHEATS =
    "menu; debug; scene Menu; wait 5; tap CheatButton; tap CheatButton; tap CheatButton; wait 1";

static userdata::SavedPlayerData& File() {
    return ChangeProfile();
}

TEST(DebugTools, ExistOnlyWhenAskedFor) {
    Driver game;
    // The console is on but debug is not given, which must leave no tool in the world.
    Script::Run(game, "menu; console");
    for (const char* name : {"Options", "CheatButton", "CheatDialog", "GoodsSwitch"})
        EXPECT_FALSE(World::Find(name)) << name;
}

TEST(DebugTools, ASceneMakesWhatItPoolsAhead) {
    Driver game;
    game.StartIn("TestScripts");
    const auto waiting = [](std::string_view name) {
        return std::ranges::count_if(State().shelved, [&](const Object* object) { return object->Name() == name; });
    };
    EXPECT_EQ(waiting("Arrow"), 3);
    EXPECT_EQ(waiting("Bomb"), 10);
}

TEST(DebugTools, TheLogTellsOfATouchADragAndADrop) {
    Driver game;
    game.StartIn("TestScripts");
    Log::SetEnabled(true);
    std::vector<std::string> called;
    Log::SinkGuard sink{[&](LogLevel, std::string_view line) {
        // A line equal to the one before is dropped, as a drag may report OnDrag many times. One
        // that comes back later is kept and would break the expected order.
        if (line.ends_with(" called.") && (called.empty() || called.back() != line)) called.emplace_back(line);
    }};
    Script::Run(game, "drag Dragged DropPlace");
    EXPECT_EQ(called, (std::vector<std::string>{"OnPointerDown called.", "OnBeginDrag called.", "OnDrag called.",
                                                "OnPointerUp called.", "OnDrop called.", "OnEndDrag called."}));
}

TEST(DebugTools, NoOptionFailsWhereItsSceneIsAbsent) {
    for (const char* scene : {"PhysicsTest", "Menu", "GameScene"})
        for (const DebugOption& option : DebugOptions::All()) {
            // These two complain when nobody is signed in.
            if (option.kind != DebugOption::Action || option.category == std::string("Firebase")) continue;
            SCOPED_TRACE(std::string(scene) + ": " + option.displayName);
            // A new game for each pair of scene and option keeps one action from influencing the
            // next. Nothing is expected of the result: the action and the 0.2 seconds after it
            // just have to pass without trouble.
            Driver game;
            Script::Run(game, std::string("menu; scene ") + scene);
            option.run();
            game.Wait(0.2f);
            if (option.displayName == std::string("LANGUAGE TOGGLE")) option.run();
        }
}

TEST(DebugTools, ThePageKeepsNumbersInTheirRangeAndActsAtOnce) {
    Driver game;
    Script::Run(game, "menu; debug; console; tap TimeScale/Number; erase 3; type 25; enter");
    EXPECT_EQ(World::TimeScale(), 10);
    // The typed 25 was held at 10, and one tap on Less takes 0.1 off.
    Script::Run(game, "tap TimeScale/Less; expect TimeScale 9.9; tap \"Unlock all char\"; tap \"ALLOW AI/Switch\"");
    EXPECT_EQ(size_t(File().equippedskintypes_size()), ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS.size());
    // The flag is static and outlives the game, so reading it also sets it back to true for later
    // tests.
    EXPECT_FALSE(std::exchange(AIManager::ALLOW_DEPLOY_ARMY, true));
}

TEST(DebugTools, CheatsMoveTheProfileByTheirSteps) {
    using Data = userdata::SavedPlayerData;
    struct Number {
        int64_t (*get)(const Data&);
        void (*set)(Data&, int);
    };
    const Number coins{[](auto& d) -> int64_t { return d.coin(); }, [](auto& d, int n) { d.set_coin(n); }};
    const Number gems{[](auto& d) -> int64_t { return d.money(); }, [](auto& d, int n) { d.set_money(n); }};
    const Number trophies{[](auto& d) -> int64_t { return d.trophyexp(); }, [](auto& d, int n) { d.set_trophyexp(n); }};
    // Unlike the other numbers, this one writes one field and reads another: before is the count
    // of wins, after is the drop limit that the cheat leaves.
    const Number dropLimit{[](auto& d) -> int64_t { return d.currentaidroplimit(); },
                           [](auto& d, int wins) { d.set_continuouswincount(wins); }};
    struct Case {
        const char* button;
        Number number;
        int before, after;
    };
    // The step grows with the amount. 49999 coins lose 10000, while 60000 lose a fifth, 12000; 499
    // gems lose 100, while 1000 lose 200. Less stops at 0, as 4000 coins show.
    const Case cases[] = {
        {"Coins/More", coins, 0, 10000},       {"Coins/More", coins, 3000, 18000},
        {"Coins/Less", coins, 49999, 39999},   {"Coins/Less", coins, 60000, 48000},
        {"Coins/Less", coins, 4000, 0},        {"Gems/More", gems, 100, 600},
        {"Gems/More", gems, 300, 900},         {"Gems/Less", gems, 499, 399},
        {"Gems/Less", gems, 1000, 800},        {"Trophies/More", trophies, 0, 20},
        {"Win count/Less", dropLimit, 70, 30}, {"Win count/Less", dropLimit, 30, 0},
    };
    Driver game;
    Script::Run(game, TO_CHEATS);
    for (const Case& c : cases) {
        c.number.set(File(), c.before);
        game.ScrollTo(c.button);
        game.Tap(c.button);
        EXPECT_EQ(c.number.get(File()), c.after) << c.button << " at " << c.before;
    }
    Script::Run(game, "scroll AILevelInput; tap AILevelInput; type 17; enter");
    EXPECT_EQ(PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT, 17);
}

TEST(DebugTools, TheNextGoldenDayBringsAnotherSkin) {
    Driver game;
    Script::Run(game, TO_CHEATS);
    Script::Run(game, "collect 32; fill_deck; scroll \"Golden day/More\"");
    for (const int day : {0, 1}) {
        Script::Run(game, "tap \"Golden day/More\"; wait 0.5");
        // The first tap leads to day 0 and the second to day 1. The day is also the index of the
        // saved item that the first slot must show.
        EXPECT_EQ(File().shopcardgoldencurrentdaycount(), day);
        ASSERT_TRUE(ShopTabGUI::Instance->GetShopItemGroup(SHOP_GROUP::GOLDEN_AVATAR_SKIN));
        const auto& slot = ShopTabGUI::Instance->GetShopItemGroup(SHOP_GROUP::GOLDEN_AVATAR_SKIN)->ShopItems.at(0);
        EXPECT_EQ(int(slot->GetInfomation<AvatarShopItem>().Kind.SoldierClass),
                  int(File().shopcardgoldenitems(day).soldierclass()));
    }
}

TEST(DebugTools, ASwitchEmptiesTheShopsStallsAndFillsThemAgain) {
    Driver game;
    Script::Run(game, "menu; no_level_packs; debug; scene Menu; wait 5; tab shop; wait 1");
    EXPECT_TRUE(game.Find("Deal1"));
    game.Tap("GoodsSwitch");
    EXPECT_FALSE(game.Find("Deal1"));
    // The group outlasts its deals, so the switch empties the stall without removing it.
    EXPECT_TRUE(game.Find("DailyDealGroup"));
    game.Tap("GoodsSwitch");
    EXPECT_TRUE(game.Find("Deal1"));
}

TEST(DebugTools, DeletingTheDataLeavesANewPlayer) {
    Driver game;
    Script::Run(game, TO_CHEATS);
    const int64_t coins = File().coin();
    PlayerData::Instance->SetActiveDeck(2);
    Script::Run(game,
                "tap Coins/More; scroll Delete; tap Victories/More; expect Victories \"Win 1\"; tap Delete; wait 3");
    // The result is judged after a restart; the coins must then equal those from before the cheat,
    // and the active deck is 0 again instead of 2.
    game.Restart();
    EXPECT_EQ(File().coin(), coins);
    EXPECT_EQ(PlayerData::Instance->PlayerDecksData->deckactiveindex(), 0);
}

TEST(DebugTools, EmptyingAFolderFollowsNoLink) {
    const Files::ScratchFolder outside, own;
    Files::Write(outside.path / "precious", "x");
    Files::Write(own.path / "3" / "datacommands", "x");
    fs::create_directory_symlink(outside.path, own.path / "3" / "link");
    MenuTestWinLoseDebug::EmptyFoldier(own.path);
    EXPECT_TRUE(fs::exists(outside.path / "precious"));
    // The link goes, but not what it points to. Folder 3 itself must remain, as fs::is_empty would
    // throw for a missing one.
    EXPECT_TRUE(fs::is_empty(own.path / "3"));
}

TEST(DebugTools, TheAIsButtonsEndTheBattleEitherWay) {
    for (const bool isWin : {true, false}) {
        Driver game;
        Script::Run(game, "menu; debug; scene GameScene; wait 12; tap ShowAI; expect DebugAIText \"AI LEVEL: \"");
        game.Tap("ShowAI");
        game.Step(2);
        EXPECT_EQ(World::Find("DebugAIText")->Get<Label>()->Text(), "");
        game.Tap(isWin ? "ForceWin" : "ForceLose");
        game.WaitFor(isWin ? "text:Victory!" : "text:Defeat");
    }
}

TEST(PhysicsTrial, ContactsAreFoundAndResolved) {
    using namespace trials;
    const auto ball = [](Vec2 at, float mass, float restitution, float speed) {
        const Ref<TestVellPhysics> body = Object::Create("Ball")->Add<TestVellPhysics>();
        body->transform().SetPosition(at);
        body->Mass = mass;
        body->Restitution = restitution;
        body->Velocity = {speed, 0};
        body->Start();
        return body;
    };
    struct Case {
        const char* name;
        float gap, mass, restitution, speed, speedOfA, speedOfB;
    };
    // Balls touch at a gap of exactly 1, but not at 1.01. With masses of 1 and a speed of 2, the
    // elastic impulse is (1 + 1) * 2 / 2 = 2, so the speed passes from A to B; the dull one is 1,
    // so both end at 1. Balls that overlap while parting keep their speeds, and so do balls of
    // mass 0.
    constexpr Case CASES[] = {{"elastic", 1, 1, 1, 2, 0, 2},
                              {"dull", 1, 1, 0, 2, 1, 1},
                              {"not touching", 1.01f, 1, 1, 2, 2, 0},
                              {"parting", 0.5f, 1, 1, -2, -2, 0},
                              {"immovable", 1, 0, 1, 2, 2, 0}};
    for (const Case& c : CASES) {
        Manifold m{ball({0, 0}, c.mass, c.restitution, c.speed), ball({c.gap, 0}, c.mass, c.restitution, 0)};
        if (PhysicsController::CircleVsCircle(m)) PhysicsController::ResolveCollision(m);
        EXPECT_EQ(m.ObjectA->Velocity.x, c.speedOfA) << c.name;
        EXPECT_EQ(m.ObjectB->Velocity.x, c.speedOfB) << c.name;
    }
    // The ball's centre lies inside the 2 by 2 box, 0.1 from the edge at x = 1, and the expected
    // depth is the radius less that distance, 0.5 - 0.1 = 0.4. The normal points from the ball to
    // the box and is not scaled to length 1.
    Manifold inside{ball({0, 0}, 1, 1, 0), ball({0.9f, 0.2f}, 1, 1, 0)};
    inside.ObjectA->AABBSizeX = inside.ObjectA->AABBSizeY = 2;
    ASSERT_TRUE(PhysicsController::AABBVsCircle(inside));
    EXPECT_EQ(inside.Normal, Vec3(-0.9f, -0.2f));
    EXPECT_NEAR(inside.Penetration, 0.4f, 1e-5f);
    // No Driver is used here, so the test clears away its balls itself.
    World::Clear();
}
