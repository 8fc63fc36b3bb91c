/*
 * Holds the interface that the lessons share: a headline, short rising notices, a dim background
 * that asks for a touch, the tips and the two dialogs. Lessons reach the tips and dialogs directly
 * and use the methods here for the rest. A touch on the background is passed on only once the
 * dimming is complete.
 */
#include "tutorial/battle/TutorialGameplayGUIController.h"

#include "engine/draw/Group.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "foundation/EventSystemService.h"
#include "tutorial/battle/TutorialDialogs.h"
#include "tutorial/battle/TutorialTip.h"

REGISTER_COMPONENT(TutorialGameplayGUIController);

void TutorialGameplayGUIController::Describe(Fields& f) {
    f("ParentPnl", ParentPnl, Needed);
    f("dim", dim_, Needed);
    f("headline", headline_, Needed);
    f("TutorialText", TutorialText, Needed);
    f("TutorialNotifly", TutorialNotifly, Needed);
    f("StaminaDlg_GC", StaminaDlg_GC, Needed);
    f("UpgradeDlg_GC", UpgradeDlg_GC, Needed);
    f("TutorialGiantTipPnl", TutorialGiantTipPnl, Needed);
    f("TutorialNextCardTipPnl", TutorialNextCardTipPnl, Needed);
    f("TutorialSoulTipPnl", TutorialSoulTipPnl, Needed);
    f("TutorialTitanCardTipPnl", TutorialTitanCardTipPnl, Needed);
    f("TutorialTitanDeployTipPnl", TutorialTitanDeployTipPnl, Needed);
    f.Operation("OnTouchOnTutorialBGPnl", [this] { OnTouchOnTutorialBGPnl(); });
}

void TutorialGameplayGUIController::SetParentPnlActive(bool isActive) {
    ParentPnl->SetActive(isActive);
    // Sent inverted: while the panel is up, listeners are told that cards can't be touched.
    EventSystemService::Instance->DispatchAll(TUT_CAN_TOUCH_CARDS, !isActive);
}

void TutorialGameplayGUIController::ShowText(std::string_view text) {
    constexpr float POP_SECONDS = 0.25f;
    TutorialText->SetText(text);
    headline_->SetActive(true);
    // Starts at 0.6 of the size rather than at 0, so the text can be read from the first moment.
    Tween::Scale(headline_, 1, POP_SECONDS).From(0.6f).Ease(Ease::OutBack);
}

void TutorialGameplayGUIController::HideText() {
    headline_->SetActive(false);
}

void TutorialGameplayGUIController::ShowJumpText(std::string_view content, float duration,
                                                 std::function<void()> callback) {
    constexpr float RISE = 150, STAYS = 0.25f;
    // Each call makes its own copy, so notices may overlap without disturbing one another.
    const Ref<Object> notice = Instantiate(TutorialNotifly, &object());
    notice->Find("Text")->Get<Label>()->SetText(content);
    notice->Get<Group>()->FadeTo(1, duration).From(0).Ease(Ease::Linear);
    notice->transform.SetLocalPosition({0, -RISE, 0});
    Tween::LocalMoveY(notice, 0, duration).Ease(Ease::Linear);
    // With a duration of 1 s the notice rises and fades in for 1 s, rests for 0.25 s and is gone
    // at 1.25 s. It is destroyed before the callback runs, so the callback may show another; an
    // empty callback is allowed.
    object().After(duration + STAYS, [notice, callback = std::move(callback)] {
        notice->Destroy();
        if (callback) callback();
    });
}

void TutorialGameplayGUIController::AskForTouch(bool isAsking) {
    constexpr float FADE_SECONDS = 1;  // a tip needs so long to be seen
    dim_->object().SetActive(isAsking);
    // Restarts at 0 on every request, so each new tip gets its full second before a touch can end
    // it.
    if (isAsking) dim_->FadeTo(1, FADE_SECONDS).From(0);
}

// A tap that was meant for the fight ends no tip.
void TutorialGameplayGUIController::OnTouchOnTutorialBGPnl() {
    // The fade's end value is exactly 1, so the comparison holds only once it has finished: a tap
    // after 0.5 s is ignored.
    if (dim_->alpha == 1) BackgroundTouched();
}

void TutorialGameplayGUIController::Clear() {
    HideText();
    AskForTouch(false);
    for (const Ref<TutorialTip>& tip : object().GetAllInChildren<TutorialTip>()) tip->Hide();
    // The dialogs are switched off directly instead of through Hide, so they vanish without the
    // closing animation, and no step is ended.
    StaminaDlg_GC->object().SetActive(false);
    UpgradeDlg_GC->object().SetActive(false);
}
