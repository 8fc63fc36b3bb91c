/*
 * Drives the running game through scripted taps and checks the card detail screen, the dialogs it
 * leads to and the saved player data behind them. A test first sets up a card and its pieces by
 * script, then opens the detail dialog, acts on it, and compares both the labels on screen and the
 * stored values. Much of it concerns timing: dialogs are tapped, closed or killed in
 * mid-animation, and the outcome must be the same as at a calm pace. The fixture's driver, the
 * player data and the dialog controller are shared state, so the steps inside a test build on each
 * other and cannot be reordered.
 */
#include <gtest/gtest.h>

#include "Script.h"
#include "cards/detail/CardAvatar.h"
#include "cards/detail/CardUpgradeDialog.h"
#include "cards/detail/CharacterDetailDialogController.h"
#include "cards/detail/LevelUpgradeNewDialog.h"
#include "cards/detail/StatTiles.h"
#include "cards/detail/SummonDetailInfo.h"
#include "cards/detail/TalentDetailGUIController.h"
#include "cards/detail/TalentTreeOffer.h"
#include "cards/preview/ClipReviewController.h"
#include "cards/preview/ClipSpineReviewController.h"
#include "dialogs/DialogController.h"
#include "engine/core/World.h"
#include "engine/draw/Group.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "menu/MenuGUIController.h"
#include "menu/top/MenuTopPanelController.h"
#include "profile/ChangeProfile.h"

namespace {

struct CardDetail : testing::Test {
    CardDetail() {
        Play("menu; tab cards");
        // The starting balance that later checks count down from, such as 100000 - 2 * 5 after two
        // upgrades at 5 coins.
        Player().set_coin(100000);
    }
    void Play(const std::string& steps) { Script::Run(game, steps); }
    static userdata::SavedPlayerData& Player() { return ChangeProfile(); }
    static CharacterSoldierKind Swords() {
        return PlayerData::Instance->GetCard(SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman);
    }
    // The result is dereferenced unchecked, so the id must belong to a dialog the controller
    // knows, whether or not it is open.
    static IDialogGUIPanel& Dialog(DIALOG_MENU_GUI id) { return *DialogController::Instance->GetDialogByID(id); }
    static bool IsInFront(DIALOG_MENU_GUI id) { return DialogController::Instance->CheckIDialogActive(id); }
    // Waits for the dialog to come to the front before the clock starts, so a delay before its
    // opening is not counted. The time is that of the game world, not of the machine, which keeps
    // the expected durations repeatable.
    double SecondsUntilClosable(DIALOG_MENU_GUI id) {
        game.WaitUntil([id] { return IsInFront(id); }, "the dialog");
        const double start = World::Time();
        game.WaitUntil([id] { return Dialog(id).IsReadyToSkip(); }, "the end of the reveal");
        return World::Time() - start;
    }
    // A fixed point near the edge of the screen, used for taps that are meant for the dialog as a
    // whole and not for one of its buttons.
    void TapAnywhere() { game.TapAt({1800, 60}); }

    Driver game;
};

using enum DIALOG_MENU_GUI;

// Level 8 asks for 400 pieces, so of 410 there are 10 left, shown against the 800 of the next
// level. The experience of this one upgrade is enough for several player levels, and they are
// celebrated one dialog after another.
TEST_F(CardDetail, AnUpgradeIsRevealedAndLeadsToTheNextPlayerLevels) {
    Play("upgradable Swordman 8 410; detail Swordman; expect Pieces 410/400; tap InstantBuyBtn");
    EXPECT_NEAR(SecondsUntilClosable(CARD_UPGRADE_DIALOG), 4.73, 0.2);
    Play("expect CardUpgradeDialog 10/800");
    TapAnywhere();
    // The upgrade dialog has to be gone before the first level dialog appears; the wait that
    // follows picks that one up when it comes by itself.
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());

