/*
 * Puts the handed-over values back to their beginning. The setup is assigned in place, so the
 * references into it, such as SLOTS and BATTLE_SEED, stay valid and show the fresh values.
 */
#include "foundation/PlayerSceneData.h"

void ForgetHandOvers() {
    using Data = PLAYER_SCENE_DATA;
    Data::setup = {};
    GAME_SETTING::IS_FAKE_ONLINE = false;
    Data::IS_PLAYED_BY_ITSELF = Data::SHOW_BATTLE_LOG_IN_MENU = false;
    Data::BATTLE_LOG_SCROLLVIEW_OFFSET = 0;
    Data::TOTAL_CARD_POWER = Data::TROPHY_TOME_BOOK_BONUS = Data::AI_LEVEL_FROM_CHEAT = Data::REPLAY_BATTLE_ID = 0;
    Data::MAX_STAR_CHEST_PER_DAY = 3;
}
