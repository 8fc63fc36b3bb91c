/*
 * Drives the menu's stack of dialogs through showing, hiding and fading, with a Driver that lets
 * game time pass and taps the screen. Showing a dialog hides the one beneath it, and hiding the
 * front one brings that back. Fades take time, so the tests either wait for their end or step in
 * halfway on purpose. The callbacks of hiding are counted or put in order to see when each is
 * made. The last test does the same for a pop-up, which is destroyed after its answer.
 */
#include <gtest/gtest.h>

#include "Driver.h"
#include "battle/hud/PopUpDialogController.h"
#include "dialogs/DialogController.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"

namespace {
using enum DIALOG_MENU_GUI;

// The menu's layer with three plain dialogs in the place of its own.
struct DialogStack : testing::Test {
    DialogStack() {
        game.StartIn("");
        root = Object::Create("Root");
        root->Add<Canvas>();
        layer = Instantiate(Template::Find("DialogLayer"), root)->Get<DialogController>();
        // The exchange empties the list first, so the layer isn't left with references to the
        // destroyed dialogs.
        for (const Ref<IDialogGUIPanel>& own : std::exchange(layer->Dialogs, {})) own->object().Destroy();
        for (const DIALOG_MENU_GUI id : {RANK_UP, ARENA_INFO, RATING_DIALOG}) {
            const Ref<Object> panel = Object::Create(NameOf(id), &layer->object());
            // Gives the bare panel something to be hit by the pointer, which IsUsable relies on.
            panel->Add<Image>();
            layer->Dialogs.push_back(panel->Add<IDialogGUIPanel>());
            layer->Dialogs.back()->DialogID = id;
        }
        // Comes last because Initialize goes through Dialogs and their ids, which must be complete
        // by then.
        layer->Initialize();
    }
    void Show(DIALOG_MENU_GUI id) {
        layer->DisplayDiaLogByID(id, true);
        // Long enough for the fade to end, so tests that need a half-faded dialog call the layer
        // directly.
        game.Wait(0.5f);
    }
    bool IsUsable(DIALOG_MENU_GUI id) const {
        const Ref<IDialogGUIPanel> panel = layer->GetDialogByID(id);
        // All three are needed: a covered dialog can be fully opaque, and one that is fading can
        // still be on top.
        return Pointer::TopAt({960, 540}) == &panel->object() && panel->CanvasGroupComponent->alpha == 1 &&
               panel->CanvasGroupComponent->interactable;
    }

