// A kingdom that has risen gets a titan: its card flies from the kingdom's bar to where everybody sees it, rests there,
// and goes into the preview of the next card.
#pragma once

#include "engine/core/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/Enums.h"
#include "foundation/VellGameObject.h"

class GUISlotManager;

class TitanCardEffectController : public VellGameObject {
public:
    void Initialized(SOLDIER_CLASS titanClass, Ref<GUISlotManager> parent);
    void StartEffect(Vec2 beginPos, Vec2 targetPos, Vec2 endTargetPos);

    void Describe(Fields& f) override;

private:
    Routine Fly(Vec2 target, Vec2 endTarget);

    Ref<Image> icon_;
    Ref<Label> name_;
    float BeginDropTime = 0.3f, DropTime = 0.2f, EndDropTime = 0.5f, MoveTime = 0.2f;
    Ref<GUISlotManager> parent_;
};
