// What of the news comes when, and how it is told.
#include <algorithm>

#include "design/Cards.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "dialogs/Popup.h"
#include "dialogs/system/LoadingSystemService.h"
#include "dialogs/system/ServerMsgDialog.h"
#include "engine/core/World.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuLesson.h"
#include "menu/top/MenuTopPanelController.h"
#include "online/AnalyticGoogleController.h"
#include "online/ServerNotices.h"
#include "profile/PlayerData.h"
#include "profile/RewardCards.h"
#include "save/StoredCard.h"

using enum DIALOG_MENU_GUI;
using StoredNews = userdata::News;

// When several wait. From the calendar on they can: until the player is on the first page, after payout and lesson.
constexpr DIALOG_MENU_GUI ORDER[] = {
    RANK_UP,       ARENA_INFO,      LEVEL_UP_DIALOG, CLAIM_REWARD_DIALOG, DAILY_REWARD_DIALOG, ROTATION_UNIT_DIALOG,
    RATING_DIALOG, PROMOTION_DIALOG};

// The place serves as priority: nearer the start of ORDER means earlier. An id that is not listed
// gets the end, behind all the others.
static auto PlaceOf(DIALOG_MENU_GUI id) {
    return std::ranges::find(ORDER, id);
}

static bool CanWait(DIALOG_MENU_GUI id) {
    // The calendar stands at index 4, so the four before it do not wait, and those from it onwards
    // do. An id outside ORDER can wait as well.
    return PlaceOf(id) >= PlaceOf(DAILY_REWARD_DIALOG);
}

static DIALOG_MENU_GUI DialogFor(const StoredNews& news) {
    switch (news.what()) {
        case StoredNews::NEW_ARENA: return ARENA_INFO;
        case StoredNews::LEVEL_UP: return LEVEL_UP_DIALOG;
        case StoredNews::GIFT:  // has a notice instead, in the chests' turn
        case StoredNews::CHEST: return CLAIM_REWARD_DIALOG;
        case StoredNews::NEW_HEROES: return ROTATION_UNIT_DIALOG;
        case StoredNews::RATING: return RATING_DIALOG;
        // Any other kind of stored news is told as a new rank.
        default: return RANK_UP;
    }
}

// Finds the stored news with the earliest place; of two with the same place the one stored first
// wins. The entry passed as told is put behind all the listed ones, but is still returned when
// nothing else is stored, so a caller must look at what it gets.
static const StoredNews* NextStored(const StoredNews* told = nullptr) {
    const auto& stored = PlayerData::Instance->PlayerDataFile->waitingnews();
    const auto next = std::ranges::min_element(
        stored, {}, [told](const auto& news) { return &news == told ? std::end(ORDER) : PlaceOf(DialogFor(news)); });
    return next == stored.end() ? nullptr : &*next;
}

// It comes out of the hall of the new rank: between them the menu would give it away.
static bool IsNewArena(const StoredNews* news) {
    return news && news->what() == StoredNews::NEW_ARENA && news->isfirsttime();
}

// Nor is a dialog on its way out, or the menu still being built. But a chest answers the touch that has opened it:
// while another dialog fades, and over the question in which it was bought.
bool DialogQueueManagerController::IsQuietFor(const StoredNews* news) {
    if (!IsMenuInSight() || !MenuController::Instance->AllTabMenuInit) return false;
    if (LoadingSystemService::Instance->IsMiniLoadingShown() || Popup::IsAnyInSight()) return false;
    const DialogController& dialogs = *DialogController::Instance;
    // Checked before the general rule, because a newly reached arena may follow the hall of the
    // new rank while that is still fading.
    if (IsNewArena(news)) return !dialogs.IsDialogActive();
    return news && news->what() == StoredNews::CHEST ? dialogs.IsAllAnswered() : !dialogs.IsActive;
}

