// A card's detail dialog, and the profile behind it.
#include "Script.h"
#include "design/Cards.h"
#include "design/UnitNames.h"
#include "dialogs/DialogController.h"
#include "profile/ChangeProfile.h"
#include "save/StoredCard.h"

// Finds the kind for a class name and fails the step if there is no such class. Classes without a
// race of their own still need one in the pair: BallistaTower gets Tower, the others Spell.
static CharacterSoldierKind CardCalled(const std::string& name) {
    const auto soldierClass = FromName<SOLDIER_CLASS>(name);
    if (!soldierClass) throw Driver::Failure("there is no card called " + name);
    const SOLDIER_RACE race = SoldierRaceHelperClass::DetermindRace(*soldierClass);
    if (race != SOLDIER_RACE::NoneRace) return {race, *soldierClass};
    return {*soldierClass == SOLDIER_CLASS::BallistaTower ? SOLDIER_RACE::Tower : SOLDIER_RACE::Spell, *soldierClass};
}

PLAY_STEP(upgradable, "CLASS LEVEL PIECES: the player owns the card so") {
    const CharacterSoldierKind card = CardCalled(words[0]);
    // The card is unlocked first, because the result of FindCard is dereferenced on the next line.
    // The piece given here does not matter, as the count is overwritten below.
    PlayerData::Instance->UnlockCharacterCardPiece(card, 1);
    PlayerData::StoredCard& stored = ChangePart(*PlayerData::Instance->FindCard(card.SoldierRace, card.SoldierClass));
    stored.set_cardupgradelevel(words.Int(1));
    stored.set_currentownedcardpieces(words.Int(2));
}
PLAY_STEP(skins, "CLASS: unlocks its golden and its ultimate skin") {
    // The add calls append an entry without looking for an earlier one, so repeating the step for
    // a card lengthens both lists.
    WriteCard(CardCalled(words[0]), *ChangeProfile().add_unlockgoldenskintypes());
    WriteCard(CardCalled(words[0]), *ChangeProfile().add_unlockultimateskintypes());
}
PLAY_STEP(detail, "CLASS: opens the card's detail dialog") {
    DialogController::Instance->ShowCharacterDetailInfoDialog(CardCalled(words[0]), true);
    game.Wait(0.3f);
}
