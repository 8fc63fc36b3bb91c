// The row of four chests on the start-battle page, and the stars that fly into the star chest. Template
// "WinningChests".
#pragma once

#include "foundation/VellGameObject.h"

namespace userdata {
class WinningChestItemData;
}
class WinningChestSlotController;

class WinningChestController : public VellGameObject {
public:
    std::vector<Ref<WinningChestSlotController>> WinningChestItemList;
    Ref<Object> MiddleMap;  // chests and stars come from there

    void Describe(Fields& f) override;

    void Init();
    void LoadCurrentWinningChestSlot();
    void SetWinningChestSlot(int index);  // the profile has just put a chest there
    void UpdateShakingEffect();           // chests ask for attention, unless one counts down
    void StartAnimFlyStar(int starNumber, bool isAnim);

    bool IsFullSlotsChest() const;
    bool IsEmptyChest(int index) const;
    bool WillContainChest(int index) const;
    Ref<WinningChestSlotController> GetChestItemCur(const userdata::WinningChestItemData& data, int slot) const;
    bool HasChestUnlocking(const userdata::WinningChestItemData& data, int slot) const;
    bool HasAnotherChestUnlocking(const userdata::WinningChestItemData& data, int slot) const;

private:
    void FlyStar(Object& star, float delay);
    void StartProcessGainStar(int starNumber);

    std::vector<Ref<Object>> Star;
    Vec2 RandomVectorX{-260, 260}, RandomVectorY{40, 240};  // from the middle
    float AppearScale = 1.5f, timeToScale = 0.5f, timeToFlyPhase1 = 0.6f, timeToFlyPhase2 = 0.4f;
};
