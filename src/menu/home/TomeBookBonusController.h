// The board on which the player picks one of their books of trophies. It zooms out of the display that shows the
// choice, which stays on the page while the board is parked.
#pragma once

#include <string>
#include <string_view>

#include "foundation/Enums.h"
#include "foundation/VellGameObject.h"

class Effect;
class Graphic;
class Group;
class Image;
class Label;
class Template;
class TrophyTomeBookDialog;
class UiRect;

class TomeBookBonusController : public VellGameObject {
public:
    void Describe(Fields& f) override;
    void Initialize();
    void Update(float) override { ShowButton(); }

    void OnTrophyTomeBookTouch();
    void OnHiddenTouch();
    void Show(bool isAnim);
    void Hide(bool isAnim);
    bool IsOpen() const { return DialogState == State::TROPHY_ACTIVE_DIALOG; }

    void SetTrophyDisplayInfo(std::string_view sprite, std::string_view info);  // no sprite: no choice
    void RefreshTrophyInformation();
    void SetTrophyRemainBooks(TROPHY_TOME_BOOK bookID, int number);

private:
    enum class State { HIDE_DIALOG, TROPHY_ACTIVE_DIALOG };

    void SetActive(bool isActive);
    void PointAtDisplay();
    void ShowButton();
    void RefreshBadge();

    Ref<UiRect> button_, neighbour_;  // until the first book the neighbour takes both places
    float neighbourX_ = 0, neighbourWidth_ = 0;
    Ref<Object> BoardBookParent;
    Ref<Image> BackgroundImg, SelectedArrowImg, TrophyDisplayImg;
    Color BackgroundColor;
    const Template* TomeBookSelectedEffectPrefab = nullptr;
    Ref<Effect> TrophySelectedEffect;
    float OriginDisplayTomeBookLocalScale = 1;
    std::string TomeBookNotUseText = "N/A", TrophyDisplayNotSelectedSprite;
    Ref<Label> TrophyDisplayInfoTxt;
    Ref<Graphic> TrophyDisplayPlusTxt;
    Ref<Group> TrophyInfoDisplayCanvasGroup, TrophyNotificationCanvasGroup;
    Ref<TrophyTomeBookDialog> TrophyDialog;

    State DialogState = State::HIDE_DIALOG;
    bool IsAnim = false, IsChosingTrophyBook = false;
    Vec3 BoardBookPnlOriginPos;
};
