/*
 * Runs the daily deals: the group counts down the time left, and each slot shows a deal as locked,
 * on sale or bought. A slot rolls its chest when it is initialized, then Refresh chooses
 * background, button and panels from the deal's state and leaves the goods to DailyDealView. A
 * touch opens the purchase dialog with the rolled contents, and the callback redraws the slot and
 * celebrates. Card deals also watch the player's pieces, which can change from elsewhere.
 */
#include "shop/offers/ShopDailyDealSlot.h"

#include "app/audio/AudioController.h"
#include "app/widgets/RewardView.h"
#include "design/ShopTables.h"
#include "dialogs/DialogController.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "menu/MenuController.h"
#include "shop/offers/DailyDealView.h"
#include "shop/offers/ShopOffers.h"
#include "shop/rules/DailyDealCountDownManager.h"
#include "shop/rules/DailyDeals.h"

REGISTER_COMPONENT(ShopDailyDealGroupController);
REGISTER_COMPONENT(ShopDailyDealSlot);

// By the deal's place: gift, chest, and the four rarities.
constexpr const char* DEAL_CARDS[] = {"shop_card_gold",  "shop_card_teal",   "shop_card_blue",
                                      "shop_card_green", "shop_card_violet", "shop_card_orange"};
// The deal's place is used as an index into this table unchecked, so there must be one picture for
// each place.
static_assert(std::size(DEAL_CARDS) == GAME_SETTING::MAX_DAILY_DEAL_SLOT);
constexpr float ONE_LINE = 40, TWO_LINES = 60;  // heights of a name: a card's has its rarity below

void ShopDailyDealGroupController::Describe(Fields& f) {
    PlainShopGroup::Describe(f);
    f("DescTxt", DescTxt);
}

void ShopDailyDealGroupController::Initialize() {
    PlainShopGroup::Initialize();
    MenuController::Instance->Offers->DailyDealCountdownManager_GO->SecondPassed.Add(
        this, &ShopDailyDealGroupController::RefreshDailyDealInfo);
    // Called once by hand, so the text need not wait for the first second to pass.
    RefreshDailyDealInfo();
}

void ShopDailyDealGroupController::RefreshDailyDealInfo() {
    // The label is optional in the template; a group without it shows no countdown.
    if (!DescTxt) return;
    const auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    // 3725 seconds become "01", "02" and "05": 3725 / 3600 = 1, then 62 % 60 = 2, then 3725 % 60 =
    // 5.
    const int remainSecond = DailyDeals::SecondsLeft();
    DescTxt->SetText(
        Text::Fill(LocalizeService::Instance->GetText("purchase_description_8"),
                   {twoDigits(remainSecond / 3600), twoDigits(remainSecond / 60 % 60), twoDigits(remainSecond % 60)}));
}

void ShopDailyDealSlot::Describe(Fields& f) {
    f("view", view_, Needed);
    f("goods", goods_, Needed);
    f("NameTxt", NameTxt, Needed);
    f("SoldOutTxt", SoldOutTxt, Needed);
    f("BottomPnl", BottomPnl, Needed);
    f("OwnedPnl", OwnedPnl, Needed);
    f("price", price_, Needed);
    f("MainBtn", MainBtn, Needed);
    f("BGImg", BGImg, Needed);
    f.Operation("OnTouchEvent", [this] { OnTouchEvent(); });
}

void ShopDailyDealSlot::OnInitialize(bool isFirstTime) {
    // Places count from 0 and names from 1, so the first slot is "Deal1".
    object().SetName("Deal" + std::to_string(DailyDeals::PlaceOf(Item) + 1));
    // Rolled here and not in Refresh, so that redrawing the slot does not change what the chest
    // holds. OnTouchEvent hands the same list to the purchase.
    if (Item.type() == userdata::CHEST) rewardItems = DailyDeals::RollChest(Item, Random::Shared());
    Refresh(isFirstTime);
}

void ShopDailyDealSlot::Refresh(bool) {
    const bool isBought = DailyDeals::IsBought(Item), isLocked = DailyDeals::IsLocked(Item);
    const bool isOnSale = !isBought && !isLocked;
    // Locked and bought deals share the dark card; the place matters only while the deal is on
    // sale.
    BGImg->SetSprite(isOnSale ? DEAL_CARDS[DailyDeals::PlaceOf(Item)] : "shop_card_night");
    MainBtn->SetInteractable(isOnSale);
    BottomPnl->SetActive(isOnSale);
    OwnedPnl->SetActive(isBought);
    // Nothing below is touched for a locked deal, shownCard_ included.
    if (isLocked) return view_->ShowLocked(Item);

    view_->Show(Item);
    // Update compares against this copy, so it has to be renewed whenever the card is drawn;
    // otherwise the slot would redraw each frame.
    shownCard_ = DailyDealView::CardOf(Item);
    NameTxt->SetText(Text::Upper(DailyDealView::NameOf(Item)));
    NameTxt->rect().SetHeight(Item.type() == userdata::CARD ? ONE_LINE : TWO_LINES);
    SoldOutTxt->SetText(
        LocalizeService::Instance->GetText(DailyDeals::IsFree(Item) ? "dailygift_button_1" : "PURCHASED"));
    price_->SetActive(Item.type() != userdata::CARD);  // its bar of pieces stands there; the dialog names the price
    goods_->SetClaimed(isBought);
    // Only a free deal that can still be taken shines.
    goods_->SetShining(isOnSale && DailyDeals::IsFree(Item));
}

// A chest from the next stall may hold pieces of the card that is on sale here.
void ShopDailyDealSlot::Update(float) {
    // Locked deals are left out because Refresh returns early for them without renewing
    // shownCard_, and the comparison below could then fail in each frame.
    if (Item.type() != userdata::CARD || DailyDeals::IsLocked(Item)) return;
    const CharacterSoldierKind card = DailyDealView::CardOf(Item);
    if (card.CurrentOwnedCardPieces != shownCard_.CurrentOwnedCardPieces ||
        card.CardUpgradeLevel != shownCard_.CardUpgradeLevel)
        Refresh(false);
}

void ShopDailyDealSlot::OnTouchEvent() {
    if (DailyDeals::IsLocked(Item)) return;
    AudioController::Instance->PlayButtonSound();
    DialogController& dialogs = *DialogController::Instance;
    // Stored before the dialog is shown, so the slot's position is there once the purchase goes
    // through.
    dialogs.SelectedPackPosition = transform().Position().xy();
    // The slot may be gone before the dialog answers, hence the Ref and its test.
    const auto onBought = [slot = Ref<ShopDailyDealSlot>(this)] {
        if (slot) slot->OnConfirmBuyItem();
    };
    dialogs.Show(Purchase{Item, rewardItems, onBought});
}

void ShopDailyDealSlot::OnConfirmBuyItem() {
    // Redrawn first, so that the celebration plays over the bought state and is not overwritten by
    // Show.
    Refresh(false);
    view_->Celebrate(Item);
}
