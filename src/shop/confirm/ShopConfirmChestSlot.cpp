/*
 * Fills the confirm panel of a chest and carries out its sale. Either Initialize stores the id,
 * prices, land and rewards, and Refresh then draws them; whether dailyDeal_ was set decides later
 * which rules take the payment. The buy button reaches OnConfirmBuyItem through the base class,
 * and Pay must succeed there before the chest is granted. The panel and the grant use the same
 * stored rewards, so what is handed over is what was shown.
 */
#include "shop/confirm/ShopConfirmChestSlot.h"

#include "app/widgets/PriceButton.h"
#include "app/widgets/RewardView.h"
#include "design/ResourceManager.h"
#include "design/ShopTables.h"
#include "engine/core/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/VellUtil.h"
#include "menu/rules/ChestOpening.h"
#include "online/AnalyticGoogleController.h"
#include "profile/PlayerData.h"
#include "shop/confirm/ChestSums.h"
#include "shop/rules/DailyDeals.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/WarePictures.h"

REGISTER_COMPONENT(ShopConfirmChestSlot);

void ShopConfirmChestSlot::Describe(Fields& f) {
    f("DescTxt", DescTxt, Needed);
    f("ChestIconImg", ChestIconImg, Needed);
    f("ChestSubNameTxt", ChestSubNameTxt, Needed);
    f("ChestSubNameBoardBgImg", ChestSubNameBoardBgImg, Needed);
    f("ChestSubNameCardIconImg", ChestSubNameCardIconImg, Needed);
    f("CoinValueTxt", CoinValueTxt, Needed);
    f("TotalCardValueTxt", TotalCardValueTxt, Needed);
    f("CardCommonPnl", cardPanels_[0], Needed);
    f("CardRarePnl", cardPanels_[1], Needed);
    f("CardEpicPnl", cardPanels_[2], Needed);
    f("CardImmonrtalPnl", cardPanels_[3], Needed);
    f("PurpleColor", PurpleColor, Needed);
}

// CoinPrice and dailyDeal_ are not touched here. In a fresh slot they are 0 and empty, so the
// button shows gems or free, and Pay takes the branch without a deal.
void ShopConfirmChestSlot::Initialize(const RoyalChestShopItem& chest, const Rewards& rewards,
                                      const Callback& callback) {
    ChestTypeId = chest.ChestTypeId;
    GemPrice = chest.Price;
    // The land is read once, when the chest is shown, and the same value goes into the grant
    // later.
    landId_ = int(PlayerData::Instance->GetCurrentMap());
    rewardItems = rewards;
    BuyCallback = callback;
    Refresh();
}

void ShopConfirmChestSlot::Initialize(const userdata::DailyDealShopItem& deal, const Rewards& rewards,
                                      const Callback& callback) {
    // The whole deal is kept, not just its prices, because Pay hands it to DailyDeals::BuyChest.
    dailyDeal_ = deal;
    ChestTypeId = deal.chesttypeid();
    CoinPrice = deal.coinprice();
    GemPrice = deal.gemprice();
    landId_ = deal.landid();
    rewardItems = rewards;
    BuyCallback = callback;
    Refresh();
}

void ShopConfirmChestSlot::Refresh() {
    NameTxt->SetText(Text::Upper(DesignHelper::GetRewardChestNameFromID(ChestTypeId)));
    ChestIconImg->SetSprite(WarePictures::CloseUp(ResourceManager::ChestName(ChestTypeId)));
    ShowSubName();
    ShowContents();
    // With 500 coins and 20 gems the button shows 500 coins; with 0 and 20 it shows gems; with 0
    // and 0 it is free. Pay picks the currency of its notice by the same test on CoinPrice, so the
    // two must change together.
    if (CoinPrice >= 1)
        MainBtn->ShowCoins(CoinPrice);
    else if (GemPrice >= 1)
        MainBtn->ShowGems(GemPrice);
    else
        MainBtn->ShowFree();
}

