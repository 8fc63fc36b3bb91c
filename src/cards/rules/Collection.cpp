/*
 * Lists the cards a player owns and those still to be found. Asking for the owned ones can also
 * change the profile: if none is unlocked, the original team is written into it first and then
 * read back with the rest.
 */
#include "cards/rules/Collection.h"

#include "cards/rules/Decks.h"
#include "design/Cards.h"
#include "profile/ChangeProfile.h"
#include "save/StoredCard.h"

std::vector<CharacterSoldierKind> GetUnlockCharacterKinds() {
    PlayerData& profile = *PlayerData::Instance;
    if (profile.GetNumSoldierUnlocked() == 0)
        for (const CharacterSoldierKind& card : DesignHelper::GetDesignOriginalTeam())
            if (!IsEmpty(card)) WriteCard(card, *ChangeProfile().add_equippedskintypes());
    Cards cards;
    // Entries that read as empty are left out, so the list can be shorter than what is stored.
    for (const PlayerData::StoredCard& stored : profile.PlayerDataFile->equippedskintypes())
        if (const CharacterSoldierKind card = ReadCard(stored); !IsEmpty(card)) cards.push_back(card);
    return cards;
}

std::vector<CharacterSoldierKind> CardsNotFound() {
    Cards cards = ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS;
    std::erase_if(cards, [](const CharacterSoldierKind& card) { return PlayerData::Instance->IsUnlockCard(card); });
    // The sort puts high values first, so the sign is turned: lands 3, 1, 2 become -3, -1, -2 and
    // come out as 1, 2, 3.
    SortHighestFirst(cards, [](const CharacterSoldierKind& card) {
        return -DesignHelper::GetDesignSoldierLandId(card.SoldierRace, card.SoldierClass);
    });
    return cards;
}
