/*
 * Translates cards between the stored protobuf message and the game's own struct. Reading goes
 * through ChosenTalents, which turns a reset into 0, while writing stores the branches as they are
 * given. A card that is read and written back therefore has 0 where a 3 was stored; the raw pair
 * of get and set keeps the 3.
 */
#include "save/StoredCard.h"

TalentBranchIndices getTalentBranchIndices(const userdata::CharacterSoldierKind& stored) {
    TalentBranchIndices branches{};
    // A list that is too short is dropped whole, not filled up; of a longer one only the first
    // MAX_LEVEL entries count.
    if (stored.talentbranchselectedindices_size() < GAME_SETTING::MAX_LEVEL) return branches;
    for (int i = 0; i < GAME_SETTING::MAX_LEVEL; ++i)
        branches[static_cast<size_t>(i)] = stored.talentbranchselectedindices(i);
    return branches;
}

TalentBranchIndices ChosenTalents(const userdata::CharacterSoldierKind& stored) {
    constexpr int RESET = 3;
    TalentBranchIndices branches = getTalentBranchIndices(stored);
    // Stored 1, 3, 2 becomes 1, 0, 2.
    for (int& branch : branches)
        if (branch == RESET) branch = 0;
    return branches;
}

void SetTalentBranchIndices(userdata::CharacterSoldierKind& stored, const TalentBranchIndices& branches) {
    // Assign replaces the old list, so a short one from an old file gets its full length here.
    stored.mutable_talentbranchselectedindices()->Assign(branches.begin(), branches.end());
}

CharacterSoldierKind ReadCard(const userdata::CharacterSoldierKind& stored) {
    // Values go in by position and must follow the member order of the struct. The casts keep the
    // number, so both sets of enums need equal numbering.
    return {static_cast<SOLDIER_RACE>(stored.soldierrace()),
            static_cast<SOLDIER_CLASS>(stored.soldierclass()),
            static_cast<SOLDIER_SKIN_TYPE>(stored.soldierskintype()),
            ChosenTalents(stored),
            stored.currentownedcardpieces(),
            stored.cardupgradelevel()};
}

void WriteCard(const CharacterSoldierKind& card, userdata::CharacterSoldierKind& stored) {
    stored.set_soldierrace(static_cast<userdata::SOLDIER_RACE>(card.SoldierRace));
    stored.set_soldierclass(static_cast<userdata::SOLDIER_CLASS>(card.SoldierClass));
    stored.set_soldierskintype(static_cast<userdata::SOLDIER_SKIN_TYPE>(card.SoldierSkinType));
    SetTalentBranchIndices(stored, card.TalentBranchSelectedIndices);
    stored.set_currentownedcardpieces(card.CurrentOwnedCardPieces);
    stored.set_cardupgradelevel(card.CardUpgradeLevel);
}
