/*
 * Shows what a chest of the row holds and offers to start its timer or to open it for gems. The
 * dialog type chosen in Initialize settles the caption, the time shown and the action of the
 * button. Refresh draws the fixed parts once, while ShowOffer runs again on every Update so that
 * time and price keep up with the chest. The chest's controller does the work and reports back to
 * OnBuyCompleted.
 */
#include "shop/confirm/WinningConfirmChestSlot.h"

#include "app/audio/AudioController.h"
#include "app/widgets/PriceButton.h"
#include "app/widgets/RewardView.h"
#include "design/ResourceManager.h"
#include "engine/core/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "menu/MenuLesson.h"
#include "menu/chests/WinningChestSlotController.h"
#include "shop/confirm/ChestSums.h"
#include "shop/rules/WarePictures.h"

REGISTER_COMPONENT(WinningConfirmChestSlot);

using enum WinningConfirmChestSlot::enumDialogType;

// Whole minutes only, and never below zero: 5430 seconds are 90 minutes, shown as 1 and 30, while
// 59 seconds show as 0 and 0.
static std::string TimeText(int seconds) {
    const int minutes = std::max(0, seconds) / 60;
    return Text::Fill(LocalizeService::Instance->GetText("chest_hours_minutes"),
                      {std::to_string(minutes / 60), std::to_string(minutes % 60)});
}

void WinningConfirmChestSlot::Describe(Fields& f) {
    f("DescTxt", DescTxt, Needed);
    f("TimeWaitting", TimeWaitting, Needed);
    f("ContentDesc", ContentDesc, Needed);
    f("TittleText", TittleText, Needed);
    f("ChestIconImg", ChestIconImg, Needed);
    f("coins", coins_, Needed);
    f("cards", cards_, Needed);
}

void WinningConfirmChestSlot::Initialize(WinningChestSlotController& chestSlot, enumDialogType type) {
    chestCur = &chestSlot;
    typeDialog = type;
    Refresh();
    // Comes after Refresh, so the lesson gets the button of a panel that is already filled.
    MenuLesson::Instance->ConfirmOpenChestShown(MainBtn->Get<UiRect>());
}

void WinningConfirmChestSlot::Refresh() {
    const LocalizeService& texts = *LocalizeService::Instance;
    const WinningChest& chest = chestCur->Chest();
    NameTxt->SetText(Text::Upper(DesignHelper::GetRewardChestNameFromID(chestCur->GetChestTypeId())));
    ChestIconImg->SetSprite(WarePictures::CloseUp(ResourceManager::ChestName(chestCur->GetChestTypeId())));
    DescTxt->SetText(texts.Join({texts.GetText("info_text_arena"), " ", std::to_string(chest.Record().landid() + 1)}));
    const ChestSums sums(chest.Design()._reward_item_list);
    coins_->ShowCoins(sums.CoinValue);
    // The pieces of all rarities are added up into one number; COMMON is only what the view is
    // given to show them with.
    cards_->ShowCards(SOLDIER_RARITY_TYPE::COMMON, sums.AllPieces());
    // Indexed by the value of enumDialogType, so the captions must keep the order of the enum:
    // unlock, boost, open now.
    constexpr const char* CAPTIONS[] = {"chest_unlock_takes", "chest_opens_in", "chest_another_unlocking"};
    ContentDesc->SetText(texts.GetText(CAPTIONS[int(typeDialog)]));
    TittleText->SetActive(typeDialog != DIALOG_TYPE_UNLOCK);
    ShowOffer();
}

void WinningConfirmChestSlot::ShowOffer() {
    // The null test also covers an Update that comes before Initialize has set chestCur.
    if (!chestCur || chestCur->GetChestTypeId() < 0) return;  // opened: the dialog is on its way out
    const WinningChest& chest = chestCur->Chest();
    TimeWaitting->SetText(TimeText(typeDialog == DIALOG_TYPE_BOOST ? chest.GetRemainTime(-1) : chest.GetTimeWating()));
    const int price = chest.Price(typeDialog == DIALOG_TYPE_OPEN_NOW);
    // An unlock shows its time whatever the price is. For the other two a price of 0 hides time
    // and caption, and the button turns free.
    const bool waits = typeDialog == DIALOG_TYPE_UNLOCK || price > 0;
    TimeWaitting->object().SetActive(waits);
    ContentDesc->object().SetActive(waits);
    if (typeDialog == DIALOG_TYPE_UNLOCK)
        MainBtn->ShowText(LocalizeService::Instance->GetText("chest_unlock"));
    else if (price > 0)
        MainBtn->ShowGems(price);
    else
        MainBtn->ShowFree();
}

// Does not call ShowSold, so no stamp appears and IsSold does not block another press; the dialog
// is closed from OnBuyCompleted.
void WinningConfirmChestSlot::OnConfirmBuyItem() {
    AudioController::Instance->PlayButtonSound();
    MenuLesson::Instance->OpenChestConfirmed();  // before the chest's dialog tells of itself
    if (typeDialog == DIALOG_TYPE_UNLOCK)
        chestCur->OnButtonBeginOpen(OnBuyCompleted);
    else
        chestCur->OnButtonFastOpen(OnBuyCompleted, typeDialog == DIALOG_TYPE_OPEN_NOW, MainBtn->Price());
}

// Static, so the answer needs no slot to be alive when it arrives.
void WinningConfirmChestSlot::OnBuyCompleted(bool isSuccess) {
    DialogController& dialogs = *DialogController::Instance;
    if (!isSuccess) return dialogs.ShowNotEnoughNotify(DialogNavigationEnum::GEM);
    dialogs.SetIsExit(false);
    dialogs.OnTouchBlackScreenExit();
}
