/*
 * Turns what the screens report into progress of three lessons: the main chain, the golden skin
 * and the upgrade. A report is matched against the step a lesson is in; if it fits, the element
 * for the next step is handed over first and the step completed after, since the next step points
 * at that element. Begin has to come first: it connects the card tab's events and lets the lessons
 * read where they start. Reports that fit no step are dropped, so screens need not know whether a
 * lesson runs.
 */
#include "tutorial/menu/MenuLessons.h"

#include "cards/collection/CardActionBars.h"
#include "cards/collection/CardTabGUIControllerNew.h"
#include "cards/collection/EquippmentSlotGUI.h"
#include "dialogs/DialogController.h"
#include "menu/rules/MenuEntry.h"
#include "shop/offers/ShopAvatarSlot.h"
#include "tutorial/menu/SideLessons.h"
#include "tutorial/menu/TutorialMenuController.h"

namespace {
using CardTab = CardTabGUIControllerNew;
using Chain = ChestAndCardsLesson;

// The tutorial's own lesson, unless its single-phase variant has been started.
Chain& MainLesson() {
    // Chosen anew at each call, so a report reaches the variant as soon as that is running.
    if (TutorialMenu3ControllerNew::Instance->IsRunning()) return *TutorialMenu3ControllerNew::Instance;
    return *TutorialMenuController::Instance;
}
TutorialMenu3Controller& GoldenLesson() {
    return *TutorialMenu3Controller::Instance;
}
TutorialMenu2Controller& UpgradeLesson() {
    return *TutorialMenu2Controller::Instance;
}

// Only what can be done is asked for: a new card needs an empty slot, an upgrade its pieces.
Ref<UiRect> CardToUse() {
    // With a full deck the collection is not even asked, and the null leaves ChooseCard to look
    // for an upgrade.
    if (!Decks::FirstEmptySlot()) return nullptr;
    const CardTab::Slot card = CardTab::Instance->PointAtCollectionCard(CardTab::Lesson::Upgrade);
    return card ? card->TutorialHighlight : nullptr;
}

Ref<UiRect> CardToUpgrade() {
    const CardTab::Slot card = CardTab::Instance->RefreshCardEquipmentDeskTutorial(CardTab::Lesson::Upgrade);
    return card && card->IsReadyForUpgrade() ? card->TutorialHighlight : nullptr;
}

Ref<UiRect> CardWithGoldenSkin() {
    // The collection comes first; the deck is searched only when nothing was found there.
    CardTab::Slot card = CardTab::Instance->PointAtCollectionCard(CardTab::Lesson::GoldenSkin);
    if (!card) card = CardTab::Instance->RefreshCardEquipmentDeskTutorial(CardTab::Lesson::GoldenSkin);
    return card ? card->TutorialHighlight : nullptr;
}

// Both elements are replaced, even by null, so no card of an earlier choice stays behind. A card
// to use wins over one to upgrade: an empty slot and a new card give hint 6, a full deck with a
// card ready for upgrade gives 8, neither gives 12.
void ChooseCard(Chain& lesson) {
    const Ref<UiRect> toUse = CardToUse(), toUpgrade = CardToUpgrade();
    lesson.SetDataForStep6(toUse);
    lesson.SetDataForStep8(toUpgrade);
    lesson.CompleteTutStep(toUse ? Chain::STEP_6 : toUpgrade ? Chain::STEP_8 : Chain::STEP_12);
}

void OnCardTabRefreshed() {
    // Step 5 waits for the tab to open and step 7 for the used card to land; both then need the
    // same choice of the next card.
    if (MainLesson().IsInStep5() || MainLesson().IsInStep7()) {
        ChooseCard(MainLesson());
    } else if (GoldenLesson().IsInStep3()) {
        GoldenLesson().SetDataForStep4(CardWithGoldenSkin());
        GoldenLesson().CompleteTutStep();
    } else if (UpgradeLesson().IsInStep1()) {
        UpgradeLesson().SetDataForStep2(CardToUpgrade());
        UpgradeLesson().CompleteTutStep();
    }
}

void OnCardLanded() {
    // The landing completes nothing itself. Step 7 is completed in OnCardTabRefreshed, when the
    // tab reports its labels refreshed.
    if (MainLesson().IsInStep7()) CardTab::Instance->RefreshEquippmentNewLabel();
}

// The bar of a card of the deck has no Use button.
void OnCardBarShown(const CardActionBar& bar, Ref<UiRect> useButton) {
    // The bar's Upgrade button is pointed at while it is active, otherwise its Info button.
    const Ref<UiRect> details = bar.ButtonUpgrade_->object().IsActiveSelf() ? bar.ButtonUpgrade_ : bar.ButtonInfo_;
    if (useButton && MainLesson().IsInStep6()) {
        MainLesson().SetDataForStep7(useButton);
        MainLesson().CompleteTutStep(0);
    } else if (!useButton && MainLesson().IsInStep8()) {
        MainLesson().SetDataForStep9(details);
        MainLesson().CompleteTutStep(0);
    } else if (GoldenLesson().IsInStep4()) {
        // Either bar will do here, because CardWithGoldenSkin may have picked a card of the
        // collection or of the deck.
        GoldenLesson().SetDataForStep5(details);
        GoldenLesson().CompleteTutStep();
    } else if (UpgradeLesson().IsInStep2()) {
        UpgradeLesson().SetDataForStep3(details);
        UpgradeLesson().CompleteTutStep();
    }
}

void ListenToCardTab() {
    CardTab& tab = *CardTab::Instance;
    tab.NewLabelsRefreshed.Add(OnCardTabRefreshed);
    tab.CardLanded.Add(OnCardLanded);
    // The null passed for the deck's bar is what tells the two bars apart in OnCardBarShown.
    tab.CollectionPanelScript->Shown.Add(
        [bar = tab.CollectionPanelScript](EquippmentSlotGUI&) { OnCardBarShown(*bar, bar->ButtonUse_); });
    tab.EquipmentPanelScript->Shown.Add(
        [bar = tab.EquipmentPanelScript](EquippmentSlotGUI&) { OnCardBarShown(*bar, nullptr); });
}
}  // namespace

