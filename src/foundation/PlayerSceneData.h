// What the menu hands over to the battle, and what the battle writes back.
#pragma once

#include <array>
#include <cstdint>

#include "foundation/Enums.h"

namespace GAME_SETTING {
inline ::GAME_MODE GAME_MODE = ::GAME_MODE::ONLINE;  // of the battle being started or played
inline bool IS_FAKE_ONLINE = false;                  // an AI stands in for an online opponent
}  // namespace GAME_SETTING

struct PLAYER_SCENE_DATA {
    struct Slot {
        SOLDIER_RACE race{};
        SOLDIER_CLASS soldierClass{};  // no race or no class: an empty slot
        SOLDIER_SKIN_TYPE skin{};
        int usedInBattle = 0;  // how often it was deployed
        bool operator==(const Slot&) const = default;
    };
    static constexpr int DECK_MAX_CARD = 8;
    using Deck = std::array<Slot, DECK_MAX_CARD>;
    static constexpr Deck FIRST_DECK = {{
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, {}, 0},
        {SOLDIER_RACE::Elf, SOLDIER_CLASS::Huntress, {}, 0},
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Cavalry, {}, 0},
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Giant, {}, 0},
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Gunner, {}, 0},
        {SOLDIER_RACE::NoneRace, SOLDIER_CLASS::NoneClass, {}, 0},
        {SOLDIER_RACE::NoneRace, SOLDIER_CLASS::NoneClass, {}, 0},
        {SOLDIER_RACE::NoneRace, SOLDIER_CLASS::NoneClass, {}, 0},
    }};
    inline static Deck SLOTS = FIRST_DECK;
    // Counts for every slot that holds the card.
    static void SetSoldierUsage(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
        for (Slot& slot : SLOTS) slot.usedInBattle += slot.race == race && slot.soldierClass == soldierClass;
    }

    inline static int TOTAL_CARD_POWER = 0;  // of the deck

    static constexpr int GAME_PLAY_DECK_CARD_NUM = 4;  // in the hand
    inline static bool IS_PLAY_TITAN_TYPE_B = true;    // titans come as further cards of the deck
    static constexpr int TITAN_TYPE_B_MAX_SLOT = 4;

    inline static uint64_t BATTLE_SEED = 0;          // 0: another battle each time
    inline static bool IS_PLAYED_BY_ITSELF = false;  // nobody sits at this device: the own side plays, too

    inline static MINI_MAP SELECTED_MINI_MAP = MINI_MAP::HOLLY;
    inline static bool IS_PLAY_WITHOUT_REWARD = false, IS_PLAY_TRAINNING = false;
    inline static int TROPHY_TOME_BOOK_BONUS = 0;
    inline static int AI_LEVEL_FROM_CHEAT = 0;  // above 0: forced
    static constexpr int AI_MAX_LEVEL = 30;
    inline static int MAX_STAR_CHEST_PER_DAY = 3;

    inline static int REPLAY_BATTLE_ID = 0;                // 0: the last one
    inline static bool SHOW_BATTLE_LOG_IN_MENU = false;    // a replay was left: the menu opens the log again ...
    inline static float BATTLE_LOG_SCROLLVIEW_OFFSET = 0;  // ... where it was scrolled to
};

// For whoever plays several games in one process: what scenes hand over to each other is as at its beginning.
void ForgetHandOvers();
