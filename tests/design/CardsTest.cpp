/*
 * Reads the card design data through its lookup functions and compares the answers with known
 * entries: rarity, land, upgrade price, unlocks by level and the lists of the catalogue. Some
 * lists are compared as text made by Names, which keeps order, repeats and empty places visible.
 * Pairs without an entry are tested too, as the lookups answer them with -1 or an empty record.
 */
#include "design/Cards.h"

#include <algorithm>

#include <gtest/gtest.h>

namespace {

using enum SOLDIER_RACE;
using C = SOLDIER_CLASS;

// "Swordman Gunner - -": an empty card is a dash.
std::string Names(const Cards& cards) {
    std::string names;
    for (const CharacterSoldierKind& card : cards)
        names += (names.empty() ? "" : " ") +
                 std::string(card.SoldierClass == C::NoneClass ? "-" : NameOf(card.SoldierClass));
    return names;
}

TEST(Cards, RarityAndLand) {
    // A rarity of -1 marks a pair that has none: the Elf Angel has rarity 3, the Human one -1.
    // Such a pair can still have land 0, while for the Titan both are -1.
    struct Case {
        SOLDIER_RACE race;
        C unit;
        int rarity, land;
    };
    // clang-format off
    const Case cases[] = {
        {Human, C::Swordman, 0, 0}, {Elf, C::Angel, 3, 0},         {Orc, C::Bazooka, 2, 3},  {Elf, C::Grove, 0, 1},
        {Human, C::Lancer, 1, 2},   {Elf, C::TreantMinion, -1, 0}, {Human, C::Angel, -1, 0}, {Elf, C::Sentry, 0, 0},
        {Spell, C::TheDeath, 2, 2}, {Tower, C::BallistaTower, 0, 0}, {Titan, C::Frostmaw, -1, -1},
    };
    // clang-format on
    for (const Case& c : cases) {
        EXPECT_EQ(DesignHelper::GetDesignSoldierRarityType(c.race, c.unit), c.rarity) << NameOf(c.unit);
        EXPECT_EQ(DesignHelper::GetDesignSoldierLandId(c.race, c.unit), c.land) << NameOf(c.unit);
    }
}

TEST(Cards, WhatTheNextUpgradeCosts) {
    const auto info = [](SOLDIER_RACE race, C unit, int level) {
        CharacterSoldierKind card{race, unit};
        card.CardUpgradeLevel = level;
        return DesignHelper::GetDesignSoldierUpgradeInfo(card);
    };
    EXPECT_EQ(info(Human, C::Swordman, 1), (DesignSoldierCardUpgradeInfo{13, 2, 5, 4}));
    // At the top level just the maximum of 13 is filled in and the rest keeps its defaults; for
    // the Titan below the whole record is default.
    EXPECT_EQ(info(Human, C::Swordman, 13), (DesignSoldierCardUpgradeInfo{13}));
    EXPECT_EQ(info(Elf, C::Angel, 4), (DesignSoldierCardUpgradeInfo{5, 20, 100000, 1600}));
    EXPECT_EQ(info(Titan, C::Frostmaw, 1), DesignSoldierCardUpgradeInfo{});
    EXPECT_EQ(DesignHelper::GetDesignSoldierMaxCardPieces({Elf, C::Angel, {}, {}, 0, 0}), 1);
}

TEST(Cards, WhatPlayersGetAndWhen) {
    EXPECT_EQ(Names(DesignHelper::GetDesignUnlockNewCharacterByLevel(1)), "Swordman Huntress Giant Cavalry Axe - - -");
    EXPECT_EQ(Names(DesignHelper::GetDesignUnlockNewCharacterByLevel(20)), "Dragon BombShip - - -");
    // The cards of level 1 come first, without the Swordman, then those of level 2. Empty places
    // stay in and Lancer appears twice, so callers cannot treat the result as a set.
    EXPECT_EQ(Names(DesignHelper::GetDesignAllUnlockCharacterByLevel(2)),
              "Huntress Giant Cavalry Axe - - - Lancer Gladiator Lancer Druid Gunner - - -");
    EXPECT_EQ(Names(DesignHelper::GetDesignOriginalTeam()), "Giant Cavalry Huntress Swordman Gunner - - -");
    EXPECT_EQ(DesignHelper::GetDesignOriginalTeam()[4].SoldierSkinType, SOLDIER_SKIN_TYPE::Golden);
    EXPECT_EQ(Names(DesignHelper::GetDesignBonusCharacterByLevel(1)), "Swordman Huntress Giant Cavalry Axe");
    EXPECT_EQ(DesignHelper::GetDesignConstBonusCharacterByLevel(8).SoldierClass, C::Dragon);
    EXPECT_EQ(DesignHelper::GetDesignRequireLevelOfCharacter(Undead, C::Dragon), 8);
    EXPECT_EQ(DesignHelper::GetDesignRequireLevelOfCharacter(Undead, C::Prism), 1);
}

TEST(Cards, Catalogue) {
    using All = ALL_AVAILABLE_CHARACTER_CARDS;
    const Cards byRarity[] = {All::GetAllCommonCharacter(), All::GetAllRareCharacter(), All::GetAllEpicCharacter(),
                              All::GetAllImmotalCharacter()};
    size_t count = 0;
    // The index in byRarity is the rarity number, so the lists must stand in rising order. The
    // count at the end guards against a card that no list holds.
    for (int rarity = 0; rarity < int(std::size(byRarity)); ++rarity)
        for (const CharacterSoldierKind& card : byRarity[rarity]) {
            EXPECT_EQ(DesignHelper::GetDesignSoldierRarityType(card.SoldierRace, card.SoldierClass), rarity);
            ++count;
        }
    EXPECT_EQ(count, All::CHARACTERS.size());

    const auto has = [](const Cards& cards, C unit) {
        // A card listed twice counts as not there.
        return std::ranges::count(cards, unit, &CharacterSoldierKind::SoldierClass) == 1;
    };
    // Of the four tested cards of land 3, the second list loses Rider, which the array names, and
    // BombShip, with the flag false. Swordman, from land 0, shows that lower lands are not
    // included.
    const Cards atLand = All::GetAllCharacterAtLand(3),
                cheapOthers = All::GetAllCharacterAtLandNotInArray({{Orc, C::Rider}}, 3, false);
    for (const C unit : {C::Spearman, C::Fletcher, C::Rider, C::BombShip, C::Swordman}) {
        EXPECT_EQ(has(atLand, unit), unit != C::Swordman) << NameOf(unit);
        EXPECT_EQ(has(cheapOthers, unit), unit == C::Spearman || unit == C::Fletcher) << NameOf(unit);
    }
}

}  // namespace
