// One day of the login calendar. Template "CalendarDay".
#pragma once

#include "engine/core/Object.h"
#include "engine/core/Routine.h"

class Button;
class Image;
class Label;
struct Sprite;
namespace design {
struct Daily_Reward;
}

// Initialize has to come first: RefreshSlot compares DayIndex with today, and the earning effect
// plays what is in gifts_.
class DailyRewardDialogSlot : public Component {
public:
    void Describe(Fields& f) override;
    void Update(float dt) override;

    void Initialize(int dayIndex, const design::Daily_Reward& reward);
    void RefreshSlot();
    // Hides the day number until RefreshSlot is called.
    void UpdateCountDownText(std::string_view txt);
    void ShowEarningRewardEffect();

private:
    struct Gift {
        const Sprite* picture;
        int amount;
        float scale = 1;  // while it floats
    };
    Routine PlayEarningMultipleReward();
    void Float(const Sprite* picture, float scale);

    // Counted from 0, while the label shows it from 1.
    int DayIndex = 0;
    // Amounts of at least 1, in the order talent stones, coins, gems, books; exactly one entry
    // means its own picture and amount are shown.
    std::vector<Gift> gifts_;
    Ref<Image> BackgroundImg, IconImg;
    Ref<Object> ActiveImg, ChosenLightEff_, tick_;
    Ref<Label> DayTxt, AmountTxt, CountDownTimeTxt;
    Ref<Button> AreaTouch;
    const Template *floatingIcon_ = nullptr, *floatingText_ = nullptr;
    float lightAngle_ = 0;  // radians
};
