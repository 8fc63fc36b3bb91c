// The opponent that players meet. It thinks anew whenever he deploys, answers either his most
// dangerous unit or any that he has sent, and does not wait for him for ever.
#pragma once

#include "ai/ZavudireAI_P4.h"

class OstvaneAILevel_1 : public ZavudireAI_P4 {
public:
    OstvaneAILevel_1();

    void UpdateAI(float updateTime) override;
    void OnPlayerDeplayUnit(const CharacterSoldierKind&) override { DropPick(); }
    std::string StatusLine() const override;

protected:
    void HandleState() override;
    CharacterSoldierKind FindEnemySoldierToCounter() override;
    virtual CharacterSoldierKind FindEnemySoldierToCounterBaseDeploy();

private:
    float LimitBeginningStateTime_;  // seconds that it waits for the player's first squad
};

// The higher levels play alike.
using OstvaneAILevel_2 = OstvaneAILevel_1;
using OstvaneAILevel_3 = OstvaneAILevel_1;
using OstvaneAILevel_4 = OstvaneAILevel_1;
