// A note that rises from a button and tells a minion's stats at the kingdom's three levels.
#pragma once

#include "cards/rules/StatTable.h"
#include "foundation/VellGameObject.h"

class Label;

class SummonDetailInfo : public VellGameObject {
public:
    void Describe(Fields& f) override;
    void Show(const UnitLevels& minion, const UiRect& infoButton);
    void Hide();

private:
    Tween Rise(float alpha, float seconds, Ease ease);

    Ref<Label> title_, moveSpeed_, hitPoints_, damage_, attackSpeed_;
};
