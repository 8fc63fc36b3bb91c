/*
 * Draws stamina as a filled bar with a number, a maximum and lines between the units. Each update
 * passes through ShowTexts, which stores the maximum and rebuilds its text and the lines only when
 * it has changed. The player's own bar adds an exact fill under the bouncing whole units, a sweep
 * of light while full, and a price mark. That mark is computed from the units and maximum of the
 * latest update and does not follow later ones by itself.
 */
#include "battle/hud/GUIStamina.h"

#include <algorithm>

#include "battle/client/CameraFixSize.h"
#include "battle/client/GameManagerController.h"
#include "battle/hud/GUIController.h"
#include "engine/core/Text.h"
#include "engine/scene/Template.h"
#include "foundation/LocalizeService.h"

REGISTER_COMPONENT(GUIStamina);
REGISTER_COMPONENT(GUIStaminaType2);

constexpr float UNIT_SECONDS = 0.25f, TIP_SECONDS = 0.25f;
constexpr float FADE_A_SECOND = 2;
constexpr float CURVE_INSET = 4;
constexpr Vec2 WIDE_BAR_MOVES{0, 12}, WIDE_MAX_MOVES{-3, -42};
constexpr float WIDE_ICON = 0.8f;

static bool IsPersian() {
    return LocalizeService::Instance && LocalizeService::Instance->GetCurrentGameLanguage() == "fa";
}

// ---- the plain bar ----

void GUIStamina::Describe(Fields& f) {
    f("fill", energyCore_, Needed);
    f("current", currentText_, Needed);
    f("max", maxText_);
    f("lines", lineGroup_, Needed);
}

void GUIStamina::Created() {
    VellGameObject::Created();
    // Only direct children count as lines, not rects nested inside them. Inactive ones are
    // included because ShowLines switches lines on and off instead of creating and destroying
    // them.
    lineGroup_->ForEachInChildren<UiRect>(
        [&](UiRect& rect) {
            if (rect.object().Parent() == lineGroup_) lines_.push_back(&rect);
        },
        Inactive::Included);
}

void GUIStamina::Enabled() {
    if (LocalizeService::Instance) maxWord_ = LocalizeService::Instance->GetText("MAX");
}

void GUIStamina::Initialize(std::string_view clientID) {
    ClientID = clientID;
}

void GUIStamina::UpdateGUIStamina(float currentEnergy, float maxEnergy, float) {
    energyCore_->SetAmount(maxEnergy > 0 ? currentEnergy / maxEnergy : 0);
    ShowTexts(currentEnergy, maxEnergy);
}

void GUIStamina::ShowTexts(float currentEnergy, float maxEnergy) {
    // The cast cuts off the fraction, so 3.9 shows as 3: a unit counts once it is complete.
    currentText_->SetText(std::to_string(int(currentEnergy)));
    if (maxEnergy == maxEnergy_) return;
    // Stored first, because MaxText and RefreshSpacingLines both read it.
    maxEnergy_ = maxEnergy;
    if (maxText_) maxText_->SetText(MaxText());
    RefreshSpacingLines();
}

std::string GUIStamina::MaxText() const {
    return (IsPersian() ? " :" + maxWord_ : maxWord_ + ": ") + Text::Of(maxEnergy_);
}

void GUIStamina::RefreshSpacingLines() {
    if (!GUIController::Instance->IsWatchOnly() && !GameManagerController::GetIsHome(ClientID)) return HideLines();
    ShowLines(int(maxEnergy_) - 1);
}

// One at the end of each unit but the last.
void GUIStamina::ShowLines(int count) {
    // Missing lines are cloned from the first one, so a group without any stays without. A maximum
    // of 10 on a bar 500 wide asks for 9 lines, at 50, 100 and so on to 450. Surplus lines are
    // only switched off.
    while (!lines_.empty() && int(lines_.size()) < count)
        lines_.push_back(Instantiate(Ref<Object>(&lines_.front()->object()), lineGroup_)->Get<UiRect>());
    for (size_t i = 0; i < lines_.size(); ++i) {
        lines_[i]->object().SetActive(int(i) < count);
        lines_[i]->SetAnchoredX(FullWidth() / maxEnergy_ * float(i + 1));
    }
}

// ---- the player's own ----

void GUIStaminaType2::Describe(Fields& f) {
    GUIStamina::Describe(f);
    f("exactFill", exactFill_, Needed);
    f("costMark", costMark_, Needed);
    f("costEndLine", costEndLine_, Needed);
    f("costEndCurve", costEndCurve_, Needed);
    f("tip", tip_, Needed);
    f("sweep", sweep_, Needed);
    f("icon", icon_);
    f("cards", cards_);
    f("sweepSpeed", sweepSpeed_);
}

void GUIStaminaType2::Initialize(std::string_view clientID) {
    GUIStamina::Initialize(clientID);
    wholeUnits_ = 0;
    // The full width has to be read before ShowSweep below sets it to 0.
    sweepWidth_ = sweep_->rect().Size().x;
    HideConsumeArea();
    tip_->SetAlpha(0);
    ShowSweep(0, 0, 0);
}

