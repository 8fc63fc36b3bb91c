/*
 * Gathers soul points and shows them as a filling bar. Souls fly in from a pool, and their points
 * collect in currentAddPoint_ until UpdateGUI finds the bar at rest; then they go to the
 * UpgradeObject and the bar moves to its new share. UpdateGUI therefore has to be called again and
 * again, and it also asks for the next level once time and points allow. ShowUpgrade only leaves a
 * mark, which a later update turns into the emptying of the bar.
 */
#include "battle/hud/GUIUpgradeNew.h"

#include <algorithm>
#include <cmath>

#include "app/audio/AudioController.h"
#include "app/device/ParticleTrimming.h"
#include "battle/hud/BattleLesson.h"
#include "battle/hud/UpgradePointItemController.h"
#include "battle/sim/StaminaObject.h"
#include "design/Structures.h"
#include "engine/core/Log.h"
#include "engine/scene/Template.h"

REGISTER_COMPONENT(GUIUpgradeNew);

constexpr float FILL_SECONDS = 0.3f, EMPTY_SECONDS = 0.2f, ICON_SECONDS = 0.3f;

void GUIUpgradeNew::Describe(Fields& f) {
    f("fill", fill_, Needed);
    f("icon", icon_, Needed);
    f("light", light_, Needed);
    f("flag", flag_);
    f("alert", alert_);
    f("burst", burst_);
    f("cooldownTitle", CooldownUpgradeTitleTxt, Needed);
    f("readyTitle", NextToCostTitleTxt, Needed);
    f("cooldown", cooldownView_, Needed);
    f("cooldownText", cooldownText_, Needed);
    f("itemParent", itemParent_, Needed);
    f("item", item_, Needed);
    f("poolSize", poolSize_);
}

void GUIUpgradeNew::Initialize(std::string_view) {
    // The light's height as placed in the template stands for an empty bar; FillToPoints counts
    // from it.
    emptyLightY_ = light_->rect().AnchoredPosition().y;
    SetFlagAnimLevel(0);
    // Has to come before ShowTexts, which hides both titles while this is false.
    isRunning_ = true;
    ShowTexts({});
    fill_->SetAmount(0);
    icon_->SetAlpha(0);
    light_->SetAlpha(0);
    if (alert_) {
        alert_->skeleton.SetEmptyAnimation();
        alert_->skeleton.completed.Add(this, &GUIUpgradeNew::AlertRan);
    }
    InitUpgradePointItemPool();
}

void GUIUpgradeNew::InitUpgradePointItemPool() {
    // Tops the pool up to its size, so another Initialize adds nothing to a full one.
    while (int(items_.size()) < poolSize_) {
        items_.push_back(Instantiate(item_, &itemParent_->object())->Get<UpgradePointItemController>());
        items_.back()->Initialized();
    }
}

void GUIUpgradeNew::UpdateGUI(const GUIController::UpgradeState& state) {
    if (isRunning_) UpgradeProgressBar();
    const bool canUpgrade = isRunning_ && state.isReadyUpgrade && state.hasAllPoints;
    // Only on a change, or the alert's animation would start anew with every update.
    if (canUpgrade != isAlerting_) SetAlertLevelUp(canUpgrade);
    if (canUpgrade) GUIController::Instance->OnUpgradeBtnPress();
    ShowTexts(state);
    if (state.level != level_) SetFlagAnimLevel(state.level);
}

void GUIUpgradeNew::ShowTexts(const GUIController::UpgradeState& state) {
    // Once true, it stays so. At the start, not being ready shows the cost title; after the first
    // readiness, the same state shows the countdown.
    wasReady_ = wasReady_ || state.isReadyUpgrade;
    const bool isCooling = isRunning_ && wasReady_ && !state.isReadyUpgrade;
    NextToCostTitleTxt->SetActive(isRunning_ && !isCooling);
    CooldownUpgradeTitleTxt->SetActive(isCooling);
    cooldownView_->SetActive(isCooling);
    if (isCooling) cooldownText_->SetText(state.CooldownText());
}

// ---- souls ----