    EXPECT_NEAR(SecondsUntilClosable(LEVEL_UP_DIALOG), 2.45, 0.15);
    EXPECT_EQ(Player().level(), 2);
    TapAnywhere();
    // Called only to wait here; the player's level moves on to 3 with the second dialog and not
    // before.
    SecondsUntilClosable(LEVEL_UP_DIALOG);
    EXPECT_EQ(Player().level(), 3);
}

// Watches the experience bar in the top panel frame by frame while the dialogs are tapped away, so
// that a level skipped or left half full shows up.
TEST_F(CardDetail, TheBarCountsEachLevelToItsEnd) {
    Play("upgradable Swordman 8 410; detail Swordman; tap InstantBuyBtn");
    std::vector<std::string> ends;
    // 2400 frames are 40 seconds at 60 frames a second, with a tap every half second to close
    // whatever is waiting.
    for (int frame = 0; frame < 60 * 40; ++frame) {
        if (frame % 30 == 0) TapAnywhere();
        game.Step();
        const Object& bar = MenuGUI().TopGUIPanel_GC->object();
        const auto number = [&](const char* name) { return std::stoi(bar.Find(name)->Get<Label>()->Text()); };
        ASSERT_LE(number("Xp/Now"), number("Xp/Next"));
        const std::string end = std::to_string(number("Xp/Next"));
        // A full bar stays on screen for many frames, so an end is noted only when it differs from
        // the last one noted. This relies on neighbouring levels asking for different amounts.
        // Reaching level 4, for example, must leave three ends.
        if (number("Xp/Now") == number("Xp/Next") && (ends.empty() || ends.back() != end)) ends.push_back(end);
    }
    EXPECT_EQ(ends.size(), size_t(Player().level() - 1)) << "every level that was reached was full before";
}

// The size depends on visible characters, neither on markup nor on bytes. The Russian text has 12
// characters but 23 bytes in UTF-8; counted by bytes it would be longer than the 21 digits that
// shrink to 0.7, yet it keeps its full size.
TEST_F(CardDetail, AValueIsScaledByTheLettersThatAreSeen) {
    const Ref<StatTiles> tiles = Dialog(DETAIL_INFO_DIALOG).object().GetInChildren<StatTiles>(Inactive::Included);
    Label& label = *tiles->Tile(Stat::HitPoints)->object().Find("NumberTxt")->Get<Label>();
    const std::pair<std::string, float> cases[] = {{StatTexts::GetRichTextFormatStates("1200", "340", "560"), 1},
                                                   {"1200/3400/560", 0.9f},
                                                   {"Очень быстро", 1},
                                                   {std::string(21, '8'), 0.7f}};
    for (const auto& [text, scale] : cases) {
        label.SetText(text);
        tiles->UpdateFontSize(label);
        EXPECT_FLOAT_EQ(label.transform().LocalScale().x, scale) << text;
    }
}

// An untouched reveal takes over four seconds in the first test; here repeated taps must bring it
// to its end in less than 2.5, and the dialog must stay in front until it says it can be closed.
TEST_F(CardDetail, TapsHurryTheRevealAndDoNotCloseIt) {
    Play("upgradable Swordman 1 2; detail Swordman; tap InstantBuyBtn");
    const double start = World::Time();
    // The loop has no step of its own: it ends only because tapping lets game time pass.
    while (!Dialog(CARD_UPGRADE_DIALOG).IsReadyToSkip()) {
        ASSERT_TRUE(IsInFront(CARD_UPGRADE_DIALOG));
        TapAnywhere();
    }
    EXPECT_LT(World::Time() - start, 2.5);
}

