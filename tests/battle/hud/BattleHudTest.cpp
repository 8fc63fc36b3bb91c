/*
 * Tests what a player sees and presses during a battle: the hand of cards, the soul bar, the
 * start, pause and end screens, and the warnings. Most tests open a seeded battle, let it run past
 * the point they need, and then press buttons or call the GUI directly. They compare the labels,
 * colours and states that follow with the battle and its match. Several checks rely on timing,
 * above all on the start screen, which gives way to the fight after a little more than five
 * seconds.
 */
#include <set>

#include "../client/BattleScene.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/GUISlotManager.h"
#include "battle/hud/GUIUpgrade.h"
#include "battle/hud/GUIUpgradeNew.h"
#include "battle/hud/TitanAppearanceWarningGUI.h"
#include "battle/hud/results/GUIEndBattle.h"
#include "engine/core/Input.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "profile/ChangeProfile.h"

namespace {

class BattleHud : public BattleScene {
protected:
    static GUISlotManager& Hand() { return *GUIController::Instance->player.hand; }
    // Copies the kinds, so the result stays as it was when later plays move or refill the slots.
    static std::vector<SOLDIER_CLASS> KindsOf(const std::vector<Ref<GUISlot>>& row) {
        std::vector<SOLDIER_CLASS> kinds;
        for (const Ref<GUISlot>& card : row) kinds.push_back(card->Info().SoldierClass);
        return kinds;
    }
    // Plays a card as far as the hand is concerned. No squad is deployed: the card is marked for
    // the swap and the success is reported by hand.
    static void Play(size_t place) {
        Hand().SetSwapCard(Hand().CurrentSlots[place]);
        Hand().SetOnDeploySuccess(true);
    }
};

}  // namespace

TEST_F(BattleHud, DealsFourCardsAndKeepsEmptyOnesBehind) {
    Open(1);
    RunFor(1);
    std::vector<SOLDIER_CLASS> dealt = KindsOf(Hand().CurrentSlots);
    const std::vector<SOLDIER_CLASS> waiting = KindsOf(Hand().WaittingSlots);
    ASSERT_EQ(dealt.size(), 4u);
    // Four real cards wait at the front and four empty ones behind them. With the four that were
    // dealt, this makes each card of the deck appear exactly once.
    ASSERT_EQ(waiting.size(), 8u);
    for (size_t i = 0; i < waiting.size(); ++i) EXPECT_EQ(waiting[i] == SOLDIER_CLASS::NoneClass, i >= 4) << i;
    dealt.insert(dealt.end(), waiting.begin(), waiting.begin() + 4);
    for (const BattleSetup::Slot& slot : PLAYER_SCENE_DATA::SLOTS)
        EXPECT_EQ(std::ranges::count(dealt, slot.soldierClass), 1) << NameOf(slot.soldierClass);
}

TEST_F(BattleHud, EachBattleDealsAnotherHand) {
    std::set<std::vector<SOLDIER_CLASS>> hands;
    for (uint64_t seed = 1; seed <= 4; ++seed) {
        Open(seed);
        RunFor(1);
        hands.insert(KindsOf(Hand().CurrentSlots));
    }
    // The order within a hand counts as well. Three different hands out of four leave room for one
    // coincidence.
    EXPECT_GE(hands.size(), 3u);
}

