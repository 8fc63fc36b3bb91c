/*
 * Runs the errands around cards: upgrades, talents and decks. Most of them draw a random card that
 * meets their conditions and return false if there is none, before anything is touched. The rest
 * goes through the buttons, and at the end Expect compares the player's data with the aim. The
 * drawn card is a copy from before the touches, so its new state has to be read afresh.
 */
#include "cards/rules/Collection.h"
#include "cards/rules/Decks.h"
#include "cards/rules/TalentChoice.h"
#include "design/Cards.h"
#include "design/Talents.h"
#include "engine/core/Random.h"
#include "profile/PlayerData.h"
#include "robot/Errands.h"

namespace Errands {

using OwnedCard = CharacterSoldierKind;

// Filters a copy of the unlocked cards, so each fitting card has the same chance. The check for an
// empty list must come before the draw, which would have no valid index.
static std::optional<OwnedCard> AnyCard(Random& chance, const std::function<bool(const OwnedCard&)>& fits) {
    std::vector<OwnedCard> cards = GetUnlockCharacterKinds();
    std::erase_if(cards, std::not_fn(fits));
    if (cards.empty()) return std::nullopt;
    return cards[size_t(chance.Int(0, int(cards.size())))];
}

// The copy held by an errand keeps its old level; this reads the card again by race and class.
static OwnedCard AsItIsNow(const OwnedCard& card) {
    return PlayerData::Instance->GetCard(card.SoldierRace, card.SoldierClass);
}

static TalentBranchIndices TalentsOf(const OwnedCard& card) {
    return PlayerData::Instance->GetDataSoldierTalentBranchIndices(card.SoldierRace, card.SoldierClass);
}

static std::optional<TalentPrices> TalentPricesOf(const OwnedCard& card) {
    // Cards without a talent design have no prices, and asking here first keeps the price lookup
    // from being made for them.
    if (!DesignHelper::GetDesignSoldierTalent(card)) return std::nullopt;
    return DesignHelper::GetDesignSoldierTalentUnlockPrice(card);
}

static std::string DeckSlot(int slot) {
    // Slots count from 0 in the code but from 1 in the names of the objects: slot 0 is
    // "DeckPanel/Slot1".
    return "DeckPanel/Slot" + std::to_string(slot + 1);
}

// A card in the deck is touched in its slot; any other is looked up in the collection by the name
// of its class.
static void Select(Driver& game, const OwnedCard& card) {
    Touch(game, "TabCard");
    if (const std::optional<int> slot = Decks::SlotOf(card))
        Touch(game, DeckSlot(*slot));
    else
        Browse(game, "Card" + std::string(NameOf(card.SoldierClass)));
}

static void OpenDetails(Driver& game, const OwnedCard& card) {
    Select(game, card);
    // Whichever of the two buttons is there leads to the details.
    Touch(game, game.Find("Buttons/Upgrade") ? "Buttons/Upgrade" : "Buttons/Info");
}

bool UpgradeCard(Driver& game, Random& chance) {
    const auto card = AnyCard(chance, [](const OwnedCard& card) {
        const DesignSoldierCardUpgradeInfo step = DesignHelper::GetDesignSoldierUpgradeInfo(card);
        // All three must hold for the purchase to go through: a level left to reach, enough coins
        // and enough pieces.
        return card.CardUpgradeLevel < step._max_level && step._unlock_price <= Player().coin() &&
               card.CurrentOwnedCardPieces >= step._piece_require_next_level;
    });
    if (!card) return false;
    OpenDetails(game, *card);
    Touch(game, "InstantBuyBtn");
    Expect(game, "the card's next level", [&] { return AsItIsNow(*card).CardUpgradeLevel > card->CardUpgradeLevel; });
    return true;
}

bool ChooseTalent(Driver& game, Random& chance) {
    const auto card = AnyCard(chance, [](const OwnedCard& card) {
        const std::optional<TalentPrices> prices = TalentPricesOf(card);
        // Entry 2 belongs to level 3, so an unchosen one means that a choice is left. The dearer
        // of the two prices must be affordable, as the level is settled only after the draw.
        return prices && !TalentChoice::IsChosen(TalentsOf(card)[2]) &&
               std::max(prices->unlockLevel2, prices->unlockLevel3) <= Player().coin();
    });
    if (!card) return false;
    // Level 3 is taken once level 2 is chosen, otherwise level 2. The side is a toss of a coin.
    const TalentOption option{TalentChoice::IsChosen(TalentsOf(*card)[1]) ? 3 : 2, chance.Int(0, 2) == 0};
    OpenDetails(game, *card);
    Touch(game, "TalentBtn");
    Touch(game, "Talent" + std::to_string(option.level) + (option.isLeft ? "Left" : "Right"));
    Touch(game, "BuyTalent");
    Expect(game, "the talent", [&] { return TalentsOf(*card)[option.Entry()] == option.Value(); });
    return true;
}

// Then takes the choice that comes free with it.
bool ResetTalents(Driver& game, Random& chance) {
    const auto card = AnyCard(chance, [](const OwnedCard& card) {
        // The order matters: the prices are dereferenced only for a card whose level 2 talent is
        // already chosen.
        return TalentChoice::IsChosen(TalentsOf(card)[1]) && TalentPricesOf(card)->reset <= Player().money();
    });
    if (!card) return false;
    // Aims for the side that is not held now, so that the change can be seen. This works as long
    // as a default TalentOption stands for the left one.
    const TalentOption other{2, TalentsOf(*card)[1] != TalentOption{}.Value()};
    const int coins = Player().coin();
    OpenDetails(game, *card);
    for (const char* button :
         {"TalentBtn", "ResetTalents", "Footer/Buy", other.isLeft ? "Talent2Left" : "Talent2Right", "BuyTalent"})
        Touch(game, button);
    // The reset is paid from money(), and the choice after it is free, so the coins must be just
    // what they were before.
    Expect(game, "a free talent", [&] { return TalentsOf(*card)[1] == other.Value() && Player().coin() == coins; });
    return true;
}

bool EquipCard(Driver& game, Random& chance) {
    const auto card = AnyCard(chance, [](const OwnedCard& card) { return !Decks::SlotOf(card); });
    if (!card) return false;
    // Asked before the card is used. In a full deck "Use" is not enough: a slot must be touched as
    // well, whose card makes room.
    const bool isDeckFull = !Decks::FirstEmptySlot();
    Select(game, *card);
    Touch(game, "Use");
    if (isDeckFull) Touch(game, DeckSlot(chance.Int(0, PLAYER_SCENE_DATA::DECK_MAX_CARD)));
    Expect(game, "the card in the deck", [&] { return bool(Decks::SlotOf(*card)); });
    return true;
}

bool SwitchDeck(Driver& game, Random& chance) {
    // Int(1, 3) gives 1 or 2, so the active deck is never drawn again: from deck 2, a draw of 1
    // leads to (2 + 1) % 3 = 0, which is the button "Deck1".
    const int deck = (Decks::ActiveIndex() + chance.Int(1, 3)) % 3;
    Touch(game, "TabCard");
    Touch(game, "Deck" + std::to_string(deck + 1));
    Expect(game, "the other deck", [&] { return Decks::ActiveIndex() == deck; });
    return true;
}

}  // namespace Errands
