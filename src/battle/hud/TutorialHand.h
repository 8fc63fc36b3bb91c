// Shows again and again how a card is dragged onto the field.
#pragma once

#include "engine/core/Routine.h"
#include "engine/draw/SkeletonRenderer.h"
#include "foundation/VellGameObject.h"

class TutorialHand : public VellGameObject {
public:
    void Show(Vec2 from, Vec2 to);  // in canvas units
    void Tap(Vec2 place);           // again and again
    void Hide();

    void Describe(Fields& f) override;

private:
    Routine Drag(Vec2 from, Vec2 to);

    Ref<SkeletonRenderer> hand_;
};
