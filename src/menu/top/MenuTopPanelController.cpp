/*
 * Shows the player's level, experience, stamina and currencies, and animates gains in them.
 * Refreshes copy the profile into the labels, while gains run as routines that wait for the first
 * flying piece and then count the figure up. The counters countUps and xpCountUps_ keep the two
 * apart: as long as one is above zero, a refresh leaves that figure to its routine. The buttons
 * close what is open before they lead to a dialog or the shop.
 */
#include "menu/top/MenuTopPanelController.h"

#include "app/audio/AudioController.h"
#include "cards/rules/CardUpgrade.h"
#include "design/Cards.h"
#include "design/Progression.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/World.h"
#include "foundation/GameSetting.h"
#include "foundation/OutOf.h"
#include "foundation/VellUtil.h"
#include "menu/MenuGUIController.h"
#include "menu/top/RewardFlight.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(MenuTopPanelController);

constexpr float XP_BAR_LONGEST = 370, XP_BAR_HEIGHT = 50;
constexpr float REST_SECONDS = 0.25f;  // after a count-up

// Returns whether the dialog was opened. Open settings are closed first, even if the dialog queue
// then turns out not to be free and the call gives false.
static bool OpenOnce(DIALOG_MENU_GUI id) {
    DialogController& dialogs = *MenuGUI().DialogPnl;
    // This panel stays within reach of the settings.
    if (dialogs.CheckIDialogActive(DIALOG_MENU_GUI::SETTING_DIALOG)) dialogs.OnTouchBlackScreenExit();
    if (!DialogQueueManagerController::IsFree()) return false;
    AudioController::Instance->PlayButtonSound();
    MenuGUI().DialogPnl->DisplayDiaLogByID(id, true);
    return true;
}

void MenuTopPanelController::Describe(Fields& f) {
    f("LevelTxt", LevelTxt, Needed);
    f("LevelXPTxt", LevelXPTxt, Needed);
    f("LevelXPSlashTxt", LevelXPSlashTxt, Needed);
    f("LevelMaxXPTxt", LevelMaxXPTxt, Needed);
    f("MoneyTxt", gems_.text, Needed);
    f("CoinTxt", coins_.text, Needed);
    f("StaminaTxt", StaminaTxt, Needed);
    f("NextEnergyTimeTxt", NextEnergyTimeTxt, Needed);
    f("TotalCardTxt", TotalCardTxt);
    f("TalentStoneTxt", TalentStoneTxt);
    f("StaminaCoreImg", StaminaCoreImg, Needed);
    f("FullStaminaBtn", FullStaminaBtn, Needed);
    f("ProcessXp", ProcessXp, Needed);
    f("ProcessXpEffect", ProcessXpEffect, Needed);
    f("LevelBoardPnl", LevelBoardPnl, Needed);
    f("CoinImg", CoinImg, Needed);
    f("GemImg", GemImg, Needed);
    f("CoinBtn", CoinBtn, Needed);
    f("GemBtn", GemBtn, Needed);
    f("AvatarImg", AvatarImg, Needed);
    f("NameTxt", NameTxt, Needed);
    f("SettingBtn", SettingBtn, Needed);
    f("flight", flight_, Needed);
    f("PlusDurationGain", PlusDurationGain);
    f.Operation("OpenProfile", [] { OpenOnce(DIALOG_MENU_GUI::PROFILE_DIALOG); });
    f.Operation("OpenSettings", [this] {
        // When the dialog was refused, the settings button must go on taking touches, so nothing
        // below may run.
        if (!OpenOnce(DIALOG_MENU_GUI::SETTING_DIALOG)) return;
        SettingBtn->takesTouches = false;
        MenuGUI().EnableAllTabButton();  // the open one, too, leads out of the settings
    });
    f.Operation("OnBtnGemClick", [this] { OnBtnGemClick(); });
    f.Operation("OnBtnCoinClick", [this] { OnBtnCoinClick(); });
}

