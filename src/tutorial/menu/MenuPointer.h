// The one hand of the menu, which the lessons point with.
#pragma once

#include "engine/core/Routine.h"
#include "foundation/VellGameObject.h"

class Group;
class Image;

class MenuPointer : public VellGameObject {
public:
    // From the target's upper right, or from its lower left.
    void DisplayCardTutHandAnimation(bool isDisplay, Ref<UiRect> itemTransform, int rotateAngle, bool topright);
    void HideCardTutHandAnim();
    // A frame lights up around the button, and the hand taps on it.
    void DisplayTutStartBattleAnimation(bool isDisplay, Ref<UiRect> button);

    void Describe(Fields& f) override;
    void Update(float dt) override;

private:
    void Stop();
    Routine Point(Ref<UiRect> target, int rotateAngle, bool topright);
    Routine DisplayTutStartBattleAnimationCoroutine(Ref<UiRect> button);

    Ref<Group> hand_;
    Ref<Image> TutStartBattleFrameHightlightImg_;
};
