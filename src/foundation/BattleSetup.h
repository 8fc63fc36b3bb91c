// What a battle is: put together before it, and handed over to it whole.
#pragma once

#include <array>
#include <cstdint>

#include "foundation/Enums.h"

struct DeckLimits {
    static constexpr int DECK_MAX_CARD = 8;
    static constexpr int GAME_PLAY_DECK_CARD_NUM = 4;   // in the hand
    static constexpr bool IS_PLAY_TITAN_TYPE_B = true;  // titans come as further cards of the deck
    static constexpr int TITAN_TYPE_B_MAX_SLOT = 4;
};

struct BattleSetup {
    struct Slot {
        SOLDIER_RACE race{};
        SOLDIER_CLASS soldierClass{};  // no race or no class: an empty slot
        SOLDIER_SKIN_TYPE skin{};
        int usedInBattle = 0;  // how often it was deployed
        bool operator==(const Slot&) const = default;
    };
    using Deck = std::array<Slot, DeckLimits::DECK_MAX_CARD>;
    static const Deck FIRST_DECK;

    GAME_MODE mode = GAME_MODE::ONLINE;
    MINI_MAP arena = MINI_MAP::HOLLY;
    Deck deck = FIRST_DECK;
    bool isWithoutReward = false, isTraining = false;
    uint64_t seed = 0;  // 0: another battle each time

    bool IsLesson() const { return mode == GAME_MODE::TUTORIAL; }
    bool IsReplay() const { return mode == GAME_MODE::REPLAY; }
    // Counts for every slot that holds the card.
    void SetSoldierUsage(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
        for (Slot& slot : deck) slot.usedInBattle += slot.race == race && slot.soldierClass == soldierClass;
    }
};

inline constexpr BattleSetup::Deck BattleSetup::FIRST_DECK = {{
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, {}, 0},
    {SOLDIER_RACE::Elf, SOLDIER_CLASS::Huntress, {}, 0},
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Cavalry, {}, 0},
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Giant, {}, 0},
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Gunner, {}, 0},
    {SOLDIER_RACE::NoneRace, SOLDIER_CLASS::NoneClass, {}, 0},
    {SOLDIER_RACE::NoneRace, SOLDIER_CLASS::NoneClass, {}, 0},
    {SOLDIER_RACE::NoneRace, SOLDIER_CLASS::NoneClass, {}, 0},
}};
