/*
 * Reads and changes the player's decks, which live in the EQUIPPMENT_SLOTS tables by deck and
 * slot. A slot holds just race and class; Active adds level and skin from the profile whenever it
 * is asked. Equip and Swap check everything first, then write the tables through Put and save
 * once, so a refused change leaves the deck untouched.
 */
#include "cards/rules/Decks.h"

#include <cmath>

#include "design/SoldierData.h"
#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"

namespace {

constexpr int SLOTS = PlayerData::SOLDIER_SLOT_TOTAL;

bool IsSlot(int slot) {
    return slot >= 0 && slot < SLOTS;
}

CharacterSoldierKind InSlot(int slot) {
    return Decks::CardIn(Decks::ActiveIndex(), slot);
}

// Until the lessons are over, a golden skin is worn as soon as it is owned.
CharacterSoldierKind InItsSkin(CharacterSoldierKind card) {
    // Works on a copy of the card; the skin stored in the profile stays as it is.
    const PlayerData& profile = *PlayerData::Instance;
    if (profile.PlayerDataFile->currenttutorialstep() < TUTORIAL_MAIN_STEP::COMPLETED &&
        profile.IsUnlockGoldenSkin(card.SoldierRace, card.SoldierClass))
        card.SoldierSkinType = SOLDIER_SKIN_TYPE::Golden;
    return card;
}

// Changes the tables alone. The caller saves afterwards, which lets Swap write two slots with one
// save.
void Put(int slot, const CharacterSoldierKind& card) {
    EQUIPPMENT_SLOTS::SOLDIER_RACES[Decks::ActiveIndex()][slot] = card.SoldierRace;
    EQUIPPMENT_SLOTS::SOLDIER_CLASSES[Decks::ActiveIndex()][slot] = card.SoldierClass;
}

void OnUpdateEquippentSlots() {
    PlayerData::Instance->SavePlayerDeckData(Decks::ActiveIndex());
}

}  // namespace

int Decks::ActiveIndex() {
    return PlayerData::Instance->PlayerDecksData->deckactiveindex();
}

CharacterSoldierKind Decks::CardIn(int deck, int slot) {
    // Indexes the tables directly, so both numbers must be in range.
    return {EQUIPPMENT_SLOTS::SOLDIER_RACES[deck][slot], EQUIPPMENT_SLOTS::SOLDIER_CLASSES[deck][slot]};
}

Deck Decks::Active() {
    Deck deck;
    // Cards keep their slot numbers, and an empty slot stays an empty card in between. Callers
    // have to skip those.
    for (int slot = 0; slot < SLOTS; ++slot)
        if (const CharacterSoldierKind card = InSlot(slot); !IsEmpty(card))
            deck[size_t(slot)] = InItsSkin(PlayerData::Instance->GetCard(card.SoldierRace, card.SoldierClass));
    return deck;
}

// Slot 0 is a valid answer, so test whether there is a result, not its value.
std::optional<int> Decks::SlotOf(const CharacterSoldierKind& card) {
    for (int slot = 0; slot < SLOTS; ++slot)
        if (InSlot(slot).IsSameCard(card)) return slot;
    return std::nullopt;
}

std::optional<int> Decks::FirstEmptySlot() {
    for (int slot = 0; slot < SLOTS; ++slot)
        if (IsEmpty(InSlot(slot))) return slot;
    return std::nullopt;
}

float Decks::AverageCost() {
    int sum = 0, count = 0;
    for (const CharacterSoldierKind& card : Active()) {
        if (IsEmpty(card)) continue;
        sum += DesignHelper::GetDesignSoldierData(card).Cost;
        ++count;
    }
    // Empty slots do not lower the average: costs 3, 4 and 4 give 11 / 3, about 3.67. An empty
    // deck gives 0 instead of dividing by zero.
    return count > 0 ? float(sum) / float(count) : 0;
}

std::string Decks::CostText(float average) {
    // Rounds to tenths before splitting, so a carry reaches the whole number: 3.67 becomes 37 and
    // "3.7", 3.96 becomes 40 and "4.0". Meant for averages that are not negative.
    const int tenths = int(std::lround(average * 10));
    return std::to_string(tenths / 10) + "." + std::to_string(tenths % 10);
}

bool Decks::Select(int deck) {
    // The deck already in use also gives false, and nothing is saved.
    if (deck < 0 || deck >= PlayerData::SOLDIER_DECK_TOTAL || deck == ActiveIndex()) return false;
    PlayerData::Instance->SavePlayerDeckData(deck);
    return true;
}

bool Decks::Equip(int slot, const CharacterSoldierKind& card) {
    // A card may stand in a deck once, so one that already has a slot is refused, even for that
    // same slot. Whatever card was in the target slot is replaced.
    if (!IsSlot(slot) || IsEmpty(card) || !PlayerData::Instance->IsUnlockCard(card) || SlotOf(card)) return false;
    Put(slot, card);
    OnUpdateEquippentSlots();
    return true;
}

bool Decks::Swap(int slot, int otherSlot) {
    if (!IsSlot(slot) || !IsSlot(otherSlot) || slot == otherSlot) return false;
    // Both cards are copied before either slot is written; otherwise the second write would find
    // the first card gone.
    const CharacterSoldierKind card = InSlot(slot), other = InSlot(otherSlot);
    if (IsEmpty(card) || IsEmpty(other)) return false;
    Put(slot, other);
    Put(otherSlot, card);
    OnUpdateEquippentSlots();
    return true;
}

void Decks::HandOverToBattle() {
    const Deck deck = Active();
    // The total is shared and outlives a battle, so it starts from zero each time. Levels of 3 and
    // 5 beside empty slots make 8.
    PLAYER_SCENE_DATA::TOTAL_CARD_POWER = 0;
    for (size_t slot = 0; slot < deck.size(); ++slot) {
        const CharacterSoldierKind& card = deck[slot];
        // Empty slots are written too, so no card from an earlier battle stays in the setup.
        PLAYER_SCENE_DATA::setup.deck[slot] = {card.SoldierRace, card.SoldierClass, card.SoldierSkinType, 0};
        if (!IsEmpty(card)) PLAYER_SCENE_DATA::TOTAL_CARD_POWER += card.CardUpgradeLevel;
    }
}

void Decks::CountPicks() {
    for (const CharacterSoldierKind& card : Active())
        if (!IsEmpty(card)) PlayerData::Instance->IncreaseNumPickOfSoldier(card.SoldierRace, card.SoldierClass);
}