// Opens the dialog directly, without a purchase, and asks for its final state. One step later the
// labels must already hold the end values that the animation would otherwise count up to.
TEST_F(CardDetail, AnUpgradeWithoutItsRevealIsToldAtOnce) {
    Play("upgradable Swordman 2 3");
    // Read before the dialog opens, so that the expected sum of base value and upgrade bonus does
    // not come from the dialog itself.
    const Ser_Soldier unit = StatTexts::RecordOf(Swords());
    DialogController::Instance->ShowCardUpgrade(Swords(), false);
    Dialog(CARD_UPGRADE_DIALOG).Get<CardUpgradeDialog>()->ShowDialogNoneAnim();
    game.Step();
    game.ExpectText("CardUpgradeDialog/HitPointsPanel", std::to_string(unit.Hp + unit.CardUpgradeData.AddHitPoint));
    // The 3 pieces are the ones set up above: nothing was bought, so none may be missing.
    Play("expect CardUpgradeDialog 3/4; expect CardUpgradeDialog/CountPanel x 3");
    TapAnywhere();
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());
}

// The purchase is booked when the button is tapped and the reveal only shows it. Neither leaving
// the reveal early nor killing the game may lose the upgrade or book it twice.
TEST_F(CardDetail, AnUpgradeCountsOnceHoweverItsRevealEnds) {
    // Going back after 0.2 seconds falls into the middle of the reveal. The upgrade from level 1
    // still grants its 4 experience points, once.
    Play("upgradable Swordman 1 2; detail Swordman; tap InstantBuyBtn; wait 0.2; back; wait 3");
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());
    EXPECT_EQ(Player().levelxp(), 4);

    // The script puts the card back to level 1 but leaves coins and experience alone, so the
    // checks below see the sum of both upgrades: 10 coins spent, and twice 4 points, which make
    // player level 2.
    Play("upgradable Swordman 1 2; detail Swordman; tap InstantBuyBtn; wait 1; kill; restart");
    EXPECT_EQ(Swords().CardUpgradeLevel, 2);
    EXPECT_EQ(Player().coin(), 100000 - 2 * 5);
    EXPECT_EQ(Player().level(), 2);
}

// Kills the game right after the purchase, when more than one player level is still owed. The
// restarted game has to show the dialogs for levels 2, 3 and 4 in that order and then stop.
TEST_F(CardDetail, AGameThatEndsBetweenTwoLevelsCelebratesAllAtItsNextStart) {
    Play("upgradable Swordman 8 410; detail Swordman; tap InstantBuyBtn; kill; restart");
    for (const int level : {2, 3, 4}) {
        SecondsUntilClosable(LEVEL_UP_DIALOG);
        EXPECT_EQ(DialogController::Instance->GetDialog<LevelUpgradeNewDialog>(LEVEL_UP_DIALOG)->LevelUp, level);
        const Ref<Label> shown = MenuGUI().TopGUIPanel_GC->object().Find("LevelBoard/Level")->Get<Label>();
        // The panel reads 2, 2 and 3 while the dialogs announce 2, 3 and 4. Level 2 was already
        // saved with the purchase, so the panel starts there; the later levels appear on it only
        // after their dialog.
        EXPECT_EQ(shown->Text(), std::to_string(std::max(level - 1, 2))) << "no level is counted twice";
        TapAnywhere();
        game.Wait(0.5f);
    }
    game.Wait(2);
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());
    EXPECT_LT(Player().levelxp(), Player().design_data().nextlevelexppoint());
}

// Pieces and coins fail differently: with 1 piece the tap leaves the detail dialog in front, while
// with enough pieces and too few coins a confirmation opens. The card keeps its level either way.
TEST_F(CardDetail, WhatIsMissingStopsAnUpgrade) {
    Play("upgradable Swordman 1 1; detail Swordman");
    game.TapAt(game.Place("InstantBuyBtn"));
    EXPECT_TRUE(IsInFront(DETAIL_INFO_DIALOG));
    // One coin less than the 5 that this upgrade costs.
    Player().set_coin(4);
    Play("back; wait 1; upgradable Swordman 1 2; detail Swordman; tap InstantBuyBtn");
    EXPECT_TRUE(IsInFront(CONFIRM_DIALOG));
    EXPECT_EQ(Swords().CardUpgradeLevel, 1);
}

