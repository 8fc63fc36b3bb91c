#include "foundation/PlayerSceneData.h"

#include "foundation/GameSetting.h"

void ForgetHandOvers() {
    using Data = PLAYER_SCENE_DATA;
    GAME_SETTING::GAME_MODE = GAME_MODE::ONLINE;
    GAME_SETTING::IS_FAKE_ONLINE = false;
    Data::SLOTS = Data::FIRST_DECK;
    Data::SELECTED_MINI_MAP = MINI_MAP::HOLLY;
    Data::IS_PLAYED_BY_ITSELF = Data::IS_PLAY_WITHOUT_REWARD = Data::IS_PLAY_TRAINNING = false;
    Data::SHOW_BATTLE_LOG_IN_MENU = false;
    Data::BATTLE_LOG_SCROLLVIEW_OFFSET = 0;
    Data::TOTAL_CARD_POWER = Data::TROPHY_TOME_BOOK_BONUS = Data::AI_LEVEL_FROM_CHEAT = Data::REPLAY_BATTLE_ID = 0;
    Data::MAX_STAR_CHEST_PER_DAY = 3;
    Data::BATTLE_SEED = 0;
}
