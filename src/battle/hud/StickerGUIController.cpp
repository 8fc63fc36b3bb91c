/*
 * Builds the sticker panel from templates and refills its buttons as the owned sets and the chosen
 * set change. Start creates a fixed number of slots once; after that they are only reassigned,
 * shown or hidden. A press on a set goes to ReloadNewSticker, which swaps the pictures in a
 * routine, while a press on a sticker goes to GUIController. DisplayStickerDisplay passes a
 * sticker to the bubble of its side and closes the panel for the player's own. shownSet_ holds the
 * choice across refreshes, and place_ is the open position from which both slides are reckoned.
 */
#include "battle/hud/StickerGUIController.h"

#include <algorithm>

#include "app/audio/AudioController.h"
#include "battle/hud/GUIController.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Pointer.h"
#include "foundation/VellUtil.h"

REGISTER_COMPONENT(StickerAvatarGUISlot);
REGISTER_COMPONENT(StickerGUIController);

// RefreshStickerSetGroup fills no more than MOST_SETS buttons: the four picture sets and the
// history. A further set needs a higher number here, or the last one owned gets no button.
constexpr size_t STICKERS_OF_A_SET = 6, MOST_SETS = 5;  // all but the texts, and the history
constexpr float OPEN_SECONDS = 0.5f, CLOSE_SECONDS = 0.3f, SET_ROW_SECONDS = 0.5f;
constexpr float TABLET_SCALE = 0.8f, TABLET_LOWERS = 1.3f;
constexpr float SWAP_SECONDS = 0.15f, SWAP_SINKS = 20, SWAP_ALPHA = 0.1f;

// ---- one button ----

void StickerAvatarGUISlot::Describe(Fields& f) {
    f("picture", picture_, Needed);
    f("clock", clock_);
    f("frame", frame_);
}

void StickerAvatarGUISlot::Created() {
    // The sticker is read at the moment of the press, so a slot can be reassigned without
    // subscribing again.
    Get<Button>()->clicked.Add([this] { touched(sticker_); });
}

void StickerAvatarGUISlot::AssignData(const Sticker& sticker) {
    sticker_ = sticker;
    picture_->object().SetActive(true);
    if (clock_) clock_->SetActive(false);
    StickerHelper::ShowStill(*picture_, sticker);
}

// A slot that may stand for the history needs a clock in its template.
void StickerAvatarGUISlot::AssignSet(STICKER_SET setID) {
    if (setID != STICKER_SET::UsedStickers) return AssignData(StickerHelper::GetDefaultSticker(setID));
    // The name stays empty, but the set ID must be right: the press handler and the marking of the
    // chosen set both read it.
    sticker_ = {STICKER_SET::UsedStickers, {}};
    picture_->object().SetActive(false);
    clock_->SetActive(true);
}

void StickerAvatarGUISlot::SetChosen(bool isChosen) {
    if (frame_) frame_->SetActive(isChosen);
}

// ---- the panel ----

void StickerGUIController::Describe(Fields& f) {
    f("panel", panel_, Needed);
    f("sets", setRow_, Needed);
    f("line", line_, Needed);
    f("avatars", avatars_, Needed);
    f("texts", texts_, Needed);
    f("player", player_, Needed);
    f("enemy", enemy_, Needed);
    f("slot", slot_, Needed);
    f("textSlot", textSlot_, Needed);
    f("setButton", StickSetBtn);
    f.Operation("OnBtnStickerSet", [this] { OnBtnStickerSet(); });
    f.Operation("Close", [this] {
        AudioController::Instance->PlayButtonSound();
        HideStickerGroup();
    });
}

// The order matters. The full height is read before RefreshStickerSetGroup can shorten the panel,
// the slots must exist before they are filled, and place_ must be known before the tablet layout
// alters it.
void StickerGUIController::Start() {
    fullHeight_ = panel_->Get<UiRect>()->Size().y;
    StickerGroupInitialize();
    StickerAvatarGroupInitialize();
    RefreshStickerSetGroup();
    place_ = panel_->Get<UiRect>()->AnchoredPosition();
    avatarsPlace_ = avatars_->Get<UiRect>()->AnchoredPosition();
    ScaleGUIForIpadResolution();
    panel_->object().SetActive(false);
}

