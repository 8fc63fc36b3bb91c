// How this room and the rules change the profile. Everybody else reads it, and calls their operations.
//
//     ChangeProfile().set_bonuscoin(0);
//     for (const auto& quest : PlayerData::Instance->PlayerDataFile->currentdailyquestitemdata())
//         if (quest.id() == id) ChangePart(quest).set_state(Quest::FINISH);  // what was found by reading
//
// Each call marks the profile, so that the change reaches disk and account within 15 seconds. Take a reference anew
// after a save: what is changed through an older one is not marked. Take elements out of lists with DeleteSubrange
// only: Clear and RemoveLast hand the element out again under a new meaning.
#pragma once

#include <cassert>
#include <concepts>
#include <type_traits>

#include "profile/PlayerData.h"

template <std::derived_from<google::protobuf::Message> Record>
Record& ChangePart(const Record& shown) {
    assert(&shown != &Record::default_instance() && "stands for a part that is not there");
    PlayerData::Instance->SavePlayerData();
    return const_cast<Record&>(shown);  // it is only shown as constant
}

inline userdata::SavedPlayerData& ChangeProfile() {
    return ChangePart(*PlayerData::Instance->PlayerDataFile);
}

// The cards of the three decks, where the profile has them: EQUIPPMENT_SLOTS::SOLDIER_RACES[deck][slot].
struct EQUIPPMENT_SLOTS {
    template <class Value>
    struct Slot {
        static constexpr bool IS_RACE = std::is_same_v<Value, SOLDIER_RACE>;
        const userdata::SoldierEquippedSlotDeck& deck;
        int slot;

        operator Value() const { return Value(IS_RACE ? deck.races(slot) : deck.classes(slot)); }
        void operator=(Value value) const {
            IS_RACE ? ChangePart(deck).set_races(slot, int(value)) : ChangePart(deck).set_classes(slot, int(value));
        }
    };
    template <class Value>
    struct Deck {
        const userdata::SoldierEquippedSlotDeck& deck;
        Slot<Value> operator[](int slot) const { return {deck, slot}; }
    };
    template <class Value>
    struct Grid {
        Deck<Value> operator[](int deck) const { return {PlayerData::Instance->PlayerDecksData->decks(deck)}; }
    };
    static constexpr Grid<SOLDIER_RACE> SOLDIER_RACES{};
    static constexpr Grid<SOLDIER_CLASS> SOLDIER_CLASSES{};
};
