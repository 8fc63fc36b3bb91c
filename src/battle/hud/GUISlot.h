// One card of a hand. The player presses it, drags its squad onto the field and lets go; a short tap raises it instead,
// and the next tap on the field places it. It shows what it costs and whether that can be paid.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "foundation/CharacterSoldierKind.h"
#include "foundation/VellGameObject.h"

class GUISlotManager;
class GUIStaminaType2;

// What a card is made from.
struct GUISlotInfo {
    SOLDIER_RACE SoldierRace{};
    SOLDIER_CLASS SoldierClass{};  // none: an empty place of the deck
    int CardUpgradeLevel = 1;
    SOLDIER_SKIN_TYPE SoldierSkinType{};
    TalentBranchIndices SoldierTalentBranchIndices{};
    int Level = 1;  // of the unit, in this battle
    int Cost = 0;
    bool IsEnemySlot = false;
};

class GUISlot : public VellGameObject, public PointerHandler {
public:
    void Initialize(const GUISlotInfo& info, Ref<GUISlotManager> slotManager);
    void ChangeInfo(const GUISlotInfo& info);  // of a preview, which only shows a card
    void UpdateSlot(float updateTime, float currentStamina);
    void TakeWaitingTouch();  // after all cards of the hand have had their update
    void Upgrade(int level);
    void ShowCard(bool isAnim);  // turns it face up
    void EnlargePrice();         // in the opponent's hand
    void Reset();                // the battle is over

    void SetActiveDeploySlot(bool isActive, bool isHaveInput);
    void SetActiveCard(bool isShow, bool isNextSlot);
    void OnSwapCardDone();
    void ComeFrom(Vec2 worldPosition);  // slides from there to its place
    void SetTutorialHighlight(bool isLesson, bool isWanted);

    const GUISlotInfo& Info() const { return info_; }
    bool IsEmpty() const { return info_.SoldierClass == SOLDIER_CLASS::NoneClass; }
    bool IsReady() const { return isReady_; }
    bool IsActiveDeploy() const { return isRaised_; }

    void Describe(Fields& f) override;
    bool Handles(PointerKind kind) const override { return kind == PointerKind::Down && triggerTouch_; }
    void OnPointer(PointerEvent& event) override { OnTouchSlot(event.finger, event.position); }

private:
    enum class Pose { Normal, Pressed, Raised };

    void OnTouchSlot(int finger, Vec2 position);
    void TakeTap();
    void TouchUpdate();
    void FollowFinger(Vec2 position);
    void Release();
    void PutBack();
    void PointAtPrice();
    void Refuse();
    void PlaceByTouch();
    void ShowPrice(float currentStamina);
    void ShowPaidPart(float part);
    void BecomeReady();
    void PlayPossibleDeployImgAnim();
    void ShowShakeCardEffect();
    void StopShakeCardEffect();
    void Take(Pose pose);
    void Lift(bool isLifted);
    void SettleContent();
    void ShowFace(const GUISlotInfo& info);
    bool IsOwnSide() const { return !info_.IsEnemySlot; }

    Ref<UiRect> face_, content_;  // the face sinks and grows with touches; the content shrinks, tilts and rises
    Ref<Label> costText_, nameText_;
    Ref<Image> paidPicture_;  // over the grey one
    Ref<Image> picture_, frameImage_, energyInfoImage_, cover_, possibleDeployImage_;
    std::string activeImage_, disableImage_;  // by turns in the picture
    Ref<Object> tutorialHighlight_;
    bool triggerTouch_ = true;
    float CostFontSizeBig = 42, EnergyCostIconBigScale = 1.25f;

    GUISlotInfo info_;
    bool spawnsAnywhere_ = false;
    Ref<GUISlotManager> slotManager_;
    Ref<GUIStaminaType2> energyBar_;
    bool isReady_ = true, isFaceUp_ = true, isGlowing_ = false;
    bool isTouchDown_ = false;  // a finger holds it
    bool isLifted_ = false;     // and has just left the screen
    bool isRaised_ = false;     // selected without a finger
    Vec2 beginTouchPosition_;
    // A finger that touched it while another one was placing a squad, or had gone again by then.
    enum class Waiting { Nothing, Finger, Tap } waiting_ = Waiting::Nothing;
    int waitingFinger_ = 0;
    Vec2 waitingPosition_;
    Tween wobble_, priceBeats_, refusal_;
};
