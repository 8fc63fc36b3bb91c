// Names of the templates that battle objects are pooled under. Units and some effects have one for each side: the name
// followed by "_BLUE" for the own side or "_RED".
#pragma once

#include <string_view>

// Holds pool names as compile-time views of literals, so they cost no allocation and last as long
// as the program. PoolingSystem preloads under a template's own name, so a value here must equal
// that name letter by letter, and the compiler notices no difference. The constant's identifier
// plays no part in this and often differs from the value. Where a template exists for each side,
// the side is added to the value at the end.
struct POOLING_NAME {
    using Name = std::string_view;
    // BOWMAN and BLUE make "Bowman_BLUE". Two string views cannot be added with +, so the joined
    // name needs a string of its own, which must outlive any view of it.
    static constexpr Name BLUE = "_BLUE", RED = "_RED";

    // Units, spells and towers.
    static constexpr Name BOWMAN = "Bowman";
    static constexpr Name SWORDMAN = "Swordman";
    static constexpr Name GUNNER = "Gunner";
    static constexpr Name CAVALRY = "Cavalry";
    static constexpr Name GIANT = "Giant";
    static constexpr Name LANCER = "Lancer";
    static constexpr Name PRIEST = "Priest";
    static constexpr Name BALLOON = "Balloon";
    static constexpr Name GLADIATOR = "Gladiator";
    static constexpr Name HELICOPTER = "Helicopter";
    static constexpr Name BANDIT = "Bandit";
    static constexpr Name CENTAURUS = "Centaurus";
    static constexpr Name DRUID = "Druid";
    static constexpr Name HUNTRESS = "Huntress";
    static constexpr Name TREANT = "Treant";
    // Starts with the whole value of TREANT, as the other minions do with their masters' names.
    // Compare complete names: a test for the beginning "Treant" would match both.
    static constexpr Name TREANT_MINION = "TreantMinion";
    static constexpr Name GROVE = "Grove";
    static constexpr Name ANGEL = "Angel";
    static constexpr Name AXE = "Axe";
    static constexpr Name BEAST = "Beast";
    static constexpr Name RIDER = "Rider";
    static constexpr Name SHAMAN = "Shaman";
    static constexpr Name SPEARMAN = "Spearman";
    static constexpr Name HORDE = "Horde";
    static constexpr Name WINGS_RIDER = "WingsRider";
    static constexpr Name BAZOOKA = "Bazooka";
    static constexpr Name FLETCHER = "Fletcher";
    static constexpr Name SKELETON = "Skeleton";
    static constexpr Name NECROMANCER = "Necromancer";
    static constexpr Name NECROMANCER_MINION = "NecromancerMinion";
    static constexpr Name DRAGON = "Dragon";
    static constexpr Name BOMB_BAT = "BombBat";
    static constexpr Name BOMB_SHIP = "BombShip";
    static constexpr Name BOMB_SHIP_MINION = "BombShipMinion";
    static constexpr Name VOID = "Void";
    static constexpr Name CORE = "Core";
    static constexpr Name PRISM = "Prism";
    static constexpr Name THORNBARK = "Thornbark";
    static constexpr Name GRAVEBONE = "Gravebone";
    static constexpr Name FROSTMAW = "Frostmaw";
    static constexpr Name EMBERHORN = "Emberhorn";
    // The small ones end in "_small" in lower case. A side would come after that, as in
    // "Thornbark_small_BLUE".
    static constexpr Name THORNBARK_SMALL = "Thornbark_small";
    static constexpr Name GRAVEBONE_SMALL = "Gravebone_small";
    static constexpr Name FROSTMAW_SMALL = "Frostmaw_small";
    static constexpr Name EMBERHORN_SMALL = "Emberhorn_small";
    static constexpr Name BALLISTA_TOWER = "BallistaTower";
    // Here the side is already part of the value, without an underscore. CANNON_BALL with BLUE
    // added gives "CannonBallSpell_BLUE", which is a different name, so the two ways cannot
    // replace each other.
    static constexpr Name CANNON_BALL_SPELL_BLUE = "CannonBallSpellBlue";
    static constexpr Name DEFENDING_WAVE = "DefendingWave";
    static constexpr Name FROZEN_FIELD = "FrozenField";
    static constexpr Name PORTAL = "Portal";
    static constexpr Name CANNON_BALL = "CannonBallSpell";
    static constexpr Name CANNON_BALL_SPELL_RED = "CannonBallSpellRed";
    static constexpr Name THEDEATH = "TheDeath";

