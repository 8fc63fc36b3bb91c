// The opponent that players meet. It plays like its base, but with an eye on what is coming: it answers the squads that
// have advanced furthest, and keeps its spells until they are worth it.
#pragma once

#include "ai/ZavudireAI_P4.h"

class WatchfulAI : public ZavudireAI_P4 {
public:
    std::optional<Vec2> GetSoldierPosition(const AICharacterKind& card, Vec2& fallback) const override;

protected:
    int PickCard() override;

private:
    struct Crowd {
        Vec2 place;
        float cost = 0;
    };
    int PickAnswer() const;
    bool IsWorthIt(const AICharacterKind& card) const;
    Crowd FindBestCrowd() const;  // of enemies; without any it costs nothing
};
