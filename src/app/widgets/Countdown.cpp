/*
 * Writes remaining seconds into a label, either running down to a time stamp or standing still.
 * CountTo stores the end, and Update goes through Tick each frame until nothing is left; Show
 * drops the end, so Tick then leaves its text alone.
 */
#include "app/widgets/Countdown.h"

#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/TimeService.h"

REGISTER_COMPONENT(Countdown);

std::string Countdown::Format(int seconds) {
    constexpr int DAY = TimeService::DAY_SECONDS, HOUR = TimeService::HOUR_SECONDS,
                  MINUTE = TimeService::MINUTE_SECONDS;
    const auto words = [](const char* key, int first, int second) {
        return Text::Fill(LocalizeService::Instance->GetText(key), {std::to_string(first), std::to_string(second)});
    };
    if (seconds >= DAY) return words("time_days_hours", seconds / DAY, seconds % DAY / HOUR);
    // 8100 seconds give 2 and 15: two full hours, then the 900 that remain make 15 minutes.
    if (seconds >= HOUR) return words("time_hours_minutes", seconds / HOUR, seconds % HOUR / MINUTE);
    if (seconds >= MINUTE) return words("time_minutes_seconds", seconds / MINUTE, seconds % MINUTE);
    return words("time_seconds", std::max(0, seconds), 0);
}

void Countdown::Describe(Fields& f) {
    f("label", label_, Needed);
}

void Countdown::CountTo(int timeStamp) {
    end_ = timeStamp;
    // No clamped count equals -1, so Tick writes the text even if the old count was the same.
    left_ = -1;
    Tick();
}

void Countdown::Show(int seconds) {
    end_.reset();
    label_->SetText(Format(seconds));
}

void Countdown::Update(float) {
    Tick();
    if (!end_ || left_ > 0) return;
    // Cleared before the event, so a listener may call CountTo from it and the new end survives.
    end_.reset();
    ended();
}

void Countdown::Tick() {
    if (!end_) return;
    const int left = std::max(0, -TimeService::GetTotalSecondsFromNow(*end_));
    if (left == left_) return;
    left_ = left;
    label_->SetText(Format(left));
}
