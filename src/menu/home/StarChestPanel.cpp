/*
 * Shows the star chest in one of three states: filling, full and ready to open, or used up with a
 * countdown to the new day. Every state is read afresh from StarChest, and the panel keeps no
 * count of its own. The info half sets the bar's length and the text, the gift half sets the
 * button, the pictures and the shaking. The countdown manager handed to Initialize drives both,
 * and IncreaseStarNumber animates newly won stars before it ends in the same Refresh.
 */
#include "menu/home/StarChestPanel.h"

#include <cmath>

#include "app/audio/AudioController.h"
#include "design/ResourceManager.h"
#include "engine/draw/Effect.h"
#include "engine/draw/Group.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/OutOf.h"
#include "foundation/TimeService.h"
#include "menu/rules/ChestOpening.h"
#include "menu/rules/DailyChests.h"
#include "profile/PlayerData.h"
#include "profile/ProfileTimers.h"

REGISTER_COMPONENT(StarChestPanel);

constexpr float COUNT_SECONDS = 0.2f;

// The bar's length from 0 to 1: 3 stars of 10 give 0.3. With no stars needed it is 0, which avoids
// a division by zero.
static float FilledPart() {
    return StarChest::StarsNeeded() > 0 ? float(StarChest::Stars()) / float(StarChest::StarsNeeded()) : 0;
}

void StarChestPanel::Describe(Fields& f) {
    f("BreakWallChestProgressImg", BreakWallChestProgressImg, Needed);
    f("BreakWallChestProgressTxt", BreakWallChestProgressTxt, Needed);
    f("BreakWallChestProgressParticle", BreakWallChestProgressParticle, Needed);
    f("BreakWallChestRewardImg", BreakWallChestRewardImg, Needed);
    f("BreakWallChestRewardBtn", BreakWallChestRewardBtn, Needed);
    f("BreakWallChestRewardNotificationCanvasGroup", BreakWallChestRewardNotificationCanvasGroup, Needed);
    f("frame", frame_, Needed);
    f.Operation("OnBtnBreakWallChestRewardGift", [this] { OnBtnBreakWallChestRewardGift(); });
}

void StarChestPanel::Initialize(BreakWallChestCountdownManager& clock) {
    clock.ChestRenewed.Add(this, &StarChestPanel::Refresh);
    clock.SecondPassed.Add(this, &StarChestPanel::OnSecondPassed);
    Refresh();
}

void StarChestPanel::Refresh() {
    RefreshBreakWallChestGift();
    RefreshBreakWallChestInfo();
}

void StarChestPanel::OnSecondPassed() {
    // While won stars are still on their way the flag is off, since a refresh each second would
    // write the full number before they have landed.
    if (CanUpdateStarChest) RefreshBreakWallChestInfo();
}

void StarChestPanel::RefreshBreakWallChestInfo() {
    // A used-up chest shows an empty bar and the time to the new day in place of the star count.
    const bool isUsedUp = StarChest::IsUsedUp();
    BreakWallChestProgressImg->SetAmount(isUsedUp ? 0 : FilledPart());
    if (isUsedUp)
        BreakWallChestProgressTxt->SetText(TimeService::HoursDurationToString(StarChest::SecondsToNewDay()));
    else
        ShowStars(StarChest::Stars());
}

void StarChestPanel::ShowStars(int stars) {
    BreakWallChestProgressTxt->SetText(OutOf(stars, StarChest::StarsNeeded()));
}

void StarChestPanel::RefreshBreakWallChestGift() {
    const bool isFull = StarChest::IsFull();
    BreakWallChestRewardBtn->SetInteractable(isFull);
    BreakWallChestRewardImg->SetSprite(isFull ? ResourceManager::GetChestIconFromAtlas(StarChest::Type())
                                              : ResourceManager::GetChestIconDisableFromAtlas(StarChest::Type()));
    BreakWallChestRewardNotificationCanvasGroup->alpha = isFull ? 1 : 0;
    BreakWallChestProgressImg->SetSprite(isFull ? "bar_green" : "bar_gold");
    frame_->SetSprite(isFull ? "slot_ready" : "slot");
    RefreshBreakWallShaking();
}

void StarChestPanel::RefreshBreakWallShaking() {
    // Ends the routine first and then completes its tweens, so that the picture is back in its
    // place before a new shake starts from there. The shake starts only for a full chest on an
    // active panel, so a panel that was inactive needs another call later.
    EffectChestReady.Stop();
    Tween::CompleteAll(BreakWallChestRewardImg->transform());
    if (StarChest::IsFull() && IsActive()) EffectChestReady = StartRoutine(*this, StartEffShaking());
}

Routine StarChestPanel::StartEffShaking() {
    Random& chance = Random::Shared();
    for (;;) {
        // A shake lasts 1.5 seconds at most and the wait is at least 1.7, so one has ended before
        // the next begins.
        const float seconds = chance.Real(1, 1.5f);
        Tween::ShakePosition(&BreakWallChestRewardImg->object(), seconds, {10, 10, 0});
        Tween::ShakeRotation(&BreakWallChestRewardImg->object(), seconds, float(chance.Int(7, 12)));
        co_await Seconds{chance.Real(1.7f, 2.2f)};
    }
}

void StarChestPanel::IncreaseStarNumber(int number) {
    // Stars() is the final number and missing runs from number down to 0. With 12 stars of which 5
    // are new, the text counts from 7 to 12. The limit at 0 keeps the text from going negative
    // when number is larger than the stars held.
    const auto showMissing = [this](float missing) {
        ShowStars(std::max(0, StarChest::Stars() - int(std::nearbyint(missing))));
    };
    BreakWallChestProgressImg->FillTo(FilledPart(), COUNT_SECONDS).Ease(Ease::OutQuart);
    // Tied to this component and as long as the bar's fill, so text and bar arrive together.
    // Refresh comes at the end, so the chest turns ready only after the count.
    Tween::Value(float(number), 0, COUNT_SECONDS, showMissing).Of(*this).Ease(Ease::Linear).Then([this] {
        StopSparks();
        Refresh();
    });
}

void StarChestPanel::StopSparks() {
    BreakWallChestProgressParticle->Stop();
}

void StarChestPanel::OnBtnBreakWallChestRewardGift() {
    const int land = int(PlayerData::Instance->GetCurrentMap());
    const std::optional<ChestDesignInfo> chest = StarChest::Open(Random::Shared());
    // No chest came out, so there is no sound and nothing is granted.
    if (!chest) return;
    AudioController::Instance->PlayButtonSound();
    // Lets the countdown run from now on, and Refresh shows the emptied chest before the reward is
    // presented.
    CanUpdateStarChest = true;
    Refresh();
    ChestOpening::Grant({chest->_chest_type_id, chest->_reward_item_list, land});
}
