#include "save/StoredCard.h"

TalentBranchIndices ChosenTalents(const userdata::CharacterSoldierKind& stored) {
    constexpr int RESET = 3;
    TalentBranchIndices chosen{};
    if (stored.talentbranchselectedindices_size() < GAME_SETTING::MAX_LEVEL) return chosen;
    for (int i = 0; i < GAME_SETTING::MAX_LEVEL; ++i)
        if (const int branch = stored.talentbranchselectedindices(i); branch != RESET) chosen[static_cast<size_t>(i)] = branch;
    return chosen;
}

CharacterSoldierKind ReadCard(const userdata::CharacterSoldierKind& stored) {
    return {static_cast<SOLDIER_RACE>(stored.soldierrace()),
            static_cast<SOLDIER_CLASS>(stored.soldierclass()),
            static_cast<SOLDIER_SKIN_TYPE>(stored.soldierskintype()),
            ChosenTalents(stored),
            stored.currentownedcardpieces(),
            stored.cardupgradelevel()};
}
