// The two dialogs that interrupt a battle: what cards cost, and what souls are good for.
#pragma once

#include <string>

#include "foundation/VellGameObject.h"

class GUISlot;
class Image;
class Label;
class TutorialBattle;
class TutorialTip;

// A panel with one line of text and one button, and a second line that points at a part of the battle's interface.
class TutorialDialog : public VellGameObject {
public:
    void Show();
    void Hide();
    bool IsShown() const { return object().IsActiveSelf(); }  // until it has faded out
    void Confirm();                                           // ends the lesson's step, once

    void Describe(Fields& f) override;

protected:
    void Prepare(TutorialBattle& parent, std::string_view panelText, std::string pointingText);

    Ref<UiRect> MainPnl;

private:
    Ref<TutorialBattle> parentCtrl;  // none once confirmed
    Ref<Image> BGImg;
    Ref<Label> text_;
    Ref<TutorialTip> tip_;
    Ref<UiRect> subject_;
    Vec2 tipOffset_;
    std::string tipText_;
};

class TutorialStaminaDlgController : public TutorialDialog {
public:
    void Initialized(TutorialBattle& parent);
    void OnBtnBeginTouch() { Confirm(); }
    void Describe(Fields& f) override;

private:
    Ref<Object> EquipmentPnl;
    const Template* TutorialCardSlotPrefab = nullptr;
};

class TutorialUpgradeDlgController : public TutorialDialog {
public:
    void Initialized(TutorialBattle& parent);
    void OnBtnOKTouch() { Confirm(); }
    void Describe(Fields& f) override;
};

// A card of the hand with its cost.
class TutorialCardSlotController : public VellGameObject {
public:
    void Initialize(const GUISlot& guiSlot);
    void Describe(Fields& f) override;

private:
    Ref<Image> AvatarImg, EnegyImg, FrameImg;
    Ref<Label> CostTxt, name_;
};
