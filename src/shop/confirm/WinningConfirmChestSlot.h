// What a chest of the row holds, and the button that starts its timer or opens it now for gems.
#pragma once

#include "foundation/VellGameObject.h"

class Image;
class Label;
class PriceButton;
class RewardView;
class WinningChestSlotController;

class WinningConfirmChestSlot : public VellGameObject {
public:
    enum class enumDialogType { DIALOG_TYPE_UNLOCK, DIALOG_TYPE_BOOST, DIALOG_TYPE_OPEN_NOW };

    Ref<PriceButton> MainBtn;

    void Describe(Fields& f) override;
    void Update(float) override { ShowOffer(); }
    void Initialize(WinningChestSlotController& chestSlot, enumDialogType type);

private:
    void Refresh();
    void ShowOffer();
    void OnConfirmBuyItem();
    static void OnBuyCompleted(bool isSuccess);

    Ref<Label> NameTxt, DescTxt, TimeWaitting, ContentDesc;
    Ref<Image> ChestIconImg;
    Ref<RewardView> coins_, cards_;
    Ref<WinningChestSlotController> chestCur;
    enumDialogType typeDialog{};
};
