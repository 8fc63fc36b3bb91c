/*
 * Picks the two sprites of a small card picture from its class, skin, rarity and look.
 */
#include "app/widgets/CardIcon.h"

#include "design/ResourceManager.h"
#include "design/UnitNames.h"
#include "engine/ui/Image.h"

static std::string_view IconFrameOf(const CharacterSoldierKind& card, CardIconLook look) {
    // The order decides: a locked card looks common even in a golden skin, and gold goes before
    // rarity.
    if (look == CardIconLook::Locked) return "common";
    if (card.SoldierSkinType == SOLDIER_SKIN_TYPE::Golden) return "gold";
    return DesignHelper::GetSoldierRarityNameFromId(
        DesignHelper::GetDesignSoldierRarityType(card.SoldierRace, card.SoldierClass));
}

void ShowCardIcon(const Object& icon, const CharacterSoldierKind& card, CardIconLook look) {
    // Both children must exist and carry an image, as neither is checked.
    icon.Child(0)->Get<Image>()->SetSprite(ResourceManager::GetSlotSprite(
        card.SoldierClass, look == CardIconLook::Enemy, look == CardIconLook::Locked, card.SoldierSkinType));
    icon.Child(1)->Get<Image>()->SetSprite(
        ResourceManager::GetGameBattleSprite("card_tile_" + std::string(IconFrameOf(card, look))));
}
