// An owned card in the card tab, in a slot of the deck or in the collection. The object keeps its place; what rises,
// flies and follows the finger is its content, which always finds its way back there.
#pragma once

#include "engine/core/Tween.h"
#include "foundation/CharacterSoldierKind.h"
#include "foundation/VellGameObject.h"

class Canvas;
class CardView;
class Group;
class Image;
class PieceBar;

class EquippmentSlotGUI : public VellGameObject {
public:
    static constexpr float EquipAnimTime = 1, FLIGHT_SECONDS = 0.25f;

    bool IsOnScrollView = false;  // of the collection
    bool IsEquippment = false;    // of the collection, and not shown there, as it is in the deck
    int BottomSlotIndex = -1;     // of a view in the deck
    Ref<Object> TransformContent;
    Ref<UiRect> TutorialHighlight;  // gone after the lessons

    void Describe(Fields& f) override;
    void Created() override;
    void Disabled() override { ComeToRest(); }

    void AssignData(const CharacterSoldierKind& card);  // the empty card: nothing is seen
    void ChangeSkin(SOLDIER_SKIN_TYPE skinType);
    const CharacterSoldierKind& Card() const { return card_; }
    int CostNumber() const;
    int Level() const { return card_.CardUpgradeLevel; }
    int Rarity() const;
    bool IsReadyForUpgrade() const;
    void OnBtnInfoPressed();

    void SetUseCardHighLight(bool isHighLight);     // chosen: larger, and in front of its action bar
    void HighLight(bool isHighLight, bool isAnim);  // glows: it waits for a slot, or a dragged card is over it
    void MakeCardTouchDownEffect();
    void MakeCardWaitSwap() { Raise(67); }
    void Raise(float height);
    void MakeCardNormal(bool isAnim);
    void ShowShakeCardEffect();
    void StopShakeCardEffect();

    // Positions are those of the screen.
    Vec2 ContentPosition() const { return TransformContent->transform.Position().xy(); }
    void PlayEquipFromScrollViewAnim(Vec2 from);
    void PlaySwapAnimation(Vec2 from);
    void Carry(Vec2 to, float tilt);
    void SetOverTarget(bool isOver);  // a carried card shrinks, so that its target is seen
    void FlyHome();
    void FadeOutSlot(float seconds);
    void DealIn(float delay, float seconds);  // from the upper left, after a change of decks
    void MoveIn();                            // a card that has just been found
    void ComeToRest();
    bool IsAway() const;  // its content is not in its place

    // Stopping one also takes the card off the profile's list.
    void ShowNewCardEffect();
    void StopNewCardEffect();
    void ShowNewUpgradableCardEffect();
    void StopNewUpgradableCardEffect();

private:
    enum class Height { Flat = 0, Chosen = 4, Flying = 5, Carried = 6 };  // drawing layers
    void SetHeight(Height height);
    Tween MoveContent(Vec2 to, float seconds, Ease ease);
    Tween ScaleContent(float to, float seconds, Ease ease);
    void PlaceContent(Vec2 position);

    CharacterSoldierKind card_;
    Ref<CardView> view_;
    Ref<PieceBar> pieces_;
    Ref<Group> CanvasGroupSlot;
    Ref<Canvas> layer_;
    Ref<Image> ChosenImg;
    Ref<Object> shadow_, NewCardNotify, UpgradeAvailableNotify;
    Ref<Effect> sparkles_;
    Vec3 punchScale{0.07f, 0.07f, 0.07f};
    float punchDuration = 1.4f, elascity = 1, delayInterval = 2.3f;
    int vibration = 4;
    bool isChosen_ = false, isRaised_ = false;
    Tween move_, scale_, fade_, cardRot;
};
