/*
 * Runs the trophy tome board, the display picture that opens it, and the button whose place a
 * neighbour takes when the player has no books. A touch refreshes the book counts and lets the
 * board grow out of the display; hiding shrinks it back into it. IsAnim spans both movements and
 * holds off touches meanwhile. The chosen book comes in through SetTrophyDisplayInfo, which sets
 * the display and the badge. Initialize has to run first, since it makes the effect and takes the
 * measures used later.
 */
#include "menu/home/TomeBookBonusController.h"

#include "app/audio/AudioController.h"
#include "app/device/ParticleTrimming.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "foundation/Panels.h"
#include "foundation/PlayerSceneData.h"
#include "menu/home/TomeBookDialog.h"
#include "profile/Player.h"

REGISTER_COMPONENT(TomeBookBonusController);

constexpr float ANIM_TIME = 0.35f;

static void Pulse(Object& object, float from, float to, float seconds) {
    // The old loop is dropped first, because two endless loops would fight over the same scale.
    Tween::DropAll(object.transform);
    Tween::Scale(&object, to, seconds).From(from).Ease(Ease::Linear).Loops(-1, Loop::BackAndForth);
}

void TomeBookBonusController::Describe(Fields& f) {
    f("button", button_, Needed);
    f("neighbour", neighbour_, Needed);
    f("BoardBookParent", BoardBookParent, Needed);
    f("BackgroundImg", BackgroundImg, Needed);
    f("BackgroundColor", BackgroundColor);
    f("SelectedArrowImg", SelectedArrowImg, Needed);
    f("TomeBookSelectedEffectPrefab", TomeBookSelectedEffectPrefab, Needed);
    f("OriginDisplayTomeBookLocalScale", OriginDisplayTomeBookLocalScale);
    f("TomeBookNotUseText", TomeBookNotUseText);
    f("TrophyDisplayImg", TrophyDisplayImg, Needed);
    f("TrophyDisplayNotSelectedSprite", TrophyDisplayNotSelectedSprite, Needed);
    f("TrophyDisplayInfoTxt", TrophyDisplayInfoTxt, Needed);
    f("TrophyDisplayPlusTxt", TrophyDisplayPlusTxt, Needed);
    f("TrophyInfoDisplayCanvasGroup", TrophyInfoDisplayCanvasGroup, Needed);
    f("TrophyNotificationCanvasGroup", TrophyNotificationCanvasGroup, Needed);
    f("TrophyDialog", TrophyDialog, Needed);
    f.Operation("OnTrophyTomeBookTouch", [this] { OnTrophyTomeBookTouch(); });
    f.Operation("OnHiddenTouch", [this] { OnHiddenTouch(); });
}

void TomeBookBonusController::Initialize() {
    // The effect doubles as the mark that this was done. The measures must be taken only once:
    // ShowButton changes the neighbour's place and width, and Hide moves the board, so a second
    // reading would take changed values for the original ones.
    if (!TrophySelectedEffect) {
        BoardBookPnlOriginPos = BoardBookParent->transform.LocalPosition();
        neighbourX_ = neighbour_->AnchoredPosition().x;
        neighbourWidth_ = neighbour_->Size().x;
        TrophySelectedEffect =
            Instantiate(TomeBookSelectedEffectPrefab, TrophyDisplayImg->object().Parent())->Get<Effect>();
        TrophySelectedEffect->object().SetSiblingIndex(0);
        ExtensionHelper::InitializeOptimize(TrophySelectedEffect);
    }
    TrophyDialog->Initialize();
    TrophyDialog->RefreshInformation();
    // Without animation, so the board is already parked when the chosen book is restored.
    Hide(false);
    // A negative number means that no book was chosen, and the display then shows its unused
    // state. Otherwise the dialog is told the index, as if the player had picked the book.
    if (const int chosen = Player().prevusetrophytomebook(); chosen < 0)
        SetTrophyDisplayInfo("", "");
    else
        TrophyDialog->PlayerChoseIndexBook(chosen);
    TrophyDialog->Hide(false, {});
    Pulse(TrophyNotificationCanvasGroup->object(), 1, 1.1f, 0.75f);
}

static bool HasBooks() {
    // Entries with a count of 0 can stay in the list, so the numbers are checked and not just
    // whether the list is empty.
    return std::ranges::any_of(Player().playertrophytomebookremain(),
                               [](const auto& book) { return book.number() > 0; });
}

void TomeBookBonusController::ShowButton() {
    const bool isShown = HasBooks();
    // A width of 0 means that Initialize has not measured yet. If the button already is as it
    // should be, there is nothing to lay out.
    if (neighbourWidth_ == 0 || button_->object().IsActiveSelf() == isShown) return;
    button_->object().SetActive(isShown);
    // Without the button the neighbour spreads over its place. With the neighbour at x 200 and the
    // button at 80 it grows by 120 and moves by half of that, to 140. With a centred pivot its far
    // edge stays where it was. When the button is shown, widerBy is 0 and the measured layout
    // returns.
    const float widerBy = isShown ? 0 : neighbourX_ - button_->AnchoredPosition().x;
    neighbour_->SetAnchoredX(neighbourX_ - widerBy / 2);
    neighbour_->SetSize({neighbourWidth_ + widerBy, neighbour_->Size().y});
}

// ---- the board ----

