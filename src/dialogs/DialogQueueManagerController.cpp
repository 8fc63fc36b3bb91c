#include "dialogs/DialogQueueManagerController.h"

#include "dialogs/DialogController.h"

REGISTER_COMPONENT(DialogQueueManagerController);

void DialogQueueManagerController::Add(DIALOG_MENU_GUI dialogID, std::function<void()> showMethod) {
    queue_.push_back({dialogID, std::move(showMethod)});
    if (queue_.size() == 1) queue_.front().show();
}

void DialogQueueManagerController::Update(float) {
    if (queue_.empty() || DialogController::Instance->IsADialogBeingActive(queue_.front().dialogID)) return;
    queue_.pop_front();
    if (!queue_.empty()) queue_.front().show();
}
