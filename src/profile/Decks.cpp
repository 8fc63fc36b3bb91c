// The three decks, and the cards that go into the next battle.
#include "engine/core/Log.h"
#include "foundation/PlayerSceneData.h"
#include "profile/PlayerData.h"
#include "profile/ProfileRepair.h"

using google::protobuf::Arena;

// Decks that were loaded are left in place; only a missing record is made, with each deck a copy
// of FIRST_DECK. Races, classes and skins are parallel lists, so one slot must add to all three or
// the index would point at different cards. Both ways end in UpdatePlayerDeckData.
void PlayerData::InitializePlayerDeckData() {
    if (PlayerDecksData == nullptr) {
        Log::Info("<>==### InitializePlayerDeckData DECK DATA == NULL ");
        userdata::PlayerDecks& decks = *Arena::CreateMessage<userdata::PlayerDecks>(&records_);
        PlayerDecksData = &decks;
        for (int deck = 0; deck < SOLDIER_DECK_TOTAL; ++deck) {
            userdata::SoldierEquippedSlotDeck& slots = *decks.add_decks();
            for (const BattleSetup::Slot& slot : BattleSetup::FIRST_DECK) {
                slots.add_races(static_cast<int>(slot.race));
                slots.add_classes(static_cast<int>(slot.soldierClass));
                slots.add_skins(static_cast<int>(slot.skin));
            }
        }
    }
    UpdatePlayerDeckData();
}

void PlayerData::UpdatePlayerDeckData() {
    // Repair comes before the reads: the active index and the slot numbers below go into the lists
    // unchecked.
    for (const std::string& repair : Repair(Unmarked(PlayerDecksData))) Log::Warning("decks: " + repair);
    const userdata::SoldierEquippedSlotDeck& active = PlayerDecksData->decks(PlayerDecksData->deckactiveindex());
    for (int slot = 0; slot < SOLDIER_SLOT_TOTAL; ++slot)
        PLAYER_SCENE_DATA::setup.deck[size_t(slot)] = {SOLDIER_RACE(active.races(slot)),
                                                       SOLDIER_CLASS(active.classes(slot)),
                                                       SOLDIER_SKIN_TYPE(active.skins(slot)), 0};
}

void PlayerData::SetActiveDeck(int deck) {
    // An index out of range changes nothing and marks nothing.
    if (PlayerDecksData == nullptr || deck < 0 || deck >= SOLDIER_DECK_TOTAL) return;
    // Unmarked sets no mark for saving, hence the separate call after it.
    Unmarked(PlayerDecksData).set_deckactiveindex(deck);
    SavePlayerData();
}

void PlayerData::SavePlayerDeckData(int selectDeck) {
    // A refused selection keeps the former deck, but the save is asked for all the same.
    SetActiveDeck(selectDeck);
    SaveAtEndOfFrame(false);
}
