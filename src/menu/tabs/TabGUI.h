// A page of the menu. Its template extends "TabPage" and puts what it shows below "TabPnl".
#pragma once

#include "foundation/NamedEnum.h"
#include "menu/tabs/SlidingPage.h"

// Not the place in the tab bar: see MenuGUIController.
NAMED_ENUM(TAB_GUI, TOURNAMENT = 0, TV_CHANNEL = 1, SHOP = 2, CARDS = 3, START_BATTLE = 4, DAILYQUEST_ACHIEVEMENT = 5);

class TabGUI : public SlidingPage {
public:
    TAB_GUI TabID = TAB_GUI::TOURNAMENT;
    bool CanBeTurnedOff = true;  // while a page clears it, its routines go on

    void Describe(Fields& f) override;

    using SlidingPage::Initialize;
    void Initialize() override;
    void Open(const Callback& callback, bool isAnim) override;

    virtual void CloseContent() {}                     // what lies open on it
    virtual bool OnBackKey() { return false; }         // true: it had something to close
    virtual void OnProfileCorrected() {}               // by the server
    virtual void OnTablesTaken();                      // under a search: what shows anything of them is built anew
    virtual bool AllowsNews() const { return false; }  // that can wait: while this page is shown
    virtual int BadgeNumber() const { return 0; }      // on its button in the bar
    virtual bool AllowsSwipe() const { return true; }  // every page is asked, shown or not

protected:
    virtual void OnEndOpen() {}  // at the end of Open, while the page still slides

private:
    bool IsSwitchedOffWhenClosed() const override;
};

// A page with nothing on it.
class ClansTabGUI : public TabGUI {};
