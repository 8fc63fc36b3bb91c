/*
 * Knows which pool templates each unit class needs and does the battle's dealings with the pool. A
 * table gives the keys of a class, and a key becomes a full name once the side is known. The same
 * names serve to fetch a soldier and to choose what is loaded ahead, so a new class needs its row
 * here before either works for it. The pool itself is shared, and the small functions pass
 * straight through to it.
 */
#include "battle/views/PoolingSystemHelper.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/Pool.h"
#include "foundation/PoolingName.h"
#include "profile/PlayerData.h"

namespace {

using P = POOLING_NAME;
using C = SOLDIER_CLASS;

// Whether a template is shared by both sides or exists once per side, with the side's ending on
// its name.
enum Colour { OneForBoth, OfItsSide };

struct PoolKey {
    std::string_view name;
    Colour colour = OneForBoth;

    // The home side gets the blue ending, the other the red one; a shared key gives the same name
    // for both.
    std::string For(bool isHome) const {
        return std::string(name) + std::string(colour == OneForBoth ? "" : isHome ? P::BLUE : P::RED);
    }
};

// Returns a reference into static data, so it stays valid after the call. A class without a row
// gets an empty list, which callers have to expect.
const std::vector<PoolKey>& KeysOf(SOLDIER_CLASS unit) {
    struct UnitKeys {
        C unit;
        std::vector<PoolKey> keys;
    };
    // Built once, on the first call. The first key of a row must be the template of the unit
    // itself, because GetSoldierObjectFromPool takes that one; the order of the rest matters only
    // when the preload list is cut.
    static const UnitKeys UNITS[] = {
        {C::BowMan, {{P::BOWMAN, OfItsSide}}},
        {C::Swordman, {{P::SWORDMAN, OfItsSide}}},
        {C::Gunner, {{P::GUNNER, OfItsSide}}},
        {C::Giant, {{P::GIANT, OfItsSide}}},
        {C::Cavalry, {{P::CAVALRY, OfItsSide}}},
        {C::Priest, {{P::PRIEST, OfItsSide}, {P::PRIEST_ATTACK_EFFECT}}},
        {C::Lancer, {{P::LANCER, OfItsSide}}},
        {C::Balloon, {{P::BALLOON, OfItsSide}, {P::BALLOON_EXPLOSION}, {P::BALLOON_BOOM}, {P::BALLOON_BOOM_EXPLOSION}}},
        {C::Gladiator, {{P::GLADIATOR, OfItsSide}}},
        {C::Helicopter, {{P::HELICOPTER, OfItsSide}, {P::HELICOPTER_RAIN_EFFECT}}},
        {C::Bandit, {{P::BANDIT, OfItsSide}}},
        {C::Huntress, {{P::HUNTRESS, OfItsSide}}},
        {C::Centaurus,
         {{P::CENTAURUS, OfItsSide}, {P::CENTAURUS_BUFF_MOVE_SPEED_EFFECT}, {P::CENTAURUS_BUFF_MOVE_ICON}}},
        {C::Treant, {{P::TREANT, OfItsSide}, {P::TREANT_MINION, OfItsSide}}},
        {C::Druid, {{P::DRUID, OfItsSide}, {P::DRUID_MAGIC}, {P::DRUID_ROPE, OfItsSide}}},
        {C::TreantMinion, {{P::TREANT_MINION, OfItsSide}}},
        {C::Grove, {{P::GROVE, OfItsSide}}},
        {C::Angel, {{P::ANGEL, OfItsSide}, {P::ANGEL_ATTACK_EFFECT, OfItsSide}}},
        {C::Beast, {{P::BEAST, OfItsSide}}},
        {C::Spearman, {{P::SPEARMAN, OfItsSide}, {P::SPEARMAN_AXE_THROWER_WINDCUTTER}}},
        {C::Shaman, {{P::SHAMAN, OfItsSide}, {P::SHAMAN_MAGIC}}},
        {C::Rider, {{P::RIDER, OfItsSide}}},
        {C::Axe, {{P::AXE, OfItsSide}}},
        {C::Horde, {{P::HORDE, OfItsSide}, {P::HORDE_HARPOON}}},
        {C::WingsRider, {{P::WINGS_RIDER, OfItsSide}, {P::WINGS_RIDER_HARPOON}}},
        {C::Bazooka, {{P::BAZOOKA, OfItsSide}}},
        {C::Skeleton, {{P::SKELETON, OfItsSide}}},
        {C::Fletcher, {{P::FLETCHER, OfItsSide}, {P::FLETCHER_ARROW}, {P::FLETCHER_ARROW_FLAME}}},
        {C::Necromancer, {{P::NECROMANCER, OfItsSide}, {P::NECROMANCER_MINION, OfItsSide}}},
        {C::NecromancerMinion, {{P::NECROMANCER_MINION, OfItsSide}}},
        {C::Dragon, {{P::DRAGON, OfItsSide}, {P::DRAGON_LIGHT_EFFECT}, {P::DRAGON_LIGHT_EFFECT_EXPLOSION}}},
        {C::BombBat, {{P::BOMB_BAT, OfItsSide}, {P::BOMB_BAT_DEATH_EXPLOSION}, {P::BOMB_SLOW_EFFECT}}},
        {C::BombShip,
         {{P::BOMB_SHIP, OfItsSide},
          {P::BOMB_SHIP_MINION, OfItsSide},
          {P::GROUND_BURNING},
          {P::DRAGON_BREATH_AIR_EXPLOSION},
          {P::DRAGON_BULLET_EFFECT}}},
        {C::BombShipMinion, {{P::BOMB_SHIP_MINION, OfItsSide}, {P::BOMB_BAT_DEATH_EXPLOSION}, {P::BOMB_SLOW_EFFECT}}},
        {C::Core, {{P::CORE, OfItsSide}}},
        {C::Void, {{P::VOID, OfItsSide}, {P::VOID_ATTACK_EFF, OfItsSide}}},
        {C::Prism, {{P::PRISM, OfItsSide}, {P::PRISM_HOOK_EFFECT}}},
        {C::Thornbark, {{P::THORNBARK, OfItsSide}}},
        {C::Gravebone, {{P::GRAVEBONE, OfItsSide}}},
        {C::Frostmaw, {{P::FROSTMAW, OfItsSide}}},
        {C::Emberhorn, {{P::EMBERHORN, OfItsSide}}},
        {C::ThornbarkSmall, {{P::THORNBARK_SMALL, OfItsSide}}},
        {C::GraveboneSmall, {{P::GRAVEBONE_SMALL, OfItsSide}}},
        {C::FrostmawSmall, {{P::FROSTMAW_SMALL, OfItsSide}}},
        {C::EmberhornSmall, {{P::EMBERHORN_SMALL, OfItsSide}}},
        {C::FrozenField, {{P::FROZEN_FIELD}, {P::FROZEN_SLOW_EFECT}}},
        {C::Portal, {{P::PORTAL, OfItsSide}}},
        {C::BallistaTower, {{P::BALLISTA_TOWER, OfItsSide}}},
        {C::CannonBall,
         {{P::CANNON_BALL, OfItsSide},
          {P::GROUND_BURNING},
          {P::DRAGON_BREATH_AIR_EXPLOSION},
          {P::GROUND_BURNING_CANNON_SPELL},
          {P::CANNON_FX},
          {P::CANNON_BALL_SPELL_BLUE},
          {P::CANNON_BALL_SPELL_RED}}},
        {C::DefendingWave, {{P::DEFENDING_WAVE, OfItsSide}}},
        {C::TheDeath, {{P::THEDEATH, OfItsSide}, {P::BOMB_BAT_DEATH_EXPLOSION}, {P::BOMB_SLOW_EFFECT}}},
    };
    static const std::vector<PoolKey> none;
    // A plain search from the top: if a class had two rows, the first would win.
    const auto found = std::ranges::find(UNITS, unit, &UnitKeys::unit);
    return found != std::end(UNITS) ? found->keys : none;
}

// What every unit may need.
constexpr PoolKey COMMON[] = {{P::HUNTRESS_ARROW, OfItsSide},
                              {P::BALLISTA_ARROW, OfItsSide},
                              {P::AIR_ATTACK_EXPLOSION},
                              {P::AIR_EXPLOSION},
                              {P::SHAMAN_ATTACK_DOWN},
                              {P::TITAN_STUN_EFFECT},
                              {P::DEFENDING_WAVE_EFFECT, OfItsSide}};

// These limits count names, not objects. With three copies of each, at most 52 * 3 = 156 or 26 * 3
// = 78 objects are asked for.
constexpr size_t TEMPLATES_IN_RICH_GRAPHICS = 52, TEMPLATES_IN_LIGHT_GRAPHICS = 26;
constexpr int COPIES_AHEAD = 3;  // a squad of the most common size

}  // namespace