REGISTER_COMPONENT(MenuLessons);

void MenuLessons::Begin() {
    if (!std::exchange(isListening_, true)) ListenToCardTab();
    for (const Ref<StepLesson>& lesson : MainLesson().object().GetAll<StepLesson>()) lesson->ReadProfile();
}

bool MenuLessons::IsLeading() const {
    return MainLesson().Get<StepHighlight>()->IsLeading();
}

// ---- the battle tab ----

void MenuLessons::StartBattleTabOpened(Ref<UiRect> searchButton) {
    Chain& lesson = MainLesson();
    lesson.SetDataForStep12(searchButton);
    // Opening the tab is itself what step 11 asks for. In another step the lesson is started or
    // shown again, provided a menu lesson is due.
    if (lesson.IsInStep11()) return lesson.CompleteTutStep(0);
    if (MenuEntry::IsMenuLesson()) lesson.DisplayTutorial();
}

// Whatever step it has come to: no battle begins in the middle of a menu lesson.
void MenuLessons::FindMatchPressed() {
    if (MenuEntry::IsMenuLesson() || MainLesson().IsRunning()) MainLesson().CompleteFrom(Chain::STEP_12);
}

// ---- chests ----

void MenuLessons::ConfirmOpenChestShown(Ref<UiRect> button) {
    if (!MainLesson().IsInStep1()) return;
    MainLesson().SetDataForStep2(button);
    MainLesson().CompleteTutStep(0);
}

void MenuLessons::OpenChestConfirmed() {
    if (MainLesson().IsInStep2()) MainLesson().CompleteTutStep(0);
}

// A chest that is ready asks no question first.
bool MenuLessons::ChestOpened() {
    Chain& lesson = MainLesson();
    // A ready chest arrives here in step 1, a confirmed one in step 3. Both go on from step 3, so
    // the ready one skips the confirm button. The result tells the caller whether a lesson took
    // the chest.
    if (!lesson.IsInStep1() && !lesson.IsInStep3()) return false;
    const Ref<IDialogGUIPanel> dialog = DialogController::Instance->GetDialogByID(DIALOG_MENU_GUI::CLAIM_REWARD_DIALOG);
    // The claim dialog must exist by now, with its "Chest" child, because step 4 points into it.
    lesson.SetDataForStep4(dialog->object().FindBelow("Chest")->Get<UiRect>());
    lesson.CompleteFrom(Chain::STEP_3);
    return true;
}

void MenuLessons::ChestClosed() {
    if (MainLesson().IsInStep4()) MainLesson().CompleteTutStep(0);
}

// ---- cards ----

void MenuLessons::CardDetailsShown(Ref<UiRect> upgradeButton, Ref<UiRect> goldenSkinButton) {
    if (MainLesson().IsInStep9()) {
        MainLesson().SetDataForStep10(upgradeButton);
        MainLesson().CompleteTutStep(0);
    } else if (GoldenLesson().IsInStep5()) {
        GoldenLesson().SetDataForStep6(goldenSkinButton);
        GoldenLesson().CompleteTutStep();
    } else if (UpgradeLesson().IsInStep3()) {
        UpgradeLesson().SetDataForStep4(upgradeButton);
        UpgradeLesson().CompleteTutStep();
    }
}

void MenuLessons::UpgradePressed() {
    if (MainLesson().IsInStep10()) MainLesson().CompleteTutStep(0);
    if (UpgradeLesson().IsInStep4()) UpgradeLesson().CompleteTutStep();
}

void MenuLessons::GoldenSkinPressed() {
    if (!GoldenLesson().IsInStep6()) return;
    GoldenLesson().CompleteTutStep();
    CardTab::Instance->RefreshEquippmentNewLabel();  // the collection scrolls again
}

// ---- the shop ----

void MenuLessons::GoldenSkinOffered(Ref<UiRect> promotionButton, Ref<UiRect> slot) {
    if (!GoldenLesson().IsInStep0()) return;
    // Both elements are handed over before DisplayTutorial, which shows step 1 at once.
    GoldenLesson().SetDataForStep1(promotionButton);
    GoldenLesson().SetDataForStep2(slot);
    offeredSkin_ = slot->Get<ShopAvatarSlot>();
    GoldenLesson().DisplayTutorial();
}

void MenuLessons::ShopOpened() {
    if (!GoldenLesson().IsInStep1()) return;
    // This goes from step 1 to 2, the offer. If the skin is out of stock, a second completion goes
    // straight on to step 3, the card tab.
    GoldenLesson().CompleteTutStep();
    // Who has left this lesson half-way begins it again, and nobody can take a skin that he owns.
    if (offeredSkin_->IsOutOfStock()) GoldenLesson().CompleteTutStep();
}

bool MenuLessons::WantsGoldenSkinTaken() const {
    return GoldenLesson().IsInStep2();
}

void MenuLessons::GoldenSkinTaken() {
    if (WantsGoldenSkinTaken()) GoldenLesson().CompleteTutStep();
}
