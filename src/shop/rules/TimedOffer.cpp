/*
 * Runs the clock that timed offers share. StartUpdateCoroutine reads the timings and starts a loop
 * that waits for the server's time and then polls. Each poll calls the offer's own Check, which
 * can use CountDown, Publish and Withdraw to tell the listeners.
 */
#include "shop/rules/TimedOffer.h"

#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"
#include "foundation/TimeService.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RemoteConfigController.h"
#include "profile/Player.h"

void TimedOffer::StartUpdateCoroutine() {
    ReadTimings();
    secondsInText_ = 0;  // the language may be another one
    // The old loop ends first, so that an offer is not polled by two.
    StopUpdateCoroutine();
    UpdateCoroutine_ = StartRoutine(*this, UpdateCoroutine());
}

Routine TimedOffer::UpdateCoroutine() {
    co_await Until{[] { return !TimeService::IsAwaitingServer(); }};
    for (;;) {
        Poll();
        co_await Seconds{UpdateDuration};
    }
}

static const RemoteConfigController* RemoteSettings() {
    const auto& backend = FirebaseModuleManagerController::Instance;
    return backend ? backend->RemoteConfig_GC.get() : nullptr;
}

// Without a backend nothing is to come, so the timings at hand count as final.
static bool AreSettingsFetched() {
    return RemoteSettings() == nullptr || RemoteSettings()->IsFetchSuccessful;
}

void TimedOffer::Poll() {
    // Timings read before the fetch are read again once it has succeeded; UseTimings then sets the
    // flag that ends this.
    if (!areTimingsFetched_ && AreSettingsFetched()) ReadTimings();
    Check();
}

bool TimedOffer::AreSettingsAwaited() {
    return RemoteSettings() != nullptr && RemoteSettings()->AreTimingsAwaited();
}

bool TimedOffer::IsTutorialPast(int mainStep) {
    return Player().currenttutorialstep() > mainStep;
}

int TimedOffer::SecondsLeft(int beginStamp, int minutes) {
    // Of 30 minutes begun 1000 seconds ago, 1800 - 1000 = 800 are left.
    return TimeService::AddSeconds(TimeService::AddMinutes(beginStamp, minutes), -TimeService::GetCurrentTimeStamp());
}

void TimedOffer::UseTimings(std::string_view offer, std::initializer_list<Timing> timings, float updateDuration) {
    areTimingsFetched_ = AreSettingsFetched();
    UpdateDuration = updateDuration;
    std::string line = std::string(offer) + ", remote timings: ";
    for (const Timing& timing : timings)
        line += Text::Fill("{0} = {1}; ", {timing.name, std::to_string(timing.minutes)});
    Log::Info(line + "UpdateDuration = " + Text::Of(updateDuration));
}

bool TimedOffer::CountDown() {
    const int seconds = GetTimeAvailable();
    const bool mayBeProlonged = seconds <= 0 && AreSettingsAwaited();
    // No text, yet true is returned: the offer may still get more time, so it must not end here.
    if (mayBeProlonged) {
        timeText.clear();
    } else if (seconds <= 0) {
        timeText = Text::Fill(LocalizeService::Instance->GetText("time_hours_minutes_seconds"), {"00", "00", "00"});
    } else if (seconds != secondsInText_) {
        const LocalizeService& texts = *LocalizeService::Instance;
        timeText =
            texts.Join({texts.GetText("purchase_description_3"), " ", TimeService::TimeDurationToString(seconds)});
    }
    secondsInText_ = seconds;
    TimeLeft(timeText);
    return seconds > 0 || mayBeProlonged;
}

void TimedOffer::Publish() {
    // The text is ready before listeners hear of the offer. One without time left skips this and
    // is published all the same.
    if (GetTimeAvailable() > 0) CountDown();
    Published();
}

void TimedOffer::Withdraw() {
    Withdrawn();
}
