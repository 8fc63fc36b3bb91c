#include "quests/rules/CardCondition.h"

#include <algorithm>

#include "cards/rules/Decks.h"
#include "design/Cards.h"
#include "design/SoldierData.h"
#include "engine/core/Text.h"

namespace {

using enum SOLDIER_CLASS;

struct Keyword {
    std::string_view word;
    CardCondition condition;
};
// Spelled as in the table of quests.
constexpr Keyword KEYWORDS[] = {
    {"swordman", Swordman},
    {"huntress", Huntress},
    {"priest", Priest},
    {"infantry and summoner", {Gladiator, Necromancer}},
    {"wind rider", WingsRider},
    {"centaur and dragon", {Centaurus, Dragon}},
    {"fletcher and boom ship", {Fletcher, BombShip}},
    {"balloon", Balloon},
    {"calvary", Cavalry},
    {"giant", Giant},
    {"human", SOLDIER_RACE::Human},
    {"elf", SOLDIER_RACE::Elf},
    {"undead", SOLDIER_RACE::Undead},
    {"orc", SOLDIER_RACE::Orc},
    {"common", SOLDIER_RARITY_TYPE::COMMON},
    {"rare", SOLDIER_RARITY_TYPE::RARE},
    {"epic", SOLDIER_RARITY_TYPE::EPIC},
    {"play low", CardCondition::Cost::Low},
    {"play high", CardCondition::Cost::High},
};

int DesignedCost(const CharacterSoldierKind& card) {
    if (IsEmpty(card)) return 0;
    return DesignHelper::GetDesignSoldierData({card.SoldierRace, card.SoldierClass}).Cost;
}

}  // namespace

CardCondition CardCondition::OfQuestName(std::string_view name) {
    const std::string lower = Text::Lower(name);
    for (const Keyword& keyword : KEYWORDS)
        if (lower.find(keyword.word) != lower.npos) return keyword.condition;
    return {};
}

bool CardCondition::IsMetBy(std::span<const CharacterSoldierKind> cards) const {
    const auto isAmongThem = [&](int value) {
        return std::ranges::any_of(cards, [&](const CharacterSoldierKind& card) { return Fits(card, value); });
    };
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
