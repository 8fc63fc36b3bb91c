/*
 * Decides whether a set of cards meets a condition on class, race, rarity or cost. IsMetBy looks
 * for a card for each of the two values and leaves the comparison of a single card to Fits, which
 * asks the design tables for rarity and cost.
 */
#include "quests/rules/CardCondition.h"

#include <algorithm>

#include "cards/rules/Decks.h"
#include "design/Cards.h"
#include "design/SoldierData.h"

namespace {

// An empty card has no design to look up and costs 0, which is below the limit of Low.
int DesignedCost(const CharacterSoldierKind& card) {
    if (IsEmpty(card)) return 0;
    return DesignHelper::GetDesignSoldierData({card.SoldierRace, card.SoldierClass}).Cost;
}

}  // namespace

bool CardCondition::IsMetBy(std::span<const CharacterSoldierKind> cards) const {
    const auto isAmongThem = [&](int value) {
        return std::ranges::any_of(cards, [&](const CharacterSoldierKind& card) { return Fits(card, value); });
    };
    // A condition without a fact holds even for no cards at all. Where both values are equal, one
    // search is enough; two different classes need two cards.
    return fact_ == Fact::None || (isAmongThem(first_) && (second_ == first_ || isAmongThem(second_)));
}

bool CardCondition::Fits(const CharacterSoldierKind& card, int value) const {
    switch (fact_) {
        case Fact::None: return true;
        case Fact::Class: return int(card.SoldierClass) == value;
        case Fact::Race: return int(card.SoldierRace) == value;
        case Fact::Rarity:
            return DesignHelper::GetDesignSoldierRarityType(card.SoldierRace, card.SoldierClass) == value;
        case Fact::Cost: return Cost(value) == Cost::Low ? DesignedCost(card) < 4 : DesignedCost(card) > 2;
    }
    return false;
}
