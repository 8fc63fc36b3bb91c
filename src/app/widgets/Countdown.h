// The time that is left, by the game's clock, in its two largest units: "2h 15m". Template "Countdown", a dark pill
// with a clock; the component also works beside any label ("label: .").
#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "engine/core/Object.h"

class Label;

class Countdown : public Component {
public:
    static std::string Format(int seconds);  // in the player's language; never below 0

    void Describe(Fields& f) override;
    void Enabled() override { Tick(); }
    void Update(float) override;

    void CountTo(int timeStamp);  // goes on by itself
    void Show(int seconds);       // stands still: a duration, or a count that the owner keeps
    Event<> ended;                // once, in the first frame on screen in which nothing is left

private:
    void Tick();

    Ref<Label> label_;
    std::optional<int> end_;
    int left_ = -1;
};
