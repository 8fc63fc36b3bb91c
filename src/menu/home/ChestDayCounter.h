// How many chests victories can still bring today, and when none is left, how long the wait is. A tap explains it.
#pragma once

#include "engine/core/Object.h"

class BreakWallChestCountdownManager;
class Group;
class Label;

class ChestDayCounter : public Component {
public:
    void Describe(Fields& f) override;
    void Update(float) override;

    void Initialize(BreakWallChestCountdownManager& clock);
    void RefreshBattleChestInfo();
    void OnButtonBattleChestMoreInfo() { FadePopup(true); }
    void OnExitPopup() { FadePopup(false); }
    void HidePopup();  // at once
    bool IsExplaining() const { return InvisibleMaskObject->IsActiveSelf(); }

private:
    void FadePopup(bool isShown);

    Ref<Label> BattleNotifyChestTxt, TimeWatingTxt;
    Ref<Group> BattleNotifyChestContentCanvasGroup;
    Ref<Object> InvisibleMaskObject, TimeWatingPnl;
};
