// The numbers of the player's castle, wall and titan, and the flag of the level that they have.
#pragma once

#include "engine/core/Object.h"

class Label;
class SkeletonRenderer;

class KingdomStats : public Component {
public:
    void Describe(Fields& f) override;
    void Show(int playerLevel);

private:
    struct Defender {
        Ref<Label> HitPointTxt, DamageTxt, HitSpeedTxt, RangeTxt;

        void Describe(Fields& f);
        void Show(int hitPoints, int damage, float secondsToHit, std::string_view range) const;
    };

    Defender castle_, gate_, titan_;
    Ref<SkeletonRenderer> FlagVellAnimation_;
};
