// A page of the menu. Its template extends "TabPage" and puts what it shows below "TabPnl".
#pragma once

#include <functional>

#include "engine/core/Tween.h"
#include "engine/draw/Group.h"
#include "foundation/NamedEnum.h"
#include "foundation/VellGameObject.h"

// Not the place in the tab bar: see MenuGUIController.
NAMED_ENUM(TAB_GUI, TOURNAMENT = 0, TV_CHANNEL = 1, SHOP = 2, CARDS = 3, START_BATTLE = 4, DAILYQUEST_ACHIEVEMENT = 5);

class TabGUI : public VellGameObject {
public:
    using Callback = std::function<void()>;
    static constexpr float DEACTIVE_HIDE_POSITION = 10000;

    TAB_GUI TabID = TAB_GUI::TOURNAMENT;
    Ref<UiRect> TabPnl;  // parked far off while the page is closed
    Ref<Group> CanvasGroupTab;
    bool IsActive = false;
    // Until a page sets the first, and while it clears the second, it is not switched off: its routines go on.
    bool IsInit = false, CanBeTurnedOff = true;
    float AnimTime = 0.5f, AnimationOpenSpeed = 0.4f;
    Ease easeMove = Ease::OutQuart, easeFade = Ease::OutQuart;

    void Describe(Fields& f) override;
    void Created() override;

    // Runs once more on the living page when the language changes. An override calls this first.
    virtual void Initialize();
    void Initialize(float animTime);

    virtual void Open(const Callback& callback, bool isAnim);
    virtual void Close(const Callback& callback, bool isAnim);
    void SetActiveTabGUI(bool isActive, float alpha = -1);  // -1: all or nothing

    virtual void CloseContent() {}                      // what lies open on it
    virtual bool OnBackKey() { return false; }          // true: it had something to close
    virtual void OnProfileCorrected() {}                // by the server
    virtual bool IsSearching() const { return false; }  // for an opponent
    virtual void OnSearchEnded() {}                     // without one
    virtual bool AllowsNews() const { return false; }   // that can wait: while this page is shown
    virtual int BadgeNumber() const { return 0; }       // on its button in the bar
    virtual bool AllowsSwipe() const { return true; }   // every page is asked, shown or not

protected:
    virtual void OnPrepareOpen() {}  // before anything is shown
    virtual void OnEndOpen() {}      // at the end of Open, while the page still slides
    virtual void OnOpen() {}         // it has slid in
    virtual void OnClose() {}        // it has slid out, which a change of tabs does not wait for

private:
    Tween SlideTo(float y, float seconds);
    float HiddenY() const;

    Tween fade_, move_;
};

// A page with nothing on it.
class ClansTabGUI : public TabGUI {};
