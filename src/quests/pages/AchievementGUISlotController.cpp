/*
 * Shows one achievement as a row and plays the claim effect on it. The row keeps just the id and
 * reads the current achievement whenever it redraws, so RefreshGUI can be called at any moment to
 * settle it. A claim pays first and then starts a routine, with isInanimated guarding the row
 * against refreshes of the same achievement. Being given another achievement, being enabled or
 * being claimed again ends that effect early, and either ending asks the page, if there is one,
 * for a delayed refresh.
 */
#include "quests/pages/AchievementGUISlotController.h"

#include "app/audio/AudioController.h"
#include "app/widgets/ProgressBar.h"
#include "engine/ui/Image.h"
#include "foundation/LocalizeService.h"
#include "foundation/VellUtil.h"
#include "menu/MenuGUIController.h"
#include "menu/top/MenuTopPanelController.h"
#include "quests/pages/AchievementContentController.h"
#include "quests/pages/GoalIcon.h"
#include "quests/rules/AchievementManagerController.h"

REGISTER_COMPONENT(AchievementGUISlotController);

constexpr float RISE = 38;

static Achievement Current(int achievementID) {
    return AchievementManagerController::Instance->GetAchievement(achievementID);
}

// For id 7 and "_title" the key is "Achievement_7_title".
static const std::string& TextOf(int achievementID, const char* part) {
    return LocalizeService::Instance->GetText("Achievement_" + std::to_string(achievementID) + part);
}

// Fills the marks [lv1] to [lv3] with the targets. The level being worked on is green and the
// others yellow: starLevel 1 makes [lv2] green. At the highest level the last one stays green.
std::string AchievementGUISlotController::CreateAchievementDescription(int achievementID, int starLevel) {
    std::string text = TextOf(achievementID, "_desc");
    const auto design = DesignHelper::GetDesignAchivementDescription(achievementID);
    // Without a design row the text goes out with its marks still in it.
    if (!design) return text;
    const int workedOn = std::min(starLevel, ACHIEVEMENT::MAX_LEVEL - 1);
    for (int level = 0; const int target : {design->level1, design->level2, design->level3}) {
        const std::string number =
            VellUtil::CreateRichTextColorString(std::to_string(target), level == workedOn ? "00FF00" : "FFEB04");
        // The level is compared from 0 above and raised here, since the marks count from 1.
        text = VellUtil::Replace(std::move(text), "[lv" + std::to_string(++level) + "]", number);
    }
    return text;
}

void AchievementGUISlotController::Describe(Fields& f) {
    f("plate", plate_, Needed);
    f("icon", icon_, Needed);
    f("AchievementNameTxt", AchievementNameTxt, Needed);
    f("DescriptionTxt", DescriptionTxt, Needed);
    f("StarImgs", StarImgs, Needed);
    f("reward", reward_, Needed);
    f("RewardValueTxt", RewardValueTxt, Needed);
    f("risingReward", risingReward_, Needed);
    f("RewardValueAnimTxt", RewardValueAnimTxt, Needed);
    f("RewardFirework", RewardFirework, Needed);
    f("ClaimBtnPnl", ClaimBtnPnl, Needed);
    f("ProgressPnl", ProgressPnl, Needed);
    f("CheckedPnl", CheckedPnl, Needed);
    f.Operation("OnClaimBtn", [this] { OnClaimBtn(); });
}

void AchievementGUISlotController::SetData(Ref<AchievementContentController> page, const Achievement& achievement) {
    ContentParent = page;
    // Lists refresh while an effect runs; the same achievement must not cut it short. The page is
    // stored even so, because EndEffect will need it.
    if (achievement.AchievementID == AchievementID && isInanimated) return;
    // Comes before the id changes, so a running effect is settled for the achievement it belongs
    // to.
    InstantFinishReward();
    AchievementID = achievement.AchievementID;
    object().SetName("Achievement" + std::to_string(AchievementID));
    RefreshGUI();
}

void AchievementGUISlotController::RefreshGUI() {
    const Achievement achievement = Current(AchievementID);
    const int goal = achievement.MaxRequireProcess;
    const bool isComplete = achievement.StarLevel >= ACHIEVEMENT::MAX_LEVEL;
    icon_->ShowAchievement(AchievementID);
    AchievementNameTxt->SetText(TextOf(AchievementID, "_title"));
    DescriptionTxt->SetText(CreateAchievementDescription(AchievementID, achievement.StarLevel));
    for (size_t i = 0; i < StarImgs.size(); ++i) StarImgs[i]->object().SetActive(int(i) < achievement.StarLevel);
    RewardValueTxt->SetText(std::to_string(achievement.GemeReward));
    RewardValueAnimTxt->SetText("+" + RewardValueTxt->Text());
    reward_->alpha = isComplete ? 0 : 1;
    risingReward_->alpha = 0;
    // Progress is capped at the goal: 45 of 40 shows as 40 of 40.
    ProgressPnl->Show(std::min(achievement.ProcessCount, goal), goal);
    // Completeness is tested first, since a finished achievement also has its count at or above
    // the goal and would otherwise offer a claim.
    SetState(isComplete ? State::AllRewarded : achievement.ProcessCount < goal ? State::Normal : State::Ready);
}

