// Shows what the last battle has brought, one kind after another. The long delays outlast the loading screen; after a
// new rank the player has sat through that already. Whoever has left the arena by then is spared the show.
#include "app/audio/AudioController.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/World.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/VellUtil.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/chests/WinningChestController.h"
#include "menu/home/ChestDayCounter.h"
#include "menu/home/StarChestPanel.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "menu/rules/DailyChests.h"
#include "menu/rules/Payout.h"
#include "menu/top/MenuTopPanelController.h"
#include "online/RemoteConfigController.h"
#include "profile/Player.h"

// A coroutine looks once a second for the next pending kind of reward and pays one kind a pass,
// trophies first, then coins, stars and the chest; the first pass that finds nothing to pay ends
// it. Trophies, coins and stars are booked at once, while their show follows later and checks only
// then whether the arena is in sight. Trophies lead because paying them sets IsRankUp_, from which
// the later delays are chosen. The handle trophyCount_ and the time landed_ let IsPayingOut() tell
// whether a show is still on its way.
constexpr int MOST_FLYING_COINS = 8;
constexpr float TROPHY_FLIGHT_SECONDS = 0.9f;

void StartBattleTabGUINew::StartUpdateCoroutine() {
    // A second call replaces the running loop, so two loops never pay side by side.
    StopUpdateCoroutine();
    Coroutine_ = StartRoutine(*this, UpdateCoroutine());
}

Routine StartBattleTabGUINew::UpdateCoroutine() {
    while (UpdateStartBattleTab()) co_await Seconds{1};
}

bool StartBattleTabGUINew::UpdateStartBattleTab() {
    // True keeps the coroutine asking every second; false would end it with the rewards still
    // unpaid.
    if (DialogQueueManagerController::Instance->HoldsPayout()) return true;
    // Each delay counts from its own pass. If trophies, coins, stars and chest take four passes in
    // a row, the coins start at 1 + 2.6 = 3.6 s and the stars at 2 + 3.1 = 5.1 s, or after a new
    // rank at 1.5 s and 2.6 s.
    bool hasPaid = true;
    if (Payout::HasTrophies())
        PayTrophies();
    else if (Payout::HasCoins())
        PayCoins();
    else if (Payout::HasStars())
        PayStars();
    else if (Payout::HasChest() && !std::exchange(IsUpdateGainChest_, true))
        Bring(IsRankUp_ ? 0.7f : 2.1f, [this] { InvokeGainChest(); });
    else
        hasPaid = false;

    PLAYER_SCENE_DATA::MAX_STAR_CHEST_PER_DAY = RemoteConfigController::GetMaxStarChestPerDay();
    if (StarChest::IsUsedUp()) starChest->CanUpdateStarChest = true;
    return hasPaid;
}

void StartBattleTabGUINew::Bring(float delay, std::function<void()> show) {
    constexpr float FLIGHT_SECONDS = 1.5f;
    // The later end wins, so a short show booked after a long one cannot cut the wait. A delay of
    // 2.6 s sets the end 4.1 s from now.
    landed_ = std::max(landed_, World::Time() + delay + FLIGHT_SECONDS);
    object().After(delay, std::move(show));
}

bool StartBattleTabGUINew::IsPayingOut() const {
    // The trophy count needs its own test, as it does not go through Bring() and so leaves landed_
    // alone.
    return Payout::IsPending() || trophyCount_.IsRunning() || World::Time() < landed_;
}

// Or about to be: what flies in sets off while the loading screen fades.
bool StartBattleTabGUINew::IsArenaInSight() const {
    using Gate = DialogQueueManagerController;
    return IsActive && contentShowing && (Gate::IsFree() || Gate::Now() == Gate::Moment::Loading);
}

void StartBattleTabGUINew::PayTrophies() {
    // Must be read before the payout, since the count starts from the old total and takes the gain
    // as the difference.
    const int before = Player().trophyexp();
    IsRankUp_ = Payout::PayTrophies();
    // An older count would go on writing to the same label.
    trophyCount_.Stop();
    RefreshRankInfo();
    RefreshMap();
    trophyCount_ = StartRoutine(*this, CountTrophies(before));
}

// After the loading screen, and after the news that a new rank or arena is.
Routine StartBattleTabGUINew::CountTrophies(int before) {
    constexpr float REST_SECONDS = 0.4f, COUNT_SECONDS = 0.7f;
    constexpr int MOST_FLYING_TROPHIES = 5;
    using Gate = DialogQueueManagerController;
    TrophyTxt->SetText(VellUtil::ConvertMoney(before));
    while (Gate::Now() != Gate::Moment::Menu || Gate::Instance->HoldsPayout()) co_await NextFrame{};
    co_await Seconds{REST_SECONDS};
    // Taken after the wait, so it covers whatever the profile has gained by then. A loss flies no
    // cups, but the figure still counts down.
    const int gain = Player().trophyexp() - before;
    if (gain > 0 && IsArenaInSight()) {
        LetTrophiesFly(std::min(gain, MOST_FLYING_TROPHIES));
        // This is the flight of the first cup, so the figure starts to move as that one lands; a
        // fifth cup lands 0.32 s later.
        co_await Seconds{TROPHY_FLIGHT_SECONDS};
    }
    for (float time = 0; time < COUNT_SECONDS; time += World::DeltaTime()) {
        // From 100 with a gain of 30, the label reads 115 after 0.35 s.
        TrophyTxt->SetText(VellUtil::ConvertMoney(before + int(float(gain) * time / COUNT_SECONDS)));
        co_await NextFrame{};
    }
    // The loop stops short of the full gain, so the exact total is set here.
    TrophyTxt->SetText(VellUtil::ConvertMoney(Player().trophyexp()));
}

