/*
 * Tints the ground on both sides of the player's limit while a card is dragged. Showing sets the
 * colours, and the update then reads the limit each frame and stretches the two areas towards it.
 * Hiding makes both transparent and stops the resizing.
 */
#include "battle/hud/FieldGUI.h"

#include <algorithm>

#include "battle/client/FieldController.h"
#include "battle/client/GameManagerController.h"

REGISTER_COMPONENT(FieldGUI);

constexpr float SCALE_UNIT = 100;  // interface units in a world unit
constexpr float SHOWN = 0.8f;
constexpr Color FORBIDDEN{0.35f, 0.5f, 1, 0.85f}, REFUSED;  // in the shade; red once a squad is held over it

static Color Seen(float part) {
    return {1, 1, 1, part};
}

void FieldGUI::Describe(Fields& f) {
    f("blue", blueArea_, Needed);
    f("red", redArea_, Needed);
}

void FieldGUI::Initialize() {
    HideRedArea();
}

void FieldGUI::DisplayRedArea() {
    isDisplay_ = true;
    blueArea_->color = Seen(SHOWN);
    // Each new drag begins with the milder colour, whatever the last one ended with.
    SetRefusing(false);
}

void FieldGUI::SetRefusing(bool isRefusing) {
    redArea_->color = isRefusing ? REFUSED : FORBIDDEN;
}

void FieldGUI::HideRedArea() {
    isDisplay_ = false;
    for (const Ref<Image>& area : {blueArea_, redArea_}) area->color = Seen(0);
}

void FieldGUI::UpdateFieldGUI(float) {
    if (!isDisplay_) return;
    const float limitX = GameManagerController::Instance->Field_GC->LimitPos.x;
    UpdateBlueAreaSize(limitX);
    UpdateRedAreaSize(limitX);
}

void FieldGUI::UpdateBlueAreaSize(float limitX) {
    const float fieldEnd = redArea_->transform().Position().x;
    // With the left end at -6 and the limit at 1, the width is 7 * 100 = 700. A limit beyond the
    // field stops at its right end.
    blueArea_->rect().SetWidth((std::min(limitX, fieldEnd) - blueArea_->transform().Position().x) * SCALE_UNIT);
}

void FieldGUI::UpdateRedAreaSize(float limitX) {
    const float width = (redArea_->transform().Position().x - limitX) * SCALE_UNIT;
    // A limit past the right end would give a negative width, so the area shrinks to nothing
    // instead.
    redArea_->rect().SetWidth(std::max(width, 0.0f));
}
