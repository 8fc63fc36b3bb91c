// Whoever presses two things in every frame, on the way into a battle and back, through outages, bans, presents and
// new levels, never meets a question or a notice over a search, a loading screen or a battle, and sees all that he was
// given. EAGER_ROUNDS=2000 tries for longer, EAGER_SEED=2 differently.
#include <gtest/gtest.h>

#include "Script.h"
#include "Sight.h"
#include "app/loading/LoadingController.h"
#include "battle/client/GameManagerController.h"
#include "cards/detail/LevelUpgradeNewDialog.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "dialogs/Popup.h"
#include "dialogs/system/LostConnectionDialog.h"
#include "dialogs/system/ServerMsgDialog.h"
#include "engine/core/Device.h"
#include "engine/core/Input.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "foundation/NativeDialog.h"
#include "foundation/TimeService.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "online/ServerNotices.h"
#include "profile/ChangeProfile.h"
#include "shop/rules/IAPManagerController.h"

namespace {
using Gate = DialogQueueManagerController;
using enum Gate::Moment;
using enum DIALOG_MENU_GUI;

// The variable's value as a number, or otherwise when it is not set. Text that is no number counts
// as 0.
int Asked(const char* variable, int otherwise) {
    const char* const value = std::getenv(variable);
    return value ? std::atoi(value) : otherwise;
}

// Takes the place of the device's network while the fixture lives: it registers itself on
// construction and leaves null behind. There is no network while outage is above 0, so one counter
// both starts and ends an outage.
struct Network : Device::Backend {
    Network() { Device::Set(this); }
    ~Network() override { Device::Set(nullptr); }
    bool HasNetwork() override { return outage <= 0; }
    int outage = 0;  // frames that are left of it
};

struct EagerPlayer : testing::Test {
    EagerPlayer() {
        Script::Run(game, "menu; collect 20; fill_deck; wait 2");
        game.options.skipsCalendar = false;
        levelSeen = Player().level();
    }
    static userdata::SavedPlayerData& Player() { return ChangeProfile(); }

    // ---- what is done to him ----

    void LetSomethingHappen() {
        // Taken before the event, since some events make sense only in the menu. Those break off
        // before they write to the story, which thus holds what was really tried.
        const Gate::Moment now = Gate::Now();
        // The upper bound is left out, as the index in PressTwoThings needs it to be: 0 to 6 come
        // up, and 6 is the day that passes.
        switch (chance.Int(0, 7)) {
            case 0:
                story += "outage ";
                network.outage = chance.Int(1, 900);
                break;
            case 1:
                story += "ban ";
                // The notice, the profile and the hour until he is free are set together. banned
                // counts frames, 1 to 299, after which PassTime takes back the notice's flag
                // alone.
                ServerNotices::Instance->IsBanned = true;
                Player().set_isbanned(true);
                Player().set_timefreefromban(TimeService::GetCurrentTimeStampUTC() + 3600);
                banned = chance.Int(1, 300);
                break;
            case 2:
                story += "gift ";
                PlayerData::Instance->AddNews(userdata::News::GIFT);
                gifts = true;
                break;
            case 3: {  // as when the reveal of a card's upgrade has ended
                if (now != Menu || Player().level() >= 10) break;
                story += "level ";
                const int level = Player().level();
                PlayerData::Instance->IncreasePlayerXP(Player().design_data().nextlevelexppoint());
                MenuGUI().ProcessGainXP(true, level, 0, 4, 4, true);
                PlayerData::Instance->AddNews(userdata::News::LEVEL_UP).set_level(level + 1);
                break;
            }
            case 4: {
                if (now != Menu || IAPManagerController::Instance->Store->IsAsking()) break;
                story += "pack ";
                // Set before the purchase, so that the store has its delay when it is asked.
                // BuyProduct may end without a question, and then there is nothing to pay.
                IAPManagerController::Instance->Store->trouble.delay = chance.Real(0, 8);
                IAPManagerController::Instance->BuyProduct("cf_promo_exp_1");
                if (!IAPManagerController::Instance->Store->IsAsking()) break;
                IAPManagerController::Instance->Store->Pay();
                break;
            }
            case 5:
                if (now != Menu) break;
                story += "spoils ";
                Script::Run(game, "spoils 90 30 2");
                break;
            default: story += "day "; game.MoveCalendar(86400);
        }
    }

