/*
 * Shows one quest with its texts, rewards and state, and takes the taps for claiming it or
 * entering a code. The row stores only the quest's index and reads the quest anew from the
 * controller each time, so a refresh shows the current state. Initialized sets what stays the same
 * for a quest, RefreshItem what changes with its progress. A successful claim redraws the row,
 * sends coins to the top panel and asks the page to hold its order until the effect is over.
 */
#include "quests/pages/DailyQuestItemController.h"

#include "app/audio/AudioController.h"
#include "app/widgets/ProgressBar.h"
#include "engine/core/Text.h"
#include "engine/ui/InputField.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeService.h"
#include "foundation/OutOf.h"
#include "foundation/VellUtil.h"
#include "menu/MenuGUIController.h"
#include "menu/top/MenuTopPanelController.h"
#include "online/RemoteConfigController.h"
#include "quests/pages/DailyQuestContentController.h"
#include "quests/pages/GoalIcon.h"
#include "quests/rules/DailyQuestController.h"

REGISTER_COMPONENT(DailyQuestItemController);

using Quest = DailyQuestController::Quest;

// The rise takes as long as fading in and staying together, 0.4 + 0.3 = 0.7 seconds, so a label
// has stopped moving when it begins to fade out.
constexpr float RISE = 40, RISE_SECONDS = 0.7f, FADE_IN_SECONDS = 0.4f, STAY_SECONDS = 0.3f, FADE_OUT_SECONDS = 0.2f;
constexpr float CLAIMED_ALPHA = 0.55f;

static std::string AsGain(int number) {
    return LocalizeService::Instance->Join({"+", std::to_string(number)});
}

void DailyQuestItemController::Describe(Fields& f) {
    f("plate", plate_, Needed);
    f("content", content_, Needed);
    f("icon", icon_, Needed);
    f("TitleTxt", TitleTxt, Needed);
    f("DescTxt", DescTxt, Needed);
    f("ActPointTxt", ActPointTxt, Needed);
    f("CoinText", CoinText, Needed);
    f("coinIconImg", coinIconImg, Needed);
    f("RewardActPointValueAnimTxt", RewardActPointValueAnimTxt, Needed);
    f("RewardCoinValueAnimTxt", RewardCoinValueAnimTxt, Needed);
    f("ClaimBtnPnl", ClaimBtnPnl, Needed);
    f("ProgressPnl", ProgressPnl, Needed);
    f("CheckedPnl", CheckedPnl, Needed);
    f("EnterCodePnl", EnterCodePnl, Needed);
    f("InputTxt", InputTxt, Needed);
    f("code", code_, Needed);
    f("delayTime", delayTime);
    f.Operation("OnBtnClaimRewardClick", [this] { OnBtnClaimRewardClick(); });
    f.Operation("OnBtnCheatClick", [this] { OnBtnCheatClick(); });
    f.Operation("OnBtnFindCode", [] { NativeService::Open(OutsideLink::Fans); });
    f.Operation("OnInputFieldValueChange", [this] { code_->color = {}; });
    f.Operation("OnInputFieldEndEdit", [this] { OnInputFieldEndEdit(); });
}

const Quest& DailyQuestItemController::GetItemData() const {
    return DailyQuestController::QuestAt(index_);
}

void DailyQuestItemController::Initialized(int index) {
    index_ = index;
    const Quest& quest = GetItemData();
    const LocalizeService& texts = *LocalizeService::Instance;
    const std::string id = std::to_string(quest.id());
    icon_->ShowQuest(quest.type());
    // One that published tables bring has no translation, but words of its own.
    const bool isKnown = texts.HasText("dailyquest_title_id_" + id);
    // The title's key decides for both texts: if it exists, the description comes from the
    // translations too.
    TitleTxt->SetText(isKnown ? texts.GetText("dailyquest_title_id_" + id) : quest.name());
    const std::string goal = std::to_string(quest.requestvalue());
    // A translated description marks the goal with [n], while a quest's own text goes through
    // Text::Fill with the goal as its first value.
    DescTxt->SetText(isKnown ? VellUtil::Replace(texts.GetText("dailyquest_desc_id_" + id), "[n]", goal)
                             : Text::Fill(quest.desc(), {goal}));
    ActPointTxt->SetText(std::to_string(quest.actpointgain()));
    CoinText->SetText(std::to_string(quest.coingain()));
    RewardActPointValueAnimTxt->SetText(AsGain(quest.actpointgain()));
    RewardCoinValueAnimTxt->SetText(AsGain(quest.coingain()));
    RefreshItem();
}

