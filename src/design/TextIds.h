// Keys of texts that the code names itself.
#pragma once

#include <string_view>

// Gives each fixed text key one constant, so that code such as the unit builders uses a name the
// compiler checks instead of a loose string. The members are static and constexpr, so no object is
// needed and the header can be included in many places. The views point at string literals, which
// last for the whole run, so they can be kept in static tables. A constant's name and its value
// may differ, and the value is what a lookup has to match.
struct LANGUAGE_TEXT_ID {
    using Key = std::string_view;

    // Race names.
    static constexpr Key HUMAN_RACE_ID = "race human";
    static constexpr Key ELF_RACE_ID = "race elf";
    static constexpr Key ORC_RACE_ID = "race orc";
    static constexpr Key UNDEAD_RACE_ID = "race undead";

    // Unit names.
    static constexpr Key SWORDMAN_ID = "swordsman";
    static constexpr Key GUNNER_ID = "gunner";
    static constexpr Key GIANT_ID = "giant";
    static constexpr Key CAVALRY_ID = "cavalry";
    // Here the value is another word than the name: the key is "sorceress", while the description
    // below keeps "priest desc".
    static constexpr Key PRIEST_ID = "sorceress";
    static constexpr Key LANCER_ID = "lancer";
    static constexpr Key BALLOON_ID = "balloon";
    // The key is "infantry", as in its description key; the Gladiator unit also takes its numbers
    // from the Infantry table.
    static constexpr Key GLADIATOR_ID = "infantry";
    static constexpr Key HELICOPTER_ID = "helicopter";
    static constexpr Key BANDIT_ID = "bandit";
    static constexpr Key HUNTRESS_ID = "huntress";
    static constexpr Key DRUID_ID = "druid";
    static constexpr Key CENTAUR_ID = "centaur";
    static constexpr Key TREANT_ID = "treant";
    // Shared by two units, Grove and TreantMinion, so a change of this key renames both.
    static constexpr Key GROVE_ID = "grove";
    // Keyed as "guardian", but its description as "angel desc".
    static constexpr Key ANGEL_ID = "guardian";
    static constexpr Key BEAST_ID = "beast";
    static constexpr Key SPEARMAN_ID = "spearman";
    static constexpr Key SHAMAN_ID = "shaman";
    static constexpr Key RIDER_ID = "rider";
    static constexpr Key AXE_ID = "axe";
    // Keyed as "goblins", but its description as "horde desc".
    static constexpr Key HORDE_ID = "goblins";
    static constexpr Key WIND_RIDER_ID = "wind rider";
    static constexpr Key BAZOOKA_ID = "bazooka";
    // Serves both the Skeleton unit and the NecromancerMinion.
    static constexpr Key SKELETON_ID = "skeleton";
    static constexpr Key FLETCHER_ID = "fletcher";
    // The name key is "summoner", the description key "necromancer desc".
    static constexpr Key NECROMANCER_ID = "summoner";
    // The name key is "dark wings", the description key "dragon desc".
    static constexpr Key DRAGON_ID = "dark wings";
    // Used by BombBat and by BombShipMinion. The value has a space, "boom bat", which the
    // description key "boombat desc" lacks.
    static constexpr Key BOMBBATS_ID = "boom bat";
    static constexpr Key BOMBSHIP_ID = "boom ship";
    static constexpr Key VOID_ID = "void";
    static constexpr Key CORE_ID = "core";
    static constexpr Key PRISM_ID = "prism";

