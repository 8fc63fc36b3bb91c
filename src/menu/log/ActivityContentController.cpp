/*
 * Builds the rows of the battle log during Initialize; an opening only scrolls back to the top.
 */
#include "menu/log/ActivityContentController.h"

REGISTER_COMPONENT(ActivityContentController);

void ActivityContentController::Describe(Fields& f) {
    StartBattleContentGUI::Describe(f);
    f("list", list_, Needed);
}

void ActivityContentController::Initialize() {
    StartBattleContentGUI::Initialize();
    list_->InitializeBattleLog();
    IsInit = true;
}
