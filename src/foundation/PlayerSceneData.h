// What the menu hands over to the battle, and what the battle writes back.
#pragma once

#include "foundation/BattleSetup.h"

struct PLAYER_SCENE_DATA : DeckLimits {
    // Of the next battle, which takes it with it: GameManagerController::Setup. All that is const here is a view of it.
    inline static BattleSetup setup;

    inline static const BattleSetup::Deck& SLOTS = setup.deck;
    inline static int TOTAL_CARD_POWER = 0;  // of the deck

    inline static const uint64_t& BATTLE_SEED = setup.seed;
    inline static bool IS_PLAYED_BY_ITSELF = false;  // nobody sits at this device: the own side plays, too

    inline static const MINI_MAP& SELECTED_MINI_MAP = setup.arena;
    inline static const bool &IS_PLAY_WITHOUT_REWARD = setup.isWithoutReward, &IS_PLAY_TRAINNING = setup.isTraining;
    inline static int TROPHY_TOME_BOOK_BONUS = 0;
    inline static int AI_LEVEL_FROM_CHEAT = 0;  // above 0: forced
    static constexpr int AI_MAX_LEVEL = 30;
    inline static int MAX_STAR_CHEST_PER_DAY = 3;

    inline static int REPLAY_BATTLE_ID = 0;                // 0: the last one
    inline static bool SHOW_BATTLE_LOG_IN_MENU = false;    // a replay was left: the menu opens the log again ...
    inline static float BATTLE_LOG_SCROLLVIEW_OFFSET = 0;  // ... where it was scrolled to
};

namespace GAME_SETTING {
inline const ::GAME_MODE& GAME_MODE = PLAYER_SCENE_DATA::setup.mode;  // also of the menu, while it teaches
inline bool IS_FAKE_ONLINE = false;                                   // an AI stands in for an online opponent
}  // namespace GAME_SETTING

// For whoever plays several games in one process: what scenes hand over to each other is as at its beginning.
void ForgetHandOvers();
