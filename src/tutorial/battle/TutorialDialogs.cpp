/*
 * Fills, shows and closes the tutorial's panels. A lesson calls Initialized, which hands the
 * lesson and both texts to Prepare, and then Show, which relies on what Prepare stored. The button
 * comes back through Confirm, which ends the lesson's step and hides the panel. The stamina dialog
 * also builds one small card for each slot of the hand.
 */
#include "tutorial/battle/TutorialDialogs.h"

#include "app/audio/AudioController.h"
#include "battle/hud/GUISlotManager.h"
#include "design/Cards.h"
#include "design/DesignHelper.h"
#include "design/DesignTexts.h"
#include "design/ResourceManager.h"
#include "design/TextIds.h"
#include "design/UnitNames.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "tutorial/battle/TutorialBattle.h"
#include "tutorial/battle/TutorialTip.h"

REGISTER_COMPONENT(TutorialStaminaDlgController);
REGISTER_COMPONENT(TutorialUpgradeDlgController);
REGISTER_COMPONENT(TutorialCardSlotController);

constexpr float DIM = 0.75f, DIM_SECONDS = 0.15f, POP_SECONDS = 0.2f;

void TutorialDialog::Describe(Fields& f) {
    f("MainPnl", MainPnl, Needed);
    f("BGImg", BGImg, Needed);
    f("text", text_, Needed);
    f("tip", tip_, Needed);
    f("subject", subject_);
    f("tipOffset", tipOffset_);
}

// The panel's text goes to its label at once, while the pointing text is kept until Show hands it
// to the tip. Setting parentCtrl also arms Confirm again.
void TutorialDialog::Prepare(TutorialBattle& parent, std::string_view panelText, std::string pointingText) {
    parentCtrl = &parent;
    text_->SetText(panelText);
    tipText_ = std::move(pointingText);
}

void TutorialDialog::Show() {
    object().SetActive(true);
    BGImg->FadeTo(DIM, DIM_SECONDS).From(0);
    Tween::Scale(&MainPnl->object(), 1, POP_SECONDS).From(0).Ease(Ease::InQuart);
    tip_->Show(tipText_, subject_, tipOffset_);
}

void TutorialDialog::Hide() {
    tip_->Hide();
    // Tweens started by Show may still be running if the dialog is closed quickly; dropped first,
    // they cannot pull against the ones started below.
    Tween::DropAll(*BGImg);
    Tween::DropAll(MainPnl->transform());
    BGImg->FadeTo(0, DIM_SECONDS);
    // The object stays active until the panel has shrunk, so IsShown() remains true for
    // POP_SECONDS, 0.2 s, after Hide. The third battle holds back the titan card's explanation
    // until then.
    Tween::Scale(&MainPnl->object(), 0, POP_SECONDS).Ease(Ease::OutQuart).Then([this] { object().SetActive(false); });
}

void TutorialDialog::Confirm() {
    // Taking the lesson out of parentCtrl first makes a second tap during the closing animation
    // return below, so one Prepare ends one step at most.
    const Ref<TutorialBattle> lesson = std::exchange(parentCtrl, nullptr);
    if (!lesson) return;
    AudioController::Instance->PlayButtonSound();
    lesson->DoneTutStep();
    lesson->SetStateGUI(TutorialBattle::TutorialGUIState::BATTLE);
    Hide();
}

// ---- stamina ----

// The design's texts are English.
static std::string DesignText(int textId, std::string_view translation) {
    // English reads the design table by textId, any other language looks up the key, so both
    // arguments must stand for the same sentence.
    if (LocalizeService::Instance->GetCurrentGameLanguage() != "en")
        return LocalizeService::Instance->GetText(translation);
    return std::string(DesignHelper::GetDesignTutorialText(textId));
}

void TutorialStaminaDlgController::Describe(Fields& f) {
    TutorialDialog::Describe(f);
    f("EquipmentPnl", EquipmentPnl, Needed);
    f("TutorialCardSlotPrefab", TutorialCardSlotPrefab, Needed);
    f.Operation("OnBtnBeginTouch", [this] { OnBtnBeginTouch(); });
}

void TutorialStaminaDlgController::Initialized(TutorialBattle& parent) {
    // Each call adds cards to EquipmentPnl and removes none.
    for (const Ref<GUISlot>& card : TutorialBattle::Hand().CurrentSlots)
        Instantiate(TutorialCardSlotPrefab, EquipmentPnl)->Get<TutorialCardSlotController>()->Initialize(*card);
    Prepare(parent, DesignText(TUTORIAL_TEXT_ID::BATTLE1_3, "tutorial_battle_1_text_3"),
            DesignText(TUTORIAL_TEXT_ID::BATTLE1_4, "tutorial_battle_1_text_4"));
}

void TutorialCardSlotController::Describe(Fields& f) {
    f("AvatarImg", AvatarImg, Needed);
    f("EnegyImg", EnegyImg);
    f("FrameImg", FrameImg);
    f("CostTxt", CostTxt, Needed);
    f("name", name_);
}

void TutorialCardSlotController::Initialize(const GUISlot& guiSlot) {
    const GUISlotInfo& card = guiSlot.Info();
    // The rarity is looked up from race and class, and its name completes the names of the two
    // sprites below.
    const std::string rarity(DesignHelper::GetSoldierRarityNameFromId(
        DesignHelper::GetDesignSoldierRarityType(card.SoldierRace, card.SoldierClass)));
    AvatarImg->SetSprite(ResourceManager::GetSpriteName(card.SoldierClass, false, false, SOLDIER_SKIN_TYPE::Normal));
    // Fields described without Needed may be empty, hence the checks here and below.
    if (EnegyImg) EnegyImg->SetSprite("gui_gameplay_card_enegy_" + rarity);
    if (FrameImg) FrameImg->SetSprite("gui_gameplay_card_frame_" + rarity);
    if (name_) name_->SetText(DesignHelper::GetUnitName(card.SoldierClass));
    CostTxt->SetText(std::to_string(card.Cost));
}

// ---- the kingdom's level ----

void TutorialUpgradeDlgController::Describe(Fields& f) {
    TutorialDialog::Describe(f);
    f.Operation("OnBtnOKTouch", [this] { OnBtnOKTouch(); });
}

void TutorialUpgradeDlgController::Initialized(TutorialBattle& parent) {
    Prepare(parent, LocalizeService::Instance->GetText("tutorial_battle_3_text_3"),
            LocalizeService::Instance->GetText("tutorial_battle_3_text_2"));
}