// Wide screens show less height of the field: the bar makes itself small.
void GUIStaminaType2::Start() {
    if (!CameraFixSize::IsScreenVeryWide()) return;
    const auto move = [](UiRect& rect, Vec2 by) { rect.SetAnchoredPosition(rect.AnchoredPosition() + by); };
    move(*C_RectTransform, WIDE_BAR_MOVES);
    if (cards_) move(*cards_, WIDE_BAR_MOVES);
    if (maxText_) move(maxText_->rect(), WIDE_MAX_MOVES);
    if (icon_) icon_->transform().SetLocalScale({WIDE_ICON, WIDE_ICON, 1});
}

std::string GUIStaminaType2::MaxText() const {
    // Persian puts the number in front: 10, the colon, then the word. Other languages keep the
    // base's order.
    return IsPersian() ? Text::Of(maxEnergy_) + " :" + maxWord_ : GUIStamina::MaxText();
}

void GUIStaminaType2::RefreshSpacingLines() {
    if (!GameManagerController::GetIsHome(ClientID)) return HideLines();
    ShowLines(int(maxEnergy_) - 1);
}

void GUIStaminaType2::UpdateGUIStamina(float currentEnergy, float maxEnergy, float updateTime) {
    if (maxEnergy <= 0) return;
    const float part = std::min(currentEnergy / maxEnergy, 1.0f);
    exactFill_->SetAmount(part);
    // The whole-unit fill moves only when the count changes. Going from 3.9 to 4.0 of 10 bounces
    // it from 0.3 to 0.4, while the exact fill creeps along with each update. Older tweens are
    // dropped first, or two would pull at the same fill.
    if (const int units = int(currentEnergy); units != wholeUnits_) {
        wholeUnits_ = units;
        Tween::DropAll(*energyCore_);
        energyCore_->FillTo(float(units) / maxEnergy, UNIT_SECONDS).Ease(Ease::OutBounce);
        Tween::DropAll(*tip_);
        tip_->SetAlpha(0);
        tip_->FadeTo(1, TIP_SECONDS).Ease(Ease::Linear).Loops(2, Loop::BackAndForth);
    }
    ShowTexts(currentEnergy, maxEnergy);
    tip_->rect().SetAnchoredX(FullWidth() * part);

    // Exact equality: 9.99 of 10 is not full yet.
    isFull_ = currentEnergy == maxEnergy;
    if (!isFull_) return ShowSweep(0, 0, 0);
    if (sweep_->Alpha() == 0) sweep_->SetAlpha(1);
    // In a lesson the sweep keeps its width of 0, so no light is seen.
    if (!Game().Setup.IsLesson()) UpdateWhenFullStamina(updateTime);
}

// It enters, travels to the end of the fill, fades there and begins again.
void GUIStaminaType2::UpdateWhenFullStamina(float updateTime) {
    // The sweep's state lives in the image itself. At speed 1000, a sweep 100 wide on a bar of 500
    // grows for 0.1 seconds, travels for 0.4 and fades for 0.5; then all is 0 and the next update
    // shows it again.
    const float step = sweepSpeed_ * updateTime, end = FullWidth();
    float x = sweep_->rect().AnchoredPosition().x, width = sweep_->rect().Size().x, alpha = sweep_->Alpha();
    if (width < sweepWidth_) {
        width = std::min(width + step, sweepWidth_);
        x = width;
    } else if (x < end) {
        x = std::min(x + step, end);
    } else {
        alpha -= FADE_A_SECOND * updateTime;
        if (alpha <= 0) x = width = alpha = 0;
    }
    ShowSweep(x, width, alpha);
}

void GUIStaminaType2::ShowSweep(float x, float width, float alpha) {
    sweep_->rect().SetAnchoredX(x);
    sweep_->rect().SetWidth(width);
    sweep_->SetAlpha(alpha);
}

// Inside of the whole units the span ends in a line; where it takes all of them, in their rounded end.
void GUIStaminaType2::DisplayConsumeArea(int consumedEnergy) {
    // On a bar 500 wide with a maximum of 10 and 6 whole units, a price of 4 ends in the line at
    // 200. A price of 6 leaves nothing and ends in the curve at 300 - 4 = 296. The lower limit of
    // 1 avoids a division by zero before the first update.
    const bool leavesSome = consumedEnergy < wholeUnits_;
    const float price = std::min(FullWidth(), FullWidth() * float(consumedEnergy) / std::max(maxEnergy_, 1.0f));
    const float end = leavesSome ? price : price - CURVE_INSET;
    costMark_->SetAlpha(1);
    costMark_->rect().SetWidth(end);
    costEndLine_->SetAlpha(leavesSome ? 1 : 0);
    costEndCurve_->SetAlpha(leavesSome ? 0 : 1);
    for (const Ref<Image>& mark : {costEndLine_, costEndCurve_}) mark->rect().SetAnchoredX(end);
}

void GUIStaminaType2::HideConsumeArea() {
    for (const Ref<Image>& mark : {costMark_, costEndLine_, costEndCurve_}) mark->SetAlpha(0);
}
