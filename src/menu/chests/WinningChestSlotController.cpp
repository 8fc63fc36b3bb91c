/*
 * Runs one chest slot as a state machine: SetSlotData builds the chest, SetState chooses the
 * state, ShowLook redraws everything for it, and Update moves a countdown on to READY. SetState
 * needs the parent and the chest, so SetSlotData has to come first; SetEmptySlot needs neither. A
 * chest leaves by Take or by Buy, and both end in Reveal, which empties the slot before it grants
 * the reward.
 */
#include "menu/chests/WinningChestSlotController.h"

#include "app/audio/AudioController.h"
#include "app/widgets/PriceButton.h"
#include "design/ResourceManager.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/TimeService.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuLesson.h"
#include "menu/chests/WinningChestController.h"
#include "menu/rules/ChestOpening.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(WinningChestSlotController);

using enum WinningChestSlotState;

constexpr int LAST_SECONDS = 5;  // they are heard

void WinningChestSlotController::Describe(Fields& f) {
    f("SlotIndex", SlotIndex);
    f("BackgroundImg", BackgroundImg, Needed);
    f("ChestIconImg", ChestIconImg, Needed);
    f("empty", emptyLook_, Needed);
    f("waiting", waitingLook_, Needed);
    f("TimeWaitingPanel", TimeWaitingPanel, Needed);
    f("ready", readyLook_, Needed);
    f("TimeTxt", TimeTxt, Needed);
    f("TimeWaitting", TimeWaitting, Needed);
    f("FastBuyButton", FastBuyButton, Needed);
    f("landing", landing_, Needed);
    f.Operation("OnTouch", [this] { OnTouch(); });
}

void WinningChestSlotController::SetSlotData(WinningChestController& parent, bool isRuntime) {
    Parent_ = &parent;
    chest_.emplace(SlotIndex, Random::Shared());
    // Readiness is asked before the stored state, so a chest whose time has run out is shown as
    // READY whatever its record still says.
    SetState(isRuntime ? EFFECT_TO_SLOT : chest_->IsReady() ? READY : chest_->StoredState());
}

// Sets the state directly instead of through SetState, because Parent_ may not be set yet. The
// parent is not told, so callers must call UpdateShakingEffect themselves.
void WinningChestSlotController::SetEmptySlot() {
    chest_.reset();
    CurrentState_ = EMPTY;
    ShowLook();
}

void WinningChestSlotController::SetState(WinningChestSlotState newState) {
    if (newState < EMPTY || newState > READY) {  // a damaged record must not block its slot for good
        Log::Warning("chest slot: state " + std::to_string(int(newState)) + " is out of range");
        newState = WAITING;
    }
    CurrentState_ = newState == PREPARE_SHOW ? WAITING : newState;
    ShowLook();
    // The row is not updated during the flight. FlyIn calls SetState again on landing, and that
    // call does it.
    if (CurrentState_ == EFFECT_TO_SLOT) return FlyIn();
    // A waiting chest tries to start its timer at once, which leads back into SetState with the
    // stored state. While the menu's touches are locked it stays WAITING.
    if (CurrentState_ == WAITING) OnButtonBeginOpen();
    Parent_->UpdateShakingEffect();
}

void WinningChestSlotController::ShowLook() {
    // The shake and any running tween are ended before the position is reset, or they would go on
    // moving the icon away from its place.
    StopEffectShaking();
    Tween::DropAll(ChestIconImg->transform());
    ChestIconImg->transform().SetLocalPosition({});
    // During the flight the slot still looks vacant, though the icon itself is already visible.
    const bool isVacant = CurrentState_ == EMPTY || CurrentState_ == EFFECT_TO_SLOT;
    emptyLook_->SetActive(isVacant);
    waitingLook_->SetActive(CurrentState_ == WAITING);
    TimeWaitingPanel->SetActive(CurrentState_ == COUNT_DOWN);
    readyLook_->SetActive(CurrentState_ == READY);
    BackgroundImg->SetSprite(CurrentState_ == READY        ? "slot_ready"
                             : CurrentState_ == COUNT_DOWN ? "slot_wait"
                                                           : "slot");
    BackgroundImg->SetAlpha(isVacant ? 0.8f : 1);
    ChestIconImg->object().SetActive(CurrentState_ != EMPTY);
    // An empty slot has no chest, and everything below reads one.
    if (CurrentState_ == EMPTY) return;

    ChestIconImg->SetSprite(ResourceManager::GetChestIconFromAtlas(GetChestTypeId()));
    // The same 0.74 that FlyIn ends with, so a chest that lands and counts down does not jump in
    // size.
    const float scale = CurrentState_ == COUNT_DOWN ? 0.74f : 1;
    ChestIconImg->transform().SetLocalScale({scale, scale, 1});
    TimeTxt->SetText(Text::Fill(LocalizeService::Instance->GetText("chest_hours"),
                                {std::to_string(std::lround(chest_->Design()._unlock_hours))}));
    ShowTime();
}

void WinningChestSlotController::ShowTime() {
    // Restarting the count here puts the next refresh a full second after this one.
    CurrentTimeCountForUpdate_ = 0;
    TimeWaitting->SetText(TimeService::TimeDurationToString(std::max(0, chest_->GetRemainTime(-1))));
    FastBuyButton->ShowGems(chest_->Price());
}

