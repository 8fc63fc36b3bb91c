// Every clip of the game, under the name by which it is asked for.
#pragma once

#include "engine/audio/Clip.h"
#include "engine/core/Object.h"

// Names each clip once and hands the name to whatever macro the caller passes as CLIP, so the
// members below and the lookups in Created cannot drift apart. The name is also the string that is
// searched, so a changed spelling here looks for another clip. Every line but the last must end in
// a backslash, and notes inside must use the block form, since a line comment would swallow the
// rest of the list. A new unit also needs a row in UNIT_SOUNDS of AudioController.cpp, as its
// sounds are found by names built there.
#define AUDIO_CLIPS(CLIP)                                                                                              \
    /* music */                                                                                                        \
    CLIP(BG_INGAME_LEVEL_1)                                                                                            \
    CLIP(BG_INGAME_LEVEL_2)                                                                                            \
    CLIP(BG_INGAME_LEVEL_3)                                                                                            \
    CLIP(BG_INGAME_LOADING)                                                                                            \
    CLIP(BG_INGAME_MAIN_MENU) /* unit deploy */                                                                        \
    CLIP(DEPLOY_SWORDMAN)                                                                                              \
    CLIP(DEPLOY_GUNNER)                                                                                                \
    CLIP(DEPLOY_GIANT)                                                                                                 \
    CLIP(DEPLOY_CAVALRY)                                                                                               \
    CLIP(DEPLOY_WIZARD_SORCERESS)                                                                                      \
    CLIP(DEPLOY_LANCER)                                                                                                \
    CLIP(DEPLOY_BALLOON) CLIP(DEPLOY_INFANTRY) CLIP(DEPLOY_HUNTRESS) CLIP(DEPLOY_DRUID) CLIP(DEPLOY_CENTAUR)           \
        CLIP(DEPLOY_TREANT) CLIP(DEPLOY_TREANT_MINION) CLIP(DEPLOY_BUSH) CLIP(DEPLOY_GUARDIAN) CLIP(DEPLOY_BEAST)      \
            CLIP(DEPLOY_AXE_THROWER) CLIP(DEPLOY_SHAMAN) CLIP(DEPLOY_RIDER) CLIP(DEPLOY_AXE) CLIP(DEPLOY_GOBLINS)      \
                CLIP(DEPLOY_WIND_RIDER) CLIP(DEPLOY_BAZOOKA) CLIP(DEPLOY_SKELETON_ARMY) CLIP(DEPLOY_BONE_ARCHER)       \
                    CLIP(DEPLOY_SUMMONER) CLIP(DEPLOY_DARK_WINGS) CLIP(DEPLOY_BOOM_BAT) CLIP(DEPLOY_BOOM_SHIP)         \
                        CLIP(DEPLOY_BOOM_SHIP_MINION) CLIP(DEPLOY_SUMMONER_MINION) CLIP(DEPLOY_HELICOPTER)             \
                            CLIP(DEPLOY_VOID) CLIP(DEPLOY_CORE) CLIP(DEPLOY_BANDIT) CLIP(DEPLOY_PRISM)                 \
                                CLIP(DEPLOY_THEDEATH) /* unit attack */                                                \
        CLIP(ATK_SWORDMAN) CLIP(ATK_GUNNER) CLIP(ATK_GIANT) CLIP(ATK_CAVALRY) CLIP(ATK_WIZARD_SORCERESS)               \
            CLIP(ATK_LANCER) CLIP(ATK_BALLOON) CLIP(ATK_INFANTRY) CLIP(ATK_HUNTRESS) CLIP(ATK_DRUID) CLIP(ATK_CENTAUR) \
                CLIP(ATK_TREANT) CLIP(ATK_TREANT_MINION) CLIP(ATK_BUSH) CLIP(ATK_GUARDIAN) CLIP(ATK_BEAST)             \
                    CLIP(ATK_AXE_THROWER) CLIP(ATK_SHAMAN) CLIP(ATK_RIDER) CLIP(ATK_AXE) CLIP(ATK_GOBLINS)             \
                        CLIP(ATK_WIND_RIDER) CLIP(ATK_BAZOOKA) CLIP(ATK_SKELETON_ARMY) CLIP(ATK_BONE_ARCHER)           \
                            CLIP(ATK_SUMMONER) CLIP(ATK_DARK_WINGS) CLIP(ATK_BOOM_BAT) CLIP(ATK_BOOM_SHIP)             \
                                CLIP(ATK_BOOM_SHIP_MINION) CLIP(ATK_SUMMONER_MINION) CLIP(ATK_BASE) CLIP(ATK_TOWER)    \
                                    CLIP(ATK_HELICOPTER) CLIP(ATK_VOID) CLIP(ATK_CORE) CLIP(ATK_BANDIT)                \
                                        CLIP(ATK_PRISM) CLIP(ATK_THEDEATH) /* unit death */                            \
        CLIP(DIE_SWORDMAN) CLIP(DIE_GUNNER) CLIP(DIE_GIANT) CLIP(DIE_CAVALRY) CLIP(DIE_WIZARD_SORCERESS)               \
            CLIP(DIE_LANCER) CLIP(DIE_BALLOON) CLIP(DIE_INFANTRY) CLIP(DIE_HUNTRESS) CLIP(DIE_DRUID) CLIP(DIE_CENTAUR) \
                CLIP(DIE_TREANT) CLIP(DIE_TREANT_MINION) CLIP(DIE_BUSH) CLIP(DIE_GUARDIAN) CLIP(DIE_BEAST)             \
                    CLIP(DIE_AXE_THROWER) CLIP(DIE_SHAMAN) CLIP(DIE_RIDER) CLIP(DIE_AXE) CLIP(DIE_GOBLINS)             \
                        CLIP(DIE_WIND_RIDER) CLIP(DIE_BAZOOKA) CLIP(DIE_SKELETON_ARMY) CLIP(DIE_BONE_ARCHER)           \
                            CLIP(DIE_SUMMONER) CLIP(DIE_DARK_WINGS) CLIP(DIE_BOOM_BAT) CLIP(DIE_BOOM_SHIP)             \
                                CLIP(DIE_BOOM_SHIP_MINION) CLIP(DIE_SUMMONER_MINION) CLIP(DIE_TITAN)                   \
                                    CLIP(DIE_HELICOPTER) CLIP(DIE_VOID) CLIP(DIE_CORE) CLIP(DIE_BANDIT)                \
                                        CLIP(DIE_PRISM) CLIP(DIE_THEDEATH) /* effects */                               \
        CLIP(EFFECT_BOMB_BALLOON) CLIP(EFFECT_WIDESPREAD_DAMAGE_PRIEST) CLIP(EFFECT_ROOT_DRUID) CLIP(                  \
            EFFECT_SUMMON_BUSH_TREANT) CLIP(EFFECT_DAMAGE_REDUCTION_SHAMAN) CLIP(EFFECT_SUMMON_SKELETON_SUMMONER)      \
            CLIP(EFFECT_SLOW_ELECTRIC) CLIP(EFFECT_UPGRADE) CLIP(EFFECT_WIN_END_BATTLE) CLIP(EFFECT_LOSE_END_BATTLE)   \
                CLIP(EFFECT_COLLECT_ACHIEVEMENT) CLIP(EFFECT_COMPLETE_ACHIEVEMENT) CLIP(EFFECT_UNLOCK_NEW_UNIT)        \
                    CLIP(EFFECT_TAP_ON_BUTTON) CLIP(EFECT_TAP_ON_BUTTON_CANCEL) CLIP(EFECT_TAP_ON_BUTTON_SHOP_BUY)     \
                        CLIP(EFFECT_TAP_ON_BUTTON_SEARCH) CLIP(EFFECT_TAP_ON_BUTTON_SELECT_CARD)                       \
                            CLIP(EFFECT_START_BATTLE) CLIP(EFFECT_DESTROY_TOWER) CLIP(EFFECT_ENEMY_UPGRADE)            \
                                CLIP(EFFECT_FIGHT_FIND_MATCH) CLIP(EFFECT_FINDING_MATCH_ENTER_LOADING)                 \
                                    CLIP(EFFECT_FIRE) CLIP(EFFECT_TIME_COUTNING) CLIP(EFFECT_SPAWN_TREANT)             \
                                        CLIP(EFFECT_OPEN_CHEST) CLIP(EFFECT_NUMBER_INCREASE)                           \
                                            CLIP(EFFECT_DAILY_QUEST_NOTIFY) CLIP(EFFECT_STAR_REWARD)                   \
                                                CLIP(EFFECT_FULL_SOUL) CLIP(EFFECT_LEVEL_UP)                           \
                                                    CLIP(EFFECT_UPGRADE_CARD_SKILL) CLIP(EFFECT_CENTAURUS_BUFF)        \
                                                        CLIP(EFFECT_STAR_GAIN) CLIP(EFFECT_LOGO_STUDIO)                \
                                                            CLIP(EFFECT_RANK_UP) CLIP(EFFECT_DEPLOY_CANNON)            \
                                                                CLIP(EFFECT_DEPLOY_DEFENDING_WAVE)                     \
                                                                    CLIP(EFFECT_CANNON_BALL_DROP) /* titan */          \
        CLIP(TITAN_DEPLOY) CLIP(TITAN_ATK) CLIP(TITAN_BREAH) CLIP(TITAN_APPEAR) CLIP(TITAN_ON_GROUND) CLIP(TITAN_FALL) \
            CLIP(TITAN_ROAR) /* reward fly-in */                                                                       \
        CLIP(COIN_FLY) CLIP(GEM_FLY)

