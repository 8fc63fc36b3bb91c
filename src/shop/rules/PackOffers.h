// When the two packs are on sale: the land pack of the arena that the player has reached, and the level pack of his
// level. What a purchase brings stands in PackGrant.h.
#pragma once

#include "shop/rules/TimedOffer.h"

namespace userdata {
class PromotionLandPackShopItem;
class PromotionLevelPackShopItem;
}  // namespace userdata

// A saved pack's CurrentState. Only a land pack shows again.
namespace PACK_STATE {
enum : int { NONE = -1, SHOWING = 0, COOL_DOWN = 1, SHOWING_AGAIN = 2 };
}

class LandPackOffer : public TimedOffer {
public:
    void ReadTimings() override;
    void Check() override { CheckPromotionLandPackState(); }
    int GetTimeAvailable() const override;

    void CheckPromotionLandPackState();
    // The last unbought pack of the player's land; else, by chance, one of a lower land; else the empty record.
    userdata::PromotionLandPackShopItem GetNewPromotionLandPackItem();
    // Puts a fresh pack on sale, as a new land does, and tells nobody. False: there is no cool-down, or no pack.
    bool EndCoolDown();

private:
    void PickFirst();
    void PickAfterShowingAgain();
    void BeginCoolDown(int hours);
    int DrawCoolDown();
    bool IsCoolDownOver() const;

    int ReduceTimeAvailable = 0, ReduceWaitingDuration = 0;  // minutes
};

class LevelPackOffer : public TimedOffer {
public:
    Event<> StillOnSale;  // at every poll of a showing: the page may have lost it

    // True once in a run, and once more after the first pack was drawn: the menu may then show the pack by itself.
    static bool TakePopUp();

    void ReadTimings() override;
    void Check() override { CheckPromotionLevelPackState(); }
    int GetTimeAvailable() const override;

    void CheckPromotionLevelPackState();
    // One for the player's level that is neither bought nor the current one; else the empty record.
    userdata::PromotionLevelPackShopItem GetNewPromotionLevelPackItem();

private:
    void ShowNewPack();

    int TimeWaitingForNewPack = 240, ReduceTimeAvailable = 0;  // minutes
};