namespace PoolingSystemHelper {

// The unit's own templates come first, then the common ones. Names repeat between units, since the
// common keys are added for each; TemplatesToPreload sorts the repeats out.
std::vector<std::string> GetPrefabNameForUnit(SOLDIER_CLASS sClass, bool isHome) {
    std::vector<std::string> names;
    for (const PoolKey& key : KeysOf(sClass)) names.push_back(key.For(isHome));
    for (const PoolKey& key : COMMON) names.push_back(key.For(isHome));
    return names;
}

Ref<Object> GetSoldierObjectFromPool(SOLDIER_CLASS sClass, bool isHome) {
    const std::vector<PoolKey>& keys = KeysOf(sClass);
    // Logged once, as the same class may be asked for again and again. The request then falls back
    // on the first common key, so the order of COMMON matters as well.
    if (keys.empty())
        Log::Once(LogLevel::Error, std::string(NameOf(sClass)) + " has no line in PoolingSystemHelper.cpp");
    const std::string name = (keys.empty() ? COMMON[0] : keys[0]).For(isHome);
    const Ref<Object> soldier = Pool::Take(name);
    // A null result is logged and still returned, so the caller has to check for it.
    if (!soldier) Log::Error(" GetSoldierObjectFromPool null: " + name);
    return soldier;
}

Ref<Object> GetGameObjectFromPool(std::string_view nameID) {
    return Pool::Take(nameID);
}
void ReturnToPool(Ref<Object> object) {
    Pool::GiveBack(object);
}
void ClearPool(bool clearActiveObject) {
    // Objects in use go back first, so that they are in the pool when it is cleared. Without the
    // flag they are not called back.
    if (clearActiveObject) Pool::GiveBackAll();
    Pool::Clear();
}

// Lists the names to load ahead, without repeats and within the limit for the graphics setting.
std::vector<std::string> TemplatesToPreload(std::span<const SOLDIER_CLASS> blueClasses,
                                            std::span<const SOLDIER_CLASS> redClasses) {
    std::vector<std::string> names;
    // Keeps names that end in a side's colour, so effects shared by both sides are left out and
    // are first requested when needed. The search for repeats covers both sides, as both calls
    // fill the same list. A name is moved only after it has been compared.
    const auto add = [&](std::span<const SOLDIER_CLASS> classes, bool isHome) {
        for (const SOLDIER_CLASS unit : classes)
            for (std::string& name : GetPrefabNameForUnit(unit, isHome))
                if ((name.ends_with(P::BLUE) || name.ends_with(P::RED)) &&
                    std::ranges::find(names, name) == names.end())
                    names.push_back(std::move(name));
    };
    // Blue goes in first, so when the list is too long, red templates are the first to be dropped.
    add(blueClasses, true);
    add(redClasses, false);
    // The smaller of the two sizes means this can cut but not pad with empty names: 60 names
    // become 52 in rich graphics, while 20 stay 20.
    names.resize(
        std::min(names.size(), PlayerData::IsHighQuality() ? TEMPLATES_IN_RICH_GRAPHICS : TEMPLATES_IN_LIGHT_GRAPHICS));
    return names;
}

void SetUpPoolingSystem(std::span<const SOLDIER_CLASS> blueClasses, std::span<const SOLDIER_CLASS> redClasses) {
    // What the limit cut off is not lost: it can still be requested by name through Pool::Take,
    // just without copies made ahead here.
    for (const std::string& name : TemplatesToPreload(blueClasses, redClasses)) Pool::Preload(name, COPIES_AHEAD);
}

}  // namespace PoolingSystemHelper