// Follows one talent through purchase, cancelled reset, paid reset and second choice. The stats
// text serves as the witness: it must change with the talent and return exactly to its first
// wording after the reset.
TEST_F(CardDetail, ATalentIsChosenResetAndChosenAgainForFree) {
    Player().set_money(1000);
    Play("detail Swordman; tap AdvancedInfoBtn; wait 1");
    const std::string plain = game.TextOf("CardDetailDialog/Stats");
    Play(
        "tap TalentBtn; wait 1; tap Talent2Left; wait 0.3; tap BuyTalent; expect BuyTalent Active; tap TalentBoxClose");
    EXPECT_NE(game.TextOf("CardDetailDialog/Stats"), plain);
    const int coins = Player().coin();
    EXPECT_LT(coins, 100000);

    // Closing the confirmation must cost nothing; only the second round, which presses the buy
    // button, takes gems.
    Play("tap ResetTalents; wait 0.5; tap ConfirmBuyShopItemDialog/Close; wait 0.5");
    EXPECT_EQ(Player().money(), 1000);
    Play("tap ResetTalents; wait 0.5; tap Footer/Buy; wait 0.5");
    EXPECT_EQ(game.TextOf("CardDetailDialog/Stats"), plain);
    EXPECT_LT(Player().money(), 1000);
    // The detail dialog is closed and reopened first, so the free choice has to come from stored
    // data and not from what the panel remembers. The other side is taken this time, hence index 2
    // with unchanged coins.
    Play("back; wait 1; detail Swordman; wait 1; tap TalentBtn; wait 1; tap Talent2Right; wait 0.3; tap BuyTalent");
    EXPECT_EQ(Swords().TalentBranchSelectedIndices, (TalentBranchIndices{0, 2, 0}));
    EXPECT_EQ(Player().coin(), coins);
}

// The two skins are tapped with no wait between them, so the second change arrives while the first
// may still be running. The stored skin and the one on the previewed unit must agree on the last
// tap.
TEST_F(CardDetail, TheLastSkinTouchedIsWornAndShown) {
    Play("upgradable Dragon 1 0; skins Dragon; detail Dragon; wait 1; tap GoldenSkinBtn; tap UltimateSkinBtn; wait 2");
    EXPECT_EQ(PlayerData::Instance->GetSoldierSkinType(SOLDIER_RACE::Undead, SOLDIER_CLASS::Dragon),
              SOLDIER_SKIN_TYPE::Ultimate);
    const auto host = Dialog(DETAIL_INFO_DIALOG).GetInChildren<ClipReviewController>();
    EXPECT_EQ(host->Clip_GC->Units().front().SkeGraphic->Look(), "blue+ultimate");
}

// The lock is checked in mid-flight after 0.25 seconds, up and to the right of its place. At the
// end it must be invisible but back at its old position and angle, ready to be shown again without
// another reset.
TEST_F(CardDetail, TheLockFliesOffAndComesBackUnseen) {
    Play("detail Dragon; wait 1");
    const Ref<CardAvatar> avatar = Dialog(DETAIL_INFO_DIALOG).GetInChildren<CardAvatar>();
    const Ref<Image> lock = avatar->object().Find("LockImg")->Get<Image>();
    const Vec3 home = lock->transform().LocalPosition();
    EXPECT_EQ(lock->Alpha(), 1);
    avatar->HideLockedCharacterContent(true);
    game.Wait(0.25f);
    EXPECT_GT(lock->transform().LocalPosition().x, home.x + 50);
    EXPECT_GT(lock->transform().LocalPosition().y, home.y + 50);
    game.Wait(0.5f);
    EXPECT_EQ(lock->Alpha(), 0);
    EXPECT_EQ(lock->transform().LocalPosition(), home);
    EXPECT_EQ(lock->transform().LocalAngle(), 0);
    EXPECT_EQ(avatar->object().Find("Portrait")->transform.LocalScale().x, 1);
}