static bool IsTurnOf(DIALOG_MENU_GUI id) {
    // The level waits until the top panel has finished counting up the experience.
    if (id == LEVEL_UP_DIALOG && MenuGUI().TopGUIPanel_GC->IsCountingXp()) return false;
    return !CanWait(id) || (MenuGUI().PageInSight()->AllowsNews() && !MenuLesson::Instance->IsLeading());
}

void DialogQueueManagerController::Add(DIALOG_MENU_GUI dialogID, std::function<void()> showMethod) {
    // The upper bound places it behind those of equal rank, so they keep the order in which they
    // were added. With a calendar and a rating waiting, a second calendar goes between the two.
    const auto place = std::ranges::upper_bound(waiting_, PlaceOf(dialogID), {},
                                                [](const News& news) { return PlaceOf(news.dialogID); });
    // Not shown at once: more may come in this frame.
    waiting_.insert(place, {dialogID, PlayerData::Instance->PlayerDataFile, std::move(showMethod)});
}

void DialogQueueManagerController::HoldNews(float seconds) {
    // A later call replaces the earlier time, even if its own ends sooner.
    heldUntil_ = World::Time() + seconds;
}

// True during a search, while the menu is occupied, or while news that cannot wait is stored or
// queued. WatchMenu keeps the quest notice hidden for as long.
bool DialogQueueManagerController::HoldsPayout() const {
    const Moment now = Now();
    const StoredNews* const stored = NextStored();
    return now == Moment::Search || (now == Moment::Menu && !IsFree()) || (stored && !CanWait(DialogFor(*stored))) ||
           std::ranges::any_of(waiting_, [](const News& news) { return !CanWait(news.dialogID); });
}

// Whoever presses something just now has not yet seen it.
static void LetItBeSeen() {
    constexpr float SECONDS = 0.7f;
    if (DialogQueueManagerController::IsFree()) return;  // there was nothing to show
    DialogQueueManagerController::Instance->HoldNews(SECONDS);
    DialogController& dialogs = *DialogController::Instance;
    if (!dialogs.IsDialogActive()) return;
    // With a dialog open, the deactive panel is switched on for the same time as the news is held,
    // then off again. The controller is looked up anew when the time is over.
    dialogs.SetDeactivePanelActive(true);
    dialogs.object().After(SECONDS, [] { DialogController::Instance->SetDeactivePanelActive(false); });
}

void DialogQueueManagerController::ShowNext() {
    // Two sources compete: news stored in the profile, and dialogs queued by Add.
    const StoredNews* stored = NextStored();
    // The queue goes first only if its front has a strictly earlier place. A waiting calendar (4)
    // beats a stored rating (6), but not a stored chest (3); on a tie the stored one is told.
    if (stored && !waiting_.empty() && PlaceOf(waiting_.front().dialogID) < PlaceOf(DialogFor(*stored))) stored = {};
    // One at a time: told_ stays set until ForgetWhatWasRead clears it. If the queue has won,
    // stored is null here, and the exceptions for chest and arena do not apply.
    if (told_ || !effects_.empty() || World::Time() < heldUntil_ || !IsQuietFor(stored)) return;
    if (stored) {
        // Returns without trying the queue, whose front has no earlier place and would otherwise
        // overtake this one.
        if (!IsTurnOf(DialogFor(*stored))) return;
        // A chest appears at once, unless another dialog is still active; everything else is
        // animated.
        Tell(*stored, stored->what() != StoredNews::CHEST || DialogController::Instance->IsDialogActive());
        return LetItBeSeen();
    }
    if (waiting_.empty() || !IsTurnOf(waiting_.front().dialogID)) return;
    // Taken out of the queue before it is shown, so that a show method which adds more news finds
    // a list without this one.
    const News news = std::move(waiting_.front());
    waiting_.erase(waiting_.begin());
    // Queued under another profile, it is dropped without being shown.
    if (news.profile != PlayerData::Instance->PlayerDataFile) return;
    news.show();
    LetItBeSeen();
}

// ---- how each is told ----