void StickerGUIController::StickerGroupInitialize() {
    sets_ = AddSlots(slot_, &setRow_->object(), MOST_SETS);
    for (const Ref<StickerAvatarGUISlot>& slot : sets_)
        slot->touched.Add([this](const Sticker& sticker) {
            AudioController::Instance->PlayButtonSound();
            ReloadNewSticker(sticker.SetID);
        });
}

void StickerGUIController::StickerAvatarGroupInitialize() {
    avatarSlots_ = AddSlots(slot_, avatars_, STICKERS_OF_A_SET);
    textSlots_ = AddSlots(textSlot_, texts_, STICKERS_OF_A_SET);
    for (const auto* slots : {&avatarSlots_, &textSlots_})
        for (const Ref<StickerAvatarGUISlot>& slot : *slots)
            slot->touched.Add([](const Sticker& sticker) {
                AudioController::Instance->PlayButtonSound();
                GUIController::Instance->ShowPlayerSticker(sticker);
            });
    // Filled just once, since RefreshStickerSetGroup leaves this set out.
    Fill(textSlots_, STICKER_SET::Text);
}

void StickerGUIController::ScaleGUIForIpadResolution() {
    if (!VellUtil::Is4x3Resolution()) return;
    panel_->transform().SetLocalScale({TABLET_SCALE, TABLET_SCALE, 1});
    // A height of 130, for example, becomes 100.
    place_.y /= TABLET_LOWERS;
}

std::vector<Ref<StickerAvatarGUISlot>> StickerGUIController::AddSlots(const Template* slot, const Ref<Object>& parent,
                                                                      size_t count) {
    std::vector<Ref<StickerAvatarGUISlot>> slots;
    for (size_t i = 0; i < count; ++i) slots.push_back(Instantiate(slot, parent)->Get<StickerAvatarGUISlot>());
    return slots;
}

// The texts are always there and need no button.
void StickerGUIController::RefreshStickerSetGroup() {
    std::vector<STICKER_SET> owned = StickerHelper::GetOwnedSets();
    std::erase(owned, STICKER_SET::Text);
    for (size_t i = 0; i < sets_.size(); ++i) {
        sets_[i]->object().SetActive(i < owned.size());
        if (i < owned.size()) sets_[i]->AssignSet(owned[i]);
    }
    ShowChoice(owned.size() > 1);
    // The player's choice survives a refresh while the set is still owned; otherwise the first one
    // is taken. The list is empty if the player owns nothing but the texts, hence the check before
    // front().
    const bool isStillThere = std::ranges::find(owned, shownSet_) != owned.end();
    if (!owned.empty()) ShowStickerAvatarGroup(isStillThere ? shownSet_ : owned.front());
}

// A lone set needs no row to choose from: the panel ends at the line below it, and covers less of the field.
void StickerGUIController::ShowChoice(bool hasChoice) {
    const Ref<UiRect> panel = panel_->Get<UiRect>();
    hasChoice_ = hasChoice;
    line_->object().SetActive(hasChoice);
    if (!hasChoice) setRow_->object().SetActive(false);
    // Reckoned from the full height, not the present one, so that repeated calls don't shorten the
    // panel again. The line's y is negative: at -120, a panel 400 high becomes 280.
    panel->SetSize({panel->Size().x, fullHeight_ + (hasChoice ? 0 : line_->AnchoredPosition().y)});
}

void StickerGUIController::ReloadStickerSetButton(STICKER_SET setID) {
    if (StickSetBtn) StickSetBtn->AssignSet(setID);
}

void StickerGUIController::OnBtnStickerSet() {
    if (!hasChoice_) return;
    // Read before the row is switched on for the fade. A press in the middle of either fade finds
    // the row active and therefore fades it out.
    const bool isShown = setRow_->object().IsActiveSelf();
    Tween::DropAll(*setRow_);
    setRow_->object().SetActive(true);
    setRow_->FadeTo(isShown ? 0 : 1, SET_ROW_SECONDS).Ease(Ease::OutQuart).Then([this, isShown] {
        setRow_->object().SetActive(!isShown);
    });
}

