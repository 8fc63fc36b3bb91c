// An older opponent like ZavudireAI_P2, whose deck's places stand for roles instead of certain cards.
#pragma once

#include "ai/AILevels.h"
#include "ai/ZavudireAI_P2.h"

class ZavudireAI_P3 : public ZavudireAI_P2 {
public:
    // One of the designers' picks that is available; without any, the Swordman.
    static CharacterSoldierKind GetChosenOneCharacterKind(const Cards& available, Cards topPicks, Random& chance);
    static CharacterSoldierKind GetCharacterOfType(AI_SOLDIER_BATTLE_TYPE type, const Cards& available, Random& chance);
    static Cards GetEquippmentCharacter(const AICharacterGroup& group, Random& chance);  // a deck of attackers

protected:
    int PickCard() override;
    Vec2 GetSoldierPosition() override;
    float GetFarthestX() const override;
};
