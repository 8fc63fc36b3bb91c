// What a loading screen says: how far it is, three dots that come and go, the game's version.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

// Typed over and over; none in Persian.
void StartDots(Label& label, float seconds = 1);
void StopDots(Label& label);

class LoadingFace : public Component {
public:
    Ref<Label> PercentTxt, VersionTxt, LoadingTxt, DotTxt;

    void Describe(Fields& f) override;
    void Update(float dt) override;

    void Begin(std::string_view caption);
    void ShowPercent(int percent);
    void EndIn(float seconds);  // a wait that is known: the bar runs through it evenly, whatever the number says
    void End() { StopDots(*DotTxt); }

private:
    void ShowBar();

    Ref<UiRect> LoadingBar;  // glides after the number
    int percent_ = 0;
    float filled_ = 0, secondsLeft_ = 0;
};
