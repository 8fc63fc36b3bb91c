// What the menu's screens tell its lessons: one call for each thing that the player does. Each asks for the current
// step itself, so a screen calls it always, and outside a lesson nothing happens.
#pragma once

#include "engine/core/Object.h"

class UiRect;

class MenuLesson : public Component {
public:
    static inline Ref<MenuLesson> Instance;  // none outside the menu

    void Created() override { Instance = this; }

    virtual void Begin() = 0;            // before the pages are set up
    virtual bool IsLeading() const = 0;  // only the element that is pointed at answers

    virtual void StartBattleTabOpened(Ref<UiRect> searchButton) = 0;
    virtual void FindMatchPressed() = 0;  // once the battle is chosen, before its scene loads

    virtual void ConfirmOpenChestShown(Ref<UiRect> button) = 0;
    virtual void OpenChestConfirmed() = 0;
    virtual bool ChestOpened() = 0;  // before it is granted; true: it is a lesson's
    virtual void ChestClosed() = 0;

    virtual void CardDetailsShown(Ref<UiRect> upgradeButton, Ref<UiRect> goldenSkinButton) = 0;
    virtual void UpgradePressed() = 0;
    virtual void GoldenSkinPressed() = 0;

    virtual void GoldenSkinOffered(Ref<UiRect> promotionButton, Ref<UiRect> slot) = 0;  // starts that lesson
    virtual void ShopOpened() = 0;
    virtual bool WantsGoldenSkinTaken() const = 0;  // its slot gives it without a question
    virtual void GoldenSkinTaken() = 0;
};
