// What the menu's screens tell its lessons: one call for each thing that the player does. Each asks for the current
// step itself, so a screen calls it always, and outside a lesson nothing happens.
#pragma once

#include "engine/core/Ref.h"

class UiRect;

namespace MenuLessons {

void ListenToCardTab();  // once
void Begin();            // before the pages are set up
bool IsLeading();        // only the element that is pointed at answers

void StartBattleTabOpened(Ref<UiRect> searchButton);
void FindMatchPressed();  // once the battle is chosen, before its scene loads

void ConfirmOpenChestShown(Ref<UiRect> button);
void OpenChestConfirmed();
bool ChestReceived(Ref<UiRect> chest);  // by its dialog; true: it is a lesson's
void ChestClosed();

void CardDetailsShown(Ref<UiRect> upgradeButton, Ref<UiRect> goldenSkinButton);
void UpgradePressed();
void GoldenSkinPressed();

void GoldenSkinOffered(Ref<UiRect> promotionButton, Ref<UiRect> slot);  // starts that lesson
void ShopOpened();
bool WantsGoldenSkinTaken();  // its slot gives it without a question
void GoldenSkinTaken();

}  // namespace MenuLessons
