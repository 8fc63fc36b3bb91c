#include "tutorial/menu/MenuLessons.h"

#include "cards/collection/CardActionBars.h"
#include "cards/collection/CardTabGUIControllerNew.h"
#include "cards/collection/EquippmentSlotGUI.h"
#include "menu/rules/MenuEntry.h"
#include "tutorial/menu/SideLessons.h"
#include "tutorial/menu/TutorialMenuController.h"

namespace {
using Main = TutorialMenuController;
using Golden = TutorialMenu3Controller;
using CardTab = CardTabGUIControllerNew;

bool IsAt(Main::TUTORIAL_MENU_STEP step) {
    return Main::Instance && Main::Instance->IsInStep(step);
}
bool IsAt(Golden::TUTORIAL_MENU_STEP step) {
    return Golden::Instance && Golden::Instance->IsInStep(step);
}

// If it is the current step. The element is the next step's.
bool Complete(Main::TUTORIAL_MENU_STEP step, Ref<UiRect> element = nullptr) {
    if (!IsAt(step)) return false;
    if (element) Main::Instance->SetDataForStep(step + 1, element);
    Main::Instance->CompleteTutStep(0);
    return true;
}
bool Complete(Golden::TUTORIAL_MENU_STEP step, Ref<UiRect> element = nullptr) {
    if (!IsAt(step)) return false;
    if (element) Golden::Instance->SetDataForStep(step + 1, element);
    Golden::Instance->CompleteTutStep();
    return true;
}

// Only what can be done is asked for: a new card needs an empty slot, an upgrade its pieces.
void ChooseCardToUseOrUpgrade() {
    CardTab& tab = *CardTab::Instance;
    const auto goOnWith = [](int step, const CardTab::Slot& card) {
        Main::Instance->SetDataForStep(step, card->TutorialHighlight);
        Main::Instance->CompleteTutStep(step);
    };
    if (Decks::FirstEmptySlot())
        if (const CardTab::Slot card = tab.PointAtCollectionCard(CardTab::Lesson::Upgrade))
            return goOnWith(Main::STEP_6, card);
    const CardTab::Slot card = tab.RefreshCardEquipmentDeskTutorial(CardTab::Lesson::Upgrade);
    if (card && card->IsReadyForUpgrade()) return goOnWith(Main::STEP_8, card);
    Main::Instance->CompleteTutStep(Main::STEP_12);
}

void ChooseGoldenCard() {
    CardTab& tab = *CardTab::Instance;
    CardTab::Slot card = tab.PointAtCollectionCard(CardTab::Lesson::GoldenSkin);
    if (!card) card = tab.RefreshCardEquipmentDeskTutorial(CardTab::Lesson::GoldenSkin);
    Complete(Golden::STEP_3, card ? card->TutorialHighlight : nullptr);
}
}  // namespace

void MenuLessons::Begin() {
    for (const Ref<MenuLesson>& lesson : Main::Instance->object().GetAll<MenuLesson>()) lesson->ReadProfile();
}

bool MenuLessons::IsLeading() {
    return Main::Instance && Main::Instance->Get<StepHighlight>()->IsLeading();
}

// ---- the battle tab ----

void MenuLessons::StartBattleTabOpened(Ref<UiRect> searchButton) {
    if (!Main::Instance) return;
    Main::Instance->SetDataForStep(Main::STEP_12, searchButton);
    if (MenuEntry::IsMenuLesson() && !Complete(Main::STEP_11)) Main::Instance->DisplayTutorial();
}

// Whatever step it has come to: no battle begins in the middle of a menu lesson.
void MenuLessons::FindMatchPressed() {
    if (Main::Instance && MenuEntry::IsMenuLesson()) Main::Instance->SkipToEnd();
}

// ---- chests ----

void MenuLessons::ConfirmOpenChestShown(Ref<UiRect> button) {
    Complete(Main::STEP_1, button);
}
void MenuLessons::OpenChestConfirmed() {
    Complete(Main::STEP_2);
}
void MenuLessons::ChestReceived() {
    Complete(Main::STEP_3);
}
void MenuLessons::ChestClosed() {
    Complete(Main::STEP_4);
}

// ---- cards ----

static void OnCardTabRefreshed() {
    if (IsAt(Main::STEP_5) || IsAt(Main::STEP_7))
        ChooseCardToUseOrUpgrade();
    else if (IsAt(Golden::STEP_3))
        ChooseGoldenCard();
}

static void OnCardLanded() {
    if (IsAt(Main::STEP_7)) CardTab::Instance->RefreshEquippmentNewLabel();
}

// Info or Upgrade, whichever the bar shows.
static Ref<UiRect> DetailsButton(const CardActionBar& bar) {
    return bar.ButtonUpgrade_->object().IsActiveSelf() ? bar.ButtonUpgrade_ : bar.ButtonInfo_;
}

void MenuLessons::ListenToCardTab() {
    CardTab& tab = *CardTab::Instance;
    tab.NewLabelsRefreshed.Add(OnCardTabRefreshed);
    tab.CardLanded.Add(OnCardLanded);
    tab.CollectionPanelScript->Shown.Add([bar = tab.CollectionPanelScript](EquippmentSlotGUI&) {
        if (!Complete(Main::STEP_6, bar->ButtonUse_)) Complete(Golden::STEP_4, DetailsButton(*bar));
    });
    tab.EquipmentPanelScript->Shown.Add([bar = tab.EquipmentPanelScript](EquippmentSlotGUI&) {
        if (!Complete(Main::STEP_8, DetailsButton(*bar))) Complete(Golden::STEP_4, DetailsButton(*bar));
    });
}

void MenuLessons::CardDetailsShown(Ref<UiRect> upgradeButton, Ref<UiRect> goldenSkinButton) {
    Complete(Main::STEP_9, upgradeButton);
    Complete(Golden::STEP_5, goldenSkinButton);
}
void MenuLessons::UpgradePressed() {
    Complete(Main::STEP_10);
}
void MenuLessons::GoldenSkinPressed() {
    Complete(Golden::STEP_6);
}

// ---- the shop ----

void MenuLessons::GoldenSkinOffered(Ref<UiRect> promotionButton, Ref<UiRect> slot) {
    if (!IsAt(Golden::STEP_0)) return;
    Golden::Instance->SetDataForStep(Golden::STEP_1, promotionButton);
    Golden::Instance->SetDataForStep(Golden::STEP_2, slot);
    Golden::Instance->DisplayTutorial();
}
void MenuLessons::ShopOpened() {
    Complete(Golden::STEP_1);
}
bool MenuLessons::WantsGoldenSkinTaken() {
    return IsAt(Golden::STEP_2);
}
void MenuLessons::GoldenSkinTaken() {
    Complete(Golden::STEP_2);
}
