// The side panel with the player's rank, the best players and the track of ranks.
#pragma once

#include "menu/tabs/StartBattleContentGUI.h"
#include "online/RealtimeDatabaseController.h"

class Image;
class Label;
class RankingProgressController;
class ScrollView;

class RankingContentController : public StartBattleContentGUI {
public:
    void Describe(Fields& f) override;
    void Initialize() override;
    void Update(float dt) override;

protected:
    void OnPrepareOpen() override;

private:
    using TopList = RealtimeDatabaseController::TopList;
    enum class Request { None, Pending, Delivered };  // what is delivered to a closed panel waits for its opening

    void Refresh();
    void OnReachabilityChanged();
    void AskForLeaderboard();
    void OnGetRank(int rank);
    void OnGetLeaderBoard(const TopList& list);
    void ShowPlace();
    void AddLeaderBoardUI();
    void AddItemToList(const LeaderboardDatabaseNode& node, int index, bool isMine);
    void ShowLoading(bool isLoading);

    Ref<RankingProgressController> RankingProgressCtrl;
    Ref<Label> RankNameTxt, RankLvlTxt, TrophyTxt, LoadingDotTxt;
    Ref<Image> RankIconImg;
    Ref<Object> ItemsContentPnl, RequireLoginTxt, emptyNote_, failedNote_;
    Ref<ScrollView> ScrollRect_;
    Ref<Group> LeaderBoardPnl, LoadingTxtPnl;
    const Template* RankingContentItemPrefab = nullptr;
    float timeToAutoRequestAgain = 5, timeSinceRequest = 0;  // seconds; also after a request that has failed

    Request request_ = Request::None;
    int CurrentRank_ = -1;
    TopList List_Leaderboard_Item_;
    bool hasSubmitted_ = false;
};