void AchievementGUISlotController::SetState(State state) {
    // Exactly one of the three panels is visible in any state.
    ProgressPnl->object().SetActive(state == State::Normal);
    ClaimBtnPnl->SetActive(state == State::Ready);
    CheckedPnl->SetActive(state == State::AllRewarded);
    plate_->SetSprite(state == State::Ready ? "slot_ready" : "slot");
}

void AchievementGUISlotController::OnClaimBtn() {
    using Top = MenuTopPanelController;
    InstantFinishReward();
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_COLLECT_ACHIEVEMENT, 0.5f);
    // Read before the claim, after which the achievement may already stand at its next level with
    // another reward.
    const int gems = Current(AchievementID).GemeReward;
    // A refused claim leaves the row as it is: no gems fly, no effect starts and Claimed isn't
    // raised.
    if (!AchievementManagerController::Instance->Claim(AchievementID)) return;
    Top& top = *MenuGUI().TopGUIPanel_GC;
    top.AnimateIconToTopPnl(reward_->transform().Position().xy(), gems, Top::DropType::Gem,
                            Top::ApproximateLevel::Exactly);
    top.ProcessGainGem(gems, Top::ALREADY_ADDED);
    MenuGUI().RefreshAchievementTab();
    rewardEffectHandle = StartRoutine(*this, ShowRewardEffect());
    Claimed(AchievementID);
}

// The new star drops in, the gems rise and fade, and the next level takes their place.
Routine AchievementGUISlotController::ShowRewardEffect() {
    isInanimated = true;
    // Takes the claim button away while the effect plays, so it can't be pressed again.
    SetState(State::AllRewarded);
    co_await NextFrame{};
    // The claim has already raised StarLevel, so the new star is the last one lit: level 2 means
    // index 1.
    DropStar(*StarImgs.at(size_t(std::max(0, Current(AchievementID).StarLevel - 1))));
    reward_->FadeTo(0, 0.1f).Ease(Ease::Linear);
    co_await NextFrame{};
    // The rising copy starts at the height of the resting reward, wherever the layout has put it.
    const float restY = reward_->transform().LocalPosition().y;
    Tween::LocalMoveY(&risingReward_->object(), restY + RISE, 0.6f).From(restY).Ease(Ease::Linear);
    risingReward_->FadeTo(1, 0.1f).Ease(Ease::Linear);
    co_await Seconds{0.5f};
    risingReward_->FadeTo(0, 0.1f).Ease(Ease::Linear);
    co_await Seconds{0.25f};
    RefreshGUI();
    // RefreshGUI leaves the reward visible only when another level follows. The new reward then
    // fades in under the checked panel before the second RefreshGUI shows the real state.
    if (reward_->alpha > 0) {
        SetState(State::AllRewarded);
        reward_->FadeTo(1, 0.2f).From(0).Ease(Ease::Linear);
        co_await Seconds{0.1f};
        RefreshGUI();
    }
    EndEffect();
}

// The star shrinks from three times its size while it fades in, and the firework is moved onto it.
void AchievementGUISlotController::DropStar(Image& star) {
    star.object().SetActive(true);
    star.SetAlpha(0);
    star.FadeTo(1, 0.15f).Ease(Ease::InOutCirc);
    Tween::Scale(&star.object(), 1, 0.15f).From(3).Ease(Ease::InOutCirc);
    RewardFirework->transform().SetPosition(star.transform().Position());
    RewardFirework->Restart();
}

void AchievementGUISlotController::InstantFinishReward() {
    Tween::CompleteAll(*reward_);  // its last fade outlasts the effect
    if (!isInanimated) return;
    // The routine stops before the redraw; otherwise its remaining steps would go on changing the
    // settled row.
    rewardEffectHandle.Stop();
    Tween::DropAll(*risingReward_);
    RewardFirework->Clear();
    RefreshGUI();
    EndEffect();
}

void AchievementGUISlotController::EndEffect() {
    // Cleared before the page is told, so its coming refresh can update this row. The page waits
    // half a second and then sorts, which may move the row.
    isInanimated = false;
    if (ContentParent) ContentParent->RefreshAchievementSlots(false);
}
