/*
 * Fills in what the notices share: it binds their three labels, answers a cancel with the question
 * whether to quit, and tidies up once the notice is gone.
 */
#include "dialogs/system/SystemNotice.h"

#include "dialogs/DialogQueueManagerController.h"
#include "dialogs/FreeBaseDialog.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"

void SystemNotice::Describe(Fields& f) {
    Popup::Describe(f);
    f("TitleTxt", TitleTxt, Needed);
    f("DescTxt", DescTxt, Needed);
    f("BtnTxt", BtnTxt, Needed);
}

void SystemNotice::Cancel() {
    DialogQueueManagerController::AskToQuit();
}

void SystemNotice::OnGone() {
    object().SetActive(false);
    if (!MenuController::Instance || !MenuGUI().VertifyDialog_GO) return;
    Object& verification = MenuGUI().VertifyDialog_GO->object();
    // Makes it the last child: of five, index 4.
    verification.SetSiblingIndex(verification.Parent()->ChildCount() - 1);
}
