// What the gate does in every frame of the menu: it looks after the connection, the server's word and the back key.
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "dialogs/system/LostConnectionDialog.h"
#include "dialogs/system/ServerMsgDialog.h"
#include "engine/core/Input.h"
#include "engine/ui/Image.h"
#include "foundation/EventSystemService.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/VellUtil.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuLesson.h"
#include "menu/rules/MenuEntry.h"
#include "online/ServerNotices.h"
#include "profile/AccountNotes.h"
#include "profile/Player.h"

using Gate = DialogQueueManagerController;
using MSG_TYPE = ServerMsgDialog::MSG_TYPE;

// A line that breaks is mostly back at once: after a while in the background, or on another network.
bool Gate::CheckConnection(float dt) {
    constexpr float TO_COME_BACK = 2;
    secondsCutOff_ = VellUtil::CheckInternetConnection() ? 0 : secondsCutOff_ + dt;
    if (secondsCutOff_ < TO_COME_BACK) return true;
    if (!LostConnectionDialog::Instance->isOpenning()) LostConnectionDialog::Instance->ShowDialog();
    return false;
}

static void CheckBan() {
    ServerNotices& notices = *ServerNotices::Instance;
    ServerMsgDialog& dialog = *ServerMsgDialog::Instance;
    const userdata::SavedPlayerData& player = Player();
    if (!notices.IsBanned) {
        if (player.banreason() == ServerNotices::BAN_HAS_RUN_OUT) {
            notices.DeleteBanFromServer();
            AccountNotes::SetBan(0, "");
        }
        if (dialog.IsShowing() && dialog.dialogType == MSG_TYPE::BANNED_USER) dialog.HideDialog();
    } else if (player.isbanned() && !dialog.IsShowing() && Gate::MayInterrupt()) {
        dialog.ShowDialog(MSG_TYPE::BANNED_USER);
    }
}

static void CheckTrophies() {
    if (!std::exchange(ServerNotices::Instance->IsForceResetTrophy, false)) return;
    ServerNotices::Instance->DeleteResetTrophyFromServer();
    for (const Ref<TabGUI>& page : MenuGUI().TabGUIContents) page->OnProfileCorrected();
    MenuGUI().IsNeedSynData = true;
}

// ---- the back key ----

void DialogQueueManagerController::AskToQuit() {
    const auto text = [](std::string_view key) { return LocalizeService::Instance->GetText(key); };
    NativeDialog::Confirm(text("CONFIRM_SURE"), text("Quit_game"), text("YES"), text("NO"), [](bool yes) {
        if (yes) EventSystemService::AppQuit();
    });
}

static void OnBackKeyInDialog() {
    DialogController& dialogs = *DialogController::Instance;
    if (dialogs.IsADialogBeingActive(DIALOG_MENU_GUI::CLAIM_REWARD_DIALOG)) return Gate::AskToQuit();
    if (dialogs.IsADialogBeingActive(DIALOG_MENU_GUI::SETTING_DIALOG)) return dialogs.HandleAndroidBackkey();
    if (dialogs.IsADialogBeingActive(DIALOG_MENU_GUI::PROMOTION_DIALOG)) return;
    MenuEntry::IsMenuLesson() ? Gate::AskToQuit() : dialogs.HideDialog({}, true);
}

// Closes what is in front, then leads to the first page, and out of the game.
static void OnBackKey() {
    MenuGUIController& menu = MenuGUI();
    if (menu.DialogPnl->IsDialogActive()) return OnBackKeyInDialog();
    if (menu.OfferHolder->object().IsActive()) return menu.OnBtnSkipOffer();
    if (menu.PageInSight()->OnBackKey()) return;
    const bool isHome = menu.SelectedIndex() == menu.START_BATTLE_TAB;
    isHome || MenuEntry::IsMenuLesson() ? Gate::AskToQuit() : menu.SelectStartBattleTab();
}

void DialogQueueManagerController::WatchMenu(float dt) {
    if (MenuGUI().SelectedIndex() < 0) return;  // on the way to the first lesson
    MenuGUI().ShowQuestNotice(!Instance->HoldsPayout() && !MenuLesson::Instance->IsLeading());
    const bool isSearching = Now() == Moment::Search;
    // A battle against an AI needs no network.
    if (!isSearching && !CheckConnection(dt)) return;
    CheckBan();
    if (isSearching) return;
    CheckTrophies();
    if (Input::BackPressed()) OnBackKey();
}
