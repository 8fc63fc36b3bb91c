// What a quest asks of a set of cards: of the collection, to be drawn at all, and of the deck, to count a battle.
#pragma once

#include <span>

#include "foundation/CharacterSoldierKind.h"

class CardCondition {
public:
    enum class Cost { Low, High };  // below 4, and above 2: a card of 3 is both

    constexpr CardCondition() = default;  // asks nothing
    constexpr CardCondition(SOLDIER_CLASS unit) : CardCondition(unit, unit) {}
    constexpr CardCondition(SOLDIER_CLASS unit, SOLDIER_CLASS andUnit)
        : fact_(Fact::Class), first_(int(unit)), second_(int(andUnit)) {}
    constexpr CardCondition(SOLDIER_RACE race) : CardCondition(Fact::Race, int(race)) {}
    constexpr CardCondition(SOLDIER_RARITY_TYPE rarity) : CardCondition(Fact::Rarity, int(rarity)) {}
    constexpr CardCondition(Cost cost) : CardCondition(Fact::Cost, int(cost)) {}

    bool IsMetBy(std::span<const CharacterSoldierKind> cards) const;

private:
    enum class Fact { None, Class, Race, Rarity, Cost };
    constexpr CardCondition(Fact fact, int value) : fact_(fact), first_(value), second_(value) {}
    bool Fits(const CharacterSoldierKind& card, int value) const;

    Fact fact_ = Fact::None;
    int first_ = 0, second_ = 0;  // some card must fit each
};
