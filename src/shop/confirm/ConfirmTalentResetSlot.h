// Makes a card forget its talents, for gems.
#pragma once

#include "dialogs/DialogContents.h"
#include "shop/confirm/ShopConfirmSlot.h"

class CardView;

class ConfirmTalentResetSlot : public ShopConfirmSlot {
public:
    void Describe(Fields& f) override;
    void Initialize(const TalentReset& reset, const Callback& callback);

private:
    void OnConfirmBuyItem() override;

    Ref<CardView> card_;
};
