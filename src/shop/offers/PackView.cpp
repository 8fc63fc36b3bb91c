/*
 * Draws a pack from plain values that its slot hands over. Bonuses go to the left panel and
 * rewards to the right one; both panels are emptied and built again from templates at each call,
 * so a refresh leaves no doubles. The bonuses that ShowBonuses makes are remembered, because
 * LetBonusesRise later animates those same objects. Amounts pass through PackAmountForm, which
 * sets sign and colour to suit the language.
 */
#include "shop/offers/PackView.h"

#include "design/ResourceManager.h"
#include "design/WareNames.h"
#include "engine/core/Text.h"
#include "engine/core/Tween.h"
#include "engine/draw/Effect.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/AssetNames.h"
#include "foundation/LocalizeService.h"
#include "foundation/VellUtil.h"
#include "quests/pages/ItemController.h"
#include "shop/page/PackRewardViews.h"
#include "shop/rules/WarePictures.h"

REGISTER_COMPONENT(PackView);

namespace {

// The rise is shorter than SOLD_PACK_STAYS (0.65) in PackArrival.h, so one that starts together
// with that wait ends before the offer is withdrawn.
constexpr float PACK_BONUS_RISE = 50, PACK_BONUS_SECONDS = 0.5f;

// Persian puts the sign on the other side.
struct PackAmountForm {
    const char *usual, *persian;

    // The language is read at each call. For 50 common pieces the usual form gives "X50", the
    // Persian one "50X".
    std::string Of(std::string_view number) const {
        return Text::Fill(LocalizeService::Instance->GetCurrentGameLanguage() == "fa" ? persian : usual, {number});
    }
};

// One kind of card in the reward list. The order of the table is the order on screen, and a reward
// whose id is in no line gets no card.
struct PackCardLine {
    int rewardId;
    std::string_view sprite, captionKey;
    PackAmountForm form;
};

using PackSprites = SPRITE_NAME_RESOURCE;
// clang-format off
constexpr PackCardLine PACK_CARD_LINES[] = {
    {userdata::RewardItem::CHARACTER_PIECE_IMMOTAL, PackSprites::SHOP_CONFIRM_CARD_IMMORTAL, "info_text_immortal",
     {"<color=#13E716>X{0}</color>", "<color=#13E716>{0}X</color>"}},
    {userdata::RewardItem::CHARACTER_PIECE_EPIC,    PackSprites::SHOP_CONFIRM_CARD_EPIC,     "info_text_epic",
     {"<color=#FF2FFD>X{0}</color>", "<color=#FF2FFD>{0}X</color>"}},
    {userdata::RewardItem::CHARACTER_PIECE_RARE,    PackSprites::SHOP_CONFIRM_CARD_RARE,     "info_text_rare",
     {"<color=#FC952F>X{0}</color>", "<color=#FC952F>{0}X</color>"}},
    {userdata::RewardItem::CHARACTER_PIECE_COMMON,  PackSprites::SHOP_CONFIRM_CARD_COMMON,   "info_text_common",
     {"X{0}", "{0}X"}},
};
// clang-format on
constexpr PackAmountForm PACK_COINS{"+<color=#FFEA00FF>{0}</color>", "<color=#FFEA00FF>{0}</color>+"};
constexpr PackAmountForm PACK_GEMS{"+<color=#ed3511>{0}</color>", "<color=#ed3511>{0}</color>+"};

std::string ShortPackAmount(int amount) {
    return VellUtil::ConvertMoney(amount, ',', true);
}

// This relies on Destroy taking the child out of the panel at once; if the child stayed until
// later, the loop would not end.
void EmptyPackPanel(const Object& panel) {
    while (panel.ChildCount() > 0) panel.Child(0)->Destroy();
}

}  // namespace

void PackView::Describe(Fields& f) {
    f("TreasureIconImg", TreasureIconImg, Needed);
    f("NameTxt", NameTxt, Needed);
    f("PackNameTxt", PackNameTxt, Needed);
    f("PriceTxt", PriceTxt, Needed);
    // This label and SaleText are optional: the land pack's slot does not write to them.
    f("PriceOldTxt", PriceOldTxt);
    f("TimeText", TimeText, Needed);
    f("SaleText", SaleText);
    f("LeftPnl", LeftPnl, Needed);
    f("RightPnl", RightPnl, Needed);
    f("cardItem", cardItem, Needed);
    f("moreItem", moreItem, Needed);
    f("curItem", curItem, Needed);
    f("chest", chest_, Needed);
    f("burst", burst_, Needed);
}