void MenuTopPanelController::Created() {
    VellGameObject::Created();
    // The size from the scene is kept before the bar is emptied: its width is the full length that
    // UpdateProcessXpImgSize scales.
    ProcessXpMaxSize_ = ProcessXp->SizeDelta();
    ProcessXp->SetSizeDelta({0, XP_BAR_HEIGHT});
}

void MenuTopPanelController::Purse::Show(int64_t amount) const {
    // Amounts are 64-bit but the formatter is given an int, so -5 shows as 0 and 3000000000 as
    // 2147483647.
    text->SetText(VellUtil::ConvertMoney(int(std::clamp<int64_t>(amount, 0, INT32_MAX)), ',', false));
}

void MenuTopPanelController::RefreshMenuTopPanelInfo(const PlayerData& playerData) {
    // A running count-up owns the level, the experience figures and the bar; writing them here
    // would make them jump to the final value.
    if (xpCountUps_ == 0) ShowXpTexts(playerData);
    RefreshMenuTopPanelInfoNotIncludeXp(playerData);
}

void MenuTopPanelController::ShowXpTexts(const PlayerData& playerData) {
    const userdata::SavedPlayerData& player = *playerData.PlayerDataFile;
    ShowXp(player.level(), player.levelxp(), player.design_data().nextlevelexppoint());
    if (player.level() < GAME_SETTING::MAX_PLAYER_LEVEL) return;
    // At the highest level there is nothing to count towards, so the slash label carries the word
    // and the figures on both sides of it are hidden. ShowXp has still set the level and the bar.
    LevelXPSlashTxt->SetText("MAX");
    LevelXPTxt->SetEnabled(false);
    LevelMaxXPTxt->SetEnabled(false);
}

// A level is full until the next one has been celebrated, whatever is left over.
void MenuTopPanelController::ShowXp(int level, int64_t xp, int64_t needed) {
    LevelTxt->SetText(std::to_string(level));
    // With 250 points where 200 are needed, this shows 200.
    LevelXPTxt->SetText(std::to_string(std::min(xp, needed)));
    LevelMaxXPTxt->SetText(std::to_string(needed));
    UpdateProcessXpImgSize(xp, needed);
}

void MenuTopPanelController::RefreshMenuTopPanelInfoNotIncludeXp(const PlayerData& playerData) {
    const userdata::SavedPlayerData& player = *playerData.PlayerDataFile;
    // A purse that is counting up keeps its figure; the routine writes the last value itself.
    if (gems_.countUps == 0) gems_.Show(player.money());
    if (coins_.countUps == 0) coins_.Show(player.coin());
    NameTxt->SetText(player.playername());
    if (TalentStoneTxt) TalentStoneTxt->SetText(std::to_string(player.talentstone()));
    if (TotalCardTxt)
        TotalCardTxt->SetText(
            OutOf(playerData.GetNumSoldierUnlocked(), std::ssize(ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS)));
    UpdateStaminaGUI(player.remainstaminaforenterbattle(), player.maxremainstaminaforenterbattle());
    // The bar and its effect belong to the count-up while one runs, so stopping the effect here
    // would cut it off.
    if (xpCountUps_ > 0) return;
    UpdateProcessXpImgSize(player.levelxp(), player.design_data().nextlevelexppoint());
    ProcessXpEffect->Stop();
    ProcessXpEffect->Clear();
}

void MenuTopPanelController::AnimateTextTopPanelAfterLevelUp(const PlayerData& playerData,
                                                             std::function<void()> callback) {
    RefreshMenuTopPanelInfo(playerData);
    AnimateLevelText(playerData.PlayerDataFile->level(), std::move(callback));
}

void MenuTopPanelController::AnimateLevelText(int newLevel, std::function<void()> callback) {
    // Two rounds of waiting 0.25 and scaling for 0.15 seconds, up to 1.5 and back to 1, make 0.8
    // seconds before the callback.
    constexpr float WAIT = 0.25f, SECONDS = 0.15f;
    LevelTxt->SetText(std::to_string(newLevel));
    Sequence pulse;
    for (const float scale : {1.5f, 1.0f})
        pulse.Interval(WAIT).Append(Tween::Scale(&LevelTxt->object(), scale, SECONDS).Ease(Ease::Linear));
    pulse.Start().Then(std::move(callback));
}