void TomeBookBonusController::OnTrophyTomeBookTouch() {
    if (GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL || IsAnim) return;
    // On an open board the touch does not close it; it only sets the arrow on the display again.
    if (IsOpen()) return PointAtDisplay();
    AudioController::Instance->PlayButtonSound();
    DialogState = State::TROPHY_ACTIVE_DIALOG;
    // The counts are brought up to date before the board comes into sight.
    RefreshTrophyInformation();
    TrophyDialog->RefreshTouchArea();
    Pointer::TellMoving(TrophyDialog->object(), 0);
    Show(true);
}

void TomeBookBonusController::OnHiddenTouch() {
    if (IsAnim) return;
    Pointer::TellClosed();
    Hide(true);
}

void TomeBookBonusController::SetActive(bool isActive) {
    // The object is not switched off but moved out of the way along y, so its routines and tweens
    // are not cut off by hiding it.
    SetLocalY(object(), isActive ? 0 : PARKED_Y);
}

void TomeBookBonusController::PointAtDisplay() {
    const Vec3 display = TrophyDisplayImg->transform().Position();
    // The arrow stands one and a half of its own heights above the display: at y 100 with a height
    // of 40 it goes to 160.
    SelectedArrowImg->transform().SetPosition({display.x, display.y + SelectedArrowImg->rect().Size().y * 1.5f, 0});
    TrophyDialog->Show(false, {});
}

void TomeBookBonusController::Show(bool isAnim) {
    SetActive(true);
    PointAtDisplay();
    // Touches on the display and outside the board are ignored until the sequence ends and clears
    // this.
    IsAnim = true;
    BackgroundImg->color = BackgroundColor;
    // Starts at the display picture and moves to the place measured in Initialize, so the board
    // seems to come out of the picture.
    BoardBookParent->transform.SetPosition(TrophyDisplayImg->transform().Position());
    const Tween zoom =
        Sequence()
            .Append(Tween::Scale(BoardBookParent, 1, ANIM_TIME).From(0).Ease(Ease::OutBack))
            .Join(Tween::LocalMove(BoardBookParent, BoardBookPnlOriginPos, ANIM_TIME).Ease(Ease::OutBack))
            .Join(BackgroundImg->FadeTo(BackgroundColor.a, ANIM_TIME / 2).From(0).Ease(Ease::Linear))
            .Join(SelectedArrowImg->FadeTo(1, ANIM_TIME / 2).From(0).Ease(Ease::Linear))
            .Start()
            .Then([this] { IsAnim = false; });
    if (!isAnim) zoom.Complete();
}

void TomeBookBonusController::Hide(bool isAnim) {
    IsAnim = true;
    const Tween zoom = Sequence()
                           .Append(Tween::Scale(BoardBookParent, 0, ANIM_TIME).From(1).Ease(Ease::InBack))
                           .Join(Tween::Position(BoardBookParent, TrophyDisplayImg->transform().Position(), ANIM_TIME)
                                     .Ease(Ease::InBack))
                           .Join(BackgroundImg->FadeTo(0, ANIM_TIME / 2).Ease(Ease::Linear))
                           .Join(SelectedArrowImg->FadeTo(0, ANIM_TIME / 2).Ease(Ease::Linear))
                           .Start()
                           .Then([this] {
                               // The state changes and the object is parked only at the end.
                               // Parking it earlier would take the board out of sight before it
                               // has shrunk.
                               IsAnim = false;
                               DialogState = State::HIDE_DIALOG;
                               SetActive(false);
                           });
    if (!isAnim) zoom.Complete();
}

// ---- the display ----

void TomeBookBonusController::SetTrophyDisplayInfo(std::string_view sprite, std::string_view info) {
    // An empty sprite name stands for no chosen book. The picture and the text then fall back to
    // their unused versions, and info is ignored.
    IsChosingTrophyBook = !sprite.empty();
    TrophyDisplayImg->SetSprite(IsChosingTrophyBook ? sprite : std::string_view(TrophyDisplayNotSelectedSprite));
    TrophyDisplayInfoTxt->SetText(IsChosingTrophyBook ? info : std::string_view(TomeBookNotUseText));
    TrophyDisplayPlusTxt->SetAlpha(IsChosingTrophyBook ? 1 : 0);
    // Has to follow the change of IsChosingTrophyBook, which the badge depends on.
    RefreshBadge();

    const float rest = OriginDisplayTomeBookLocalScale;
    if (IsChosingTrophyBook) {
        TrophyInfoDisplayCanvasGroup->alpha = 1;
        // The pulse is relative to the resting scale: with 0.5 it swings between 0.5 and 0.6.
        Pulse(TrophyDisplayImg->object(), rest, 1.2f * rest, 0.4f);
        ExtensionHelper::PlayOptimize(TrophySelectedEffect);
    } else {
        Tween::DropAll(TrophyDisplayImg->transform());
        // Dropping the pulse leaves the picture at whatever size it had, so the resting scale is
        // set by hand.
        TrophyDisplayImg->transform().SetLocalScale({rest, rest, rest});
        TrophySelectedEffect->Stop();
        TrophySelectedEffect->Clear();
    }
}

void TomeBookBonusController::RefreshTrophyInformation() {
    TrophyDialog->RefreshInformation();
    RefreshBadge();
}

void TomeBookBonusController::SetTrophyRemainBooks(TROPHY_TOME_BOOK bookID, int number) {
    TrophyDialog->SetTrophyBookAmountText(bookID, number);
    TrophyNotificationCanvasGroup->alpha = 1;
}

void TomeBookBonusController::RefreshBadge() {
    // The badge is a reminder: it shows only while the player holds books and has chosen none.
    TrophyNotificationCanvasGroup->alpha = HasBooks() && !IsChosingTrophyBook ? 1 : 0;
}