TEST_F(BattleHud, PlayedCardGoesBehindTheOthers) {
    Open(1);
    RunFor(1);
    const std::vector<SOLDIER_CLASS> hand = KindsOf(Hand().CurrentSlots), waiting = KindsOf(Hand().WaittingSlots);
    Play(2);
    // The first waiting card takes the very place of the played one, and the other three do not
    // move. The played card then queues behind the remaining three, but before the empty ones.
    EXPECT_EQ(KindsOf(Hand().CurrentSlots), (std::vector{hand[0], hand[1], waiting[0], hand[3]}));
    const std::vector<SOLDIER_CLASS> after = KindsOf(Hand().WaittingSlots);
    EXPECT_EQ(std::vector(after.begin(), after.begin() + 5),
              (std::vector{waiting[1], waiting[2], waiting[3], hand[2], SOLDIER_CLASS::NoneClass}));

    // The same two calls with a refusal: the card was already marked for the swap, yet nothing may
    // move.
    Hand().SetSwapCard(Hand().CurrentSlots[0]);
    Hand().SetOnDeploySuccess(false);
    EXPECT_EQ(KindsOf(Hand().WaittingSlots), after) << "a refused one stays";
}

// Souls fly into the bar, the kingdom rises by itself, and its titan is the next card, once.
TEST_F(BattleHud, SoulsRaiseTheKingdomAndBringATitan) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    Open(1);
    // Long enough for the start screen to be over and the fight to have begun.
    RunFor(8);
    // Sends exactly the points that the next level costs. They count when the souls arrive, not
    // when they are sent, so the level is still 1 after 1.1 seconds.
    Home().PlayUpgradePointEffect(Home().UpgradeManager.PointUpgrade, {900, 500});
    RunFor(1.1f);
    EXPECT_EQ(Home().Level, 1) << "the souls are still on their way";
    RunFor(4);
    EXPECT_EQ(Home().Level, 2);
    EXPECT_EQ(Match().GetKingdom(Home().ClientID)->Level, 2);

    // Counted with the titan already in front of the row. The first play draws him into the hand,
    // the second uses him up, and he goes back as an empty card, so the row keeps its length and
    // he can't be drawn again.
    const size_t waiting = Hand().WaittingSlots.size();
    const Ref<GUISlot> titan = Hand().WaittingSlots[0];
    ASSERT_EQ(titan->Info().SoldierRace, SOLDIER_RACE::Titan);
    Play(1);
    EXPECT_EQ(Hand().CurrentSlots[1], titan);
    Play(1);
    EXPECT_TRUE(titan->IsEmpty());
    EXPECT_EQ(Hand().WaittingSlots.size(), waiting);
    for (const Ref<GUISlot>& card : Hand().CurrentSlots) EXPECT_FALSE(card->IsEmpty());
}

TEST_F(BattleHud, TheSoulBarShowsWhatIsMissingAndKeepsWhatIsTooMuch) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    Open(1);
    RunFor(8);
    const UpgradeObject& souls = Home().UpgradeManager;
    // With a price of 40 the quarter is 10 and the bar stands at 0.25. Another 40 make 50, which
    // pays for the level and leaves 10 over for the next one.
    const int needed = souls.PointUpgrade, quarter = needed / 4;
    Home().PlayUpgradePointEffect(quarter, {900, 500});
    RunFor(4);
    const Object& bar = GUIController::Instance->GetInChildren<GUIUpgradeNew>()->object();
    const Ref<Image> fill = bar.Find("Fill")->Get<Image>();
    EXPECT_NEAR(fill->Amount(), float(quarter) / float(needed), 0.01f);
    EXPECT_EQ(Home().Level, 1);
    Home().PlayUpgradePointEffect(needed, {900, 500});
    float highest = 0;
    // The bar is full for a short time only, so the fill is watched at each frame instead of being
    // read at the end.
    for (int frame = 0; frame < 5 * 60; ++frame) {
        World::Step();
        highest = std::max(highest, fill->Amount());
    }
    EXPECT_EQ(Home().Level, 2);
    EXPECT_EQ(highest, 1) << "it is seen full before it empties";
    EXPECT_EQ(souls.CurrentPointUpgrade, quarter);
    EXPECT_NEAR(fill->Amount(), float(quarter) / float(souls.PointUpgrade), 0.01f);
    EXPECT_EQ(bar.Find("Light/Icon")->Get<Image>()->Alpha(), 0) << "no flame is left";
}