void MenuTopPanelController::UpdateProcessXpImgSize(int64_t xp, int64_t maxXp) {
    // If the scene's width is 360, then 50 of 200 points give 90, and 300 of 200 would give 540
    // but stop at 370. A needed amount below 1 gives an empty bar instead of a division by zero.
    ProcessXp->SetWidth(maxXp < 1 ? 0 : std::min(float(xp) / float(maxXp) * ProcessXpMaxSize_.x, XP_BAR_LONGEST));
}

void MenuTopPanelController::UpdateStaminaGUI(int stamina, int maxStamina) {
    // The fill is a horizontal scale: 3 of 12 gives 0.25. A maximum of 0 gives 0 and avoids the
    // division.
    StaminaCoreImg->transform().SetLocalScale({maxStamina > 0 ? float(stamina) / float(maxStamina) : 0, 1, 1});
    StaminaTxt->SetText(OutOf(stamina, maxStamina));
    const bool isFull = stamina == maxStamina;
    FullStaminaBtn->SetInteractable(!isFull);
    FullStaminaBtn->object().SetActive(!isFull);
    // The countdown is only made transparent, so UpdateNextEnergyTimeText can go on writing to it.
    NextEnergyTimeTxt->SetAlpha(isFull ? 0 : 1);
}

void MenuTopPanelController::UpdateNextEnergyTimeText(int minute, int second) {
    // Pads to two digits, so 5 minutes and 7 seconds read 05:07.
    const auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    NextEnergyTimeTxt->SetText(twoDigits(minute) + ":" + twoDigits(second));
}

static void GoShopping(MenuGUIController::Currency wanted) {
    AudioController::Instance->PlayButtonSound();
    DialogController& dialogs = *MenuGUI().DialogPnl;
    // What is open is closed before the shop is shown, so that no dialog is left lying over it.
    dialogs.OnTouchBlackScreenExit();
    dialogs.HideAllDialog({}, false);
    MenuGUI().ShowInShop(wanted);
}

void MenuTopPanelController::OnBtnGemClick() {
    GoShopping(MenuGUIController::Currency::Gems);
}

void MenuTopPanelController::OnBtnCoinClick() {
    GoShopping(MenuGUIController::Currency::Coins);
}

// ---- gains ----

void MenuTopPanelController::AnimateIconToTopPnl(Vec2 pos, int64_t number, DropType dropType,
                                                 ApproximateLevel approximateLevel) {
    // Any type other than experience and coins flies to the gem icon.
    const Ref<Object> target = dropType == DropType::Exp    ? LevelBoardPnl
                               : dropType == DropType::Coin ? CoinImg
                                                            : GemImg;
    const int amount = int(std::clamp<int64_t>(number, 0, INT32_MAX));
    // Exactly asks for one piece per unit, but the flight still limits that to its pool, so the
    // number flying can be smaller than the amount.
    const int pieces =
        approximateLevel == ApproximateLevel::Exactly ? amount : RewardFlight::PiecesFor(amount, dropType);
    flight_->PlayUpgradePointItemEffect(pieces, pos, target, dropType);
}

void MenuTopPanelController::ProcessGainCoin(int64_t coinNumber, int type) {
    CountUp(coins_, PlayerData::Instance->PlayerDataFile->coin(), coinNumber, type);
}

void MenuTopPanelController::ProcessGainGem(int64_t gemNumber, int type) {
    CountUp(gems_, PlayerData::Instance->PlayerDataFile->money(), gemNumber, type);
}

