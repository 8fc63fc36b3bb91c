/*
 * Shows the player's rank and the leaderboard, asking for the latter again until an answer
 * arrives. A request has two steps, the player's place and then the top list; the result is stored
 * and marked Delivered, and the next Update builds the rows from it. Answers count only while
 * request_ is Pending. The database controller's NeedUpdateLeaderBoard decides whether an opening
 * asks anew or just shows the place already known.
 */
#include "menu/rankings/RankingContentController.h"

#include "design/ResourceManager.h"
#include "engine/core/Text.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "foundation/FBUtils.h"
#include "foundation/LocalizeService.h"
#include "foundation/VellUtil.h"
#include "menu/rankings/RankingContentItemController.h"
#include "menu/rankings/RankingProgressController.h"
#include "menu/rules/Identity.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/link/Link.h"
#include "profile/Player.h"

REGISTER_COMPONENT(RankingContentController);

static Ref<RealtimeDatabaseController> Leaderboard() {
    const Ref<FirebaseModuleManagerController> backend = FirebaseModuleManagerController::Instance;
    return backend ? backend->RealtimeDatabase_GC : nullptr;
}

void RankingContentController::Describe(Fields& f) {
    StartBattleContentGUI::Describe(f);
    f("RankingProgressCtrl", RankingProgressCtrl, Needed);
    f("RankNameTxt", RankNameTxt, Needed);
    f("RankLvlTxt", RankLvlTxt, Needed);
    f("TrophyTxt", TrophyTxt, Needed);
    f("RankIconImg", RankIconImg, Needed);
    f("RequireLoginTxt", RequireLoginTxt, Needed);
    f("ScrollRect", ScrollRect_, Needed);
    f("ItemsContentPnl", ItemsContentPnl, Needed);
    f("RankingContentItemPrefab", RankingContentItemPrefab, Needed);
    f("LeaderBoardPnl", LeaderBoardPnl, Needed);
    f("LoadingTxtPnl", LoadingTxtPnl, Needed);
    f("LoadingDotTxt", LoadingDotTxt, Needed);
    f("emptyNote", emptyNote_, Needed);
    f("failedNote", failedNote_, Needed);
    f("timeToAutoRequestAgain", timeToAutoRequestAgain);
}

void RankingContentController::Initialize() {
    StartBattleContentGUI::Initialize();
    RankingProgressCtrl->InitRankProgressItems();
    // Makes the first opening ask, whatever the flag held before.
    if (Leaderboard()) Leaderboard()->NeedUpdateLeaderBoard = true;
    if (online::Link::Current)
        online::Link::Current->ReachabilityChanged.Add(this, &RankingContentController::OnReachabilityChanged);
    IsInit = true;
}

void RankingContentController::OnPrepareOpen() {
    Refresh();
    RankingProgressCtrl->ScrollToPlayer();
    const bool isDue = !Leaderboard() || Leaderboard()->NeedUpdateLeaderBoard;
    if (!isDue) return ShowPlace();
    // A request under way, or an answer still waiting, is finished by Update, so no second one is
    // sent.
    if (request_ != Request::None) return;
    ShowLoading(true);
    AskForLeaderboard();
}

void RankingContentController::Refresh() {
    RankLvlTxt->SetText("N/A");
    RankNameTxt->SetText(Text::Upper(Identity::RankText()));
    TrophyTxt->SetText(VellUtil::ConvertMoney(Player().trophyexp()));
    RankIconImg->SetSprite(ResourceManager::GetLargeRankMedal(Player().rankid(), Player().ranklevel()));
    RequireLoginTxt->SetActive(Player().firebaseuserid().empty());
    RankingProgressCtrl->Refresh();
}

// Refresh has reset the label to "N/A"; this puts the place back if it is at least 1 and the
// player has an id.
void RankingContentController::ShowPlace() {
    const bool isKnown = CurrentRank_ >= 1 && !Player().firebaseuserid().empty();
    RankLvlTxt->SetText(isKnown ? std::to_string(CurrentRank_) : "N/A");
}

void RankingContentController::Update(float dt) {
    if (request_ == Request::Delivered) {
        request_ = Request::None;
        AddLeaderBoardUI();
        ShowPlace();
        return;
    }
    const bool isMissing = request_ == Request::Pending || !List_Leaderboard_Item_;
    // The clock runs only while something is missing, because && skips the addition otherwise. A
    // pending request that stays unanswered is repeated too, by default after 5 seconds.
    if (isMissing && (timeSinceRequest += dt) >= timeToAutoRequestAgain) AskForLeaderboard();
}