TEST_F(BattleHud, FightBeginsOnceAfterTheStartScreen) {
    const Template* const screen = Template::Find("BattleScreen");
    // The screen is built without a battle behind it, so nothing but this test can start the
    // fight.
    GUIController& hud = *Instantiate(screen)->Get<GUIController>();
    World::Step();
    hud.InitializeStartBattleAnim();
    hud.SetStartBattleHomeName("Rowena");
    int started = 0;
    hud.PlayStartBattleAnim([&] { ++started; });
    // The fight begins between 5.2 and 5.3 seconds. The callback and the change to BATTLE must
    // come together.
    RunFor(5.2f);
    EXPECT_EQ(started, 0);
    EXPECT_EQ(hud.GetStateGUI(), StateGUIBattle::NONE);
    RunFor(0.1f);
    EXPECT_EQ(started, 1);
    EXPECT_EQ(hud.GetStateGUI(), StateGUIBattle::BATTLE);
    RunFor(6);
    // The start also has a timer in case the animation does not finish. Six seconds later it must
    // not have called back a second time.
    EXPECT_EQ(started, 1) << "the safety timer finds nothing to do";
}

TEST_F(BattleHud, EachKingsPlateShowsHisOwnMedal) {
    Open(1);
    GUIController& hud = *GUIController::Instance;
    const auto medal = [&](const char* side) {
        return hud.object().Find(std::string("Hud/") + side + "/Medal")->Get<Image>()->GetSprite();
    };
    // Rank 0 on the home plate gives the picture to compare with. Home then gets another one
    // before the enemy gets rank 0, so a call that wrote to the wrong plate would show in one of
    // the last two checks.
    hud.SetPlayerRankImg(0);
    const Sprite* const lowest = medal("Home");
    hud.SetPlayerRankImg(2000);
    hud.SetEnemyRankImg(0);
    EXPECT_EQ(medal("Enemy"), lowest);
    EXPECT_NE(medal("Home"), lowest);
}

TEST_F(BattleHud, BackKeyPausesAndGoesOn) {
    Open(1);
    RunFor(8);
    // Reads the state two steps after the key, which leaves it a further step to take effect.
    const auto press = [] {
        Input::PressBack();
        World::Step();
        World::Step();
        return GUIController::Instance->GetStateGUI();
    };
    EXPECT_EQ(press(), StateGUIBattle::PAUSE);
    EXPECT_EQ(press(), StateGUIBattle::BATTLE);
    GUIController::Instance->PauseBtnClick();
    // Leaving from the pause gives the battle up, so the opponent is credited with the full three
    // points.
    GUIController::Instance->ExitGameBtnClick();
    RunFor(3.5f);
    EXPECT_EQ(GUIController::Instance->GetStateGUI(), StateGUIBattle::RESULT);
    EXPECT_EQ(Enemy().Scores, 3);
}

TEST_F(BattleHud, ATitansWarningBlinksUntilItIsStopped) {
    Open(1);
    RunFor(0.1f);
    const Ref<Object> title = Instantiate(Template::Find("TitanWarning"), &GUIController::Instance->object());
    TitanAppearanceWarningGUI& warning = *title->Get<TitanAppearanceWarningGUI>();
    const float& alpha = title->Get<Group>()->alpha;
    EXPECT_EQ(alpha, 0);

    warning.StopWarning();  // its fade must not win against the blink that follows
    warning.PlayWarning();
    // The warning reaches full strength after 0.2 seconds and then swings between 1 and 0.8, one
    // way every 0.2 seconds. The tolerance of 0.04 allows for a frame that does not fall exactly
    // on the turn.
    for (const float expected : {1.0f, 0.8f, 1.0f, 0.8f}) {
        RunFor(0.2f);
        EXPECT_NEAR(alpha, expected, 0.04f);
    }
    warning.StopWarning();
    RunFor(1);
    EXPECT_EQ(alpha, 0);
}