// Holds one pointer for each name in AUDIO_CLIPS, so that a mistyped member fails to compile
// instead of staying silent. The pointers are null until Created has looked the clips up, and the
// class never frees them. AudioController reads them through Instance without a check, so this
// component must exist before the first request that names a clip. Unit sounds, apart from the
// Titan's, go past these members: they are searched by a name put together at run time.
class AudioClipDefines : public Component {
public:
    // The object created last. Another one replaces it as soon as it is created, so code should
    // ask for it at each use, as AudioController does, rather than keep a reference. Being inline,
    // it can be defined here although several source files include this header.
    static inline Ref<AudioClipDefines> Instance;
    // Takes over Instance first and then runs Clip::Find for each name in the list, once per
    // object. A clip that can only be found later is not picked up, so the content must be in
    // place before this component is created.
    void Created() override;
    // Clears Instance only if it still points to this object. When a second one was created before
    // the first is destroyed, the newer one stays in place; without the test the controller would
    // be left with nothing to read.
    void Destroyed() override;

    // Null when the content has no such clip.
#define CLIP(name) const Clip* name = nullptr;
    // Here CLIP(GEM_FLY) becomes a member GEM_FLY that starts as nullptr. The semicolon comes from
    // the macro, so none follows the list. The #undef afterwards is needed because the source file
    // gives CLIP another body for the lookup, and a macro may not be redefined differently while
    // it still stands.
    AUDIO_CLIPS(CLIP)
#undef CLIP
};
