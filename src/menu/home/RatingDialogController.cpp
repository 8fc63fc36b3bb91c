/*
 * A touch on a star stores the score and then parts the ways: low scores swap the stars for a
 * feedback form, higher ones open the store page. The store, the form and the yes button all end
 * in Leave(), which blocks further touches, shows a goodbye and closes the dialog. As the dialog
 * is reused, PrepareShowDialog() undoes what an earlier showing left behind, including fades cut
 * off halfway.
 */
#include "menu/home/RatingDialogController.h"

#include "app/audio/AudioController.h"
#include "dialogs/DialogController.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "foundation/NativeService.h"
#include "foundation/Panels.h"
#include "menu/rules/MenuEntry.h"
#include "online/link/Link.h"
#include "profile/Player.h"

REGISTER_COMPONENT(RatingDialogController);

constexpr float PULSE_SECONDS = 0.125f, CHANGE_SECONDS = 0.2f, GOODBYE_SECONDS = 0.3f;

static std::string Trimmed(const std::string& text) {
    constexpr const char* BLANKS = " \t\r\n";
    // For " ok " the first is 1 and the last is 2, so two characters are kept. Text made of blanks
    // alone has no first and gives an empty string.
    const size_t first = text.find_first_not_of(BLANKS);
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(BLANKS) + 1 - first);
}

void RatingDialogController::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("ContentRatingCG", ContentRatingCG, Needed);
    f("ratingTrf", ratingTrf, Needed);
    f("feedbackTrf", feedbackTrf_, Needed);
    f("feedbackTxt", feedbackTxt_, Needed);
    f("GoodbyeTxt", GoodbyeTxt, Needed);
    f("Stars", Stars, Needed);
    f("startChosen", startChosen, Needed);
    f("starDisable", starDisable, Needed);
    f.Operation("OnLateBtnTouch", [this] { DialogController::Instance->Dismiss(*this); });
    f.Operation("OnYesBtnnTouch", [this] { OnYesBtnnTouch(); });
    f.Operation("OnBtnSubmitFeedback", [this] { OnBtnSubmitFeedback(); });
}

void RatingDialogController::Created() {
    IDialogGUIPanel::Created();
    for (size_t i = 0; i < Stars.size(); ++i) Stars[i]->Get<Button>()->clicked.Add([this, i] { OnStarTouch(int(i)); });
}

void RatingDialogController::PrepareShowDialog() {
    // Otherwise a swap cut off by closing could still bring up the feedback form in the new
    // showing.
    change_.Drop();
    Tween::DropAll(transform());
    transform().SetLocalScale({1, 1, 1});
    for (const Ref<Group>& part : {ContentRatingCG, ratingTrf, GoodbyeTxt}) {
        Tween::DropAll(*part);
        // The goodbye lies hidden until SayGoodbye() fades it in; the other parts start fully
        // visible.
        part->alpha = part == GoodbyeTxt ? 0 : 1;
    }
    SetTouchable(*ContentRatingCG, true);
    ratingTrf->object().SetActive(true);
    feedbackTrf_->object().SetActive(false);
    feedbackTxt_->SetText("");
    for (const Ref<Image>& star : Stars) star->SetSprite(starDisable);
}

void RatingDialogController::ShowDialog(const Callback&, bool) {
    Tween::Scale(&object(), 1, 0.15f).From(0.3f).Delay(0.05f).Ease(Ease::OutBack);
}

void RatingDialogController::HideDialog(const Callback& callback, bool isAnim) {
    // Without this, a dialog closed early would later reach the end of SayGoodbye() and ask for
    // another closing.
    goodbye_.Stop();
    IDialogGUIPanel::HideDialog(callback, isAnim);
    Tween::DropAll(transform());
    Tween::Scale(&object(), 0, 0.1f).Ease(Ease::InQuart);
}

