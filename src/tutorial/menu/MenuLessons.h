// Leads what the screens report to the lessons of the menu.
#pragma once

#include "menu/MenuLesson.h"

class ShopAvatarSlot;

// Screens may report at any time, since the step is checked here. StartBattleTabOpened and
// FindMatchPressed also ask whether a menu lesson is due.
class MenuLessons : public MenuLesson {
public:
    void Begin() override;
    bool IsLeading() const override;

    void StartBattleTabOpened(Ref<UiRect> searchButton) override;
    void FindMatchPressed() override;

    void ConfirmOpenChestShown(Ref<UiRect> button) override;
    void OpenChestConfirmed() override;
    bool ChestOpened() override;
    void ChestClosed() override;

    void CardDetailsShown(Ref<UiRect> upgradeButton, Ref<UiRect> goldenSkinButton) override;
    void UpgradePressed() override;
    void GoldenSkinPressed() override;

    void GoldenSkinOffered(Ref<UiRect> promotionButton, Ref<UiRect> slot) override;
    void ShopOpened() override;
    bool WantsGoldenSkinTaken() const override;
    void GoldenSkinTaken() override;

private:
    // Kept from GoldenSkinOffered for ShopOpened, so the offer has to be reported before the shop
    // opens.
    Ref<ShopAvatarSlot> offeredSkin_;
    // Stays true after the first Begin; a second one would otherwise add the card tab's listeners
    // twice.
    bool isListening_ = false;
};
