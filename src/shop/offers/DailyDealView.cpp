/*
 * Draws a deal of the day, be it a chest, card pieces or a gift, with its goods and price, or a
 * cover while it is locked. Show and ShowLocked are the two ways in, and each sets the cover
 * first, so one view can go from either state to the other. Celebrate plays the effects after a
 * purchase. Cards are looked up anew in the player's data each time, so the view keeps no copy of
 * a deal or of the card's progress.
 */
#include "shop/offers/DailyDealView.h"

#include "app/widgets/PieceBar.h"
#include "app/widgets/PriceButton.h"
#include "app/widgets/RewardView.h"
#include "cards/rules/CardTexts.h"
#include "design/DesignTexts.h"
#include "design/ResourceManager.h"
#include "design/ShopTables.h"
#include "design/UnitNames.h"
#include "design/WareNames.h"
#include "engine/draw/Effect.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/VellUtil.h"
#include "profile/PlayerData.h"
#include "save/StoredCard.h"
#include "shop/rules/DailyDeals.h"
#include "shop/rules/WarePictures.h"

REGISTER_COMPONENT(DailyDealView);

// Only race and class are taken from the deal. The rest is filled in from the player's data, so
// level and progress are the player's own and not those stored with the offer.
CharacterSoldierKind DailyDealView::CardOf(const Deal& deal) {
    const CharacterSoldierKind offered = ReadCard(deal.soldierkind());
    CharacterSoldierKind card{offered.SoldierRace, offered.SoldierClass};
    PlayerData::Instance->GetDataSoldierUpgradeCardInfo(card);
    return card;
}

std::string DailyDealView::NameOf(const Deal& deal) {
    if (deal.type() == userdata::CHEST) return DesignHelper::GetRewardChestNameFromID(deal.chesttypeid());
    if (deal.type() == userdata::CARD) return DesignHelper::GetUnitName(CardOf(deal).SoldierClass);
    // Gifts have no table entry to be named from here, so the deal's own name serves as the text
    // key.
    return DesignHelper::GetLocalizeText(deal.name());
}

void DailyDealView::Describe(Fields& f) {
    f("TopPnl", TopPnl, Needed);
    f("InactivePnl", InactivePnl, Needed);
    f("cover", cover_, Needed);
    f("DescTxt", DescTxt, Needed);
    // Not marked as Needed: a template may leave it out, which is why Show tests it before use.
    f("note", note_);
    f("InactiveTxt", InactiveTxt, Needed);
    f("goods", goods_, Needed);
    f("CardProgressBarPnl", CardProgressBarPnl, Needed);
    f("price", price_, Needed);
    f("sparkles", sparkles_, Needed);
    f("closeUp", isCloseUp_);
}

void DailyDealView::Show(const Deal& deal) {
    ShowCover(false);
    ShowGoods(deal);
    ShowPrice(deal);

    const bool isCard = deal.type() == userdata::CARD;
    DescTxt->object().SetActive(isCard);
    CardProgressBarPnl->object().SetActive(isCard);
    if (note_) note_->SetActive(isCard && PlayerData::Instance->IsMaxLevelCard(CardOf(deal)));
    // Bar and rarity have just been hidden for anything but a card, and CardOf would have no card
    // to look up.
    if (!isCard) return;
    DescTxt->SetText(CardTexts::Rarity(CardOf(deal)));
    CardProgressBarPnl->Show(CardOf(deal));
}

void DailyDealView::ShowCover(bool isShown) {
    TopPnl->SetActive(!isShown);
    InactivePnl->SetActive(isShown);
}

void DailyDealView::ShowLocked(const Deal& deal) {
    ShowCover(true);
    // The rarity is the distance from the common card's place: if that place were 1, a deal in
    // place 3 would get rarity 2. This holds only while the card places follow each other in order
    // of rarity.
    const int rarity = DailyDeals::PlaceOf(deal) - GAME_SETTING::DAILY_DEAL_OFFER_CARD_COMMON_SLOT_INDEX;
    cover_->SetSprite("shop_confirm_card_" + std::string(DesignHelper::GetSoldierRarityNameFromId(rarity)));
    InactiveTxt->SetText(VellUtil::Replace(LocalizeService::Instance->GetText("purchase_description_27"), "{x_level_x}",
                                           std::to_string(deal.requirelevel())));
}

void DailyDealView::Celebrate(const Deal& deal) {
    constexpr float BAR_SECONDS = 0.5f;
    goods_->Pop();
    sparkles_->Restart();
    // Call this after the purchase: CardOf then reads the new number of pieces, and the bar takes
    // half a second to get there.
    if (deal.type() == userdata::CARD) CardProgressBarPnl->Show(CardOf(deal), BAR_SECONDS);
}

void DailyDealView::ShowGoods(const Deal& deal) {
    if (deal.type() == userdata::CHEST) return goods_->ShowChest(deal.chesttypeid());
    if (deal.type() == userdata::CARD) return goods_->ShowCard(CardOf(deal), deal.value());
    // The picture is chosen by engname, and by name only where engname is empty.
    const std::string_view pile = WarePictures::OfGift(deal.engname().empty() ? deal.name() : deal.engname());
    goods_->ShowPicture(ResourceManager::GetSprite(isCloseUp_ ? WarePictures::CloseUp(pile) : std::string(pile)),
                        VellUtil::ConvertMoney(deal.value(), ',', true));
}

void DailyDealView::ShowPrice(const Deal& deal) {
    // Asked first, as a deal without any price would otherwise fall through to the last line and
    // show 0 coins.
    if (DailyDeals::IsFree(deal)) return price_->ShowFree();
    if (deal.gemprice() > 0) return price_->ShowGems(deal.gemprice());
    price_->ShowCoins(deal.coinprice());
}
