// The battle log as a dialog.
#include "dialogs/IDialogGUIPanel.h"
#include "menu/log/BattleLogList.h"

class ActivityLogController : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override {
        IDialogGUIPanel::Describe(f);
        f("list", list_, Needed);
        f("IsNeed", IsNeed);
    }
    void Initialize() override {
        if (IsNeed) list_->InitializeBattleLog();
    }
    void PrepareShowDialog() override {
        if (!IsNeed) list_->InitializeBattleLog();
        list_->ScrollTo(1);
    }

private:
    Ref<BattleLogList> list_;
    bool IsNeed = false;  // its rows are made with the menu, not when it opens
};
REGISTER_COMPONENT(ActivityLogController);
