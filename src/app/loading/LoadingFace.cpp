/*
 * Shows the progress of a load as a number and a bar that move apart from each other. ShowPercent
 * changes the number at once; Update lets the bar follow, and ShowBar draws it and hides the
 * number while the two disagree too much. Begin resets both for a new load.
 */
#include "app/loading/LoadingFace.h"

#include <algorithm>

#include "engine/core/Stir.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeService.h"

REGISTER_COMPONENT(LoadingFace);

static bool IsPersian() {
    return LocalizeService::Instance &&
           LocalizeService::Instance->GetCurrentGameLanguage().find("fa") != std::string::npos;
}

void StartDots(Label& label, float seconds) {
    // Dots already running are dropped first, so that two tweens never type into one label.
    StopDots(label);
    if (!IsPersian()) label.TypeTo("...", seconds).Ease(Ease::Linear).Loops(-1);
}

void StopDots(Label& label) {
    Tween::DropAll(label);
    label.SetText("");
}

void LoadingFace::Describe(Fields& f) {
    f("PercentTxt", PercentTxt, Needed);
    f("VersionTxt", VersionTxt, Needed);
    f("LoadingTxt", LoadingTxt, Needed);
    f("DotTxt", DotTxt, Needed);
    f("LoadingBar", LoadingBar, Needed);
}

void LoadingFace::Begin(std::string_view caption) {
    LoadingTxt->SetText(caption);
    VersionTxt->SetText("Version " + NativeService::GetAppVersion());
    StartDots(*DotTxt);
    // This has to come before ShowPercent, which draws the bar and would otherwise show the old
    // filling.
    filled_ = secondsLeft_ = 0;
    ShowPercent(0);
}

void LoadingFace::EndIn(float seconds) {
    secondsLeft_ = seconds;
}

void LoadingFace::ShowPercent(int percent) {
    percent_ = percent;
    PercentTxt->SetText(IsPersian() ? "%" + std::to_string(percent) : std::to_string(percent) + "%");
    ShowBar();
}

void LoadingFace::Update(float dt) {
    constexpr float CATCHES_UP = 6;  // times the gap, a second
    constexpr float STILL = 1e-4f;   // no pixel of the bar
    const bool isWaiting = secondsLeft_ > 0;
    float step = (float(percent_) / 100 - filled_) * std::min(1.0f, CATCHES_UP * dt);
    if (isWaiting) {
        // With 0.4 filled, 3 seconds left and a frame of 0.1, the bar gains 0.02. The limit of 1
        // keeps a long last frame from overshooting.
        const float evenly = (1 - filled_) * std::min(1.0f, dt / secondsLeft_);
        // At 100 the gap is ignored, or the bar would rush to its end before the time is up.
        step = percent_ == 100 ? evenly : std::max(step, evenly);
        secondsLeft_ -= dt;
    }
    if (step > STILL) Stir::Note();
    // The bar never runs backwards, even when the number is behind it.
    filled_ += std::max(0.0f, step);
    ShowBar();
}

void LoadingFace::ShowBar() {
    constexpr float FADES_FROM = 0.1f, GONE_FROM = 0.2f;
    LoadingBar->SetAnchors({0, 0}, {filled_, 1});
    // A number far ahead of the bar would contradict it.
    const float ahead = float(percent_) / 100 - filled_;
    // A lead of 0.1 leaves the number fully visible, 0.15 half, and 0.2 hides it.
    PercentTxt->SetAlpha(std::clamp((GONE_FROM - ahead) / (GONE_FROM - FADES_FROM), 0.0f, 1.0f));
}