// Skins, previewed unit and description are hidden and shown together, and hidden skins must not
// take taps either.
TEST_F(CardDetail, ThePreviewIsPutAwayWithItsSkinsAndItsText) {
    Play("detail Swordman; wait 1.5");
    const auto dialog = Dialog(DETAIL_INFO_DIALOG).Get<CharacterDetailDialogController>();
    const Ref<Group> skins = dialog->object().Find("Skins")->Get<Group>();
    const Ref<Label> text = dialog->object().Find("Description/DetailInfoTxt")->Get<Label>();
    const Ref<ClipSpineReviewController> clip = dialog->GetInChildren<ClipReviewController>()->Clip_GC;
    int told = 0;
    // Both ways are run on the same dialog, so the second round also proves that the first left
    // everything usable.
    for (const bool isAnim : {true, false}) {
        dialog->HideReviewGroup(isAnim, [&] { ++told; });
        // Without animation there is no wait at all: everything must be hidden by the time the
        // call returns.
        game.Wait(isAnim ? 0.6f : 0);
        EXPECT_EQ(skins->alpha, 0);
        EXPECT_FALSE(skins->interactable);
        EXPECT_EQ(clip->Units().front().fade->alpha, 0);
        EXPECT_EQ(text->Alpha(), 0);
        dialog->ShowReviewGroup(isAnim, [&] { ++told; });
        game.Wait(0.7f);
        EXPECT_TRUE(skins->interactable);
        EXPECT_EQ(clip->Units().front().fade->alpha, 1);
        EXPECT_EQ(text->Alpha(), 1);
    }
    // Two rounds of hiding and showing, with each callback run exactly once, animated or not.
    EXPECT_EQ(told, 4);
}

// Opens a second card while the dialog of the first, with its talent panel open, is at different
// points of closing. Leftovers of the closing animation would show as a second clip, a shifted or
// scaled dialog, or a talent panel that is still there.
TEST_F(CardDetail, OpeningAndClosingAtAnyPaceEndsWithTheRightCardInItsPlace) {
    // Frames between the start of closing and the next opening; 0 reopens without a single step in
    // between.
    for (const int frames : {0, 3, 10, 13, 25}) {
        Play("detail Swordman; tap TalentBtn");
        DialogController::Instance->HideDialog({}, true);
        game.Step(frames);
        Play("detail CannonBall; wait 1.5; expect CardDetailDialog CANNONBALL");
        const IDialogGUIPanel& dialog = Dialog(DETAIL_INFO_DIALOG);
        const auto host = dialog.GetInChildren<ClipReviewController>();
        ASSERT_EQ(host->object().ChildCount(), 1u) << frames;
        EXPECT_EQ(host->Clip_GC->SoldierClass, SOLDIER_CLASS::CannonBall);
        EXPECT_EQ(dialog.transform().LocalPosition().x, 0);
        EXPECT_EQ(dialog.transform().LocalScale().x, 1);
        EXPECT_FALSE(game.Find("TalentPanel"));
        Play("back; wait 1");
    }
}

