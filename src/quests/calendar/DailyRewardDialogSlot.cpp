#include "quests/calendar/DailyRewardDialogSlot.h"

#include <cmath>

#include "app/widgets/RewardView.h"
#include "engine/draw/Group.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/ResourceManager.h"
#include "quests/rules/LoginCalendar.h"

REGISTER_COMPONENT(DailyRewardDialogSlot);

constexpr float LIGHT_RADIUS = 100, LIGHT_SPEED = 4;
constexpr float FLOAT_HEIGHT = 120, FLOAT_SECONDS = 1, BOOK_SCALE = 0.7f;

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
    f("floating", floating_, Needed);
}

void DailyRewardDialogSlot::Initialize(int dayIndex, const design::Daily_Reward& reward) {
    using ResourceManager::GetSprite;
    DayIndex = dayIndex;
    gifts_ = {{GetSprite("talent_stone"), reward.Talent_Stone},
              {GetSprite("shop_coin_1"), reward.Coin},
              {GetSprite("gem"), reward.Gem}};
    for (int level = 0; const int books : LoginCalendar::TrophyBooks(reward))
        gifts_.push_back({ResourceManager::GetTrophyTomeBookSprite(TROPHY_TOME_BOOK(level++)), books, BOOK_SCALE});
    std::erase_if(gifts_, [](const Gift& gift) { return gift.amount < 1; });

    const bool isSingle = gifts_.size() == 1;
    IconImg->SetEnabled(!gifts_.empty());
    IconImg->SetSprite(isSingle ? gifts_[0].picture : GetSprite("gift"));
    AmountTxt->SetText(isSingle ? std::to_string(gifts_[0].amount) : "");
    DayTxt->SetText(std::to_string(dayIndex + 1));
    object().SetName("Day" + DayTxt->Text());
}

void DailyRewardDialogSlot::RefreshSlot() {
    const int today = LoginCalendar::TodayIndex();
    const bool isDue = DayIndex == today && LoginCalendar::IsAvailable();
    BackgroundImg->SetSprite(DayIndex < today ? "board_blue" : "board_orange");
    tick_->SetActive(DayIndex < today);
    AreaTouch->SetInteractable(isDue);
    ActiveImg->SetActive(isDue);
    ChosenLightEff_->SetActive(isDue);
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
    lightAngle_ += LIGHT_SPEED * dt;
    ChosenLightEff_->transform.SetLocalPosition(
        {LIGHT_RADIUS * std::cos(lightAngle_), LIGHT_RADIUS * std::sin(lightAngle_), 0});
}

Routine DailyRewardDialogSlot::PlayEarningMultipleReward() {
    for (size_t i = 0; i < gifts_.size(); ++i) {
        Float(gifts_[i]);
        co_await Seconds{1};
    }
}

void DailyRewardDialogSlot::Float(const Gift& gift) {
    const Ref<Object> item = Instantiate(floating_, &object());
    item->Get<RewardView>()->ShowPicture(gift.picture, AmountTxt->Text());
    if (gifts_.size() > 1) item->transform.SetLocalScale(item->transform.LocalScale() * gift.scale);
    Tween::LocalMoveY(item, FLOAT_HEIGHT, FLOAT_SECONDS);
    item->Get<Group>()->FadeTo(0, FLOAT_SECONDS).Ease(Ease::InQuart);
    item->Destroy(FLOAT_SECONDS);
}
