/*
 * Builds the name of a drawing from enum values, table rows and states, then looks it up through
 * GetSprite, which turns an absent name into nullptr. Cards take their word from the avatar tables
 * here, medals and chests take theirs from the design tables, and suffixes for level, team, lock,
 * skin or glow follow in a fixed order. Names must match the art exactly, since a mismatch shows
 * up only as a null drawing.
 */
#include "design/ResourceManager.h"

#include <algorithm>
#include <iterator>
#include <span>

#include "design/ChestTables.h"
#include "design/EconomyTables.h"
#include "design/Lookup.h"
#include "design/Talents.h"
#include "engine/core/Text.h"
#include "engine/draw/Atlas.h"

namespace {

// What the card of a class is called in the art; minions have none.
struct Avatar {
    SOLDIER_CLASS soldierClass;
    const char* name;
};
using C = SOLDIER_CLASS;
constexpr Avatar AVATARS[] = {
    {C::Swordman, "warriors"},
    {C::Gunner, "ranger"},
    {C::Giant, "giant"},
    {C::Cavalry, "knight"},
    {C::Priest, "priest"},
    {C::Lancer, "spear"},
    {C::Balloon, "balloon"},
    {C::Gladiator, "gladiator"},
    {C::Helicopter, "helicopter"},
    {C::Bandit, "sentry"},
    {C::Huntress, "bow_elf"},
    {C::Centaurus, "centaur"},
    {C::Treant, "treant"},
    {C::Druid, "druid"},
    {C::Grove, "mini_treant"},
    {C::Angel, "angel"},
    {C::Beast, "giant_orc"},
    {C::Spearman, "axe_thrower"},
    {C::Shaman, "priest_orc"},
    {C::Rider, "calvary_orc"},
    {C::Axe, "warrior_orc"},
    {C::Horde, "horde"},
    {C::WingsRider, "wind_rider"},
    {C::Bazooka, "bazooka_orc"},
    {C::Skeleton, "skeleton"},
    {C::Fletcher, "fletcher"},
    {C::Necromancer, "dark_lord"},
    {C::Dragon, "skulldragon"},
    {C::BombBat, "boombat"},
    {C::BombShip, "boomship"},
    {C::Core, "core"},
    {C::Void, "void"},
    {C::Prism, "prism"},
    {C::FrozenField, "frozen_field"},
    {C::Portal, "portal"},
    {C::CannonBall, "cannon_ball"},
    {C::DefendingWave, "defending_wave"},
    {C::TheDeath, "death"},
    {C::BallistaTower, "ballista_tower"},
};
constexpr Avatar TITAN_AVATARS[] = {
    {C::Thornbark, "thornbark"},      {C::ThornbarkSmall, "thornbark"}, {C::Gravebone, "gravebone"},
    {C::GraveboneSmall, "gravebone"}, {C::Frostmaw, "frostmaw"},        {C::FrostmawSmall, "frostmaw"},
    {C::Emberhorn, "emberhorn"},      {C::EmberhornSmall, "emberhorn"},
};

// The view refers to a string literal, so it stays valid for the whole run. An empty one is how
// GetSpriteName notices that it must try the titans, or give up.
std::string_view AvatarAmong(std::span<const Avatar> avatars, SOLDIER_CLASS soldierClass) {
    const auto avatar = std::ranges::find(avatars, soldierClass, &Avatar::soldierClass);
    return avatar == avatars.end() ? "" : avatar->name;
}

// Ranks in rows 0 to 7 have a medal for each level, those from row 8 on a single one.
constexpr int RANKS_WITH_LEVELS = 8;

// Designers' names hold blanks, also behind the word.
std::string MedalName(int rankID) {
    std::string name(design::Rows<design::Rank>()[rankID].name);
    std::erase(name, ' ');
    return "medal_" + name;
}
std::string MedalName(int rankID, int rankLvl) {
    // Row 7 at rankLvl 2 ends in "_3"; row 8 gets no number whatever its level.
    return MedalName(rankID) + (rankID < RANKS_WITH_LEVELS ? "_" + std::to_string(rankLvl + 1) : "");
}

}  // namespace

