// Asks before something is paid for. It holds one slot, made anew each time, which shows the thing and sells it.
#pragma once

#include "dialogs/DialogController.h"

class ConfirmBuyShopItemDialog : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override;
    void AssignData(const DialogParameters& parameters) override;
    void ShowDialog(const Callback& callback, bool isAnim) override;
    void HideDialog(const Callback& callback, bool isAnim) override;  // at once

    ShopConfirmItemType GetCurrentShopConfirmType() const { return CurrentType_; }

private:
    template <class Slot>
    Slot& MakeSlot(std::string_view kind);
    void AskForWinningChest(const DialogParameters& parameters);

    Ref<Object> ItemPnl;
    ShopConfirmItemType CurrentType_ = ShopConfirmItemType::OPEN_CHEST;
};
