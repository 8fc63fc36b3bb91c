/*
 * Shows one reward as a picture or a card, with a text for its amount. Show picks the fitting
 * method by the item's id, and those methods end in ShowPicture, which resets what the previous
 * reward left visible. Claimed state, rays and the pop are set apart from this and outlast a
 * change of reward.
 */
#include "app/widgets/RewardView.h"

#include "app/widgets/CardView.h"
#include "design/ResourceManager.h"
#include "design/UnitNames.h"
#include "engine/draw/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/VellUtil.h"
#include "save/StoredCard.h"

REGISTER_COMPONENT(RewardView);

namespace {

// From these amounts on the next larger pile is shown.
using PileSteps = std::array<int, 5>;
constexpr PileSteps COIN_PILES = {100, 1000, 5000, 20000, 100000};
constexpr PileSteps GEM_PILES = {20, 200, 1000, 2500, 10000};

const Sprite* Pile(const std::string& goods, const PileSteps& steps, int amount) {
    // 1000 coins reach the steps 100 and 1000, so the count is 2 and the sprite shop_coin_3.
    // Amounts below the first step give 1, and those from the last step on give 6.
    const auto reached = std::ranges::count_if(steps, [amount](int step) { return amount >= step; });
    return ResourceManager::GetSprite("shop_" + goods + "_" + std::to_string(reached + 1));
}

std::string Amount(int amount) {
    return VellUtil::ConvertMoney(amount, ',', true);
}

// Zero or less gives an empty text, which is how a card is shown without a number.
std::string Times(int count) {
    return count > 0 ? "x" + Amount(count) : "";
}

}  // namespace

void RewardView::Describe(Fields& f) {
    f("goods", goods_, Needed);
    f("picture", picture_, Needed);
    f("card", card_, Needed);
    f("amount", amount_, Needed);
    f("tick", tick_, Needed);
    f("rays", rays_, Needed);
}

void RewardView::Show(const userdata::RewardItem& item) {
    using Item = userdata::RewardItem;
    const auto showPieces = [&](SOLDIER_RARITY_TYPE rarity) {
        // Pieces without a soldier class are for a card not yet known, so only the rarity is
        // shown.
        if (item.soldierkind().soldierclass() == userdata::NONE_CLASS) return ShowCards(rarity, item.value());
        ShowCard(ReadCard(item.soldierkind()), item.value());
    };
    switch (item.id()) {
        case Item::COIN: return ShowCoins(item.value());
        case Item::GEM: return ShowGems(item.value());
        case Item::EXP: return ShowPicture(ResourceManager::GetSprite("xp"), Amount(item.value()));
        case Item::CHARACTER_PIECE_COMMON: return showPieces(SOLDIER_RARITY_TYPE::COMMON);
        case Item::CHARACTER_PIECE_RARE: return showPieces(SOLDIER_RARITY_TYPE::RARE);
        case Item::CHARACTER_PIECE_EPIC: return showPieces(SOLDIER_RARITY_TYPE::EPIC);
        case Item::CHARACTER_PIECE_IMMOTAL: return showPieces(SOLDIER_RARITY_TYPE::IMMORTAL);
    }
    // An id that matches neither the cases above nor the ranges below keeps this null: the picture
    // is hidden and only the count appears.
    const Sprite* book = nullptr;
    // The subtraction turns the id into a book's index, so the ids from first to last must stay in
    // the same order as XP_TOME_BOOK. The glory books below depend on TROPHY_TOME_BOOK in the same
    // way.
    if (item.id() >= Item::BOOKLET_OF_KNOWLEDGE && item.id() <= Item::COMPENDIUM_OF_KNOWLEDGE)
        book = ResourceManager::GetXpTomeBookSprite(XP_TOME_BOOK(item.id() - Item::BOOKLET_OF_KNOWLEDGE));
    if (item.id() >= Item::BOOKLET_OF_GLORY && item.id() <= Item::COMPENDIUM_OF_GLORY)
        book = ResourceManager::GetTrophyTomeBookSprite(TROPHY_TOME_BOOK(item.id() - Item::BOOKLET_OF_GLORY));
    ShowPicture(book, Times(item.value()));
}

void RewardView::ShowCoins(int amount) {
    ShowPicture(Pile("coin", COIN_PILES, amount), Amount(amount));
}

void RewardView::ShowGems(int amount) {
    ShowPicture(Pile("gem", GEM_PILES, amount), Amount(amount));
}

void RewardView::ShowCard(const CharacterSoldierKind& card, int pieces) {
    // Must come first, because ShowPicture switches the card off.
    ShowPicture(nullptr, Times(pieces));
    card_->object().SetActive(true);
    card_->Show(card);
}

void RewardView::ShowCards(SOLDIER_RARITY_TYPE rarity, int pieces) {
    const std::string name(DesignHelper::GetSoldierRarityNameFromId(int(rarity)));
    ShowPicture(ResourceManager::GetSprite("shop_confirm_card_" + name), Times(pieces));
}

void RewardView::ShowChest(int chestTypeId, std::string_view text) {
    ShowPicture(ResourceManager::GetChestIconFromAtlas(chestTypeId), text);
}

void RewardView::ShowPicture(const Sprite* picture, std::string_view text) {
    card_->object().SetActive(false);
    picture_->object().SetActive(picture != nullptr);
    picture_->SetSprite(picture);
    SetText(text);
}

void RewardView::SetText(std::string_view text) {
    amount_->SetText(text);
}

void RewardView::SetClaimed(bool isClaimed) {
    goods_->Get<Group>()->alpha = isClaimed ? 0.45f : 1;
    tick_->SetActive(isClaimed);
}

void RewardView::SetShining(bool isShining) {
    // Returns when nothing changes, so repeated calls do not restart the turning.
    if (isShining == rays_->IsActiveSelf()) return;
    rays_->SetActive(isShining);
    Tween::DropAll(rays_->transform);
    // One turn takes 18 seconds; the even speed hides the seam between loops.
    if (isShining) Tween::Rotate(rays_, -360, 18).Relative().Ease(Ease::Linear).Loops(-1);
}

void RewardView::Pop(float delay) {
    Tween::DropAll(goods_->transform);
    // With a delay it starts from nothing, so that it stays unseen while it waits; without one it
    // grows from 0.6.
    Tween::Scale(goods_, 1, 0.3f).From(delay > 0 ? 0 : 0.6f).Ease(Ease::OutBack).Delay(delay);
}
