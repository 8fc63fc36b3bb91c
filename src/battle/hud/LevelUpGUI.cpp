/*
 * Plays the level-up display as a chain in which each step starts the next: the plate grows, the
 * crown appears, flies to the flag, lands, and everything is put back. From start to hiding it
 * takes about 2.1 seconds. The crown changes its parent on the way, so HideLevelUpAnimation has to
 * restore the hierarchy before another showing.
 */
#include "battle/hud/LevelUpGUI.h"

#include "engine/draw/Group.h"

REGISTER_COMPONENT(LevelUpGUI);

// Too small to be seen, yet not zero, since a transform with zero scale has no inverse.
constexpr float UNSEEN = 0.001f;

static Tween Scale(const Component& part, float to, float seconds) {
    return Tween::Scale(&part.object(), to, seconds).Ease(Ease::Linear);
}

static void SetScale(const Component& part, float scale) {
    part.transform().SetLocalScale({scale, scale, scale});
}

void LevelUpGUI::Describe(Fields& f) {
    f("panel", parentPanel_, Needed);
    f("plate", plate_, Needed);
    f("crown", crown_, Needed);
    f("flag", crownDestination_);  // given where the display is placed
}

void LevelUpGUI::Created() {
    VellGameObject::Created();
    // Noted before FlyToFlag can take the crown off the plate; it is the way back.
    crownHome_ = crown_->object().Parent();
}

void LevelUpGUI::ShowLevelUpAnimation() {
    parentPanel_->SetActive(true);
    SetScale(*plate_, UNSEEN);
    SetScale(*crown_, UNSEEN);
    crown_->SetAlpha(0);
    Scale(*plate_, 1, 0.1f).Delay(0.25f).Then([this] {
        crown_->SetAlpha(1);
        Scale(*crown_, 1, 0.2f).Then([this] { FlyToFlag(); });
    });
}

void LevelUpGUI::FlyToFlag() {
    constexpr float READING_SECONDS = 0.75f;
    // As a child of the plate, the crown would fade and shrink with it. Keeping its world
    // placement avoids a jump.
    crown_->object().SetParent(plate_->object().Parent(), Keep::World);
    plate_->FadeTo(0, 0.3f).Ease(Ease::Linear).Delay(READING_SECONDS);
    Scale(*plate_, UNSEEN, 0.3f).Delay(READING_SECONDS);
    Scale(*crown_, 1.2f, 0.2f).Delay(READING_SECONDS).Then([this] {
        Scale(*crown_, 0.5f, 0.4f);
        // The flag's position is read once, at take-off. The crown's shrinking takes 0.4 seconds
        // and is done just before it arrives at 0.41.
        Tween::Position(&crown_->object(), crownDestination_->transform.Position(), 0.41f)
            .Ease(Ease::Linear)
            .Then([this] { Land(); });
    });
}

void LevelUpGUI::Land() {
    crown_->FadeTo(0, 0.2f).Ease(Ease::Linear);
    Scale(*crown_, 1.5f, 0.2f).Then([this] { HideLevelUpAnimation(); });
    const Vec3 rest = crownDestination_->transform.LocalScale();
    // Two loops there and back bring the flag to its own scale again, whatever that was.
    Tween::Scale(crownDestination_, rest * 1.5f, 0.15f).Ease(Ease::Linear).Loops(2, Loop::BackAndForth);
}

void LevelUpGUI::HideLevelUpAnimation() {
    SetScale(*plate_, 1);
    plate_->alpha = 1;
    // The parent comes first, because the position and scale set below are relative to it.
    crown_->object().SetParent(crownHome_);
    crown_->transform().SetLocalPosition({});
    SetScale(*crown_, 1);
    crown_->SetAlpha(1);
    parentPanel_->SetActive(false);
}
