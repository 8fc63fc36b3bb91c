/*
 * Shows a card that is still to be found, in one of two states: its arena is closed or open.
 * Initialize fills the view, UpdateInfo watches the player's progress, and both leave the drawing
 * of the state to ShowState. That state is kept in isFoundable, which also decides whether a touch
 * opens the card's details or only names the arena.
 */
#include "cards/collection/EquippmentHideSlotGUI.h"

#include "app/audio/AudioController.h"
#include "app/widgets/CardName.h"
#include "app/widgets/CardView.h"
#include "app/widgets/PriceButton.h"
#include "design/Cards.h"
#include "design/UnitTexts.h"
#include "dialogs/DialogController.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "menu/MenuGUIController.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(EquippmentHideSlotGUI);

void EquippmentHideSlotGUI::Describe(Fields& f) {
    f("view", view_, Needed);
    f("ArmyTypeTxt", ArmyTypeTxt, Needed);
    f("CardStateDetailTxt", CardStateDetailTxt, Needed);
    f("FrameObject", FrameObject, Needed);
    f("NewLabelImg", NewLabelImg, Needed);
    f("UnlockBtn", UnlockBtn, Needed);
    f.Operation("OnBtnInfoTouch", [this] { OnBtnInfoTouch(); });
}

void EquippmentHideSlotGUI::Initialize(const CharacterSoldierKind& kind, int unlockMoney) {
    SoldierKind = kind;
    RequireArena = DesignHelper::GetDesignSoldierLandId(kind.SoldierRace, kind.SoldierClass);
    view_->ShowLocked(kind);
    ShowSlim(*ArmyTypeTxt, DesignHelper::GetRaceNameText(kind.SoldierRace));
    UnlockBtn->ShowCoins(unlockMoney);
    ShowState(PlayerData::Instance->IsMapUnlocked(MINI_MAP(RequireArena)));
    SetNewLabel(false);
}

void EquippmentHideSlotGUI::UpdateInfo() {
    // The arena counts as open from its own number on: for arena 3, a highest map of 2 keeps it
    // closed and 3 opens it. Texts and padlock are redrawn only when the answer changes, so
    // frequent calls cost little.
    const bool isArenaOpen = PlayerData::Instance->PlayerDataFile->highestunlockedmap() >= RequireArena;
    if (isArenaOpen != isFoundable) ShowState(isArenaOpen);
}

void EquippmentHideSlotGUI::ShowState(bool isArenaOpen) {
    const LocalizeService& texts = *LocalizeService::Instance;
    isFoundable = isArenaOpen;
    // Arenas are numbered from 0 but shown from 1, so a RequireArena of 3 reads as 4.
    // TellWhereItIs adds the same 1.
    CardStateDetailTxt->SetText(
        isArenaOpen ? texts.GetText("NOT_FOUND")
                    : texts.Join({texts.GetText("info_text_arena"), " ", std::to_string(RequireArena + 1)}));
    CardStateDetailTxt->color = isArenaOpen ? Color{1, 1, 1, 1} : Color{1, 0.85f, 0.35f, 1};
    FrameObject->SetActive(!isArenaOpen);
    view_->SetPadlock(!isArenaOpen);
}

void EquippmentHideSlotGUI::SetLockCardSlot(bool isLock) {
    UnlockBtn->object().SetActive(!isLock);
}

void EquippmentHideSlotGUI::ChangeSkin(SOLDIER_SKIN_TYPE skinType) {
    SoldierKind.SoldierSkinType = skinType;
    view_->ShowLocked(SoldierKind);
    // Follows ShowLocked, as in Initialize, so the padlock ends up as isFoundable says, whatever
    // ShowLocked drew.
    ShowState(isFoundable);
}

void EquippmentHideSlotGUI::TellWhereItIs() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    // A shake still running is brought to its end first. Otherwise a quick second touch would take
    // a tilted card for the resting one and leave it crooked; the text below is treated alike for
    // its size.
    Tween::CompleteAll(view_->transform());
    Tween::ShakeRotation(&view_->object(), 0.3f, 6);
    Tween::CompleteAll(CardStateDetailTxt->transform());
    Tween::PunchScale(&CardStateDetailTxt->object(), {0.3f, 0.3f, 0}, 0.4f, 2);
    NativeDialog::Toast(
        Text::Fill(LocalizeService::Instance->GetText("cards_from_arena"), {std::to_string(RequireArena + 1)}));
}

void EquippmentHideSlotGUI::OnBtnInfoTouch() {
    if (!isFoundable) return TellWhereItIs();
    AudioController::Instance->PlayButtonSound();
    MenuGUI().DialogPnl->Show(CardDetails{SoldierKind});
}
