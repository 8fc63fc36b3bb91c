// Cards as the profile stores them, and what the game makes of them.
#pragma once

#include "foundation/CharacterSoldierKind.h"
#include "save/userdata.pb.h"

// The branches that count in a battle. A talent that was reset is stored as 3, which makes its next choice free; until
// then nothing is chosen there. Old files hold shorter lists: nothing chosen at all.
TalentBranchIndices ChosenTalents(const userdata::CharacterSoldierKind& stored);

// The branches as they are stored, for the screens that tell a reset from a free choice.
TalentBranchIndices getTalentBranchIndices(const userdata::CharacterSoldierKind& stored);
void SetTalentBranchIndices(userdata::CharacterSoldierKind& stored, const TalentBranchIndices& branches);

CharacterSoldierKind ReadCard(const userdata::CharacterSoldierKind& stored);
void WriteCard(const CharacterSoldierKind& card, userdata::CharacterSoldierKind& stored);