void RankingContentController::OnReachabilityChanged() {
    // Fills up the wait, so the next Update asks at once if a list is missing or pending;
    // otherwise nothing is sent.
    timeSinceRequest = timeToAutoRequestAgain;
}

// ---- the leaderboard ----

void RankingContentController::AskForLeaderboard() {
    request_ = Request::Pending;
    timeSinceRequest = 0;
    // Without a backend the failure is delivered at once, so the loading display ends along the
    // usual path and the next try comes after the normal wait.
    if (!Leaderboard()) return OnGetLeaderBoard(std::nullopt);
    Leaderboard()->GetLeaderBoardRank([panel = Ref(this)](int rank) {
        if (panel) panel->OnGetRank(rank);
    });
}

// Late answers are no news: the list may be read already.
void RankingContentController::OnGetRank(int rank) {
    if (request_ != Request::Pending) return;
    CurrentRank_ = rank;
    // The list is asked for after the rank is stored, so CurrentRank_ is ready when the player's
    // own row is built.
    Leaderboard()->GetLeaderboard([panel = Ref(this)](const TopList& list) {
        if (panel) panel->OnGetLeaderBoard(list);
    });
}

// Without entries the next opening asks again.
void RankingContentController::OnGetLeaderBoard(const TopList& list) {
    if (request_ != Request::Pending) return;
    // A failed answer has no value and makes Update try again. An empty list does have one, so
    // Update rests.
    if (list && !list->empty()) Leaderboard()->NeedUpdateLeaderBoard = false;
    List_Leaderboard_Item_ = list;
    request_ = Request::Delivered;
}

void RankingContentController::AddLeaderBoardUI() {
    if (List_Leaderboard_Item_) {
        FBUtils::destroyChildren(*ItemsContentPnl);
        const std::string& ownId = Player().firebaseuserid();
        bool isListed = false;
        int index = 0;
        for (const LeaderboardDatabaseNode& entry : *List_Leaderboard_Item_) {
            const bool isMine = !ownId.empty() && entry.UserID == ownId;
            isListed |= isMine;
            AddItemToList(entry, index++, isMine);
        }
        if (!isListed && !ownId.empty()) {
            // A player outside the top list gets an extra row at the end. Its index counts from 0
            // like the others: place 250 becomes 249.
            AddItemToList({ownId, Player().playername(), Player().trophyexp(), Player().listpurchasesuccess_size()},
                          CurrentRank_ - 1, true);
            // The exchange runs only when the rank is negative, so the panel's single submission
            // is not used up while a rank is known.
            if (CurrentRank_ < 0 && !std::exchange(hasSubmitted_, true))
                Leaderboard()->SubmitScoreToLeaderBoard(Player().trophyexp());
        }
        ScrollRect_->SetVertical(1);
    }
    // When a fetch fails, the rows of the last one are better than none.
    const bool hasRows = ItemsContentPnl->ChildCount() > 0;
    // An empty list and a failed fetch get different notes, and any row hides both. A player with
    // an id has a row of their own even when the list is empty.
    emptyNote_->SetActive(!hasRows && List_Leaderboard_Item_.has_value());
    failedNote_->SetActive(!hasRows && !List_Leaderboard_Item_);
    Layout::Rebuild(*ItemsContentPnl);
    ShowLoading(false);
}

void RankingContentController::AddItemToList(const LeaderboardDatabaseNode& node, int index, bool isMine) {
    const Ref<Object> row = Instantiate(RankingContentItemPrefab, ItemsContentPnl);
    row->Get<RankingContentItemController>()->Initialized(index, node, isMine);
}

void RankingContentController::ShowLoading(bool isLoading) {
    Tween::DropAll(*LeaderBoardPnl);
    Tween::DropAll(*LoadingTxtPnl);
    // The dots loop without end, so dropping their tween is what stops them. The fades are dropped
    // for another reason: an old one would work against the new one on the same group.
    Tween::DropAll(*LoadingDotTxt);
    LoadingDotTxt->SetText("");
    ScrollRect_->vertical = !isLoading;
    if (!isLoading) {
        LoadingTxtPnl->FadeTo(0, 0.4f).Ease(Ease::OutQuart);
        // The list starts to appear after 0.3 seconds, when the loading text's fade of 0.4 is
        // nearly over.
        LeaderBoardPnl->FadeTo(1, 1).Delay(0.3f).Ease(Ease::OutQuart);
        return;
    }
    LeaderBoardPnl->alpha = 0;
    LoadingTxtPnl->FadeTo(1, 0.1f).Ease(Ease::OutQuart);
    if (LocalizeService::Instance->GetCurrentGameLanguage() != "fa") LoadingDotTxt->TypeTo("...", 1).Loops(-1);
}