void GUIUpgradeNew::PlayUpgradePointItemEffect(int numPoint, Vec2 beginPos) {
    // Looks for the largest share, up to the design's maximum, that divides the points evenly.
    // With a maximum of 5, 12 points become 3 souls of 4, while 7 points become 7 souls of 1. The
    // search ends at 1 at the latest.
    int pointsOfOne = std::max(DesignHelper::GetDesignUpgradePointPerSoul().max, 1);
    while (numPoint % pointsOfOne != 0) --pointsOfOne;
    const Vec2 top = transform().ToWorld({C_RectTransform->Local().Center().x, C_RectTransform->Local().yMax()});
    for (int i = 0; i < numPoint / pointsOfOne; ++i) {
        const auto idle = std::ranges::find_if(items_, [](const auto& item) { return item->IsIdle(); });
        // With no soul free, its points are counted at once without a flight, so none are lost.
        if (idle == items_.end()) {
            Log::Info("<#####> Out of pool: Instant add upgrade point");
            AddUpgradePoint(pointsOfOne);
            continue;
        }
        (*idle)->StartEffect(beginPos, top, i, [self = Ref<GUIUpgradeNew>(this), pointsOfOne] {
            // The soul may arrive when this panel is already gone.
            if (!self) return;
            self->SetActiveIconEffect(true);
            self->AddUpgradePoint(pointsOfOne);
        });
    }
}

// What arrives while the bar fills waits for the next run.
void GUIUpgradeNew::UpgradeProgressBar() {
    if (filling_.IsRunning()) return;
    // Comes after the check for a running tween, so the bar is seen full before it empties, and
    // before new points, so these wait for the next level's bar.
    if (std::exchange(isToEmpty_, false)) return Empty();
    if (currentAddPoint_ < 1 || upgradeManager_ == nullptr) return;
    // Must precede FillToPoints, which reads the new total from the UpgradeObject. Without such an
    // object, the line above keeps the points waiting.
    upgradeManager_->AddUpgradePoint(std::exchange(currentAddPoint_, 0));
    SetActiveIconEffect(true);
    FillToPoints(FILL_SECONDS);
    filling_.Then([this] {
        SetActiveIconEffect(false);
        if (BattleLesson::Current) BattleLesson::Current->SoulsCounted();
    });
}

void GUIUpgradeNew::FillToPoints(float seconds) {
    // Also serves to empty the bar: the target is whatever the UpgradeObject holds now. 30 points
    // of 120 give 0.25, and the light rises by a quarter of the bar's height. At least 1 as the
    // divisor keeps a zero requirement from dividing by zero.
    const UpgradeObject points = upgradeManager_ ? *upgradeManager_ : UpgradeObject{};
    const float part = float(points.CurrentPointUpgrade) / float(std::max(points.PointUpgrade, 1));
    filling_ = fill_->FillTo(part, seconds).OnStep([this] {
        light_->rect().SetAnchoredY(emptyLightY_ + fill_->Amount() * fill_->rect().Size().y);
    });
}

void GUIUpgradeNew::SetActiveIconEffect(bool isShow) {
    for (const Ref<Image>& image : {icon_, light_}) {
        // An earlier fade still running would pull the alpha the other way.
        Tween::DropAll(*image);
        image->FadeTo(isShow ? 1 : 0, ICON_SECONDS).Ease(Ease::InOutQuad);
    }
}

// ---- the next level ----

void GUIUpgradeNew::Empty() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_FULL_SOUL, 1);
    FillToPoints(EMPTY_SECONDS);
    if (burst_) ExtensionHelper::PlayOptimize(burst_);
}

void GUIUpgradeNew::SetAlertLevelUp(bool isAlert) {
    isAlerting_ = isAlert;
    if (!alert_) return;
    if (isAlert)
        alert_->SetAnimation("zoom", true);
    else if (TrackEntry* const entry = alert_->skeleton.Current())
        entry->loop = false;  // it ends after this cycle
}

void GUIUpgradeNew::AlertRan(const TrackEntry& entry) {
    // The event also comes after each cycle of a looping alert; only the cycle that
    // SetAlertLevelUp made the last one may clear it.
    if (!entry.loop) alert_->skeleton.SetEmptyAnimation();
}

void GUIUpgradeNew::SetFlagAnimLevel(int level) {
    // Remembered so that UpdateGUI touches the flag only when the level differs.
    level_ = level;
    if (flag_) GUIController::ShowLevelOn(*flag_, level);
}
