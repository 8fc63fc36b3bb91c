/*
 * Draws one day of the login calendar and plays the effect of earning it. Initialize turns the
 * design row into a list of gifts, and the icon, the amount and the earning effect all follow from
 * that list. RefreshSlot compares the slot's day with today's index to choose between past, due
 * and coming. The countdown text takes the place of the day number until the next RefreshSlot, and
 * a light circles the slot while its reward is due.
 */
#include "quests/calendar/DailyRewardDialogSlot.h"

#include <cmath>

#include "design/ResourceManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "quests/rules/LoginCalendar.h"
#include "shop/bought/FloatingBoughtItem.h"

REGISTER_COMPONENT(DailyRewardDialogSlot);

// With dt in seconds, 4 radians a second makes a full circle in about 1.6 seconds.
constexpr float LIGHT_RADIUS = 100, LIGHT_SPEED = 4;
constexpr float BOOK_SCALE = 0.7f;

void DailyRewardDialogSlot::Describe(Fields& f) {
    f("BackgroundImg", BackgroundImg, Needed);
    f("IconImg", IconImg, Needed);
    f("ActiveImg", ActiveImg, Needed);
    f("light", ChosenLightEff_, Needed);
    f("tick", tick_, Needed);
    f("DayTxt", DayTxt, Needed);
    f("AmountTxt", AmountTxt, Needed);
    f("CountDownTimeTxt", CountDownTimeTxt, Needed);
    f("AreaTouch", AreaTouch, Needed);
    f("floatingIcon", floatingIcon_, Needed);
    f("floatingText", floatingText_, Needed);
}

void DailyRewardDialogSlot::Initialize(int dayIndex, const design::Daily_Reward& reward) {
    using ResourceManager::GetSprite;
    DayIndex = dayIndex;
    gifts_ = {{GetSprite("talent_stone"), reward.Talent_Stone},
              {GetSprite("shop_coin_1"), reward.Coin},
              {GetSprite("gem"), reward.Gem}};
    // The book level follows the position in the list, so amounts of zero must still be counted
    // here and are dropped afterwards.
    for (int level = 0; const int books : LoginCalendar::TrophyBooks(reward))
        gifts_.push_back({ResourceManager::GetTrophyTomeBookSprite(TROPHY_TOME_BOOK(level++)), books, BOOK_SCALE});
    std::erase_if(gifts_, [](const Gift& gift) { return gift.amount < 1; });

    // A day with just 50 coins shows the coin and "50"; with 50 coins and 5 gems it shows the gift
    // picture and no number. A day without gifts has its icon switched off.
    const bool isSingle = gifts_.size() == 1;
    IconImg->SetEnabled(!gifts_.empty());
    IconImg->SetSprite(isSingle ? gifts_[0].picture : GetSprite("gift"));
    AmountTxt->SetText(isSingle ? std::to_string(gifts_[0].amount) : "");
    DayTxt->SetText(std::to_string(dayIndex + 1));
    object().SetName("Day" + DayTxt->Text());
}

void DailyRewardDialogSlot::RefreshSlot() {
    const int today = LoginCalendar::TodayIndex();
    // Today's slot stops being due once its reward is taken, even if the index still points at it.
    const bool isDue = DayIndex == today && LoginCalendar::IsAvailable();
    BackgroundImg->SetSprite(DayIndex < today ? "board_blue" : "board_orange");
    tick_->SetActive(DayIndex < today);
    AreaTouch->SetInteractable(isDue);
    ActiveImg->SetActive(isDue);
    ChosenLightEff_->SetActive(isDue);
    // Undoes UpdateCountDownText, so a slot that carried the countdown shows its day again.
    CountDownTimeTxt->object().SetActive(false);
    DayTxt->object().SetActive(true);
}

void DailyRewardDialogSlot::UpdateCountDownText(std::string_view txt) {
    DayTxt->object().SetActive(false);
    CountDownTimeTxt->object().SetActive(true);
    CountDownTimeTxt->SetText(txt);
}

void DailyRewardDialogSlot::Update(float dt) {
    if (!ChosenLightEff_->IsActiveSelf()) return;
    // Kept within one turn, so the angle doesn't grow and lose precision while the dialog stays
    // open.
    lightAngle_ = std::fmod(lightAngle_ + LIGHT_SPEED * dt, 2 * PI);
    ChosenLightEff_->transform.SetLocalPosition(
        {LIGHT_RADIUS * std::cos(lightAngle_), LIGHT_RADIUS * std::sin(lightAngle_), 0});
}

void DailyRewardDialogSlot::ShowEarningRewardEffect() {
    // Several gifts float up one after another; an empty list also goes this way and shows
    // nothing.
    if (gifts_.size() != 1) return void(StartRoutine(*this, PlayEarningMultipleReward()));
    Float(gifts_[0].picture, 1);
    const Ref<FloatingTextBonusItem> amount = Instantiate(floatingText_)->Get<FloatingTextBonusItem>();
    amount->AssignData(AmountTxt->Text(), *AmountTxt, AmountTxt->color);
    amount->StartAnimation();
}

Routine DailyRewardDialogSlot::PlayEarningMultipleReward() {
    // The gifts start a second apart: three of them at 0, 1 and 2 seconds.
    for (size_t i = 0; i < gifts_.size(); ++i) {
        Float(gifts_[i].picture, gifts_[i].scale);
        co_await Seconds{1};
    }
}

void DailyRewardDialogSlot::Float(const Sprite* picture, float scale) {
    const Ref<FloatingBoughtItem> icon = Instantiate(floatingIcon_)->Get<FloatingBoughtItem>();
    icon->AssignData(picture, 0, IconImg->rect());
    // Multiplies the scale the template came with, so a book floats at 0.7 of the usual size.
    icon->transform().SetLocalScale(icon->transform().LocalScale() * scale);
    icon->StartAnimation();
}
