/*
 * Dresses one reward as gems, coins or a card, then keeps it unseen until its flight is played.
 * Initialized has to run before PlayAppearEffect, because the flight grows and fades in from the
 * zero scale and zero alpha that it leaves behind. The state turns to EFFECT when the flight
 * starts and to EFFECT_DONE when the whole sequence has ended.
 */
#include "menu/chests/RewardItemController.h"

#include "app/widgets/RewardView.h"
#include "engine/draw/Group.h"
#include "foundation/VellUtil.h"
#include "save/StoredCard.h"

REGISTER_COMPONENT(RewardItemController);

void RewardItemController::Describe(Fields& f) {
    f("view", view_, Needed);
    f("group", group_, Needed);
    f("newMark", newMark_, Needed);
}

void RewardItemController::Initialized(const ChestOpening::Reward& reward) {
    ItemData_ = reward;
    const userdata::RewardItem& item = reward.item;
    const std::string amount = VellUtil::ConvertMoney(item.value(), ',', true);
    if (item.id() == item.GEM) {
        view_->ShowGems(item.value());
        view_->SetText("+<color=#8DF7DCFF>" + amount + "</color>");
    } else if (item.id() == item.COIN) {
        view_->ShowCoins(item.value());
        view_->SetText("+<color=#FFEA00FF>" + amount + "</color>");
    } else {
        view_->ShowCard(ReadCard(item.soldierkind()), item.value());
        view_->SetText("x" + amount);
    }
    // A negative count before the reward marks a new card. Its text is then replaced below: 5
    // pieces read "+4" instead of "x5".
    newMark_->SetActive(IsNewCard());
    // One piece is the card itself. Without a number it stands in the middle.
    if (IsNewCard()) view_->SetText(item.value() > 1 ? "+" + VellUtil::ConvertMoney(item.value() - 1, ',', true) : "");
    if (IsNewCard() && item.value() <= 1) view_->object().Find("Goods/Card")->Get<UiRect>()->SetAnchoredY(0);
    group_->alpha = 0;
    transform().SetLocalScale({0, 0, 1});
}

void RewardItemController::PlayAppearEffect(Vec2 target, float seconds) {
    Current_state_ = RewardItemState::EFFECT;
    // The cosine as width makes a flat view seem to turn: 1 at 0 degrees, 0 at 90, mirrored at 180
    // and back to 1 at 360.
    const auto turn = [this](float degrees) { view_->transform().SetLocalScale({std::cos(ToRadians(degrees)), 1, 1}); };
    // The joined tweens start together but end apart. With 0.5 seconds, move and growth take 0.5,
    // the turn 0.4 and the fade 0.25.
    flight_ = Sequence()
                  .Append(Tween::LocalMove(&object(), target, seconds).Ease(Ease::OutQuint))
                  .Join(Tween::Scale(&object(), 1, seconds).Ease(Ease::OutQuint))
                  .Join(Tween::Value(0, 360, 0.8f * seconds, turn).Of(*this).Ease(Ease::OutQuint))
                  .Join(group_->FadeTo(1, 0.5f * seconds).Ease(Ease::OutQuint))
                  .Start()
                  .Then([this] { Current_state_ = RewardItemState::EFFECT_DONE; });
}
