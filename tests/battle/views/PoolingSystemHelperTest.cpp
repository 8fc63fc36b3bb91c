/*
 * Pins the names of the templates that a unit needs and the list that is prepared for two decks.
 * GetPrefabNameForUnit answers for one unit on one side, while TemplatesToPreload joins both decks
 * into one list without repeats, which gets shorter when high quality is off.
 */
#include "battle/views/PoolingSystemHelper.h"

#include <gmock/gmock.h>

#include "engine/scene/Template.h"
#include "profile/FreshProfile.h"

using C = SOLDIER_CLASS;
using testing::ElementsAre;

TEST(PoolingSystemHelper, WhatAUnitNeeds) {
    EXPECT_THAT(PoolingSystemHelper::GetPrefabNameForUnit(C::Priest, true),
                ElementsAre("Priest_BLUE", "PriestAttackEff", "HuntressArrow_BLUE", "BallistaArrow_BLUE",
                            "air_attack_explosion", "air_explosion_01", "AttackDownBuffAvatar", "StunEffect",
                            "DefendingWaveEffect_BLUE"));
    // A Sentry's list begins with an arrow, where the Priest's begins with a view.
    EXPECT_EQ(PoolingSystemHelper::GetPrefabNameForUnit(C::Sentry, false)[0], "HuntressArrow_RED");
    for (const EnumName& member : EnumNames<C>::All())
        for (const bool isHome : {true, false})
            for (const std::string& name : PoolingSystemHelper::GetPrefabNameForUnit(C(member.value), isHome))
                EXPECT_NE(Template::Find(name), nullptr) << name << " of " << member.name;
    // Every unit that can be deployed has a view of its own.
    for (const EnumName& member : EnumNames<C>::All())
        EXPECT_EQ(PoolingSystemHelper::GetPrefabNameForUnit(static_cast<C>(member.value), true).size() > 7,
                  member.name != "Sentry" && member.name != "NoneClass")
            << member.name;
}

// A name is listed once, where it first comes up, so the second Treant adds nothing. The other
// side's Swordman brings his four names again, since those end in RED.
TEST(PoolingSystemHelper, LightGraphicsPrepareTheOwnSideOnly) {
    const std::vector<C> deck = {C::Swordman, C::Treant, C::Treant}, other = {C::Swordman};
    EXPECT_THAT(PoolingSystemHelper::TemplatesToPreload(deck, other),
                ElementsAre("Swordman_BLUE", "HuntressArrow_BLUE", "BallistaArrow_BLUE", "DefendingWaveEffect_BLUE",
                            "Treant_BLUE", "TreantMinion_BLUE", "Swordman_RED", "HuntressArrow_RED",
                            "BallistaArrow_RED", "DefendingWaveEffect_RED"));

    std::vector<C> everybody;
    for (const EnumName& member : EnumNames<C>::All()) everybody.push_back(static_cast<C>(member.value));
    EXPECT_EQ(PoolingSystemHelper::TemplatesToPreload(everybody, everybody).size(), 52u);
    const FreshProfile player;
    PlayerData::Instance->SetHighQuality(false);
    // Half of the 52 remains: the 26 names of the own side.
    EXPECT_EQ(PoolingSystemHelper::TemplatesToPreload(everybody, everybody).size(), 26u);
}