void DailyQuestItemController::RefreshItem() {
    const Quest& quest = GetItemData();
    const bool isRunning = quest.state() == Quest::RUNNING, isReady = quest.state() == Quest::FINISH;
    const bool isClaimed = quest.state() == Quest::REWARDED;
    const bool asksForCode = quest.type() == int(DailyQuestController::DailyQuestType::DAILY_ENTER_CODE);
    if (!InputTxt->Text().empty()) InputTxt->SetText("");
    // The state picks one panel: a running quest shows its progress, or the code field if it asks
    // for a code, a finished one the claim button and a rewarded one the check mark.
    ProgressPnl->object().SetActive(isRunning && !asksForCode);
    EnterCodePnl->SetActive(isRunning && asksForCode);
    ClaimBtnPnl->SetActive(isReady);
    CheckedPnl->SetActive(isClaimed);
    plate_->SetSprite(isReady ? "slot_ready" : "slot");
    content_->alpha = isClaimed ? CLAIMED_ALPHA : 1;
    UpdateProgressBar();
}

void DailyQuestItemController::UpdateProgressBar() {
    // The goal is at least 1, so a quest without one can't divide by zero; the text then shows 1
    // as its goal too.
    const int value = GetItemData().currentvalue(), goal = std::max(1, GetItemData().requestvalue());
    ProgressPnl->ShowPart(float(value) / float(goal), OutOf(value, goal));
}

void DailyQuestItemController::OnBtnClaimRewardClick() {
    using Top = MenuTopPanelController;
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_COLLECT_ACHIEVEMENT, 0.5f);
    // The claim itself may refuse, for example on a second tap, and then no coins fly and the row
    // stays as it is. The sound has been played by then either way.
    if (!DailyQuestController::Instance->ClaimQuest(index_)) return;
    const int coins = GetItemData().coingain();
    Top& top = *MenuGUI().TopGUIPanel_GC;
    top.AnimateIconToTopPnl(coinIconImg->transform().Position().xy(), coins, Top::DropType::Coin,
                            Top::ApproximateLevel::Exactly);
    // ALREADY_ADDED tells the panel that the claim has paid the coins, so they are only shown here
    // and not given a second time.
    top.ProcessGainCoin(coins, Top::ALREADY_ADDED);
    // Comes before the effect, which scales and plays parts of CheckedPnl; the refresh is what
    // makes that panel active.
    RefreshItem();
    PlayClaimRewardEffect();
}

void DailyQuestItemController::PlayClaimRewardEffect() {
    for (const Ref<Label>& gain : {RewardActPointValueAnimTxt, RewardCoinValueAnimTxt}) {
        Tween::LocalMoveY(&gain->object(), gain->transform().LocalPosition().y + RISE, RISE_SECONDS)
            .Ease(Ease::InOutSine)
            .Delay(delayTime);
        // Fading out is chained to the end of fading in, so the stay counts from full visibility.
        // The label is captured by value because the loop variable is gone when the callback runs.
        gain->FadeTo(1, FADE_IN_SECONDS).Ease(Ease::Linear).Delay(delayTime).Then([gain] {
            gain->FadeTo(0, FADE_OUT_SECONDS).Ease(Ease::Linear).Delay(STAY_SECONDS);
        });
    }
    Tween::Scale(CheckedPnl, 1, 0.3f).From(0).Ease(Ease::OutBack);
    CheckedPnl->GetInChildren<Effect>()->Restart();
    // The whole life of the gain labels: with no delay 0.4 + 0.3 + 0.2 = 0.9 seconds. Without the
    // hold the claimed row could change its place under its own effect. If a phase is added above,
    // it belongs in this sum too.
    object().GetInParents<DailyQuestContentController>()->HoldOrder(delayTime + FADE_IN_SECONDS + STAY_SECONDS +
                                                                    FADE_OUT_SECONDS);
}

bool DailyQuestItemController::CheckCode(std::string_view inputCode) {
    // The match is exact, so case and spaces count. Empty input is turned down first and can't
    // match a code that is not set.
    return !inputCode.empty() && inputCode == RemoteConfigController::GetDailyQuestCode();
}

// A right code is only reported, and the quest's state is left to the controller. A wrong one
// turns the text red until the field's next change resets the colour.
void DailyQuestItemController::OnInputFieldEndEdit() {
    if (CheckCode(InputTxt->Text()))
        DailyQuestController::Instance->ReportDailyQuestEnterCode();
    else
        code_->color = {1, 0, 0, 1};
}

void DailyQuestItemController::OnBtnCheatClick() {
    DailyQuestController::Instance->Cheat(DailyQuestController::DailyQuestType(GetItemData().type()));
}
