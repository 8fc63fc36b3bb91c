/*
 * Runs the game through its start and its scene changes and checks what the player sees at given
 * seconds. A Driver starts, steps, kills and restarts the game, and the tests read singletons,
 * named objects and texts between waits. Tests on the Loading fixture begin in the menu and put
 * loading overlays, small waits and lost connections on top of it. A Ref that turns empty is the
 * sign that a menu or splash screen is gone.
 */
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "app/device/CheckQuality.h"
#include "app/loading/LoadingController.h"
#include "app/loading/LoadingFace.h"
#include "dialogs/system/LoadingSystemService.h"
#include "dialogs/system/LostConnectionDialog.h"
#include "engine/core/Device.h"
#include "engine/core/World.h"
#include "engine/draw/Group.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/ui/Image.h"
#include "foundation/StoredSettings.h"
#include "menu/MenuController.h"
#include "profile/PlayerData.h"
#include "startup/SplashManagerController.h"

namespace {
std::string PercentsUntilNextScene(Driver& game) {
    game.WaitUntil([] { return bool(SplashManagerController::Instance); }, "the splash screen");
    const Ref<LoadingFace> face = SplashManagerController::Instance->GetInChildren<LoadingFace>();
    std::string all, last;
    // Both conditions are needed: leaving the splash scene does not end the loop before the text
    // reads 100%, nor does 100% while that scene is still current. A text that stays the same is
    // noted once.
    for (; Scenes::Current() == SCENE_NAME::SPLASH || !last.ends_with("100%"); game.Step()) {
        if (face->PercentTxt->Text() != last) all += (last = face->PercentTxt->Text()) + " ";
    }
    return all;
}

TEST(StartUp, AsksForConsentOnceEvenIfKilledRightAfter) {
    Driver game;
    game.Start();
    EXPECT_EQ(PercentsUntilNextScene(game), "0% 5% 10% 11% 15% 16% 99% 48% 100% ");
    const Ref<UiRect> bar = game.Find("SplashScreen/Back/Face/Track/Inside/Fill")->Get<UiRect>();
    // For 3.5 seconds the bar must grow in every quarter second without passing its full width.
    for (int quarter = 0; quarter < 14; ++quarter) {
        const float before = bar->AnchorMax().x;
        game.Wait(0.25f);
        EXPECT_GT(bar->AnchorMax().x, before) << "it would look as if the game hung";
        EXPECT_LE(bar->AnchorMax().x, 1);
    }
    game.WaitFor("ConsentButton");
    game.Wait(3);
    for (const auto& [button, text] : {std::pair{"TermsButton", "Fair play"}, {"PolicyButton", "On the game server"}}) {
        game.Tap(button);
        game.Wait(0.5f);
        game.ExpectText("ReadingSheet", text);
        game.Back();
        game.Wait(0.5f);
        EXPECT_FALSE(game.Find("ReadingSheet"));
    }
    game.Tap("ConsentButton");
    // The kill follows the tap at once, so the consent must already be stored. After the restart
    // nothing taps ConsentButton, and the splash screen must still end.
    game.Kill();
    game.Restart();
    game.WaitUntil([] { return bool(SplashManagerController::Instance); }, "the splash screen");
    game.WaitUntil([] { return !SplashManagerController::Instance; }, "its end without a question", 6);
}

TEST(StartUp, TheFirstBattlesClockWaitsForTheConsent) {
    Driver game;
    game.Start();
    game.WaitFor("ConsentButton", 20);
    // If the clock ran during these 20 seconds, it would read about 00:20 after the tap instead of
    // 00:00.
    game.Wait(20);
    game.Tap("ConsentButton");
    game.Wait(0.2f);
    game.ExpectText("", "00:00");
    game.Wait(1.8f);
    game.ExpectText("", "00:01");
}

TEST(StartUp, QualityIsChosenOnceForAnInstallation) {
    Driver game;
    game.StartIn("");
    const Ref<CheckQuality> check = Object::Create("Device")->Add<CheckQuality>();
    check->StartCheckingDeviceRating({3.1f, 3, 3, 3, 3, 3});
    EXPECT_FALSE(PlayerData::IsHighQuality());
    // The better rating comes second and must change nothing, because the first choice stands.
    check->StartCheckingDeviceRating({5, 5, 5, 5, 5, 5});
    EXPECT_FALSE(PlayerData::IsHighQuality());
}

TEST(StartUp, PicturesTakeTheTitlesPlace) {
    Driver game;
    game.StartIn("TestScripts");
    const Binding initializeBack{World::FindComponent("BackSplashScreenController"), "Initialize", ""};
    const Binding initializeFront{World::FindComponent("FrontSlashScreenController"), "Initialize", ""};
    const Binding startBack{initializeBack.target, "StartAnim", ""};
    const Ref<SkeletonRenderer> logo = World::Find("Logo")->Get<SkeletonRenderer>();
    const auto alphaOf = [](const char* picture) { return World::Find(picture)->Get<Image>()->color.a; };
    initializeBack();
    initializeFront();
    EXPECT_EQ(World::Find("SplashArt")->Get<Group>()->alpha, 0);
    // Alphas are not negative, so a sum of 0 means that all three pictures are hidden.
    EXPECT_EQ(alphaOf("Middle") + alphaOf("Left") + alphaOf("Right"), 0);

    startBack();
    const float seconds = logo->SetAnimation("title_appear2", false).Length();
    game.Wait(seconds);
    EXPECT_EQ(World::Find("SplashArt")->Get<Group>()->alpha, 1);
    EXPECT_EQ(logo->color.a, 0) << "the end of its animation starts the pictures";
    // The pictures come in turn: after 1.9 seconds Middle is complete and Left less than half
    // visible, and after 3 seconds both sides are complete.
    game.Wait(1.9f);
    EXPECT_EQ(alphaOf("Middle"), 1);
    EXPECT_LT(alphaOf("Left"), 0.5f);
    game.Wait(1.1f);
    EXPECT_EQ(alphaOf("Left") + alphaOf("Right"), 2);
}

struct Loading : testing::Test {
    Loading() { MenuTour::StartInMenu(game); }
    static LoadingController& Loader() { return *LoadingController::Instance; }
    Driver game;
};

TEST_F(Loading, StaysOverTheMenuForFourSeconds) {
    // The old and the new scene are both MENU, so the new menu is recognised by this Ref turning
    // empty.
    const Ref<MenuController> old = MenuController::Instance;
    Loader().LoadingScene(SCENE_NAME::MENU, false, "The reason");
    game.WaitUntil([&] { return !old; }, "the new menu");
    // Counted from the new menu, the reason still stands at 3.4 seconds, 100% shows at 3.8, and at
    // 4.1 the overlay is gone.
    game.Wait(3.4f);
    game.ExpectText("LoadingOverlay", "The reason");
    game.Wait(0.4f);
    game.ExpectText("LoadingOverlay", "100%");
    game.Wait(0.3f);
    EXPECT_FALSE(Loader().IsOverlayActive());
}

TEST_F(Loading, ALaterLoadTakesThePlaceOfAnEarlierOne) {
    Loader().LoadingScene(SCENE_NAME::GAMEPLAY);
    EXPECT_FALSE(Loader().ScenePrepareDone);
    game.Step();
    Loader().LoadingScene(SCENE_NAME::MENU);
    game.Wait(3);
    EXPECT_EQ(Scenes::Current(), SCENE_NAME::MENU);
    Loader().LoadingScene(SCENE_NAME::MENU);
    // This makes five seconds since the first menu load, whose overlay would have ended by now.
    // One that is still active belongs to the later load.
    game.Wait(2);
    EXPECT_TRUE(Loader().IsOverlayActive());
}

TEST_F(Loading, ASecondSmallWaitBringsItsOwnTimeOut) {
    LoadingSystemService& notices = *LoadingSystemService::Instance;
    notices.ShowMiniLoading(1, "first", false);
    game.Wait(0.8f);
    notices.ShowMiniLoading(1, "second", true);
    // At 1.6 seconds the first time-out has passed, but the second runs until 1.8, so the menu
    // stays blocked. At 1.9 it is free.
    game.Wait(0.8f);
    EXPECT_FALSE(game.CanTap("TabShop"));
    game.Wait(0.3f);
    EXPECT_TRUE(game.CanTap("TabShop"));
}

TEST_F(Loading, OnlyALongOutageOrARetryStartsAnew) {
    struct Network : Device::Backend {
        Network() { Device::Set(this); }
        ~Network() override { Device::Set(nullptr); }
        bool HasNetwork() override { return isUp; }
        bool isUp = true;
    } network;
    struct Case {
        const char* name;
        float seconds, afterRetry;
        bool startsAnew;
    };
    // An outage of 20 seconds is forgiven and one of 63 is not. After a retry, a network that
    // returns within 2 seconds starts the game anew, while one that returns after 6 does not.
    constexpr Case CASES[] = {
        {"short", 20, 0, false}, {"long", 63, 0, true}, {"during a retry", 3, 2, true}, {"after a retry", 3, 6, false}};
    for (const Case& c : CASES) {
        const Ref<MenuController> menu = MenuController::Instance;
        network.isUp = false;
        game.Wait(c.seconds);
        EXPECT_TRUE(LostConnectionDialog::Instance->isOpenning()) << c.name;
        if (c.afterRetry > 0) game.Tap("RetryButton");
        game.Wait(c.afterRetry);
        network.isUp = true;
        game.Wait(0.5f);
        game.WaitFor("TabShop");
        // An empty Ref means that the menu was replaced, which is how a new start shows.
        EXPECT_EQ(!menu, c.startsAnew) << c.name;
    }
}
}  // namespace
