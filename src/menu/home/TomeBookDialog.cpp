/*
 * Fills the book slots with the player's counts, keeps at most one slot ticked and hands the
 * ticked book's icon and bonus text to the board controller. A touch goes from the slot's button
 * to PlayerChoseIndexBook, where the ticks are settled first and the controller and MenuEntry are
 * told afterwards. Show and Hide share a single slide for the panel itself. Initialize has to run
 * before the first slide, because it supplies the group that fades and the height that sets the
 * distance.
 */
#include "menu/home/TomeBookDialog.h"

#include "app/audio/AudioController.h"
#include "design/Progression.h"
#include "engine/core/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/Panels.h"
#include "menu/home/TomeBookBonusController.h"
#include "menu/rules/MenuEntry.h"
#include "profile/Player.h"

REGISTER_COMPONENT(TrophyTomeBookSlot);
REGISTER_COMPONENT(TrophyTomeBookDialog);

constexpr float SLIDE_SECONDS = 0.35f;

// ---- a slot ----

void TrophyTomeBookSlot::Describe(Fields& f) {
    f("TomeBookID", TomeBookID, Needed);
    f("AmountBooksTxt", AmountBooksTxt, Needed);
    f("DisplayValueTxt", DisplayValueTxt, Needed);
    f("SelectedTickImg", SelectedTickImg, Needed);
    f("SelectedBGImg", SelectedBGImg, Needed);
    f("TrophyBookIconImg", TrophyBookIconImg, Needed);
    f("TouchArea", TouchArea, Needed);
}

void TrophyTomeBookSlot::SetInitState() {
    SetRemainText(0);
    UnTick();
    DisplayValueTxt->SetText("+" + std::to_string(DesignHelper::GetTrophyTomeBookBonus(int(TomeBookID))));
}

// Count, tint and number change together here. The button does not: it follows when
// RefreshIconTouchArea is called.
void TrophyTomeBookSlot::SetRemainText(int remain) {
    remain_ = remain;
    TrophyBookIconImg->color = remain < 1 ? UN_AVAILABLE_COLOR : Color{};
    AmountBooksTxt->SetText(std::to_string(remain));
}

void TrophyTomeBookSlot::RefreshIconTouchArea() {
    TouchArea->SetInteractable(remain_ > 0);
}

void TrophyTomeBookSlot::Tick() {
    if (remain_ > 0) ShowTick(!isTicked_);
}

void TrophyTomeBookSlot::ShowTick(bool isTicked) {
    isTicked_ = isTicked;
    SelectedTickImg->SetAlpha(isTicked ? 1 : 0);
    SelectedBGImg->SetAlpha(isTicked ? 1 : 0);
}

// ---- coming and going ----

void TomeBookDialog::Initialize() {
    TomeBookCVG = object().GetOrAdd<Group>();
    Height = C_RectTransform->Size().y;
}

void TomeBookDialog::Show(bool isAnim, const Callback& callback) {
    Slide(true, isAnim, callback);
}

void TomeBookDialog::Hide(bool isAnim, const Callback& callback) {
    Slide(false, isAnim, callback);
}

// With a height of 600 the panel comes from -600 to 0 and leaves towards 600. Running tweens are
// dropped first, so a Hide in the middle of a Show does not pull against it. Without animation the
// same tweens are made and completed at once, so both ways share their end values.
void TomeBookDialog::Slide(bool isIn, bool isAnim, const Callback& callback) {
    Tween::DropAll(transform());
    Tween::DropAll(*TomeBookCVG);
    if (isIn) SetLocalY(object(), -Height);
    const Tween fade = TomeBookCVG->FadeTo(isIn ? 1 : 0, 0.9f * SLIDE_SECONDS).From(isIn ? 0 : 1).Ease(Ease::Linear);
    const Tween move = Tween::LocalMoveY(&object(), isIn ? 0 : Height, SLIDE_SECONDS);
    move.Ease(isIn ? Ease::OutBack : Ease::InBack).Then(callback);
    if (isAnim) return;
    fade.Complete();
    move.Complete();
}

// ---- the books of trophies ----

void TrophyTomeBookDialog::Describe(Fields& f) {
    f("Slots", Slots, Needed);
    f("TomeBookController", TomeBookController, Needed);
    f("TitleTxt", TitleTxt, Needed);
}

void TrophyTomeBookDialog::Created() {
    TomeBookDialog::Created();
    // The index is captured by value, since the handler runs long after the loop has ended.
    for (size_t i = 0; i < Slots.size(); ++i)
        Slots[i]->TouchArea->clicked.Add([this, i] {
            AudioController::Instance->PlayButtonSound();
            PlayerChoseIndexBook(int(i));
        });
}

void TrophyTomeBookDialog::Initialize() {
    TomeBookDialog::Initialize();
    for (const Ref<TrophyTomeBookSlot>& slot : Slots) slot->SetInitState();
    TitleTxt->SetText(Text::Upper(LocalizeService::Instance->GetText("home_books_title")));
}

void TrophyTomeBookDialog::RefreshInformation() {
    const auto& books = Player().playertrophytomebookremain();
    for (const Ref<TrophyTomeBookSlot>& slot : Slots) {
        const auto held =
            std::ranges::find_if(books, [&](const auto& book) { return book.id() == int(slot->TomeBookID); });
        // A level that the profile does not list keeps the count its slot already has, which is 0
        // after SetInitState.
        if (held != books.end()) slot->SetRemainText(held->number());
    }
}

void TrophyTomeBookDialog::SetTrophyBookAmountText(TROPHY_TOME_BOOK bookID, int number) {
    for (const Ref<TrophyTomeBookSlot>& slot : Slots)
        if (slot->TomeBookID == bookID) return slot->SetRemainText(number);
}

void TrophyTomeBookDialog::RefreshTouchArea() {
    for (const Ref<TrophyTomeBookSlot>& slot : Slots) slot->RefreshIconTouchArea();
}

// Touching a ticked slot 1 unticks it, and nothing is chosen. Touching slot 2 while slot 1 is
// ticked clears slot 1 even if slot 2 has no books and refuses its own tick, so that too ends
// without a choice.
void TrophyTomeBookDialog::PlayerChoseIndexBook(int index) {
    Ref<TrophyTomeBookSlot> chosen;
    for (size_t i = 0; i < Slots.size(); ++i) {
        int(i) == index ? Slots[i]->Tick() : Slots[i]->UnTick();
        if (Slots[i]->Ticked()) chosen = Slots[i];
    }
    if (chosen)
        TomeBookController->SetTrophyDisplayInfo(chosen->TrophyBookIconImg->SpriteName(),
                                                 chosen->DisplayValueTxt->Text());
    else
        TomeBookController->SetTrophyDisplayInfo("", "");
    MenuEntry::NoteTrophyBook(chosen ? index : -1);
}

// Gives the TomeBookID of the ticked slot, not its position in Slots, which is what
// PlayerChoseIndexBook works with.
int TrophyTomeBookDialog::GetSelectedTrophyTomeBookLevel() const {
    for (const Ref<TrophyTomeBookSlot>& slot : Slots)
        if (slot->Ticked()) return int(slot->TomeBookID);
    return -1;
}
