#include "menu/chests/RewardInfoPanel.h"

#include "app/widgets/PieceBar.h"
#include "engine/core/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/VellUtil.h"
#include "profile/PlayerData.h"
#include "profile/RewardCards.h"
#include "save/StoredCard.h"

REGISTER_COMPONENT(RewardInfoPanel);

static std::string LocalizeRarity(SOLDIER_RARITY_TYPE rarity) {
    return std::string(LocalizeService::Instance->GetText("open_chest_text_" + std::to_string(5 + int(rarity))));
}

static void Pulse(Object& part) {
    Tween::CompleteAll(part.transform);
    Tween::PunchScale(&part, {0.12f, 0.12f}, 0.12f, 1);
}

void RewardInfoPanel::Describe(Fields& f) {
    f("name", name_, Needed);
    f("description", description_, Needed);
    f("InfoCoinGemPnl", InfoCoinGemPnl, Needed);
    f("InfoCoinGemValueTxt", InfoCoinGemValueTxt, Needed);
    f("InfoCoinGemIconImg", InfoCoinGemIconImg, Needed);
    f("InfoCardPnl", InfoCardPnl, Needed);
    f("InfoCardUpgradeAvalableTxt", InfoCardUpgradeAvalableTxt, Needed);
    f("pieces", pieces_, Needed);
}

void RewardInfoPanel::SetRewardInfo(const ChestOpening::Reward& reward) {
    const LocalizeService& texts = *LocalizeService::Instance;
    const userdata::RewardItem& item = reward.item;
    const auto rarity = DesignHelper::RarityOfPieces(item.id());
    reward_ = reward;
    object().SetActive(true);
    InfoCardPnl->SetActive(rarity.has_value());
    InfoCoinGemPnl->SetActive(!rarity);
    if (rarity) {
        name_->SetText(texts.GetText("unit_text_" + Text::Lower(NameOf(ReadCard(item.soldierkind()).SoldierClass))));
        description_->SetText(LocalizeRarity(*rarity));
    } else {
        const bool isGems = item.id() == item.GEM;
        name_->SetText(Text::Upper(texts.GetText(isGems ? "purchase_title_5" : "open_chest_text_1")));
        description_->SetText(texts.GetText(isGems ? "Your_Gems" : "open_chest_text_3"));
        InfoCoinGemIconImg->SetSprite(isGems ? "gem" : "coin_icon");
    }
    ShowCounted(0, false);
    transform().SetLocalPosition({50, 0});
    Tween::LocalMoveX(&object(), 0, 0.2f).Ease(Ease::OutSine);
}

void RewardInfoPanel::ShowCounted(int amount, bool needEffect) {
    const int total = int(std::clamp<int64_t>(reward_.before + amount, 0, INT32_MAX));
    if (InfoCardPnl->IsActiveSelf()) return UpdateRewardCardInfo(total, needEffect);
    InfoCoinGemValueTxt->SetText(VellUtil::ConvertMoney(total, ',', true));
    if (needEffect) Pulse(*InfoCoinGemPnl);
}

void RewardInfoPanel::UpdateRewardCardInfo(int pieces, bool needEffect) {
    CharacterSoldierKind card = ReadCard(reward_.item.soldierkind());
    PlayerData::Instance->GetDataSoldierUpgradeCardInfo(card);
    card.CurrentOwnedCardPieces = pieces;
    pieces_->Show(card);
    InfoCardUpgradeAvalableTxt->SetActive(pieces_->IsReady());
    if (needEffect && reward_.item.id() != userdata::RewardItem::CHARACTER_PIECE_IMMOTAL) Pulse(*InfoCardPnl);
}
