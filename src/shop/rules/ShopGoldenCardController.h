// The golden skin of the day. The profile keeps a cycle of nine days with one card each: first the player's favourites,
// then those of the deck. Published: another day has begun, with or without a skin to offer.
#pragma once

#include "shop/rules/ShopItems.h"
#include "shop/rules/TimedOffer.h"

class ShopGoldenCardController : public TimedOffer {
public:
    Event<> LessonOffered;  // the lesson's free skin is to be shown

    // Pays, unlocks the skin, puts it on and saves. A skin that the player has costs nothing. False: too few gems.
    static bool Buy(const AvatarShopItem& offer);
    static void TakeGift(const AvatarShopItem& gift);  // the lesson goes on to show how it is put on

    void Describe(Fields& f) override;
    void Start() override { RecheckShopGoldenForSpell(); }
    void ReadTimings() override;
    void Check() override { CheckGoldenCardState(); }

    void CheckGoldenCardState();  // one day on at most, however long the player was away
    void InitShopGoldenCardItemTutorial() { LessonOffered(); }

private:
    static void RecheckShopGoldenForSpell();
    static void RefreshCurrentShopCardGolden();
};
