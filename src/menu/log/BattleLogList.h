// The battles that this device has recorded, the newest on top.
#pragma once

#include "engine/core/Object.h"

class ScrollView;

class BattleLogList : public Component {
public:
    void Describe(Fields& f) override;

    void InitializeBattleLog();
    void ScrollTo(float offset);  // 1: the top

private:
    Ref<ScrollView> BattleLogScrollView;
    Ref<Object> BattleContentScrollViewSlots, scrollBar_, textDesc;
    const Template* BattleContentLogSlotPrefab = nullptr;
    const Template* BattleContentLogSpacingLinePrefabs = nullptr;  // between the rows; may be none
};
