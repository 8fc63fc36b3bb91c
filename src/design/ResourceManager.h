// Drawings that are found by what they show: cards, medals, chests, talents, arenas. None where the art has no such
// drawing; images take the result as it is.
#pragma once

#include <string>

#include "engine/draw/DrawList.h"
#include "foundation/Enums.h"

enum class SIMPLE_TALENT_ID;

namespace ResourceManager {

// The picture on a card: "warriors_avatar_red_gold". Minions have none, and a locked golden card shows the plain one.
std::string GetSpriteName(SOLDIER_CLASS soldierClass, bool isEnemySlot, bool isLocked, SOLDIER_SKIN_TYPE skinType);
const Sprite* GetSlotSprite(SOLDIER_CLASS soldierClass, bool isEnemySlot, bool isLocked, SOLDIER_SKIN_TYPE skinType);
inline const Sprite* GetLargeSlotSprite(SOLDIER_CLASS soldierClass, SOLDIER_SKIN_TYPE skinType, bool isEnemy,
                                        bool isLocked) {
    return GetSlotSprite(soldierClass, isEnemy, isLocked, skinType);
}

std::string_view GetTitanName(SOLDIER_CLASS soldierClass);  // of both its sizes; empty for all but titans

// What a SkeletonRenderer needs to show a unit.
struct SoldierDrawing {
    std::string skeleton, look;  // "giant", "red+golden"
};
SoldierDrawing GetSoldierSpineDataAssets(SOLDIER_CLASS soldierClass, bool isEnemy, SOLDIER_SKIN_TYPE skinType);
std::string_view GetSoldierSkinTypeFileAffix(SOLDIER_SKIN_TYPE skinType);  // what follows the team in a look

// `rankID` is the row in the table of ranks, `rankLvl` counts from 0.
const Sprite* GetRankMedalFromAtlas(int rankID, int rankLvl);
const Sprite* GetLargeRankMedal(int rankID, int rankLvl);  // for a medal that leads its screen
const Sprite* GetRankMedalDisableFromAtlas(int rankID, int rankLvl);
const Sprite* GetRankMedalGlowFromAtlas(int rankID);

// `chestId` is the row in the table of chests.
std::string ChestName(int chestId);  // of its drawing and of its skeleton
const Sprite* GetChestIconFromAtlas(int chestId);
const Sprite* GetChestIconGlowFromAtlas(int chestId);
const Sprite* GetChestIconDisableFromAtlas(int chestId);

const Sprite* GetMiniMapIcon(MINI_MAP arena);
const Sprite* GetIconSkillTalent(bool isDisable, SIMPLE_TALENT_ID kind);
const Sprite* GetAuthenticationIconSprite(AUTHENTICATION_METHOD method);
const Sprite* GetXpTomeBookSprite(XP_TOME_BOOK book);
const Sprite* GetTrophyTomeBookSprite(TROPHY_TOME_BOOK book);

// Any drawing by its name, of whatever sheet.
const Sprite* GetSprite(const std::string& spriteName);
inline const Sprite* GetGameBattleSprite(const std::string& name) {
    return GetSprite(name);
}
inline const Sprite* GetGamebattleFieldSprite(const std::string& name) {
    return GetSprite(name);
}
inline const Sprite* GetFenceSprite(const std::string& name) {
    return GetSprite(name);
}
inline const Sprite* GetSpriteMenuCard(const std::string& name) {
    return GetSprite(name);
}
inline const Sprite* GetSpriteMenuShopCoinGems(const std::string& name) {
    return GetSprite(name);
}
inline const Sprite* GetSpriteMenuShopConfirmItem(const std::string& name) {
    return GetSprite(name);
}

}  // namespace ResourceManager