void WinningChestSlotController::FlyIn() {
    // Starts at the world position of the map's middle. The local move to zero below then brings
    // the icon home, wherever the slot stands.
    ChestIconImg->transform().SetPosition(Parent_->MiddleMap->transform.Position());
    ChestIconImg->FadeTo(1, 0.15f).From(0).Ease(Ease::Linear);
    Tween::Scale(&ChestIconImg->object(), 0.74f, 0.5f).From(2.2f);
    Tween::LocalMove(&ChestIconImg->object(), {}, 0.5f).Ease(Ease::OutCubic).Then([this] {
        // The timer starts on landing, not when the flight begins, and the stored state is read
        // after that.
        chest_->StartTimer();
        landing_->Play();
        AudioController::Instance->PlayGainStarSound();
        SetState(chest_->StoredState());
    });
}

void WinningChestSlotController::Update(float dt) {
    // Time is added up just while counting down, because the first test cuts the second off. At
    // 0.25 seconds a frame, every fourth frame gets past this line.
    if (CurrentState_ != COUNT_DOWN || (CurrentTimeCountForUpdate_ += dt) < 1) return;
    if (chest_->IsReady()) return SetState(READY);
    ShowTime();
    if (chest_->SecondsToReady() <= LAST_SECONDS && DialogQueueManagerController::IsFree())
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_TIME_COUTNING, 0.5f);
}

void WinningChestSlotController::OnTouch() {
    // Touches do nothing while dialogs are busy. Below, an empty slot or a chest in flight ignores
    // them too.
    if (!DialogQueueManagerController::IsFree()) return;
    if (CurrentState_ == READY)
        OnButtonOpen();
    else if (CurrentState_ == WAITING || CurrentState_ == COUNT_DOWN)
        OnButtonConfirm();
}

void WinningChestSlotController::OnButtonConfirm() {
    AudioController::Instance->PlayButtonSound();
    DialogController::Instance->Show(Purchase{chest_->Record(), chest_->Design()._reward_item_list, {}, SlotIndex});
}

void WinningChestSlotController::OnButtonBeginOpen(const Answer& callback) {
    if (MenuGUI().lockedTouch || !chest_) return;
    chest_->StartTimer();
    SetState(chest_->StoredState());
    if (callback) callback(true);
}

void WinningChestSlotController::OnButtonOpen() {
    if (MenuGUI().lockedTouch || !chest_) return;
    if (!chest_->Take()) return SetState(chest_->StoredState());  // the clock has gone back
    AudioController::Instance->PlayButtonSound();
    Reveal();
}

void WinningChestSlotController::OnButtonFastOpen(const Answer& callback, bool useCurrentTime, int shownPrice) {
    if (MenuGUI().lockedTouch || !chest_) return;
    const Payment payment = chest_->Buy(useCurrentTime, shownPrice);
    if (payment == Payment::Repriced) return;  // a second has passed; the next frame shows the new price
    // The caller hears false if the payment failed. It is called before Reveal, so the chest is
    // still in its slot at that moment.
    if (callback) callback(payment == Payment::Done);
    if (payment == Payment::Done) Reveal();
}

void WinningChestSlotController::Reveal() {
    // A copy, not a reference: SetEmptySlot destroys the chest, and the design and land are still
    // needed for the grant.
    const ChestDesignInfo design = chest_->Design();
    const int land = chest_->Record().landid();
    SetEmptySlot();
    // If this was the chest counting down, the others may shake again now.
    Parent_->UpdateShakingEffect();
    const bool isOfLesson = MenuLesson::Instance->ChestOpened();
    ChestOpening::Grant({design._chest_type_id, design._reward_item_list, land, isOfLesson});
}

void WinningChestSlotController::SetFlagNew(bool isShaking) {
    // Stopping first means a repeated call restarts the shake and never leaves two routines
    // running.
    StopEffectShaking();
    if (isShaking && IsActive() && (CurrentState_ == WAITING || CurrentState_ == READY))
        EffectShakeCoroutin = StartRoutine(*this, Shake());
}

void WinningChestSlotController::StopEffectShaking() {
    if (!EffectShakeCoroutin.IsRunning()) return;
    // The routine is stopped before its tweens are completed, so it cannot start another shake in
    // between. The early return above leaves other tweens, such as the flight, alone.
    EffectShakeCoroutin.Stop();
    Tween::CompleteAll(ChestIconImg->transform());
    ChestIconImg->transform().SetLocalAngle(0);
}

Routine WinningChestSlotController::Shake() {
    for (;;) {
        const float seconds = Random::Shared().Real(1, 1.5f);
        Tween::ShakePosition(&ChestIconImg->object(), seconds, {10, 10});
        Tween::ShakeRotation(&ChestIconImg->object(), seconds, float(Random::Shared().Int(7, 12)));
        // Counted from the start of the shake, which lasts 1 to 1.5 seconds, so the icon rests for
        // 0.2 to 0.7 seconds between shakes.
        co_await Seconds{1.7f};
    }
}