void RatingDialogController::OnStarTouch(int index) {
    AudioController::Instance->PlayGainStarSound();
    RatingStarScore_ = index + 1;
    AnimStarsHighlight(index);
    // Noted before the branch, so the rating counts even if the player closes the feedback form
    // without sending it.
    MenuEntry::NoteRating();
    if (RatingStarScore_ <= LIMIT_MIN_SCORE) return ShowPanelRating();
    NativeService::OpenStoreLink();
    Leave();
}

// From the touched star back to the first.
void RatingDialogController::AnimStarsHighlight(int index) {
    for (int i = 0; i < int(Stars.size()); ++i) {
        Image& star = *Stars[size_t(i)];
        star.SetSprite(i <= index ? startChosen : starDisable);
        if (i > index) continue;
        Tween::DropAll(star.transform());
        // A pulse dropped midway leaves the star enlarged, so each new one starts from normal
        // size.
        star.transform().SetLocalScale({1, 1, 1});
        Tween::Scale(&star.object(), 1.35f, PULSE_SECONDS)
            .Ease(Ease::Linear)
            .Loops(2, Loop::BackAndForth)
            .Delay(PULSE_SECONDS * float(index - i));
    }
}

void RatingDialogController::ShowPanelRating() {
    // Another touch during the fade still changes the score and the stars, but must not start a
    // second swap.
    if (change_.IsRunning()) return;
    change_ = ratingTrf->FadeTo(0, CHANGE_SECONDS).Ease(Ease::Linear).Then([this] {
        ratingTrf->object().SetActive(false);
        feedbackTrf_->object().SetActive(true);
        feedbackTrf_->FadeTo(1, CHANGE_SECONDS).From(0).Ease(Ease::Linear);
    });
}

void RatingDialogController::OnYesBtnnTouch() {
    AudioController::Instance->PlayButtonSound();
    MenuEntry::NoteRating();
    if (RatingStarScore_ >= LIMIT_BEST_SCORE) NativeService::OpenStoreLink();
    Leave();
}

void RatingDialogController::OnBtnSubmitFeedback() {
    AudioController::Instance->PlayButtonSound();
    Send(RatingStarScore_);
    Leave();
}

void RatingDialogController::Send(int rating) const {
    const std::string BASE_URL = NativeService::AddressOf(OutsideLink::Feedback);
    // Without an address or a link the feedback is only logged as unsent; the caller says goodbye
    // all the same.
    if (BASE_URL.empty() || !online::Link::Current) return Log::Warning("feedback is not sent: no address is set");
    const userdata::SavedPlayerData& player = Player();
    const online::Form form = {{"entry.1", player.playerid()},
                               {"entry.2", player.playername()},
                               {"entry.3", player.firebaseuserid()},
                               {"entry.4", std::to_string(rating)},
                               {"entry.5", Trimmed(feedbackTxt_->Text())}};
    // The answer is ignored, so a failed post goes unnoticed by the player and holds up nothing.
    online::Link::Current->Post(BASE_URL, form, [](const auto&...) {});
}

void RatingDialogController::Leave() {
    // Comes before the routine, so that a second tap cannot start another goodbye during the fade.
    SetTouchable(*ContentRatingCG, false);
    goodbye_ = StartRoutine(*this, SayGoodbye());
}

Routine RatingDialogController::SayGoodbye() {
    ContentRatingCG->FadeTo(0, GOODBYE_SECONDS).Ease(Ease::Linear);
    GoodbyeTxt->FadeTo(1, GOODBYE_SECONDS).Ease(Ease::Linear).Delay(GOODBYE_SECONDS);
    // The content fades for 0.3 s, the goodbye appears in the next 0.3 s and then stays readable
    // for one more second, 1.6 s in all.
    co_await Seconds{2 * GOODBYE_SECONDS + 1};
    while (!DialogController::Instance->CheckIDialogActive(DialogID)) co_await NextFrame{};  // another came over it
    // This call names no dialog, hence the wait until this one is active again.
    DialogController::Instance->HideDialog({}, true);
}