void StickerGUIController::ShowStickerAvatarGroup(STICKER_SET setID) {
    shownSet_ = setID;
    ReloadStickerSetButton(setID);
    Fill(avatarSlots_, setID);
    for (const Ref<StickerAvatarGUISlot>& slot : sets_) slot->SetChosen(slot->StickerID().SetID == setID);
}

void StickerGUIController::ReloadNewSticker(STICKER_SET setID) {
    if (setID == shownSet_) return;
    // Set before the swap begins, so a second press on the same set does nothing, and a press on
    // another one stops the running swap and starts its own.
    shownSet_ = setID;
    StopRoutines(*this);
    StartRoutine(*this, SwapAvatars());
}

Routine StickerGUIController::SwapAvatars() {
    const Ref<UiRect> rect = avatars_->Get<UiRect>();
    const Ref<Group> group = avatars_->Get<Group>();
    // Motions left over from a stopped swap would pull against the new ones.
    Tween::DropAll(*rect);
    Tween::DropAll(*group);
    rect->MoveTo(avatarsPlace_ - Vec2{0, SWAP_SINKS}, SWAP_SECONDS).Ease(Ease::Linear);
    group->FadeTo(SWAP_ALPHA, SWAP_SECONDS).Ease(Ease::Linear);
    // The pictures change only after the sinking is done, when the group is down to an alpha of
    // 0.1.
    co_await Seconds{SWAP_SECONDS};
    ShowStickerAvatarGroup(shownSet_);
    co_await NextFrame{};
    rect->MoveTo(avatarsPlace_, SWAP_SECONDS).Ease(Ease::Linear);
    group->FadeTo(1, SWAP_SECONDS).Ease(Ease::Linear);
}

// Slots without a sticker are hidden, and stickers beyond the last slot are not shown.
void StickerGUIController::Fill(const std::vector<Ref<StickerAvatarGUISlot>>& slots, STICKER_SET setID) {
    const std::vector<Sticker> stickers = StickerHelper::GetStickers(setID);
    for (size_t i = 0; i < slots.size(); ++i) {
        slots[i]->object().SetActive(i < stickers.size());
        if (i < stickers.size()) slots[i]->AssignData(stickers[i]);
    }
}

// ---- it comes and goes ----

void StickerGUIController::ShowStickerGroup() {
    isOpen_ = true;
    const Ref<UiRect> rect = panel_->Get<UiRect>();
    panel_->object().SetActive(true);
    panel_->interactable = true;
    Tween::DropAll(*setRow_);
    setRow_->object().SetActive(hasChoice_);
    setRow_->alpha = 1;
    // A close may still be running, and its last step would switch off the panel that has just
    // been opened.
    motion_.Drop();
    Tween::DropAll(*panel_);
    // Starts exactly one panel height below the open position, the place where HideStickerGroup
    // ends.
    rect->SetAnchoredPosition(place_ - Vec2{0, rect->Size().y});
    motion_ = rect->MoveTo(place_, OPEN_SECONDS).Ease(Ease::OutBack);
    panel_->alpha = 0;
    panel_->FadeTo(1, OPEN_SECONDS / 2).Ease(Ease::Linear);
}

void StickerGUIController::HideStickerGroup() {
    // DisplayStickerDisplay calls this even when the panel is closed already.
    if (!isOpen_) return;
    isOpen_ = false;
    Pointer::TellMoving(panel_->object(), CLOSE_SECONDS);  // the battle beside it takes every touch
    const Ref<UiRect> rect = panel_->Get<UiRect>();
    // Presses end at once, though the panel stays active until it has slid out.
    panel_->interactable = false;
    motion_.Drop();
    Tween::DropAll(*panel_);
    motion_ = rect->MoveTo(place_ - Vec2{0, rect->Size().y}, CLOSE_SECONDS).Ease(Ease::InBack).Then([this] {
        panel_->object().SetActive(false);
        // Done after the slide because it can change the panel's height and buttons, which would
        // be seen earlier.
        RefreshStickerSetGroup();  // the history may have become full
    });
    panel_->FadeTo(0, CLOSE_SECONDS).Ease(Ease::Linear);
}

void StickerGUIController::DisplayStickerDisplay(bool isHome, const Sticker& sticker) {
    if (!isHome) return enemy_->Show(sticker);
    player_->Show(sticker);
    HideStickerGroup();
}