namespace ResourceManager {

const Sprite* GetSprite(const std::string& spriteName) {
    // A reference cannot stand for a missing drawing, so HasSprite is asked first. Callers get a
    // pointer to the sprite itself and do not own it.
    return HasSprite(spriteName) ? &FindSprite(spriteName) : nullptr;
}

std::string GetSpriteName(SOLDIER_CLASS soldierClass, bool isEnemySlot, bool isLocked, SOLDIER_SKIN_TYPE skinType) {
    std::string_view avatar = AvatarAmong(AVATARS, soldierClass);
    if (avatar.empty()) avatar = GetTitanName(soldierClass);
    if (avatar.empty()) return {};
    // Lock beats team: a locked card looks the same on both sides. An enemy's locked Giant in the
    // Ultimate skin becomes "giant_avatar_locked_ultimate", for a lock drops only the golden
    // suffix.
    std::string name = std::string(avatar) + "_avatar" + (isLocked ? "_locked" : isEnemySlot ? "_red" : "_blue");
    if (skinType == SOLDIER_SKIN_TYPE::Ultimate) name += "_ultimate";
    if (skinType == SOLDIER_SKIN_TYPE::Golden && !isLocked) name += "_gold";
    return name;
}

const Sprite* GetSlotSprite(SOLDIER_CLASS soldierClass, bool isEnemySlot, bool isLocked, SOLDIER_SKIN_TYPE skinType) {
    // GetSpriteName lets a skin value without a name pass as the plain card, so it is stopped
    // here.
    if (NameOf(skinType).empty()) return nullptr;
    return GetSprite(GetSpriteName(soldierClass, isEnemySlot, isLocked, skinType));
}

std::string_view GetTitanName(SOLDIER_CLASS soldierClass) {
    return AvatarAmong(TITAN_AVATARS, soldierClass);
}

SoldierDrawing GetSoldierSpineDataAssets(SOLDIER_CLASS soldierClass, bool isEnemy, SOLDIER_SKIN_TYPE skinType) {
    // The skeleton is named after the enum, not after AVATARS, and looks have affixes of their
    // own: a Golden unit is "+golden" here but "_gold" on its card.
    return {Text::Lower(NameOf(soldierClass)),
            std::string(isEnemy ? "red" : "blue").append(GetSoldierSkinTypeFileAffix(skinType))};
}

std::string_view GetSoldierSkinTypeFileAffix(SOLDIER_SKIN_TYPE skinType) {
    if (skinType == SOLDIER_SKIN_TYPE::Golden) return "+golden";
    return skinType == SOLDIER_SKIN_TYPE::Ultimate ? "+ultimate" : "";
}

const Sprite* GetRankMedalFromAtlas(int rankID, int rankLvl) {
    return GetSprite(MedalName(rankID, rankLvl));
}
const Sprite* GetLargeRankMedal(int rankID, int rankLvl) {
    return GetSprite(MedalName(rankID, rankLvl) + "_large");
}
const Sprite* GetRankMedalDisableFromAtlas(int rankID, int rankLvl) {
    return GetSprite(MedalName(rankID, rankLvl) + "_disable");
}
const Sprite* GetRankMedalGlowFromAtlas(int rankID) {
    // A rank without a glow of its own borrows that of row 0; the result is still null if that one
    // is absent too.
    const Sprite* const glow = GetSprite(MedalName(rankID) + "_glow");
    return glow != nullptr ? glow : GetSprite(MedalName(0) + "_glow");
}

std::string ChestName(int chestId) {
    // An id that yields no row falls back to row 0, so there is a name to return either way.
    // Blanks become underscores here, while MedalName removes them.
    const auto* look = design::RowAt<design::chest_list>(chestId);
    std::string name((look != nullptr ? *look : design::Rows<design::chest_list>()[0]).sprite_name);
    std::ranges::replace(name, ' ', '_');
    return name;
}
const Sprite* GetChestIconFromAtlas(int chestId) {
    return GetSprite(ChestName(chestId));
}
const Sprite* GetChestIconGlowFromAtlas(int chestId) {
    return GetSprite(ChestName(chestId) + "_glow");
}
const Sprite* GetChestIconDisableFromAtlas(int chestId) {
    return GetSprite(ChestName(chestId) + "_dark");
}

const Sprite* GetMiniMapIcon(MINI_MAP arena) {
    // The enum counts from 0 and the art from 1: value 0 gives "map_1".
    return GetSprite("map_" + std::to_string(static_cast<int>(arena) + 1));
}

static std::string TalentIcon(SIMPLE_TALENT_ID kind) {
    using enum SIMPLE_TALENT_ID;
    // There is no default, so a compiler can warn of a kind without a case. Such a kind gets the
    // empty name, which GetIconSkillTalent turns into nullptr.
    switch (kind) {
        case REDUCE_ATK_SPEED: return "icon_atkspeed";
        case ADD_MOVE_SPEED: return "icon_movespeed";
        case ADD_RANGE: return "icon_range";
        case REDUCE_DEPLOY: return "icon_deploytime";
        case REDUCE_STAMINA: return "icon_stamina";
        case ADD_COUNT: return "icon_count";
        case ADD_SUMMON: return "icon_summon";
        case ADD_AREA_DAMAGE: return "icon_areadamage";
        case HEALTH: return "icon_hp";
        case DAMAGE: return "icon_damage";
    }
    return {};
}
const Sprite* GetIconSkillTalent(bool isDisable, SIMPLE_TALENT_ID kind) {
    const std::string icon = TalentIcon(kind);
    return icon.empty() ? nullptr : GetSprite(icon + (isDisable ? "_disable" : "_available"));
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
    // The 0 in front is fixed text, not padding: value 0 gives "book_xp_01", but a value of 9
    // would give "book_xp_010".
    return GetSprite("book_xp_0" + std::to_string(static_cast<int>(book) + 1));
}
const Sprite* GetTrophyTomeBookSprite(TROPHY_TOME_BOOK book) {
    return GetSprite("book_trophy_0" + std::to_string(static_cast<int>(book) + 1));
}

}  // namespace ResourceManager
