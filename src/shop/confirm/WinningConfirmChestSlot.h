// What a chest of the row holds, and the button that starts its timer or opens it now for gems.
#pragma once

#include "shop/confirm/ShopConfirmSlot.h"

class Image;
class RewardView;
class WinningChestSlotController;

class WinningConfirmChestSlot : public ShopConfirmSlot {
public:
    enum class enumDialogType { DIALOG_TYPE_UNLOCK, DIALOG_TYPE_BOOST, DIALOG_TYPE_OPEN_NOW };

    void Describe(Fields& f) override;
    void Update(float) override { ShowOffer(); }
    void Initialize(WinningChestSlotController& chestSlot, enumDialogType type);

private:
    void Refresh();
    void ShowOffer();
    void OnConfirmBuyItem() override;
    static void OnBuyCompleted(bool isSuccess);

    Ref<Label> DescTxt, TimeWaitting, ContentDesc;
    Ref<Object> TittleText;  // "Open now"
    Ref<Image> ChestIconImg;
    Ref<RewardView> coins_, cards_;
    Ref<WinningChestSlotController> chestCur;
    enumDialogType typeDialog{};
};