    Driver game;
    Ref<Object> root;
    Ref<DialogController> layer;
};

TEST_F(DialogStack, TheOneBeneathGoesAndComesBack) {
    Show(RANK_UP);
    Show(ARENA_INFO);
    EXPECT_TRUE(IsUsable(ARENA_INFO));
    EXPECT_EQ(layer->GetDialogByID(RANK_UP)->CanvasGroupComponent->alpha, 0);
    // A tap in the corner, outside the dialog, hides the one in front.
    game.TapAt({50, 50});
    game.Wait(0.5f);
    EXPECT_TRUE(IsUsable(RANK_UP));
    game.TapAt({50, 50});
    game.Wait(0.5f);
    EXPECT_FALSE(layer->IsActive);
    // With the last dialog gone, nothing of the layer may be left to catch taps meant for the
    // menu.
    EXPECT_FALSE(Pointer::TopAt({960, 540}));
}

TEST_F(DialogStack, WhatFillsTheScreenFadesOverTheOneBeneathIt) {
    const Ref<IDialogGUIPanel> full = layer->GetDialogByID(RATING_DIALOG);
    full->fillsScreen = true;
    // The first round shows the full dialog again in the middle of its fade, the second lets the
    // fade run to its end. All three are still active when the second begins, so it shows none
    // anew.
    for (const bool isShownAgain : {true, false}) {
        for (const DIALOG_MENU_GUI id : {RANK_UP, ARENA_INFO, RATING_DIALOG})
            if (!layer->IsADialogBeingActive(id)) Show(id);
        layer->HideDialog({}, true);
        for (; full->IsActive; game.Step()) {
            // What lies directly beneath is opaque from the first frame, since it shows through
            // the fading dialog. The one below that stays hidden.
            EXPECT_EQ(layer->GetDialogByID(ARENA_INFO)->CanvasGroupComponent->alpha, 1);
            EXPECT_EQ(layer->GetDialogByID(RANK_UP)->CanvasGroupComponent->alpha, 0);
            EXPECT_FALSE(IsUsable(ARENA_INFO)) << "it is still covered";
            if (isShownAgain) break;
        }
        if (isShownAgain) Show(RATING_DIALOG);
        EXPECT_TRUE(IsUsable(isShownAgain ? RATING_DIALOG : ARENA_INFO));
    }
}

TEST_F(DialogStack, HidingAllLetsOnlyTheFrontFadeAndCallsBackOnce) {
    for (const DIALOG_MENU_GUI id : {RANK_UP, ARENA_INFO, RATING_DIALOG}) Show(id);
    int calls = 0;
    layer->HideAllDialog([&] { ++calls; }, true);
    // The covered dialogs go at once because nobody would see them fade. Only the front one is
    // still active, and the callback waits for it.
    EXPECT_FALSE(layer->IsADialogBeingActive(RANK_UP) || layer->IsADialogBeingActive(ARENA_INFO));
    EXPECT_TRUE(layer->IsADialogBeingActive(RATING_DIALOG));
    EXPECT_EQ(calls, 0);
    game.Wait(0.5f);
    // Nothing is left to hide by now. The two calls together must lead to a single callback.
    layer->HideAllDialog([&] { ++calls; }, true);
    EXPECT_EQ(calls, 1);
    // Shows that the stack still works after everything was hidden.
    Show(RATING_DIALOG);
    Show(RANK_UP);
    EXPECT_TRUE(IsUsable(RANK_UP));
}

TEST_F(DialogStack, OverlappingHidesEachEndOnceAndSpareWhatIsShownAgain) {
    Show(RANK_UP);
    Show(ARENA_INFO);
    std::string ends;
    layer->HideDialog([&] { ends += "a"; }, true);
    game.Wait(0.1f);
    // The first dialog is still fading when the one beneath it is hidden too, so two hides
    // overlap.
    layer->HideDialog([&] { ends += "b"; }, true);
    game.Wait(0.1f);
    // Showing RANK_UP again cuts its own hide short. That hide's callback is made then, ahead of
    // the one for ARENA_INFO, whose fade began earlier but is still running: hence "ba".
    Show(RANK_UP);
    EXPECT_EQ(ends, "ba");
    EXPECT_TRUE(IsUsable(RANK_UP));
    EXPECT_FALSE(layer->IsADialogBeingActive(ARENA_INFO));
}

TEST_F(DialogStack, SaysWhatIsWrongWithADialogThatCannotBeShown) {
    std::vector<std::string> errors;
    const Log::SinkGuard log([&](LogLevel level, std::string_view line) {
        if (level == LogLevel::Error) errors.emplace_back(line);
    });
    // The layer was built without this dialog, so the request ends in an error and nothing is
    // shown.
    layer->DisplayDiaLogByID(CHEAT_DIALOG, true);
    const Ref<Object> copy = Object::Create("Copy", &layer->object());
    layer->Dialogs.push_back(copy->Add<IDialogGUIPanel>());
    layer->Dialogs.back()->DialogID = RANK_UP;
    // Run again so that it meets the added copy, whose id is already taken by the dialog named
    // RANK_UP.
    layer->Initialize();
    EXPECT_EQ(errors, (std::vector<std::string>{"no line of DialogLayer.yaml has the dialog CHEAT_DIALOG",
                                                "Copy can't be shown: RANK_UP has its DialogID RANK_UP"}));
}

TEST_F(DialogStack, PopUpAnswersOnceAndIsGone) {
    const Ref<PopUpDialogController> popUp =
        Instantiate(Template::Find("PopUpDialog"), root)->Get<PopUpDialogController>();
    int answers = 0;
    popUp->Initialize("Rowena has left", [&] { ++answers; });
    popUp->PrepareDialog();
    popUp->ShowDialog(true, {});
    game.WaitFor("PopUpOk");
    // The pop-up shows its text in capitals, whatever the case it was given in.
    game.ExpectText("PopUpDialog", "ROWENA HAS LEFT");
    game.Tap("PopUpOk");
    // A second press while the pop-up is still closing; it must not answer again.
    popUp->OnBtnOkPress();
    game.Wait(0.5f);
    EXPECT_EQ(answers, 1);
    // The reference turns false once its object is destroyed, so holding it doesn't keep the
    // pop-up alive.
    EXPECT_FALSE(popUp);
}
}  // namespace
