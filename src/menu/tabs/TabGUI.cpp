/*
 * Makes a sliding page into a menu tab: it starts out closed, has the menu deal with the inactive
 * tabs when it opens, and may stay active while closed.
 */
#include "menu/tabs/TabGUI.h"

#include "menu/MenuController.h"

REGISTER_COMPONENT(ClansTabGUI);

void TabGUI::Describe(Fields& f) {
    SlidingPage::Describe(f);
    f("TabID", TabID, Needed);
}

void TabGUI::Initialize() {
    SlidingPage::Initialize();
    SetActiveTabGUI(false);
}

void TabGUI::OnTablesTaken() {
    // Read first, because Initialize closes the page and clears IsActive.
    const bool isInFront = IsActive;
    Initialize();
    if (isInFront) Open({}, false);
}

void TabGUI::Open(const Callback& callback, bool isAnim) {
    SlidingPage::Open(callback, isAnim);
    if (MenuController::Instance) MenuController::Instance->SwitchOffInActiveMenuTab(TabID);
    OnEndOpen();
}

bool TabGUI::IsSwitchedOffWhenClosed() const {
    return IsInit && CanBeTurnedOff && TabID != TAB_GUI::SHOP;  // the shop's timers run on
}
