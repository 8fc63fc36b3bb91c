// Dialogs that wait their turn: each is shown when the one before it has gone.
#pragma once

#include <deque>

#include "dialogs/IDialogGUIPanel.h"

class DialogQueueManagerController : public Component {
public:
    static inline Ref<DialogQueueManagerController> Instance;

    void Created() override { Instance = this; }
    void Update(float dt) override;

    void Add(DIALOG_MENU_GUI dialogID, std::function<void()> showMethod);

private:
    struct Waiting {
        DIALOG_MENU_GUI dialogID;
        std::function<void()> show;
    };
    std::deque<Waiting> queue_;  // the first is being shown
};
