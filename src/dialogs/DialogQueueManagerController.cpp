#include "dialogs/DialogQueueManagerController.h"

#include "app/loading/LoadingController.h"
#include "dialogs/DialogController.h"
#include "dialogs/Popup.h"
#include "dialogs/system/SystemNotice.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Image.h"
#include "foundation/NativeDialog.h"
#include "foundation/StoredSettings.h"
#include "menu/Matchmaking.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(DialogQueueManagerController);

DialogQueueManagerController::Moment DialogQueueManagerController::Now() {
    if (LoadingController::Instance->IsOverlayActive()) return Moment::Loading;
    if (!MenuController::Instance) return Moment::Battle;
    return Matchmaking::Instance->IsSearchingBattle() ? Moment::Search : Moment::Menu;
}

bool DialogQueueManagerController::IsFree() {
    return IsMenuInSight() && !DialogController::Instance->IsDialogActive();
}

bool DialogQueueManagerController::IsMenuInSight() {
    return Now() == Moment::Menu && !MenuGUI().OfferHolder->object().IsActive() && !Popup::Front() &&
           !NativeDialog::IsOpen();
}

void DialogQueueManagerController::WhenInMenu(std::function<void()> show) {
    effects_.push_back({{}, PlayerData::Instance->PlayerDataFile, std::move(show)});
    ShowEffects();
}

// One a frame, so that each is seen.
void DialogQueueManagerController::ShowEffects() {
    if (effects_.empty() || Now() != Moment::Menu || !MenuController::Instance->AllTabMenuInit) return;
    const News effect = std::move(effects_.front());
    effects_.erase(effects_.begin());
    if (effect.profile == PlayerData::Instance->PlayerDataFile) effect.show();
}

bool DialogQueueManagerController::MayInterrupt() {
    const Moment now = Now();
    if ((now != Moment::Menu && now != Moment::Search) || World::FindComponent<SystemNotice>()) return false;
    return now == Moment::Menu || Matchmaking::Instance->EndSearch();
}

// What still holds is said again in the next menu.
static void WithdrawNotices() {
    NativeDialog::Withdraw();
    Popup::WithdrawAll();
}

// A service is older than any scene: what it does with the back key, nobody sees after it.
void DialogQueueManagerController::Update(float dt) {
    // It was meant for what lay there before.
    if (Now() == Moment::Menu && World::Time() < heldUntil_) Input::TakeBack();
    if (Popup::IsAnyInSight() && Input::TakeBack())
        if (const Ref<Popup> popup = Popup::Front()) popup->Cancel();
    ForgetWhatWasRead();
    switch (Now()) {
        case Moment::Loading:
            if (Scenes::Current() != SCENE_NAME::SPLASH) Input::TakeBack();  // that one is left by it
            if (!LoadingController::Instance->splash) WithdrawNotices();     // the splash screen has notices of its own
            return;
        case Moment::Battle: return;
        case Moment::Search:
            if (Input::TakeBack()) Matchmaking::Instance->EndSearch();
            return WatchMenu(dt);
        case Moment::Menu:
            WatchMenu(dt);
            ShowEffects();
            return ShowNext();
    }
}