void MenuTopPanelController::CountUp(Purse& purse, int64_t balance, int64_t gain, int type) {
    // Any other type starts no count-up.
    if (type != ALREADY_ADDED && type != ADDED_AFTER) return;
    // With a balance of 500 and a gain of 100, ALREADY_ADDED counts from 400 to 500 and
    // ADDED_AFTER from 500 to 600.
    const int64_t from = type == ALREADY_ADDED ? balance - gain : balance;
    StartRoutine(*this, IncreaseMoneyNumberOnGUI(&purse, from, from + gain));
}

// The value at a share of the way, cut to a whole number: from 400 to 500 at 0.25 it is 425. The
// float arithmetic is inexact for large amounts, so callers write the end value separately.
static int64_t Between(int64_t from, int64_t to, float part) {
    return from + int64_t(part * float(to - from));
}

Routine MenuTopPanelController::IncreaseMoneyNumberOnGUI(Purse* purse, int64_t from, int64_t to) {
    // Only the first of several overlapping count-ups sets the starting figure; a later one would
    // otherwise pull the label back while it still waits.
    if (++purse->countUps == 1) purse->Show(from);
    // At least one frame passes before the flight is asked, so pieces sent later in the same frame
    // are waited for too.
    do co_await NextFrame{};
    while (flight_->IsFirstPieceAwaited());

    const float seconds = flight_->TotalTimeFly() + PlusDurationGain;
    for (float time = 0; time <= seconds; time += World::DeltaTime()) {
        purse->Show(Between(from, to, time / seconds));
        co_await NextFrame{};
    }
    // The loop stops once the time has passed the end, so its last figure may fall short of the
    // total.
    purse->Show(to);
    // Given up before the refresh below, so that a refresh may write the real balance again.
    --purse->countUps;
    co_await Seconds{REST_SECONDS};
    MenuGUI().DisplayDeActiveDialog(false);
    MenuGUI().IsNeedSynData = true;
    MenuGUI().RefreshTopGUI();
}

void MenuTopPanelController::ProcessGainXp(bool isLevelUp, int thisLevel, int64_t thisXP, int64_t desXP, int64_t,
                                           bool needToCheckFirstPiece) {
    StartRoutine(*this, IncreaseNumberOnGUI(thisLevel, thisXP, desXP, needToCheckFirstPiece, isLevelUp));
}

void MenuTopPanelController::TakeNextLevel() {
    const XpGain next = CardUpgrade::TakeNextLevel();
    // The next level counts from 0 and does not wait for a piece.
    ProcessGainXp(next.isLevelUp, next.levelBefore, 0, next.xpBefore, 0, false);
}

// To the end of that level at most: what is left over counts on from there once the next one has been celebrated.
Routine MenuTopPanelController::IncreaseNumberOnGUI(int level, int64_t from, int64_t to, bool waitsForPiece,
                                                    bool isLevelUp) {
    ++xpCountUps_;
    const int64_t needed = DesignHelper::GetDesignPlayerData(level, 0).nextlevelexppoint();
    // If the level needs 200, a gain from 150 to 260 counts only from 150 to 200.
    to = std::min(to, needed);
    const auto show = [this, level, needed](int64_t xp) { ShowXp(level, xp, needed); };
    if (waitsForPiece) {
        show(from);
        do co_await NextFrame{};  // the pieces are sent after this call
        while (flight_->IsFirstPieceAwaited());
    }
    ProcessXpEffect->Play();
    const float seconds = flight_->TotalTimeFly() + 0.25f;
    for (float time = 0; time <= seconds; time += World::DeltaTime()) {
        show(Between(from, to, time / seconds));
        co_await NextFrame{};
    }
    show(to);
    ProcessXpEffect->Stop();
    co_await Seconds{REST_SECONDS};
    // Unlike a purse, experience stays marked as counting through the rest, so IsCountingXp turns
    // false only after that pause.
    --xpCountUps_;
    MenuGUI().DisplayDeActiveDialog(false);
    // After a level-up the flag is left alone, since the new level is still to be celebrated.
    if (!isLevelUp) MenuGUI().IsNeedSynData = true;
}
