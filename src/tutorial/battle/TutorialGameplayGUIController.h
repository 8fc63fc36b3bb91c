// What the three battles' lessons lay over the screen: a headline, tips, two dialogs, and a panel that takes the
// touches.
#pragma once

#include <functional>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"

class Group;
class Label;
class TutorialStaminaDlgController;
class TutorialTip;
class TutorialUpgradeDlgController;

class TutorialGameplayGUIController : public Component {
public:
    static constexpr const char* TUT_CAN_TOUCH_CARDS = "TUT_CAN_TOUCH_CARDS";

    Ref<TutorialStaminaDlgController> StaminaDlg_GC;
    Ref<TutorialUpgradeDlgController> UpgradeDlg_GC;
    Ref<TutorialTip> TutorialGiantTipPnl, TutorialNextCardTipPnl, TutorialSoulTipPnl, TutorialTitanCardTipPnl,
        TutorialTitanDeployTipPnl;
    Event<> BackgroundTouched;

    void SetParentPnlActive(bool isActive);  // no card can be touched meanwhile
    void ShowText(std::string_view text);
    void HideText();
    void ShowJumpText(std::string_view content, float duration, std::function<void()> callback = {});
    void AskForTouch(bool isAsking);  // dims the battle, and says that a touch goes on
    void OnTouchOnTutorialBGPnl();
    void Clear();

    void Describe(Fields& f) override;

private:
    Ref<Object> ParentPnl, headline_;
    Ref<Label> TutorialText;
    Ref<Group> dim_;
    const Template* TutorialNotifly = nullptr;
};
