// Names on which unit views and art agree.
#pragma once

#include <string_view>

struct SOLDIER_ANIMATION_NAME {
    using Name = std::string_view;
    static constexpr Name RUN = "anim_run", STAND = "anim_stand";
    static constexpr Name ATTACK_1 = "anim_attack_1", ATTACK_2 = "anim_attack_2", ATTACK_3 = "anim_attack_3";
    static constexpr Name DEATH = "anim_defeated_tomp_break", DEATH_2 = "anim_defeated";
    static constexpr Name DEATH_ELSEWHERE = "anim_defeat_tomp_break",
                          DEATH_2_ELSEWHERE = "anim_defeat";  // as some figures call them
    static constexpr Name VICTORY = "anim_victory";
    static constexpr Name RAISE = "anim_raise";           // a summoned minion rises
    static constexpr Name REVIEW = "anim_attack_review";  // in the preview of a card
    static constexpr Name CAST_SKILL = "anim_buff";

    static constexpr bool IsAttack(Name name) { return name == ATTACK_1 || name == ATTACK_2 || name == ATTACK_3; }
    static constexpr bool IsDeath(Name name) {
        return name == DEATH || name == DEATH_2 || name == DEATH_ELSEWHERE || name == DEATH_2_ELSEWHERE;
    }
};

struct SPINE_BONE_NAME {
    static constexpr std::string_view SOLDIER_HIP_BONE_NAME = "main_body";
};

struct EVENT_SPINE_ANIMATION_NAME {
    static constexpr std::string_view DEAL_DAMAGE = "deal_damage";  // the moment of the hit
};

// Effects that a unit wears: their templates, and the names under which they are found below the unit.
struct BUFF_EFFECT_PREFAB_NAME {
    using Name = std::string_view;
    static constexpr Name ATTACK_DOWN_DEBUFF_NAME = "AttackDownBuffAvatar", SLOW_DOWN_DEBUFF_NAME = "BombSlowEffect";
    static constexpr Name BUFF_SPEED_EFFECT = "BuffMoveSpeedEffect", BUFF_SPEED_ICON = "BuffMoveSpeedIcon";
    static constexpr Name DRAGON_ATTACK_ELECTTRIC_NAME = "DragonLightEffect",
                          DRAGON_ELECTRIC_EXPLOSION = "DragonStunEffect";
    static constexpr Name PRISM_HOOK_EFFECT_NAME = "PrismHookEffect", TITAN_STUN_EFFECT = "StunEffect";
    static constexpr Name FROZEN_SLOW_EFECT = "FrozenField_EffectSlow";
};