void PackView::ShowNames(const std::string& packName, const std::string& chestName) {
    // Translated before it is put in capitals, since the lookup takes the name as the tables spell
    // it.
    PackNameTxt->SetText(Text::Upper(DesignHelper::GetLocalizeText(packName)));
    NameTxt->SetText(Text::Upper(DesignHelper::GetLocalizeText(chestName)));
}

void PackView::ShowChest(int chestTypeId) {
    // A negative id stands for no chest, and both pictures stay as they are.
    if (chestTypeId < 0) return;
    const std::string chest = ResourceManager::ChestName(chestTypeId);
    // The groups' Face() reads this sprite's name back for the strip button, while chest_ gets the
    // close-up of the same chest.
    TreasureIconImg->SetSprite(chest);
    chest_->SetSprite(WarePictures::CloseUp(chest));
}

void PackView::ShowBonuses(int coins, int gems) {
    EmptyPackPanel(*LeftPnl);
    if (coins > 0)
        itemCoinBonus = AddBonus(PackSprites::PREMIUM_TRADING_SACK_OF_COINS, PACK_COINS.Of(ShortPackAmount(coins)));
    if (gems > 0) {
        itemGemBonus = AddBonus(PackSprites::PREMIUM_GEMS_1, PACK_GEMS.Of(ShortPackAmount(gems)));
        // The type has to be set before the Refresh below runs on the bonus.
        itemGemBonus->itemType = ItemController::ItemType::ITEM_TYPE_GEM;
    }
    LeftPnl->ForEachInChildren<ItemController>([](ItemController& bonus) { bonus.Refresh(); }, Inactive::Included);
}

// Makes one bonus in the left panel. The caller keeps the reference for LetBonusesRise.
Ref<ItemController> PackView::AddBonus(std::string_view sprite, const std::string& text) {
    const Ref<ItemController> bonus = Instantiate(moreItem, LeftPnl)->Get<ItemController>();
    bonus->itemImg->SetSprite(sprite);
    bonus->valueText->SetText(text);
    return bonus;
}

void PackView::ShowRewards(const RewardItems& rewards, Counts counts) {
    // Entries with the same id are added up: rare pieces of 20 and 30 become one card with 50.
    const auto sumOf = [&](int rewardId) {
        int sum = 0;
        for (const userdata::RewardItem& reward : rewards) sum += reward.id() == rewardId ? reward.value() : 0;
        return sum;
    };
    EmptyPackPanel(*RightPnl);
    for (const PackCardLine& line : PACK_CARD_LINES) {
        const int pieces = sumOf(line.rewardId);
        // A kind that the pack does not hold gets no card at all.
        if (pieces <= 0) continue;
        const Ref<CardItemController> cards = Instantiate(cardItem, RightPnl)->Get<CardItemController>();
        cards->cardImg->SetSprite(line.sprite);
        cards->valueText->SetText(
            line.form.Of(counts == Counts::Short ? ShortPackAmount(pieces) : std::to_string(pieces)));
        cards->cardType->SetText(LocalizeService::Instance->GetText(line.captionKey));
    }
    // Coins come last, below or after the cards, and are shortened whatever counts says.
    if (const int coins = sumOf(userdata::RewardItem::COIN); coins > 0)
        Instantiate(curItem, RightPnl)
            ->Get<CurentCItemConrtoller>()
            ->valueText->SetText(PACK_COINS.Of(ShortPackAmount(coins)));
}

void PackView::LetBonusesRise() {
    burst_->Play();
    // A missing bonus is skipped, such as the gems of a land pack.
    for (const Ref<ItemController>& bonus : {itemGemBonus, itemCoinBonus}) {
        if (!bonus) continue;
        // Picture, text and outline are moved and faded one by one, as the tweens act on each
        // graphic and not on the bonus as a whole.
        for (Graphic* part : std::initializer_list<Graphic*>{bonus->itemImg.get(), bonus->valueText.get(),
                                                             bonus->valueOutlineText.get()}) {
            part->FadeTo(0, PACK_BONUS_SECONDS).Ease(Ease::InQuart);
            // The target is relative to where the part stands now, so a second call would lift it
            // by another 50.
            Tween::LocalMoveY(&part->object(), part->transform().LocalPosition().y + PACK_BONUS_RISE,
                              PACK_BONUS_SECONDS);
        }
    }
}
