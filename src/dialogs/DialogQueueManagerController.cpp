#include "dialogs/DialogQueueManagerController.h"

#include <algorithm>

#include "app/loading/LoadingController.h"
#include "dialogs/DialogController.h"
#include "dialogs/FreeBaseDialog.h"
#include "dialogs/Popup.h"
#include "dialogs/system/LoadingSystemService.h"
#include "dialogs/system/LostConnectionDialog.h"
#include "dialogs/system/ServerMsgDialog.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Image.h"
#include "foundation/NativeDialog.h"
#include "foundation/StoredSettings.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuLesson.h"
#include "menu/top/MenuTopPanelController.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(DialogQueueManagerController);

using enum DIALOG_MENU_GUI;

// When several wait. From the calendar on they can: until the player is on the first page, after payout and lesson.
constexpr DIALOG_MENU_GUI ORDER[] = {
    RANK_UP,       ARENA_INFO,      LEVEL_UP_DIALOG, CLAIM_REWARD_DIALOG, DAILY_REWARD_DIALOG, ROTATION_UNIT_DIALOG,
    RATING_DIALOG, PROMOTION_DIALOG};

static auto PlaceOf(DIALOG_MENU_GUI id) {
    return std::ranges::find(ORDER, id);
}

static bool CanWait(DIALOG_MENU_GUI id) {
    return PlaceOf(id) >= PlaceOf(DAILY_REWARD_DIALOG);
}

static const void* Profile() {
    return PlayerData::Instance->PlayerDataFile;
}

DialogQueueManagerController::Moment DialogQueueManagerController::Now() {
    if (LoadingController::Instance->IsOverlayActive()) return Moment::Loading;
    if (!MenuController::Instance) return Moment::Battle;
    return MenuController::Instance->IsSearching() ? Moment::Search : Moment::Menu;
}

bool DialogQueueManagerController::IsFree() {
    return Now() == Moment::Menu && !DialogController::Instance->IsDialogActive() &&
           !MenuGUI().OfferHolder->object().IsActive() && !ServerMsgDialog::Instance->IsShowing &&
           !LostConnectionDialog::Instance->isOpenning() && !NativeDialog::IsOpen();
}

// Nor is a dialog on its way out, or something open outside of their layer.
static bool IsQuiet() {
    if (!DialogQueueManagerController::IsFree() || DialogController::Instance->IsActive) return false;
    if (!MenuController::Instance->AllTabMenuInit) return false;
    for (const Ref<FreeBaseDialog>& dialog : {MenuGUI().LoginDialog_GO, MenuGUI().VertifyDialog_GO})
        if (dialog && dialog->IsActive) return false;
    return !LoadingSystemService::Instance->IsMiniLoadingShown() && !World::FindComponent<Popup>() &&
           !World::FindComponent<SystemNotice>();
}

static bool IsTurnOf(DIALOG_MENU_GUI id) {
    if (id == LEVEL_UP_DIALOG && MenuGUI().TopGUIPanel_GC->IsCountingXp()) return false;
    return !CanWait(id) || (MenuGUI().PageInSight()->AllowsNews() && !MenuLesson::Instance->IsLeading());
}

void DialogQueueManagerController::Add(DIALOG_MENU_GUI dialogID, std::function<void()> showMethod) {
    const auto place = std::ranges::upper_bound(waiting_, PlaceOf(dialogID), {},
                                                [](const News& news) { return PlaceOf(news.dialogID); });
    // Not shown at once: more may come in this frame.
    waiting_.insert(place, {dialogID, Profile(), std::move(showMethod)});
}

void DialogQueueManagerController::ShowNext() {
    if (waiting_.empty() || !IsQuiet() || !IsTurnOf(waiting_.front().dialogID)) return;
    const News news = std::move(waiting_.front());
    waiting_.erase(waiting_.begin());
    if (news.profile == Profile()) news.show();
}

void DialogQueueManagerController::WhenInMenu(std::function<void()> show) {
    effects_.push_back({PROMOTION_DIALOG, Profile(), std::move(show)});
    ShowEffects();
}

// One a frame, so that each is seen.
void DialogQueueManagerController::ShowEffects() {
    if (effects_.empty() || Now() != Moment::Menu || !MenuController::Instance->AllTabMenuInit) return;
    const News effect = std::move(effects_.front());
    effects_.erase(effects_.begin());
    if (effect.profile == Profile()) effect.show();
}

bool DialogQueueManagerController::MayInterrupt() {
    const Moment now = Now();
    if ((now != Moment::Menu && now != Moment::Search) || World::FindComponent<SystemNotice>()) return false;
    return now == Moment::Menu || MenuController::Instance->EndSearch();
}

bool DialogQueueManagerController::HoldsPayout() const {
    const Moment now = Now();
    return now == Moment::Search || (now == Moment::Menu && !IsFree()) ||
           std::ranges::any_of(waiting_, [](const News& news) { return !CanWait(news.dialogID); });
}

// What still holds is said again in the next menu.
static void WithdrawNotices() {
    NativeDialog::Withdraw();
    if (ServerMsgDialog::Instance->IsShowing) ServerMsgDialog::Instance->HideDialog();
    const Ref<Popup> popup = World::FindComponent<Popup>();
    if (popup && !popup->IsClosing()) popup->Withdraw();
}

// A service is older than any scene: what it does with the back key, nobody sees after it.
void DialogQueueManagerController::Update(float) {
    switch (Now()) {
        case Moment::Loading:
            if (Scenes::Current() != SCENE_NAME::SPLASH) Input::TakeBack();  // that one is left by it
            if (!LoadingController::Instance->splash) WithdrawNotices();     // the splash screen has notices of its own
            return;
        case Moment::Battle: return;
        case Moment::Search:
            if (Input::TakeBack()) MenuController::Instance->EndSearch();
            return WatchMenu();
        case Moment::Menu:
            WatchMenu();
            ShowEffects();
            return ShowNext();
    }
}