    void PassTime() {
        // Runs once for each frame that the game survives. outage stops at 0. banned is counted
        // down only while above 0, so the flag drops in the frame in which it gets there, and 0
        // means that no ban is running.
        network.outage = std::max(0, network.outage - 1);
        if (banned > 0 && --banned == 0) ServerNotices::Instance->IsBanned = false;
    }

    // ---- what he does ----

    void Look() {
        // Two fixed places keep the list from being empty, which the random index relies on.
        // FightBtn is named three times to be hit more often. The list is renewed only now and
        // then, so a press may land where something was a moment ago.
        places = {{960, 540}, {1700, 100}};
        for (const char* name : {"FightBtn", "FightBtn", "FightBtn", "TrainingBtn", "CancelSearchBtn"})
            for (const Ref<Object>& object : Sight::Named(name)) places.push_back(Sight::Middle(*object));
        for (const Ref<Object>& object : Sight::Touchable()) places.push_back(*Sight::Reach(*object));
    }

    // Each press lasts a frame, and two are under way in each.
    void PressTwoThings() {
        // The fingers of the last frame are lifted first, at the place where they went down, since
        // a finger must be up before it can press anew. The back key may fall between.
        for (const int finger : {0, 1}) {
            if (isDown[finger]) Input::FingerUp(finger, at[finger]);
            isDown[finger] = false;
        }
        if (chance.Int(0, 12) == 0) Input::PressBack();
        for (const int finger : {0, 1}) {
            if (chance.Int(0, 3) == 0) continue;
            at[finger] = places[size_t(chance.Int(0, int(places.size())))];
            Input::FingerDown(finger, at[finger]);
            isDown[finger] = true;
        }
    }

    void LetGo() {
        for (const int finger : {0, 1})
            if (std::exchange(isDown[finger], false)) Input::FingerUp(finger, at[finger]);
        Step();
    }

    // ---- what he sees ----

    void Step() {
        game.Step();
        if (!game.IsRunning()) return;
        PassTime();
        const Gate::Moment now = Gate::Now();
        if (now == Menu) {
            NoteNews();
        } else {
            EXPECT_FALSE(LostConnectionDialog::Instance->isOpenning());
            EXPECT_FALSE(ServerMsgDialog::Instance->IsShowing()) << "in moment " << int(now);
            const bool isSplash = bool(LoadingController::Instance->splash);  // he may write to support there
            // On the way from the menu into loading, the first frame has before == Menu and is let
            // off; the second is checked. In a battle neither is judged.
            if (now != Battle && before == now && !isSplash) {                // one frame to leave
                EXPECT_FALSE(NativeDialog::IsOpen());
                EXPECT_FALSE(Popup::Front());
            }
        }
        const Ref<DialogController> dialogs = DialogController::Instance;
        if (now == Search && dialogs->IsDialogActive()) EXPECT_TRUE(dialogs->CheckIDialogActive(SEARCH_BATTLE_DIALOG));
        before = now;
    }

    void NoteNews() {
        const DialogController& dialogs = *DialogController::Instance;
        if (dialogs.CheckIDialogActive(LEVEL_UP_DIALOG))
            levelSeen = dialogs.GetDialog<LevelUpgradeNewDialog>(LEVEL_UP_DIALOG)->LevelUp;
        const bool isChest = dialogs.CheckIDialogActive(CLAIM_REWARD_DIALOG);
        if (isChest && !std::exchange(wasChest, isChest)) ++chestsSeen;
        wasChest = isChest;
        if (ServerMsgDialog::Instance->IsShowing() &&
            ServerMsgDialog::Instance->dialogType == ServerMsgDialog::MSG_TYPE::GIFT_USER)
            gifts = false;
    }