void StartBattleTabGUINew::LetTrophiesFly(int number) {
    constexpr float APPEAR_SECONDS = 0.35f, BETWEEN = 0.08f;
    const Vec3 middle = CenterContentTransform->transform.Position(), goal = trophyCup_->transform.Position();
    for (int i = 0; i < number; ++i) {
        const Ref<Object> cup = Instantiate(Template::Find("FlyingTrophy"), MovingRightPnl->object().Parent());
        // Spreads the cups evenly about the middle: five stand at -220, -110, 0, 110 and 220, two
        // at -55 and 55.
        const float delay = BETWEEN * float(i), aside = 110 * (float(i) - float(number - 1) / 2);
        cup->transform.SetPosition(middle);
        Tween::Scale(cup, 1, APPEAR_SECONDS).Ease(Ease::OutBack).Delay(delay);
        Tween::Position(cup, middle + Vec3{aside, 60, 0}, APPEAR_SECONDS).Ease(Ease::OutQuart).Delay(delay);
        Tween::Position(cup, goal, TROPHY_FLIGHT_SECONDS - APPEAR_SECONDS)
            .Ease(Ease::InOutQuad)
            .Delay(delay + APPEAR_SECONDS)
            .Then([this, cup] {
                cup->Destroy();
                AudioController::Instance->PlayGainStarSound();
                // Cups land 0.08 s apart but a punch lasts 0.2 s; finishing the old one first lets
                // the next start from the cup's resting size.
                Tween::CompleteAll(trophyCup_->transform);
                Tween::PunchScale(trophyCup_, {0.3f, 0.3f, 0}, 0.2f, 1);
            });
    }
}

void StartBattleTabGUINew::PayCoins() {
    // From here on the number means icons in flight, not the sum paid: a payout of 50 sends 8.
    const int bonusCoin = std::min(Payout::PayCoins(), MOST_FLYING_COINS);
    Bring(IsRankUp_ ? 0.5f : 2.6f, [this, bonusCoin] { InvokeGainCoin(bonusCoin); });
}

void StartBattleTabGUINew::InvokeGainCoin(int bonusCoin) {
    using Top = MenuTopPanelController;
    Top& top = *MenuGUI().TopGUIPanel_GC;
    if (!IsArenaInSight()) return MenuGUI().RefreshTopGUINotXp();
    top.AnimateIconToTopPnl(CenterContentTransform->transform.Position().xy(), bonusCoin, Top::DropType::Coin,
                            Top::ApproximateLevel::Exactly);
    top.ProcessGainCoin(bonusCoin, Top::ALREADY_ADDED);
}

void StartBattleTabGUINew::PayStars() {
    // While they are still pending: it looks at them.
    if (Player().bonuswallbreaks() >= 2) MenuController::Instance->CallCheckShowRate();
    const Payout::Stars stars = Payout::PayStars();
    starChest->CanUpdateStarChest = stars.fitting == 0;
    if (stars.fitting == 0) starChest->RefreshBreakWallChestGift();  // else the last star to land opens it
    if (stars.fitting > 0) Bring(IsRankUp_ ? 0.6f : 3.1f, [this, stars] { InvokeGainStar(stars.fitting); });
}

void StartBattleTabGUINew::InvokeGainStar(int bonusStar) {
    if (!IsArenaInSight()) return starChest->Refresh();
    // Lowered again because UpdateStartBattleTab() may have raised it during the delay, once the
    // star chests are used up.
    starChest->CanUpdateStarChest = false;
    WinningChestGUIController->StartAnimFlyStar(bonusStar, true);
}

void StartBattleTabGUINew::ProcessGainStar(int starNumber) {
    starChest->IncreaseStarNumber(starNumber);
}

void StartBattleTabGUINew::InvokeGainChest() {
    // Unlike the other kinds, the chest is placed only when its delay is over. The flag keeps a
    // restarted loop from booking it twice in the meantime, and clearing it here lets the next
    // chest be booked.
    IsUpdateGainChest_ = false;
    if (const int slot = Payout::PlaceChest(); slot >= 0) ShowWonChest(slot);
}

void StartBattleTabGUINew::ShowWonChest(int slot) {
    IsArenaInSight() ? WinningChestGUIController->SetWinningChestSlot(slot)
                     : WinningChestGUIController->LoadCurrentWinningChestSlot();
    dayCounter_->RefreshBattleChestInfo();
}