TEST_F(BattleHud, ThePlainKingdomPanelWaitsThenRaisesTheKingdomOnce) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    Open(1);
    RunFor(5.5f);
    const Ref<Object> made = Instantiate(Template::Find("KingdomButton"), &GUIController::Instance->object());
    GUIUpgrade& panel = *made->Get<GUIUpgrade>();
    // Joins the texts of the visible labels, each followed by a space. One comparison thus shows
    // both what is written and which labels are hidden.
    const auto shown = [made] {
        std::string texts;
        for (const Ref<Label>& label : made->GetAllInChildren<Label>(Inactive::LeftOut)) texts += label->Text() + " ";
        return texts;
    };
    panel.Initialize();
    // 75.4 seconds are shown as 01:15, without the fraction. The price stands beside the time
    // although all points are there.
    panel.UpdateGUI({.hasAllPoints = true, .cooldownTime = 75.4f, .pointNextUpgrade = 40});
    EXPECT_EQ(shown(), "01:15 40 ");
    panel.UpdateGUI({.isReadyUpgrade = true, .pointNextUpgrade = 40});
    EXPECT_EQ(shown(), "40 ");
    EXPECT_EQ(Home().Level, 1);

    // Now that it is ready and paid for, one click raises the kingdom, and it does so within the
    // click.
    panel.UpdateGUI({.isReadyUpgrade = true, .hasAllPoints = true});
    made->GetInChildren<Button>()->Click();
    EXPECT_EQ(Home().Level, 2);

    // After the stop, an update that says ready and paid must change neither the text nor the
    // level.
    panel.StopRunning();
    panel.UpdateGUI({.isReadyUpgrade = true, .hasAllPoints = true});
    EXPECT_EQ(shown(), "Max -- ");
    EXPECT_EQ(Home().Level, 2);
}

TEST_F(BattleHud, TheKingdomBarSaysWhetherItWaitsOrWantsSouls) {
    Open(1);
    RunFor(1);
    GUIUpgradeNew& bar = *GUIController::Instance->GetInChildren<GUIUpgradeNew>();
    const auto shown = [&bar] {
        std::string texts;
        for (const Ref<Label>& label : bar.object().GetAllInChildren<Label>(Inactive::LeftOut))
            texts += label->Text() + " ";
        return texts;
    };
    // The bar remembers whether it has been ready. The same cooldown of 15 seconds asks for souls
    // before that and shows the wait afterwards.
    bar.UpdateGUI({.cooldownTime = 15});
    EXPECT_EQ(shown(), "Souls ") << "nothing to wait for before it has been ready once";
    bar.UpdateGUI({.isReadyUpgrade = true});
    EXPECT_EQ(shown(), "Souls ");
    bar.UpdateGUI({.cooldownTime = 15});
    EXPECT_EQ(shown(), "Wait 00:15 ");
    bar.StopRunning();
    // Once stopped, the bar stays without text, whichever state it is told.
    for (const bool isReady : {false, true}) {
        bar.UpdateGUI({.isReadyUpgrade = isReady});
        EXPECT_EQ(shown(), "");
    }
}

TEST_F(BattleHud, TheOpponentsPricesAreLarger) {
    Open(1);
    RunFor(1);
    const auto priceOf = [](const GUISlotManager& hand) {
        return hand.CurrentSlots[0]->object().Find("Face/Content/Card/Price");
    };
    const Ref<Object> own = priceOf(Hand()), other = priceOf(*GUIController::Instance->enemy.hand);
    // The scale and the size of the lettering are compared separately, since either could be
    // larger while the other stayed the same.
    EXPECT_GT(other->transform.LocalScale().x, own->transform.LocalScale().x);
    EXPECT_GT(other->Find("Caption")->Get<Label>()->Style().size, own->Find("Caption")->Get<Label>()->Style().size);
}

