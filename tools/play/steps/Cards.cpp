// Steps for the card tab.
#include "design/Cards.h"
#include "Script.h"
#include "cards/rules/Decks.h"
#include "profile/ChangeProfile.h"

PLAY_STEP(collect, "N: owns the first N cards of the catalogue too, at mixed levels and with mixed pieces") {
    PlayerData& profile = *PlayerData::Instance;
    const Cards& all = ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS;
    // An N beyond the end of the catalogue takes all of it.
    for (int i = 0; i < std::min(words.Int(0), int(all.size())); ++i) {
        const CharacterSoldierKind& card = all[size_t(i)];
        profile.UnlockCharacterCardPiece(card, 1);
        PlayerData::StoredCard& stored = ChangePart(*profile.FindCard(card.SoldierRace, card.SoldierClass));
        // Runs through levels 1, 3, 5, 2, 4 and then repeats. The pieces below go 0, 5, 10, 2, 7,
        // 12 and so on, staying under 13.
        stored.set_cardupgradelevel(1 + i * 7 % 5);
        stored.set_currentownedcardpieces(i * 5 % 13);
    }
    profile.RefreshNewUnitList();
}

PLAY_STEP(find, "CLASS PIECES: gets so many pieces of a card, as from a chest") {
    for (const CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        if (NameOf(card.SoldierClass) != words[0]) continue;
        PlayerData::Instance->UnlockCharacterCardPiece(card, words.Int(1));
        // Returns at the first match, so the failure below is reached only when no card in the
        // catalogue has that name.
        return PlayerData::Instance->AddToNotifyUnitList(card, true);
    }
    throw Driver::Failure("there is no card " + words[0]);
}

PLAY_STEP(fill_deck, ": puts owned cards into the empty slots") {
    // Ownership is not asked here: cards are offered to Equip in catalogue order. The empty slot
    // is sought anew for each card, since the last one may have filled it; once none is left, the
    // remaining rounds do nothing.
    for (const CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS)
        if (const std::optional<int> slot = Decks::FirstEmptySlot()) Decks::Equip(*slot, card);
}
