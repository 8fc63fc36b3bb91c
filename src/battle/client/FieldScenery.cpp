// What the battlefield shows: its scenery and the fences beside the walls.
#include <random>

#include "battle/client/BackgroundController.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/FieldController.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/PillarDamageEffect.h"
#include "battle/client/StructureLevelUp.h"
#include "engine/core/Random.h"
#include "foundation/GameSetting.h"

// The map IDs, fences and fire effects all live in this child, which must exist before any method
// here is called.
static BackgroundController& BackgroundOf(const FieldController& field) {
    return *field.GetInChildren<BackgroundController>();
}

// Which half is built depends on the device: the same clientID is home for one player and enemy
// for the other.
void FieldController::GenerateMap(std::string_view clientID, MINI_MAP mapID) {
    const bool isHome = GameManagerController::GetIsHome(clientID);
    if (isHome)
        BackgroundOf(*this).CreateHomeMap(mapID);
    else
        BackgroundOf(*this).CreateEnemyMap(mapID);
    // Comes after the map, since the fence's look is chosen by the map ID that the background
    // holds.
    LevelUpFenceAnim(1, isHome);
}

// Of who he is: both players and each replay see the same field.
static Random ChanceOf(const ClientKingdom& side) {
    // All three values must be equal on both devices, or the two players see different scenery. A
    // changed trophy score gives another field.
    const std::string who = side.ClientID + side.KingdomName + std::to_string(side.KingdomTrophyScore);
    const std::vector<uint8_t> bytes(who.begin(), who.end());  // a char is signed on some devices
    uint32_t seed[1];
    // The standard lays down what seed_seq generates, so the same bytes give the same seed on
    // every platform.
    std::seed_seq(bytes.begin(), bytes.end()).generate(std::begin(seed), std::end(seed));
    return Random(seed[0]);
}

void FieldController::GenerateWeather(const ClientKingdom& home, const ClientKingdom& enemy) {
    BackgroundController& background = BackgroundOf(*this);
    // The sum is the same in either order, so a guest, for whom home and enemy are swapped, gets
    // the same weather: 5 + 9 and 9 + 5 both seed with 14. It is taken before the scenery draws
    // from either, so the number of draws does not matter.
    Random own = ChanceOf(home), other = ChanceOf(enemy), both(own.State() + other.State());
    background.HomeMapHolder->GetInChildren<BackgroundDecorationRandomController>()->Execute(own);
    background.EnemyMapHolder->GetInChildren<BackgroundDecorationRandomController>()->Execute(other);
    background.CreateWeather(background.HomeMapID, background.EnemyMapID, both);
}

MINI_MAP FieldController::GetMiniMapID(std::string_view clientID) const {
    const BackgroundController& background = BackgroundOf(*this);
    // An ID that is not the own one, even an unknown one, gets the enemy's map.
    return GameManagerController::GetIsHome(clientID) ? background.HomeMapID : background.EnemyMapID;
}

void FieldController::LevelUpFenceAnim(int nextLevel, bool isHome) {
    const BackgroundController& background = BackgroundOf(*this);
    if (isHome)
        background.FenceLevelUp_GC->LevelUpFenceBlue(nextLevel, background.HomeMapID, true);
    else
        background.FenceLevelUp_GC->LevelUpFenceRed(nextLevel, background.EnemyMapID, true);
}

static PillarDamageEffectController& FireAt(const FieldController& field, bool isHome) {
    const BackgroundController& background = BackgroundOf(field);
    return isHome ? *background.LeftFenceDamageEffect : *background.RightFenceDamageEffect;
}

void FieldController::PlayFenceDamageEffect(bool isHome) {
    FireAt(*this, isHome).ShowDamageEffect(true, false, true);
}

// Works fully in one direction only: with isBroken false the colour changes, but a ruin's sprite
// stays until something else sets it.
void FieldController::SetFenceColorBreak(bool isHome, bool isBroken) {
    if (isBroken) FireAt(*this, isHome).DisableShadow();
    for (const Ref<SpriteRenderer>& fence : BackgroundOf(*this).FencesOf(isHome)) {
        fence->color = isBroken ? CUSTOME_COLOR::FenceBreak : CUSTOME_COLOR::FenceWallSmoking;
        if (!isBroken) continue;
        StopRoutines(*fence);  // a new level's look that was on its way
        Tween::DropAll(*fence);
        // Set last, after routines and tweens have been stopped, so that none of them can paint
        // over the ruin.
        fence->SetSprite("fence_ruin_long");
    }
}