// Builds these panels by hand and runs them in one sequence. The talent stones carry over from
// part to part: 50 at first, 20 after the purchase, and still 20 at the end.
TEST_F(CardDetail, ThePanelsThatNoScreenOpensWorkFromTheirTemplates) {
    DialogController& dialogs = *DialogController::Instance;
    const auto make = [&](const char* name) { return Instantiate(Template::Find(name), &dialogs.object()); };
    const auto show = [&](const Ref<Object>& dialog, const std::any& contents) {
        const auto panel = dialog->Get<IDialogGUIPanel>();
        dialogs.Dialogs.insert(dialogs.Dialogs.begin(), panel);  // found before any other of its id
        dialogs.DisplayDiaLogByID(panel->DialogID, true, contents);
        game.Wait(1);
    };

    // A tree is bought for its price, and cannot be tapped once it is selected.
    Player().set_talentstone(50);
    Play("detail Swordman; tap TalentBtn; wait 1");
    const auto branch = make("TalentBranchButton")->Get<TalentBranchGUIButton>();
    branch->Initialize(*game.Find("TalentPanel")->Get<TalentDetailGUIController>());
    // The price in talent stones: 50 less 30 leaves the 20 expected below, and a locked button can
    // still be bought.
    branch->AssignData(30);
    branch->SetState(TALENT_BRANCH_BUTTON_STATE::LOCKED);
    Play("expect TalentBranchButton 30; tap TalentBranchButton");
    EXPECT_EQ(Player().talentstone(), 20);
    EXPECT_EQ(Swords().TalentBranchSelectedIndices, (TalentBranchIndices{0, 1, 1}));
    branch->SetState(TALENT_BRANCH_BUTTON_STATE::SELECTED);
    EXPECT_TRUE(game.Find("TalentBranchButton/Tick"));
    EXPECT_FALSE(game.Find("TreePrice"));
    // At a price of 5 the 20 stones would be enough, so if nothing is taken it is because the
    // button is selected.
    branch->AssignData(5);
    game.TapAt(game.Place("TalentBranchButton"));
    game.Wait(1);  // until the button has sprung back
    EXPECT_EQ(Player().talentstone(), 20);

    // A minion's note comes to rest on the button's upper edge, and leaves upwards.
    const auto note = make("SummonDetailInfo")->Get<SummonDetailInfo>();
    const UiRect& button = *branch->C_RectTransform;
    const UnitLevels levels = LevelsOf(Swords());
    note->Show(levels, button);
    game.Wait(0.6f);
    game.ExpectText("SummonDetailInfo/Health", StatTexts::Money(levels[2].Hp));
    game.ExpectText("SummonDetailInfo/Damage", StatTexts::Money(levels[0].MaxDamage));
    // Distance from the note's lower edge to the button's upper edge, 0 when the note rests on the
    // button and growing as it rises.
    const auto gap = [&] { return note->C_RectTransform->WorldCorners()[0].y - button.WorldCorners()[1].y; };
    EXPECT_NEAR(gap(), 0, 1);
    note->Hide();
    game.Wait(0.5f);
    EXPECT_NEAR(gap(), 100, 1);
    EXPECT_FALSE(game.Find("SummonDetailInfo"));

    // Too few stones lead to the shop.
    branch->AssignData(21);
    // 21 is one stone more than the player has, the smallest price that must fail.
    branch->SetState(TALENT_BRANCH_BUTTON_STATE::NORMAL);
    Play("tap TalentBranchButton; wait 1");
    EXPECT_EQ(Player().talentstone(), 20);
    EXPECT_TRUE(MenuGUI().CheckActiveTab(TAB_GUI::SHOP));
    const Sprite* picture = branch->object().Find("Tree")->Get<Image>()->GetSprite();
    branch->object().SetActive(false);

    // Only "buy" buys; both answers close the question.
    int bought = 0;
    const Ref<Object> question = make("ConfirmUnlockTalentTreeDialog");
    // The same dialog object is shown twice and the counter is not reset, so cancelling has to
    // come first: it must leave 0, and buying then makes it 1.
    for (const auto& [answer, expected] : {std::pair{"CancelTree", 0}, {"BuyTree", 1}}) {
        show(question, TalentTree{picture, 12000, [&] { ++bought; }});
        game.ExpectText("BuyTree", "12000");
        game.Tap(answer);
        game.Wait(1);
        EXPECT_EQ(bought, expected);
        EXPECT_FALSE(dialogs.IsDialogActive());
    }

    // The news of free cards leads to the cards.
    show(make("RotationUnitDialog"), {});
    // The shop tab is still the active one from the step above, so finding the cards tab
    // afterwards proves that the button switched.
    Play("tap RotationOk; wait 1");
    EXPECT_FALSE(dialogs.IsDialogActive());
    EXPECT_TRUE(MenuGUI().CheckActiveTab(TAB_GUI::CARDS));
}

}  // namespace
