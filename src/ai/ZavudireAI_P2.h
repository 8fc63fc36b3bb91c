// Two older opponents with the same idea: compare the forces on the field, then attack or defend with the card that a
// fixed place of the deck holds for it.
#pragma once

#include "ai/ZavudireAI_P1.h"

class ZavudireAI_P2 : public OlderAI {
public:
    void Initialize() override;
    void UpdateAI(float updateTime) override;

protected:
    enum class Phase { WaitUpgrade, Attack, Defend, RushAttack, RushDefend };

    virtual int PickCard();
    virtual Vec2 GetSoldierPosition();
    virtual float GetFarthestX() const;

    Phase phase_ = Phase::Attack;
    int SelectedIndex_ = -1;

private:
    struct Forces {
        int soldiers = 0, cost = 0;
    };
    static Forces ForcesOf(const ServerKingdom& kingdom);
    bool IsAnyNear(const ServerKingdom& attacker, const ServerKingdom& defender, float squaredDistance) const;
    Phase ChoosePhase() const;
    void HandleSpawnSoldier(float updateTime);

    float DelaySpawnTime_ = 3;
};

// The deck's places stand for roles instead of certain cards.
class ZavudireAI_P3 : public ZavudireAI_P2 {
protected:
    int PickCard() override;
    Vec2 GetSoldierPosition() override;
    float GetFarthestX() const override;
};
