/*
 * Leads the game back to the start-battle page, one small step at a time. GoHome looks at the
 * game, lets TakeAStepHome make at most one move, waits a moment and looks again, since one tap
 * may bring up something new. It ends when home has been at rest long enough, or throws when the
 * time is up.
 */
#include "WayHome.h"

#include "Pupil.h"
#include "dialogs/DialogController.h"
#include "engine/scene/Scenes.h"
#include "foundation/StoredSettings.h"
#include "menu/rules/Payout.h"

// The first that a finger reaches is taken.
constexpr const char* WAYS_HOME[] = {
    "NativeDialog/Yes",
    "ServerMessageOk",
    "RetryButton",
    "KeepLocal",
    "CaptchaCancel",
    "PopUpOk",
    "SkipOffer",
    "ClaimDay",
    "LeaveCalendar",
    "ConfirmNo",
    "CancelSearchBtn",
    "ClaimRewardDialog/OpenChest",
    "SkipBtn",
    "Leave/Yes",
    "LeaveReplay",
    "CloseReplay",
    "CloseStatistics",
    "GiveUp",
    "HideStatistics",
    "Continue",
    "TalentBoxClose",
    "CloseBtn",
    "CloseArenaInfo",
    "CloseQuests",
    "Close",
    "DialogDim",
    "DayTipMask",
    "Hud/Pause",
};

static bool IsAtHome(const Driver& game) {
    return DialogController::Instance && !DialogController::Instance->IsDialogActive() && game.CanTap("FightBtn") &&
           game.CanTap("TabCard");
}

// The order of WAYS_HOME matters, as the first way that can be tapped wins: "Hud/Pause" is last,
// so a battle is paused only when nothing else is open. Lessons come next, and the tab only if
// there is no FightBtn at all.
static void TakeAStepHome(Driver& game) {
    for (const char* way : WAYS_HOME)
        if (game.CanTap(way)) return game.Tap(way);
    if (const std::string task = Pupil::Task(game); !task.empty() && task != "dialog") return Pupil::Do(game, task);
    if (!game.Find("FightBtn") && game.CanTap("TabBattle")) game.Tap("TabBattle");
}

void GoHome(Driver& game) {
    constexpr float GLANCE = 0.4f, REST = 2;
    float rested = 0;
    for (float spent = 0; spent < STUCK_SECONDS; spent += GLANCE, game.Wait(GLANCE)) {
        if (Scenes::Current() == SCENE_NAME::TUT_GAMEPLAY && !game.Find("SplashScreen")) {
            if (game.CanTap("NativeDialog/No")) game.Tap("NativeDialog/No");
            return Pupil::Do(game, Pupil::WaitForTask(game));
        }
        if (!IsAtHome(game)) {
            rested = 0;
            TakeAStepHome(game);
        } else if (!Payout::IsPending() && (rested += GLANCE) >= REST) {
            return;
        }
    }
    throw Driver::Failure("no way home from " + Scenes::Current());
}