    // He has answered yes, or a ban has ended the game.
    void ComeBack() {
        // Cleared before the restart, so that the new start has a network. The fingers are
        // forgotten, not lifted: they pressed in the game that has ended.
        network.outage = banned = 0;
        game.Restart();
        isDown = {};
    }

    // Out of any battle, and until everything that waits has been seen and closed.
    void GoHome() {
        if (!game.IsRunning()) ComeBack();
        network.outage = banned = 0;
        ServerNotices::Instance->IsBanned = false;
        // Quiet frames in a row. Whatever comes up sets it back to 0, so 400 of them show that
        // nothing more is waiting; a dialog that keeps returning uses up the 3000 tries and fails
        // below.
        int rested = 0;
        for (int tries = 0; tries < 3000 && rested < 400; ++tries) {
            if (!game.IsRunning()) ComeBack();
            Step();
            if (!game.IsRunning()) continue;
            if (GameManagerController::Instance && Gate::Now() == Battle && tries % 60 == 0)
                GameManagerController::Instance->Exit.BackToMainMenu(false);
            const bool isHome = Gate::IsFree() && !ServerMsgDialog::Instance->IsShowing() && !NativeDialog::IsOpen() &&
                                !Gate::Instance->HoldsPayout();
            rested = isHome ? rested + 1 : 0;
            // He acts in one frame of twenty, which gives a dialog time to open or close before
            // the next press.
            if (isHome || tries % 20 != 0) continue;
            if (game.CanTap("ServerMessageOk")) {
                game.TapAt(game.TouchPlace("ServerMessageOk"));  // at once: every frame is looked at here
                continue;
            }
            if (Gate::Now() == Loading && Popup::Front()) game.Back();  // the start waits while he writes to support
            if (Gate::Now() != Menu) continue;
            // The chest dialog is taken forward by taps in the middle, other dialogs are closed by
            // the back key; a system question above the chest goes first.
            if (DialogController::Instance->IsADialogBeingActive(CLAIM_REWARD_DIALOG) && !NativeDialog::IsOpen())
                game.TapAt({960, 540});
            else
                game.Back();
        }
        EXPECT_GE(rested, 400) << "no way home";
    }

    Driver game;
    // Declared after the game, so it registers once the game exists and is gone before the game is
    // torn down.
    Network network;
    Random chance{uint64_t(Asked("EAGER_SEED", 1))};
    std::string story;
    std::vector<Vec2> places;
    std::array<Vec2, 2> at;
    std::array<bool, 2> isDown{};
    Gate::Moment before = Menu;
    int banned = 0, levelSeen = 0, chestsSeen = 0;
    bool gifts = false, wasChest = false;
};

TEST_F(EagerPlayer, MeetsNothingOverASearchOrABattleAndLosesNoNews) {
    const int rounds = Asked("EAGER_ROUNDS", 12);
    for (int round = 0; round < rounds; ++round) {
        story.clear();
        Look();
        const int frames = chance.Int(30, 500);
        for (int frame = 0; frame < frames && game.IsRunning(); ++frame) {
            if (chance.Int(0, 100) == 0) LetSomethingHappen();
            if (chance.Int(0, 30) == 0) Look();
            PressTwoThings();
            Step();
        }
        if (game.IsRunning()) LetGo();
        GoHome();
        // Compared only once he is home: news that came during a search or a battle waits for the
        // menu, so an earlier look could find it missing.
        EXPECT_EQ(levelSeen, Player().level());
        EXPECT_FALSE(gifts);
        // Failures inside Step gather until here, then the first bad round ends the test and tells
        // its events. The game and the profile carry over between rounds, so the cause may lie in
        // an earlier one.
        ASSERT_FALSE(HasFailure()) << "round " << round << ": " << story;
    }
}

}  // namespace
