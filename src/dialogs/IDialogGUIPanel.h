// A dialog of the menu. It is made with the scene and then only switched on and off: see DialogController.
#pragma once

#include <any>
#include <functional>

#include "engine/draw/Group.h"
#include "foundation/NamedEnum.h"
#include "foundation/VellGameObject.h"

NAMED_ENUM(DIALOG_MENU_GUI, ACTIVITY_LOG_DIALOG = 0, LEVEL_UP_DIALOG = 1, DETAIL_INFO_DIALOG = 2,
           SEARCH_BATTLE_DIALOG = 3, PROFILE_DIALOG = 4, SETTING_DIALOG = 5, DAILY_REWARD_DIALOG = 6,
           CONFIRM_BUY_SHOP_ITEM_DIALOG = 7, ULTIMATE_THANK_YOU_DIALOG = 8, ROTATION_UNIT_DIALOG = 9,
           RATING_DIALOG = 10, CLAIM_REWARD_DIALOG = 11, RANK_UP = 12, CHEAT_DIALOG = 13, CARD_UPGRADE_DIALOG = 14,
           ARENA_INFO = 15, CONFIRM_DIALOG = 16, PROMOTION_DIALOG = 17);

NAMED_ENUM(DIALOG_BACKDROP, Dim = 0, DimAtOnce = 1, None = 2);  // None: what stands there takes touches

class IDialogGUIPanel : public VellGameObject {
public:
    using Callback = std::function<void()>;

    DIALOG_MENU_GUI DialogID = DIALOG_MENU_GUI::PROMOTION_DIALOG;
    // How the layer brings it and takes it away.
    DIALOG_BACKDROP backdrop = DIALOG_BACKDROP::Dim;
    bool hidesPage = false;
    float seconds = 0.4f;         // that it takes to come
    bool slides = true;           // up from below; else it appears in its place
    bool vanishes = false;        // it never fades out
    bool fillsScreen = false;     // it fades over the dialog beneath it; else that one comes back afterwards
    bool closesSilently = false;  // by a tap outside

    Vec3 OriginPosition;  // it rests at this height
    Ref<Group> CanvasGroupComponent;
    bool IsActive = false;  // until the end of its hiding

    void Describe(Fields& f) override;
    void Created() override;

    // When the menu starts, and once more when the language changes. The dialog is switched off right after: a routine
    // that is started here does not get past its first wait.
    virtual void Initialize() {}

    // In this order. ShowDialog only when it is animated; its callback lets the dialog behind it fade.
    virtual void AssignData(const std::any& contents) {}  // see DialogOf
    virtual void PrepareShowDialog() {}
    virtual void ShowDialog(const Callback& callback, bool isAnim);

    virtual void HideDialog(const Callback& callback, bool isAnim);  // before the layer fades it out
    void SetActiveDialogGUI(bool isActive);

    virtual bool HasToldAll() const { return !IsActive; }  // its news is not told again after a restart
    virtual bool IsReadyToSkip() const { return true; }    // by a tap outside
    virtual bool IsAnswered() const { return false; }      // a question; what it has brought may open over it
    virtual bool MayOpen() const;                          // not over a search or a loading screen
    virtual bool IsLeaving() const { return false; }       // in a way of its own: it takes itself down afterwards
    virtual void OnTouchOutside();                         // hides it
    virtual void HandleAndroidBackkey();                   // reaches the settings only
};

// A dialog that is shown with a struct of its own: see DialogContents.h.
template <class Contents, class Base = IDialogGUIPanel>
class DialogOf : public Base {
public:
    using Base::Base;
    virtual void Assign(const Contents& contents) = 0;

private:
    // Shown without any, it gets those of an empty struct.
    void AssignData(const std::any& contents) final {
        Assign(contents.has_value() ? std::any_cast<const Contents&>(contents) : Contents());
    }
};
