/*
 * Flies a titan's card across the screen in one routine: it waits, grows while dropping to the
 * target, rests, then shrinks on its way to the end position and reports its arrival. Initialized
 * must come before StartEffect, as it sets the picture, the parent to tell and the scale of 0 that
 * hides the card during the wait.
 */
#include "battle/hud/TitanCardEffectController.h"

#include "battle/hud/BattleLesson.h"
#include "battle/hud/GUISlotManager.h"
#include "design/DesignTexts.h"
#include "design/ResourceManager.h"

REGISTER_COMPONENT(TitanCardEffectController);

constexpr float ENTERING_SCALE = 0.5f, SMALL_SCALE = 0.4f, SHRINK_SECONDS = 0.2f;

void TitanCardEffectController::Describe(Fields& f) {
    f("icon", icon_, Needed);
    f("name", name_, Needed);
    f("wait", BeginDropTime);
    f("drop", DropTime);
    f("rest", EndDropTime);
    f("move", MoveTime);
}

void TitanCardEffectController::Initialized(SOLDIER_CLASS titanClass, Ref<GUISlotManager> parent) {
    parent_ = parent;
    icon_->SetSprite(ResourceManager::GetSpriteName(titanClass, false, false, SOLDIER_SKIN_TYPE::Normal));
    name_->SetText(DesignHelper::GetUnitName(titanClass));
    transform().SetLocalScale({0, 0, 0});
}

void TitanCardEffectController::StartEffect(Vec2 beginPos, Vec2 targetPos, Vec2 endTargetPos) {
    transform().SetPosition(beginPos);
    StartRoutine(*this, Fly(targetPos, endTargetPos));
}

Routine TitanCardEffectController::Fly(Vec2 target, Vec2 endTarget) {
    const Ref<Object> self = &object();
    co_await Seconds{BeginDropTime};
    // Full size is reached before the landing: a drop of 0.6 seconds has 0.4 of growth.
    Tween::Scale(self, 1, DropTime * 2 / 3);
    Tween::Position(self, target, DropTime).Ease(Ease::InBack);
    co_await Seconds{DropTime + EndDropTime};
    while (BattleLesson::Current && BattleLesson::Current->ExplainsTitanCard(C_RectTransform)) co_await NextFrame{};
    // The shrinking takes two steps of 0.2 seconds, to 0.5 and then 0.4, and runs alongside the
    // move.
    Tween::Scale(self, ENTERING_SCALE, SHRINK_SECONDS).Ease(Ease::InQuad).Then([self] {
        Tween::Scale(self, SMALL_SCALE, SHRINK_SECONDS);
    });
    Tween::Position(self, endTarget, MoveTime);
    co_await Seconds{MoveTime};
    // The parent may be gone by now.
    if (parent_) parent_->OnTitanCardEffectDone();
    if (BattleLesson::Current) BattleLesson::Current->TitanCardArrived();
}
