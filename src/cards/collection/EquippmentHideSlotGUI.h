// A card that the player has not found yet, and the arena in which it can be.
#pragma once

#include "foundation/CharacterSoldierKind.h"
#include "foundation/VellGameObject.h"

class CardView;
class Label;
class PriceButton;

class EquippmentHideSlotGUI : public VellGameObject {
public:
    CharacterSoldierKind SoldierKind;
    int RequireArena = 0;

    void Describe(Fields& f) override;

    void Initialize(const CharacterSoldierKind& kind, int unlockMoney);
    void UpdateInfo();                  // whether its arena is open by now
    void SetLockCardSlot(bool isLock);  // not locked: it shows its price
    void SetNewLabel(bool isNew) { NewLabelImg->SetActive(isNew); }
    void ChangeSkin(SOLDIER_SKIN_TYPE skinType);
    void OnBtnInfoTouch();

private:
    void ShowState(bool isArenaOpen);
    void TellWhereItIs();

    Ref<CardView> view_;
    Ref<Label> ArmyTypeTxt, CardStateDetailTxt;
    Ref<Object> FrameObject, NewLabelImg;
    Ref<PriceButton> UnlockBtn;
    bool isFoundable = false;
};
