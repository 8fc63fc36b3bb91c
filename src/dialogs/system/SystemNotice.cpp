#include "dialogs/system/SystemNotice.h"

#include "dialogs/FreeBaseDialog.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"

void SystemNotice::Describe(Fields& f) {
    f("SubPnl", SubPnl, Needed);
    f("TitleTxt", TitleTxt, Needed);
    f("DescTxt", DescTxt, Needed);
    f("BtnTxt", BtnTxt, Needed);
}

void SystemNotice::PopIn(float delay) {
    object().SetActive(true);
    Tween::DropAll(SubPnl->transform);
    Tween::Scale(SubPnl, 1, 0.15f).From(0).Delay(delay).Ease(Ease::OutBack);
}

void SystemNotice::PopOut(float seconds, Ease ease) {
    Tween::DropAll(SubPnl->transform);
    Tween::Scale(SubPnl, 0, seconds).Ease(ease).Then([this] { object().SetActive(false); });
    if (!MenuController::Instance || !MenuGUI().VertifyDialog_GO) return;
    Object& verification = MenuGUI().VertifyDialog_GO->object();
    verification.SetSiblingIndex(verification.Parent()->ChildCount() - 1);
}
