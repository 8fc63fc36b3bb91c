#include "menu/rules/ChestOpening.h"

#include "design/Cards.h"
#include "profile/PlayerData.h"
#include "profile/RewardCards.h"
#include "quests/rules/DailyQuestController.h"
#include "save/StoredCard.h"

using Item = userdata::RewardItem;
using Card = CharacterSoldierKind;

namespace {

bool IsCard(const Card& card) {
    return card.SoldierRace != SOLDIER_RACE::NoneRace && card.SoldierClass != SOLDIER_CLASS::NoneClass;
}

void SplitCard(int total, const std::vector<Item*>& entries, Random& chance) {
    if (total < 1 || entries.empty()) return;
    const int least = total >= 10 ? total / 10 : 1;
    int remaining = total;
    for (size_t i = entries.size() - 1; i > 0; --i) {
        entries[i]->set_value(std::min(remaining, chance.Int(least, std::max(least, remaining / 2))));
        remaining -= entries[i]->value();
    }
    entries.front()->set_value(remaining);
}

Card GetRandomRewardCommonSolderPieceTutorial(bool IsNeedNew, const std::vector<Card>& chosen, Random& chance) {
    const PlayerData& profile = *PlayerData::Instance;
    const auto fits = [&](const Card& card) {
        const Card owned = profile.GetCard(card.SoldierRace, card.SoldierClass);
        const bool isChosen = std::ranges::count(chosen, card.SoldierClass, &Card::SoldierClass) > 0;
        if (isChosen || profile.IsOwnedAllCardPieces(card)) return false;
        if (DesignHelper::GetDesignSoldierLandId(card.SoldierRace, card.SoldierClass) != int(profile.GetCurrentMap()))
            return false;
        if (IsNeedNew) return !profile.IsUnlockCard(card);
        return profile.IsUnlockCard(card) &&
               owned.CurrentOwnedCardPieces < DesignHelper::GetDesignSoldierUpgradeInfo(card)._piece_require_next_level;
    };
    std::vector<Card> candidates;
    std::ranges::copy_if(ALL_AVAILABLE_CHARACTER_CARDS::GetAllCommonCharacter(), std::back_inserter(candidates), fits);
    return candidates.empty() ? Card{} : candidates[size_t(chance.Int(0, int(candidates.size())))];
}

Card DrawCard(const Item& item, const std::vector<Card>& drawn, int landId, bool isOfLesson, Random& chance) {
    const SOLDIER_RARITY_TYPE rarity = *DesignHelper::RarityOfPieces(item.id());
    if (rarity == SOLDIER_RARITY_TYPE::RARE && item.neednewcard()) return {SOLDIER_RACE::Elf, SOLDIER_CLASS::Druid};
    if (rarity == SOLDIER_RARITY_TYPE::COMMON && isOfLesson) {
        const Card card = GetRandomRewardCommonSolderPieceTutorial(item.neednewcard(), drawn, chance);
        return IsCard(card) ? card : DesignHelper::GetRandomRewardCommonSolderPiece({}, landId, true, chance);
    }
    return DesignHelper::GetRandomRewardSolderPiece(rarity, drawn, landId, false, chance);
}

// Returns what the player had before.
int64_t ClaimReward(const Item& item) {
    PlayerData& profile = *PlayerData::Instance;
    if (item.id() == Item::GEM || item.id() == Item::COIN) {
        const int64_t before =
            item.id() == Item::GEM ? profile.PlayerDataFile->money() : profile.PlayerDataFile->coin();
        item.id() == Item::GEM ? profile.AddGems(item.value()) : profile.AddCoin(item.value());
        return before;
    }
    const Card card = ReadCard(item.soldierkind());
    const int before = profile.GetCurrentNumBoughtPieceOfSolder(card.SoldierRace, card.SoldierClass);
    const bool isNew = profile.UnlockCharacterCardPiece(card, item.value());
    profile.IncreaseSyncXp();
    DailyQuestController::Instance->ReportDailyQuestCollectCard(item.value());
    profile.AddToNotifyUnitList(card, true);
    return isNew ? -1 : before;
}

void AddNews(int chestTypeId, const std::vector<ChestOpening::Reward>& rewards) {
    userdata::News& news = PlayerData::Instance->AddNews(userdata::News::CHEST);
    news.set_chesttypeid(chestTypeId);
    for (const ChestOpening::Reward& reward : rewards) {
        userdata::News::Reward& stored = *news.add_rewards();
        *stored.mutable_item() = reward.item;
        stored.set_before(reward.before);
    }
}

}  // namespace

void ChestOpening::ReRandomValueReward(RewardItems& items, Random& chance) {
    for (const int id : {Item::CHARACTER_PIECE_COMMON, Item::CHARACTER_PIECE_RARE, Item::CHARACTER_PIECE_EPIC,
                         Item::CHARACTER_PIECE_IMMOTAL}) {
        std::vector<Item*> entries;
        int total = 0;
        for (Item& item : items) {
            if (item.id() != id) continue;
            entries.push_back(&item);
            total += item.value();
        }
        SplitCard(total, entries, chance);
    }
}

std::vector<ChestOpening::Reward> ChestOpening::Grant(Chest chest, Random& chance) {
    ReRandomValueReward(chest.items, chance);
    std::vector<Reward> rewards;
    std::vector<Card> drawn;
    for (Item& item : chest.items) {
        const bool isPieces = DesignHelper::RarityOfPieces(item.id()).has_value();
        if (item.value() <= 0 || !(isPieces || item.id() == Item::GEM || item.id() == Item::COIN)) continue;
        if (isPieces) {
            Card card = DrawCard(item, drawn, chest.land, chest.isOfLesson, chance);
            // Fewer cards of this rarity can use pieces than the chest has entries: one of them comes twice.
            if (!IsCard(card)) card = DrawCard(item, {}, chest.land, false, chance);
            if (!IsCard(card)) continue;
            drawn.push_back(card);
            WriteCard(card, *item.mutable_soldierkind());
        }
        rewards.push_back({item});
    }
    for (Reward& reward : rewards) reward.before = ClaimReward(reward.item);
    if (!rewards.empty()) AddNews(chest.type, rewards);
    DailyQuestController::Instance->ReportDailyQuestOpenChest(chest.type, 1);
    chest.isPaidFor ? PlayerData::Instance->SavePlayerData(true) : PlayerData::Instance->SaveGain();
    return rewards;
}
