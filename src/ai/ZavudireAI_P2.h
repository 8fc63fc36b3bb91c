// An older opponent: it compares the forces on the field, then attacks or defends with the card that a
// fixed place of the deck holds for it.
#pragma once

#include "ai/OlderAI.h"

class ZavudireAI_P2 : public OlderAI {
public:
    void UpdateAI(float updateTime) override;

protected:
    enum class Phase { WaitUpgrade, Attack, Defend, RushAttack, RushDefend };

    static constexpr float MIDDLE_ROW = 0.35f, BEHIND_THE_WALL = 4;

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