    // Projectiles, effects and what units wear.
    static constexpr Name SOLDIER_HEALTH = "HealthSoldierBar";
    // The value is plain "Arrow", while the huntress, the fletcher and the ballista have their own
    // names in theirs.
    static constexpr Name BOWMAN_ARROW = "Arrow";
    static constexpr Name PRIEST_ATTACK_EFFECT = "PriestAttackEff";
    static constexpr Name BALLOON_BOOM = "Bomb";
    // DRAGON_BREATH_EXPLOSION has the same value, so both ask for the same template. An amount to
    // preload has to cover both uses, and a changed template shows in both.
    static constexpr Name BALLOON_BOOM_EXPLOSION = "castle_shot_explosion";
    static constexpr Name BALLOON_EXPLOSION = "balloon_explosion";
    static constexpr Name CENTAURUS_BUFF_MOVE_SPEED_EFFECT = "BuffMoveSpeedEffect";
    static constexpr Name CENTAURUS_BUFF_MOVE_ICON = "BuffMoveSpeedIcon";
    static constexpr Name DRUID_MAGIC = "DruidMagic";
    static constexpr Name DRUID_ROPE = "DruidMagicRope";
    static constexpr Name HUNTRESS_ARROW = "HuntressArrow";
    static constexpr Name SHAMAN_MAGIC = "ShamanAttackEff";
    static constexpr Name SHAMAN_ATTACK_DOWN = "AttackDownBuffAvatar";
    static constexpr Name SPEARMAN_AXE_THROWER_WINDCUTTER = "ThrowerAxeWithIllusion";
    static constexpr Name FLETCHER_ARROW = "FletcherArrow";
    static constexpr Name FLETCHER_ARROW_FLAME = "FletcherFireArrow";
    static constexpr Name DRAGON_BREATH_EXPLOSION = "castle_shot_explosion";
    static constexpr Name DRAGON_BREATH_AIR_EXPLOSION = "DragonFireBulletExplosion";
    static constexpr Name DRAGON_BULLET_EFFECT = "DragonFireBullet";
    static constexpr Name DRAGON_LIGHT_EFFECT = "DragonLightEffect";
    // Search the templates for the value, not for the identifier: this one is "DragonStunEffect",
    // and TITAN_STUN_EFFECT is the separate name "StunEffect".
    static constexpr Name DRAGON_LIGHT_EFFECT_EXPLOSION = "DragonStunEffect";
    static constexpr Name PRISM_HOOK_EFFECT = "PrismHookEffect";
    static constexpr Name HELICOPTER_RAIN_EFFECT = "HelicopterRain";
    static constexpr Name ANGEL_ATTACK_EFFECT = "AngelAttackEff";
    // This value and the next two are equal: the ship's laser, its death and the bat's death share
    // one template. Giving one of them its own look takes a new template and a new value here.
    static constexpr Name BOMB_SHIP_LASER_EXPLOSION = "BombShipEMPExplosion";
    static constexpr Name BOMB_SHIP_DEATH_EXPLOSION = "BombShipEMPExplosion";
    static constexpr Name BOMB_BAT_DEATH_EXPLOSION = "BombShipEMPExplosion";
    static constexpr Name BOMB_SLOW_EFFECT = "BombSlowEffect";
    // Shared with WINGS_RIDER_HARPOON, so the name alone does not tell whose harpoon it is.
    static constexpr Name HORDE_HARPOON = "HarpoonSmall";
    static constexpr Name WINGS_RIDER_HARPOON = "HarpoonSmall";
    static constexpr Name AIR_ATTACK_EXPLOSION = "air_attack_explosion";
    static constexpr Name AIR_EXPLOSION = "air_explosion_01";
    static constexpr Name GROUND_BURNING = "Ground_burning";
    // A name of its own that begins with the value of GROUND_BURNING, so only a complete
    // comparison keeps them apart.
    static constexpr Name GROUND_BURNING_CANNON_SPELL = "Ground_burning_CannonSpell";
    static constexpr Name CANNON_FX = "cannon_fx";
    static constexpr Name TITAN_STUN_EFFECT = "StunEffect";
    static constexpr Name VOID_ATTACK_EFF = "VoidAttackEff";
    static constexpr Name SOUL_REWARDS_TEXT = "CanvasSoulText";
    static constexpr Name FROZEN_SLOW_EFECT = "FrozenField_EffectSlow";
    static constexpr Name DEFENDING_WAVE_EFFECT = "DefendingWaveEffect";
    static constexpr Name BALLISTA_ARROW = "BallistaArrow";
};
