// A dialog of the menu. It is made with the scene and then only switched on and off: see DialogController.
#pragma once

#include <any>
#include <functional>
#include <vector>

#include "engine/draw/Group.h"
#include "foundation/NamedEnum.h"
#include "foundation/VellGameObject.h"

NAMED_ENUM(DIALOG_MENU_GUI, ACTIVITY_LOG_DIALOG = 0, LEVEL_UP_DIALOG = 1, DETAIL_INFO_DIALOG = 2,
           SEARCH_BATTLE_DIALOG = 3, PROFILE_DIALOG = 4, SETTING_DIALOG = 5, DAILY_REWARD_DIALOG = 6,
           CONFIRM_BUY_SHOP_ITEM_DIALOG = 7, ULTIMATE_THANK_YOU_DIALOG = 8, ROTATION_UNIT_DIALOG = 9,
           RATING_DIALOG = 10, CLAIM_REWARD_DIALOG = 11, RANK_UP = 12, CHEAT_DIALOG = 13, CARD_UPGRADE_DIALOG = 14,
           ARENA_INFO = 15, CONFIRM_DIALOG = 16, PROMOTION_DIALOG = 17);

// What a dialog is shown with: the arguments of its Show operation, in their order and of their types.
class DialogParameters {
public:
    template <class... Values>
    static DialogParameters Of(Values... values) {
        DialogParameters parameters;
        (parameters.values_.emplace_back(std::move(values)), ...);
        return parameters;
    }

    size_t Count() const { return values_.size(); }
    template <class T>
    const T& Get(size_t index) const {  // throws when there is no such thing
        return std::any_cast<const T&>(values_.at(index));
    }

private:
    std::vector<std::any> values_;
};

class IDialogGUIPanel : public VellGameObject {
public:
    using Callback = std::function<void()>;

    DIALOG_MENU_GUI DialogID = DIALOG_MENU_GUI::PROMOTION_DIALOG;
    Vec3 OriginPosition;  // it rests at this height
    Ref<Group> CanvasGroupComponent;
    bool IsActive = false;  // until the end of its hiding

    void Describe(Fields& f) override;
    void Created() override;

    // When the menu starts, and once more when the language changes. The dialog is switched off right after: a routine
    // that is started here does not get past its first wait.
    virtual void Initialize() {}

    // In this order. ShowDialog only when it is animated; its callback lets the dialog behind it fade.
    virtual void AssignData(const DialogParameters& parameters) {}
    virtual void PrepareShowDialog() {}
    virtual void ShowDialog(const Callback& callback, bool isAnim);

    virtual void HideDialog(const Callback& callback, bool isAnim);  // before the layer fades it out
    void SetActiveDialogGUI(bool isActive);

    virtual bool IsReadyToSkip() const { return true; }  // by a tap outside
    virtual void OnTouchOutside();                       // hides it
    virtual void HandleAndroidBackkey();                 // reaches the settings and the search only
};