// "Arena 3", and from which arenas the cards are where there are several: "EPIC ARENA 1 - 3".
void ShopConfirmChestSlot::ShowSubName() {
    const LocalizeService& texts = *LocalizeService::Instance;
    // Lands count from 0 and arenas from 1: land 2 is arena 3.
    const int arena = landId_ + 1;
    const std::string &word = texts.GetText("info_text_arena"), number = std::to_string(arena);
    DescTxt->SetText(texts.Join({word, " ", number}));

    struct Look {
        std::string_view word, textKey, board, card;
        Color color;
    };
    // The first row whose word occurs in the sub-name wins. The last row must stay last: an empty
    // word is found in every string, so the search cannot run off the end, but placed earlier it
    // would hide the rows below it.
    const Look looks[] = {
        {"epic", "info_text_epic", "shop_confirm_purple_board", "shop_confirm_card_epic_glow", PurpleColor},
        {"immortal", "info_text_immortal", "shop_confirm_green_board", "shop_confirm_card_immortal_glow", {0, 1, 0, 1}},
        {"treasure", "TREASURE", "shop_confirm_dark_board", "shop_confirm_card_orange", {1, 1, 1, 1}},
        {"", "", "shop_confirm_dark_board", "shop_confirm_card_orange", {1, 1, 1, 1}},
    };
    const std::string_view subName = DesignHelper::GetRewardChestSubNameFromID(ChestTypeId);
    const Look& look =
        *std::ranges::find_if(looks, [&](const Look& l) { return subName.find(l.word) != subName.npos; });
    ChestSubNameBoardBgImg->SetSprite(look.board);
    ChestSubNameCardIconImg->SetSprite(look.card);
    ChestSubNameTxt->color = look.color;
    // The fallback row has no text key, so a sub-name that matches no word is shown as it is.
    const std::string_view kind = look.textKey.empty() ? subName : texts.GetText(look.textKey);
    // Arena 2 gives "1 - 2" and arena 4 gives "1 - 4". For arena 1, or from 5 on, the kind stands
    // alone.
    const bool hasRange = arena >= 2 && arena <= 4;
    ChestSubNameTxt->SetText(Text::Upper(hasRange ? texts.Join({kind, " ", word, " ", "1", " - ", number}) : kind));
}

void ShopConfirmChestSlot::ShowContents() {
    const auto times = [](int pieces) { return "X" + VellUtil::ConvertMoney(pieces, ',', true); };
    const ChestSums sums(rewardItems);
    CoinValueTxt->SetText(VellUtil::ConvertMoney(sums.CoinValue, ',', true));
    TotalCardValueTxt->SetText(times(sums.AllPieces()));
    // One index runs through the panels, RARITIES and pieces, so the order in which Describe binds
    // the four panels must match RARITIES. A rarity without pieces has its panel hidden.
    for (size_t i = 0; i < cardPanels_.size(); ++i) {
        cardPanels_[i]->ShowCards(ChestSums::RARITIES[i], sums.pieces[i]);
        cardPanels_[i]->SetText(times(sums.pieces[i]));
        cardPanels_[i]->object().SetActive(sums.pieces[i] >= 1);
    }
}

bool ShopConfirmChestSlot::Pay() {
    using enum DailyDeals::Outcome;
    DailyDeals::Outcome outcome = Gone;  // an empty chest is not for sale
    // With no rewards both branches are skipped, nothing is charged, and the outcome stays Gone,
    // which closes the dialog.
    if (!rewardItems.empty() && dailyDeal_)
        outcome = DailyDeals::BuyChest(*dailyDeal_);
    else if (!rewardItems.empty())
        outcome = IAPManagerController::Instance->BuyDailyDealOfferChestItemByGem(GemPrice) ? Done : TooDear;

    if (outcome == TooDear) Refuse(CoinPrice >= 1 ? Shortage::COIN : Shortage::GEM);
    if (outcome == Gone) CloseAsGone();
    return outcome == Done;
}

// Granting the chest saves, the price too.
void ShopConfirmChestSlot::OnConfirmBuyItem() {
    if (!Pay()) return;
    // The slot index counts from 0, the name from 1: an index of 5 would be logged as
    // "Daily_Deal_Slot_6".
    const std::string dealName =
        "Daily_Deal_Slot_" + std::to_string(GAME_SETTING::DAILY_DEAL_OFFER_CHEST_SLOT_INDEX + 1);
    AnalyticGoogleController::LogEventShopItem(NameTxt->Text(), dailyDeal_ ? dealName : NameTxt->Text(), true);
    // Taken out before ShowSold, which would otherwise run it before the chest is granted.
    // ShowSold then finds BuyCallback empty and skips it, and the callback runs last.
    const Callback callback = std::exchange(BuyCallback, {});
    ShowSold();  // first: the purses show the price, and the contents only when they are revealed
    ChestOpening::Grant({ChestTypeId, rewardItems, landId_});
    if (callback) callback();
}
