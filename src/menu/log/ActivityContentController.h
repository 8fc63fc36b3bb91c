// The battle log as a side panel of the start-battle page.
#pragma once

#include "menu/log/BattleLogList.h"
#include "menu/tabs/StartBattleContentGUI.h"

class ActivityContentController : public StartBattleContentGUI {
public:
    void Describe(Fields& f) override;
    void Initialize() override;

    void SetBattleLogScrollViewOffsetToIndexChild(float offset) { list_->ScrollTo(offset); }

protected:
    void OnPrepareOpen() override { list_->ScrollTo(1); }

private:
    Ref<BattleLogList> list_;
};