static void CelebrateLevel(int level) {
    DialogController::Instance->Show(LevelUp{level});
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    const int battles = player.totalwin() + player.totallose();
    // Without a battle there is no win rate, and the division below would be by zero. Three wins
    // and one loss give 75.
    if (battles < 1) return;
    AnalyticGoogleController::LogEventUserLevelUp(level);
    AnalyticGoogleController::LogEventUserWinRate(level, 100 * float(player.totalwin()) / float(battles));
}

// His notice forgets it, when he has answered.
static void ShowGift(const StoredNews& gift) {
    ServerMsgDialog::Instance->ShowDialog(ServerMsgDialog::MSG_TYPE::GIFT_USER, &gift);
    ServerNotices::Instance->DeleteReceivedGiftFromServer();
    MenuGUI().IsNeedSynData = true;
    MenuGUI().RefreshTopGUI();
}

// A damaged file may hold anything.
static bool CanBeShown(const userdata::RewardItem& item) {
    // Gems and coins need no card. Anything else must have an id with a rarity and a card from the
    // list of available characters.
    if (item.id() == userdata::RewardItem::GEM || item.id() == userdata::RewardItem::COIN) return true;
    const SOLDIER_CLASS card = ReadCard(item.soldierkind()).SoldierClass;
    return DesignHelper::RarityOfPieces(item.id()) &&
           std::ranges::count(ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS, card, &CharacterSoldierKind::SoldierClass) > 0;
}

static void ShowChest(const StoredNews& news, bool isAnim) {
    // Rewards that cannot be shown are left out of the dialog only; the stored news is not
    // changed.
    OpenedChest chest{.chestType = news.chesttypeid()};
    for (const StoredNews::Reward& reward : news.rewards())
        if (CanBeShown(reward.item())) chest.rewards.push_back({reward.item(), reward.before()});
    DialogController::Instance->ShowClaimRewardChestDialog(chest, isAnim);
}

void DialogQueueManagerController::Tell(const StoredNews& news, bool isAnim) {
    // Returns before told_ is set, so ForgetWhatWasRead has no part in a gift.
    if (news.what() == StoredNews::GIFT) return ShowGift(news);
    // Points at the stored entry itself, which NextStored recognises by its address.
    told_ = &news;
    toldIn_ = DialogController::Instance;
    switch (news.what()) {
        case StoredNews::NEW_ARENA:
            return toldIn_->Show(ShownArena{int(PlayerData::Instance->GetCurrentMap()),
                                            news.isfirsttime() ? ShownArena::Reached : ShownArena::Moved},
                                 isAnim);
        case StoredNews::LEVEL_UP: return CelebrateLevel(news.level());
        case StoredNews::CHEST: return ShowChest(news, isAnim);
        default:
            // If the menu has no such dialog, nothing appears, and ForgetWhatWasRead then drops
            // the news instead of waiting for it.
            if (toldIn_->GetDialogByID(DialogFor(news))) toldIn_->DisplayDiaLogByID(DialogFor(news), isAnim);
    }
}

void DialogQueueManagerController::ForgetWhatWasRead() {
    if (!told_) return;
    // No controller any more means no dialog to ask, and the news stays stored to be told again.
    const Ref<IDialogGUIPanel> dialog = toldIn_ ? toldIn_->GetDialogByID(DialogFor(*told_)) : nullptr;
    // A new rank followed by a newly reached arena is forgotten as soon as its dialog is no longer
    // active, without waiting for HasToldAll. That frees told_, so ShowNext can bring the arena
    // over the hall.
    const bool isFollowed =
        DialogFor(*told_) == RANK_UP && IsNewArena(NextStored(told_)) && dialog && !toldIn_->IsDialogActive();
    if (isFollowed) Tween::DropAll(*dialog->CanvasGroupComponent);  // the hall stays until it is covered
    if (dialog && !dialog->HasToldAll() && !isFollowed) return;
    if (toldIn_) PlayerData::Instance->ForgetNews(told_);
    told_ = nullptr;
}