    // Unit descriptions.
    static constexpr Key SWORDMAN_DESC_ID = "swordman desc";
    static constexpr Key GUNNER_DESC_ID = "gunner desc";
    static constexpr Key GIANT_DESC_ID = "giant desc";
    // Spelled "calvary" in this key and "cavalry" in the name key, so neither can be derived from
    // the other.
    static constexpr Key CAVALRY_DESC_ID = "calvary desc";
    static constexpr Key PRIEST_DESC_ID = "priest desc";
    static constexpr Key LANCER_DESC_ID = "lancer desc";
    static constexpr Key BALLOON_DESC_ID = "balloon desc";
    static constexpr Key GLADIATOR_DESC_ID = "infantry desc";
    static constexpr Key HELICOPTER_DESC_ID = "helicopter desc";
    static constexpr Key BANDIT_DESC_ID = "bandit desc";
    static constexpr Key AXE_DESC_ID = "axe desc";
    static constexpr Key RIDER_DESC_ID = "rider desc";
    static constexpr Key SHAMAN_DESC_ID = "shaman desc";
    static constexpr Key HORDE_DESC_ID = "horde desc";
    // Belongs with WIND_RIDER_ID: the constants differ in their first word, and so do the values.
    static constexpr Key WINGS_RIDER_DESC_ID = "wings rider desc";
    static constexpr Key BAZOOKA_DESC_ID = "bazooka desc";
    static constexpr Key BEAST_DESC_ID = "beast desc";
    // The description key says "axe thrower", the name key "spearman".
    static constexpr Key SPEARMAN_DESC_ID = "axe thrower desc";
    static constexpr Key HUNTRESS_DESC_ID = "huntress desc";
    static constexpr Key CENTAUR_DESC_ID = "centaur desc";
    static constexpr Key DRUID_DESC_ID = "druid desc";
    static constexpr Key TREANT_DESC_ID = "treant desc";
    // Like GROVE_ID this serves both Grove and TreantMinion; its value says "bush".
    static constexpr Key GROVE_DESC_ID = "bush desc";
    static constexpr Key ANGEL_DESC_ID = "angel desc";
    static constexpr Key SKELETON_DESC_ID = "skeleton desc";
    static constexpr Key FLETCHER_DESC_ID = "fletcher desc";
    static constexpr Key NECROMANCER_DESC_ID = "necromancer desc";
    static constexpr Key DRAGON_DESC_ID = "dragon desc";
    static constexpr Key BOMBBAT_DESC_ID = "boombat desc";
    static constexpr Key BOMBSHIP_DESC_ID = "boomship desc";
    static constexpr Key VOID_DESC_ID = "void desc";
    static constexpr Key CORE_DESC_ID = "core desc";
    static constexpr Key PRISM_DESC_ID = "prism desc";

    // Tutorial.
    static constexpr Key TUT_TEXT_1_ID = "tutorial text 1";
    static constexpr Key TUT_TEXT_2_ID = "tutorial text 2";

    // Tome books.
    static constexpr Key XP_TOME_BOOK_DESCRIPTION_ID = "xp desc";
    static constexpr Key TROPHY_TOME_BOOK_DESCRIPTION_ID = "trophy desc";

    // Shop tab titles.
    static constexpr Key SHOP_TAB_TITLE_GOLDEN_AVATAR_ID = "golden avatar";
    // The titles of the books put "book" first, as in "book xp", while the description key has it
    // last, "desc xp book".
    static constexpr Key SHOP_TAB_TITLE_BOOK_OF_KNOWLEDGE_ID = "book xp";
    static constexpr Key SHOP_TAB_TITLE_BOOK_OF_TROPHY_ID = "book trophy";
    static constexpr Key SHOP_TAB_TITLE_TREASURE_OF_BOOK_ID = "book treasure";
    // Terrain, sticker, daily deal and promos follow one pattern: the description key is the title
    // key with "desc " in front, so "terrain" goes with "desc terrain".
    static constexpr Key SHOP_TAB_TITLE_TERRAIN_ID = "terrain";
    static constexpr Key SHOP_TAB_TITLE_GEM_ID = "gem";
    static constexpr Key SHOP_TAB_TITLE_STICKER_ID = "sticker";
    static constexpr Key SHOP_TAB_TITLE_DAILY_DEAL_ID = "daily deal";
    static constexpr Key SHOP_TAB_TITLE_PROMOTION_PACK_ID = "promos";

    // Shop tab descriptions.
    static constexpr Key SHOP_TAB_TITLE_DESC_AVATAR = "desc avatar";
    static constexpr Key SHOP_TAB_TITLE_DESC_XP_BOOK = "desc xp book";
    static constexpr Key SHOP_TAB_TITLE_DESC_TROPHY_BOOK = "desc trophy book";
    static constexpr Key SHOP_TAB_TITLE_DESC_TERRAIN = "desc terrain";
    static constexpr Key SHOP_TAB_TITLE_DESC_STICKER = "desc sticker";
    static constexpr Key SHOP_TAB_TITLE_DESC_TREASURE_TOME_BOOK = "desc treasure";
    // This key and the next end in "title" and have no partner among the titles above; the gem
    // tab, in turn, has a title but no description here.
    static constexpr Key SHOP_TAB_TITLE_DESC_COIN = "coin title";
    static constexpr Key SHOP_TAB_TITLE_DESC_TALENT_STONE = "talent stone title";
    static constexpr Key SHOP_TAB_TITLE_DESC_DAILY_DEAL_ID = "desc daily deal";
    static constexpr Key SHOP_TAB_TITLE_DESC_PROMOTION_PACK_ID = "desc promos";

    // Connection warnings.
    static constexpr Key DISCONNECT_WARNING_OTHER_PLAYER = "disconnect user";
    static constexpr Key DISCONNECT_WARNING_OWN_PLAYER = "disconnect from game";

    // Lucky refill.
    static constexpr Key TITLE_LUCKY_REFILL = "title lucky refill";
    static constexpr Key DESC_LUCKY_REFILL = "desc lucky refill";
};
