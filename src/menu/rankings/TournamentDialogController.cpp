// The player's standing: the three levels of the rank, the trophies that each spans, and the best players. Template
// "TournamentDialog"; the menu does not hold one.
#include "design/ResourceManager.h"
#include "dialogs/IDialogGUIPanel.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/FBUtils.h"
#include "foundation/VellUtil.h"
#include "menu/rankings/RankingContentItemController.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RealtimeDatabaseController.h"
#include "profile/Player.h"

namespace {

class TournamentDialogController : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override {
        IDialogGUIPanel::Describe(f);
        f("NameTxt", NameTxt, Needed);
        f("TrophyTxt", TrophyTxt, Needed);
        f("place", place_, Needed);
        f("CurrentRankImg", CurrentRankImg, Needed);
        f("levels", levels_, Needed);
        f("ContentPanel", ContentPanel, Needed);
        f("row", row_, Needed);
        f("emptyNote", emptyNote_, Needed);
        f("failedNote", failedNote_, Needed);
    }

    void Initialize() override { RefreshRankTierInfo(); }

    void AssignData(const std::any&) override {
        RefreshRankTierInfo();
        RealtimeDatabaseController& leaderboard = *FirebaseModuleManagerController::Instance->RealtimeDatabase_GC;
        leaderboard.GetLeaderBoardRank([dialog = Ref(this)](int rank) {
            if (dialog) dialog->OnGetRank(rank);
        });
        leaderboard.GetLeaderboard([dialog = Ref(this)](const TopList& list) {
            if (dialog) dialog->OnGetLeaderBoard(list);
        });
    }

private:
    using TopList = RealtimeDatabaseController::TopList;

    struct Level {
        Ref<Image> medal;
        Ref<Label> range;

        void Describe(Fields& f) {
            f("medal", medal, Needed);
            f("range", range, Needed);
        }
    };

    void RefreshRankTierInfo() {
        const userdata::SavedPlayerData& player = Player();
        NameTxt->SetText(player.playername());
        TrophyTxt->SetText(VellUtil::ConvertMoney(player.trophyexp()));
        CurrentRankImg->SetSprite(ResourceManager::GetLargeRankMedal(player.rankid(), player.ranklevel()));

        const userdata::Ser_PlayerDesignData& rank = player.design_data();
        const std::array<int64_t, 4> bounds = {rank.minranktrophyxp(), rank.minranktrophylevel_2(),
                                               rank.minranktrophylevel_3(), rank.maxranktrophyxp()};
        for (size_t i = 0; i < levels_.size(); ++i) {
            levels_[i].medal->SetSprite(ResourceManager::GetRankMedalFromAtlas(player.rankid(), int(i)));
            levels_[i].range->SetText(std::to_string(bounds.at(i)) + "-" + std::to_string(bounds.at(i + 1)));
        }
    }

    void OnGetRank(int rank) { place_->SetText(rank < 1 ? "N/A" : std::to_string(rank)); }

    void OnGetLeaderBoard(const TopList& list) {
        FBUtils::destroyChildren(ContentPanel->object());
        ContentPanel->SetAnchoredPosition({});
        emptyNote_->SetActive(list && list->empty());
        failedNote_->SetActive(!list);
        for (int i = 0; list && i < int(list->size()); ++i) {
            const LeaderboardDatabaseNode& entry = (*list)[size_t(i)];
            Instantiate(row_, &ContentPanel->object())
                ->Get<RankingContentItemController>()
                ->Initialized(i, entry, entry.UserID == Player().firebaseuserid());
        }
    }

    Ref<Label> NameTxt, TrophyTxt, place_;
    Ref<Image> CurrentRankImg;
    std::vector<Level> levels_;
    Ref<UiRect> ContentPanel;  // the rows of the best players
    const Template* row_ = nullptr;
    Ref<Object> emptyNote_, failedNote_;
};

REGISTER_COMPONENT(TournamentDialogController);

}  // namespace
