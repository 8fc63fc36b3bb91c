/*
 * Turns ids, enum values and rows of the design tables into sprite names and looks these up in the
 * atlas. The helpers at the top only compose names; the getters add the ending for a look, such as
 * disabled or glowing, and hand the whole to GetSprite. A name without a sprite gives null, so
 * callers must be ready for it. Ids that index a design table have to be valid rows, because they
 * are used as they come.
 */
#include "foundation/ResourceManager.h"

#include <algorithm>
#include <cctype>

#include "design/EconomyTables.h"
#include "design/Talents.h"
#include "engine/draw/Atlas.h"

namespace {

std::string Lowered(std::string_view name) {
    std::string lowered(name);
    // std::tolower is undefined for negative values other than EOF, so each character goes in as
    // unsigned.
    std::ranges::transform(lowered, lowered.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    return lowered;
}

constexpr int RANKS_WITH_LEVELS = 8;

// Designers' names hold blanks, also behind the word.
std::string MedalName(int rankID) {
    std::string name(design::Rows<design::Rank>()[rankID].name);
    std::erase(name, ' ');
    return "medal_" + name;
}
std::string MedalName(int rankID, int rankLvl) {
    // Levels count from 0 but sprite names from 1: rank 3 at level 0 ends in "_1", while rank 8
    // has one medal whatever the level.
    return MedalName(rankID) + (rankID < RANKS_WITH_LEVELS ? "_" + std::to_string(rankLvl + 1) : "");
}
std::string ChestName(int chestId) {
    std::string name(design::Rows<design::chest_list>()[chestId].sprite_name);
    std::ranges::replace(name, ' ', '_');
    return name;
}

}  // namespace

namespace ResourceManager {

const Sprite* GetSprite(const std::string& spriteName) { return HasSprite(spriteName) ? &FindSprite(spriteName) : nullptr; }

const Sprite* GetSlotSprite(SOLDIER_CLASS soldierClass, bool isEnemySlot, bool isLocked, SOLDIER_SKIN_TYPE skinType) {
    const std::string card = "card_" + Lowered(NameOf(soldierClass)) + "_";
    // A locked slot looks disabled even when it is the enemy's.
    const std::string look = isLocked ? "_disable" : isEnemySlot ? "_red" : "";
    // From the exact card to the plainest: the skin in this look, the normal skin in this look,
    // then the normal card without any look.
    for (const std::string& name : {card + Lowered(NameOf(skinType)) + look, card + "normal" + look, card + "normal"})
        if (const Sprite* sprite = GetSprite(name)) return sprite;
    return nullptr;
}

const Sprite* GetRankMedalFromAtlas(int rankID, int rankLvl) { return GetSprite(MedalName(rankID, rankLvl)); }
const Sprite* GetRankMedalDisableFromAtlas(int rankID, int rankLvl) { return GetSprite(MedalName(rankID, rankLvl) + "_disable"); }
const Sprite* GetRankMedalGlowFromAtlas(int rankID) { return GetSprite(MedalName(rankID) + "_glow"); }

const Sprite* GetChestIconFromAtlas(int chestId) { return GetSprite(ChestName(chestId)); }
const Sprite* GetChestIconGlowFromAtlas(int chestId) { return GetSprite(ChestName(chestId) + "_glow"); }
const Sprite* GetChestIconDisableFromAtlas(int chestId) { return GetSprite(ChestName(chestId) + "_dark"); }

const Sprite* GetMiniMapIcon(MINI_MAP arena) { return GetSprite("map_" + std::to_string(static_cast<int>(arena) + 1)); }

const Sprite* GetIconSkillTalent(bool isDisable, SIMPLE_TALENT_ID kind) {
    // The order has to follow SIMPLE_TALENT_ID, whose value is the index.
    constexpr const char* ICONS[] = {"atkspeed", "movespeed", "range", "deploytime", "stamina",
                                     "count",    "summon",    "areadamage", "hp",    "damage"};
    const auto index = static_cast<size_t>(kind);
    // A negative kind has become a huge index, so this one test covers both ends.
    if (index >= std::size(ICONS)) return nullptr;
    return GetSprite(std::string("icon_") + ICONS[index] + (isDisable ? "_disable" : "_available"));
}

const Sprite* GetAuthenticationIconSprite(AUTHENTICATION_METHOD method) {
    switch (method) {
        case AUTHENTICATION_METHOD::Anonymous: return GetSprite("guest_mini");
        case AUTHENTICATION_METHOD::EmailPassword: return GetSprite("mail_mini");
        case AUTHENTICATION_METHOD::GooglePlayGame: return GetSprite("playstore_mini");
        case AUTHENTICATION_METHOD::Facebook: return GetSprite("face_mini");
        default: return nullptr;
    }
}

const Sprite* GetXpTomeBookSprite(XP_TOME_BOOK book) {
    return GetSprite("book_xp_0" + std::to_string(static_cast<int>(book) + 1));
}
const Sprite* GetTrophyTomeBookSprite(TROPHY_TOME_BOOK book) {
    return GetSprite("book_trophy_0" + std::to_string(static_cast<int>(book) + 1));
}

}  // namespace ResourceManager