TEST_F(BattleHud, ADecidedBattleIsNeitherPausedNorGoesOn) {
    // Fetches the controller at each use, because the second Open brings a new one.
    const auto hud = []() -> GUIController& { return *GUIController::Instance; };
    for (const float second : {1.0f, 6.0f}) {  // on the start screen, and after it
        Open(1);
        RunFor(second);
        hud().PauseBtnClick();
        Game().Client_GC->EndGameProcess(Enemy().ClientID, 0, Home().ClientID, 3, false);
        // Neither button may lead out of the result, whichever is pressed first after the battle
        // was decided.
        for (void (GUIController::*press)() : {&GUIController::ResumeBtnClick, &GUIController::PauseBtnClick}) {
            (hud().*press)();
            EXPECT_EQ(hud().GetStateGUI(), StateGUIBattle::RESULT);
        }
        // On the first pass this reaches the seventh second, after the point at which the start
        // screen would begin the fight. That late start must not replace the result.
        RunFor(6);
        EXPECT_EQ(hud().GetStateGUI(), StateGUIBattle::RESULT) << "decided after " << second;
    }
}

TEST_F(BattleHud, TheEndScreenShowsWhatTheBattleBrought) {
    struct Case {
        bool isWin;
        Settlement::Rewards rewards;
        std::string_view trophies;
        std::set<std::string> blocks;
    };
    const Case cases[] = {
        {true, {.trophies = 25, .coins = 90, .mayGiveChest = true}, "+25", {"Trophies", "Coins", "Chest"}},
        {true, {.trophies = 25, .coins = 90, .areSlotsFull = true}, "+25", {"Trophies", "Coins", "SlotsFull"}},
        {false, {.trophies = -20, .coins = 30, .areSlotsFull = true}, "-20", {"Trophies", "Coins"}},
        {false, {}, "0", {}},
    };
    Open(1);
    RunFor(1);
    ChangeProfile().mutable_bonuswinningchestitemdata()->set_chestid(1);
    GUIEndBattle& screen = GUIController::Instance->EndScreen();
    // The same screen is filled four times, so a block shown for one case has to be hidden again
    // for the next. Full chest slots are mentioned after a victory but not after a defeat. The
    // amount of trophies is written even when its block is hidden, which gives "0" in the last
    // case.
    for (const Case& c : cases) {
        screen.Initialize({"Rowena", "", 3}, {"Ulf", "", 1}, c.isWin, c.rewards);
        const Ref<Object> rewards = screen.object().Find("Rewards");
        std::set<std::string> shown;
        // Asks for the block's own flag, so the result does not depend on whether the screen
        // around it is open.
        for (const Object* block : rewards->Children())
            if (block->IsActiveSelf()) shown.emplace(block->Name());
        EXPECT_EQ(shown, c.blocks) << c.trophies;
        EXPECT_EQ(rewards->Find("Trophies/Amount")->Get<Label>()->Text(), c.trophies);
    }
}

TEST_F(BattleHud, TheEndScreenIsLeftOnceAndNotByAnOldTouch) {
    Open(1);
    RunFor(8);
    Game().Exit.ForceEndGameFromMenu(0);
    RunFor(3.1f);
    Button& leave = *GUIController::Instance->EndScreen().object().Find("Buttons/Continue")->Get<Button>();
    // Touches at 3.1 and 5.5 seconds after the end come too early and must be forgotten, not kept
    // until the button works.
    leave.Click();
    RunFor(2.4f);
    leave.Click();
    RunFor(1);
    EXPECT_TRUE(GameManagerController::Instance) << "it was still opening";
    // Two touches in a row when the screen is ready: the second must not start leaving again.
    leave.Click();
    leave.Click();
    // Stops as soon as the battle is gone, or after ten seconds, so that a screen that does not
    // close fails the test instead of hanging it.
    for (int frame = 0; frame < 10 * 60 && GameManagerController::Instance; ++frame) World::Step();
    EXPECT_EQ(Scenes::Current(), "Menu");
}
