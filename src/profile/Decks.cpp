// The three decks, and the cards that go into the next battle.
#include "engine/core/Log.h"
#include "foundation/PlayerSceneData.h"
#include "profile/PlayerData.h"
#include "profile/ProfileRepair.h"

using google::protobuf::Arena;

void PlayerData::InitializePlayerDeckData() {
    if (PlayerDecksData == nullptr) {
        Log::Info("<>==### InitializePlayerDeckData DECK DATA == NULL ");
        PlayerDecksData = Arena::CreateMessage<userdata::PlayerDecks>(&records_);
        for (int deck = 0; deck < SOLDIER_DECK_TOTAL; ++deck) {
            userdata::SoldierEquippedSlotDeck& slots = *PlayerDecksData->add_decks();
            for (const PLAYER_SCENE_DATA::Slot& slot : PLAYER_SCENE_DATA::FIRST_DECK) {
                slots.add_races(static_cast<int>(slot.race));
                slots.add_classes(static_cast<int>(slot.soldierClass));
                slots.add_skins(static_cast<int>(slot.skin));
            }
        }
    }
    UpdatePlayerDeckData();
}

void PlayerData::UpdatePlayerDeckData() {
    for (const std::string& repair : Repair(*PlayerDecksData)) Log::Warning("decks: " + repair);
    for (int deck = 0; deck < SOLDIER_DECK_TOTAL; ++deck)
        for (int slot = 0; slot < SOLDIER_SLOT_TOTAL; ++slot) {
            const userdata::SoldierEquippedSlotDeck& stored = PlayerDecksData->decks(deck);
            EQUIPPMENT_SLOTS::SOLDIER_RACES[size_t(deck)][size_t(slot)] = SOLDIER_RACE(stored.races(slot));
            EQUIPPMENT_SLOTS::SOLDIER_CLASSES[size_t(deck)][size_t(slot)] = SOLDIER_CLASS(stored.classes(slot));
        }
    const userdata::SoldierEquippedSlotDeck& active = PlayerDecksData->decks(PlayerDecksData->deckactiveindex());
    for (int slot = 0; slot < SOLDIER_SLOT_TOTAL; ++slot)
        PLAYER_SCENE_DATA::SLOTS[size_t(slot)] = {SOLDIER_RACE(active.races(slot)), SOLDIER_CLASS(active.classes(slot)),
                                                  SOLDIER_SKIN_TYPE(active.skins(slot)), 0};
}

static userdata::PlayerDecks AsEdited(userdata::PlayerDecks decks) {
    for (int deck = 0; deck < PlayerData::SOLDIER_DECK_TOTAL; ++deck)
        for (int slot = 0; slot < PlayerData::SOLDIER_SLOT_TOTAL; ++slot) {
            userdata::SoldierEquippedSlotDeck& stored = *decks.mutable_decks(deck);
            stored.set_races(slot, int(EQUIPPMENT_SLOTS::SOLDIER_RACES[size_t(deck)][size_t(slot)]));
            stored.set_classes(slot, int(EQUIPPMENT_SLOTS::SOLDIER_CLASSES[size_t(deck)][size_t(slot)]));
        }
    return decks;
}

void PlayerData::StoreDecks() {
    if (HasUnstoredDecks()) *PlayerDecksData = AsEdited(*PlayerDecksData);
}

bool PlayerData::HasUnstoredDecks() const {
    return AsEdited(*PlayerDecksData).SerializeAsString() != PlayerDecksData->SerializeAsString();
}

void PlayerData::SetActiveDeck(int deck) {
    if (PlayerDecksData == nullptr || deck < 0 || deck >= SOLDIER_DECK_TOTAL) return;
    StoreDecks();
    PlayerDecksData->set_deckactiveindex(deck);
    SavePlayerData();
}

void PlayerData::SavePlayerDeckData(int selectDeck) {
    SetActiveDeck(selectDeck);
    SaveAtEndOfFrame(false);
}
