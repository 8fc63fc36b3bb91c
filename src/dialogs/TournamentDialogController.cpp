// The player's standing: the three levels of the rank, and the trophies that each spans. It has no id in the dialog
// layer and stands wherever its template is placed.
#include "dialogs/IDialogGUIPanel.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/ResourceManager.h"
#include "profile/PlayerData.h"

// Fills its labels and medals from the current profile in one go; nothing here follows later
// changes, so RefreshRankTierInfo must be called again after them.
class TournamentDialogController : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override {
        f("NameTxt", NameTxt, Needed);
        f("TrophyTxt", TrophyTxt, Needed);
        f("CurrentRankImg", CurrentRankImg, Needed);
        f("levels", levels_, Needed);
    }
    void Start() override { Initialize(); }
    void Initialize() override { RefreshRankTierInfo(); }

    void RefreshRankTierInfo() {
        // Without player data the template is left as it is.
        if (!PlayerData::Instance) return;
        const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
        NameTxt->SetText(DisplayOrder(player.playername()));
        TrophyTxt->SetText(std::to_string(player.trophyexp()));
        CurrentRankImg->SetSprite(ResourceManager::GetRankMedalFromAtlas(player.rankid(), player.ranklevel()));

        const userdata::Ser_PlayerDesignData& rank = player.design_data();
        // Four bounds enclose three levels, each beginning where the one before ends. Bounds of
        // 100, 200, 300 and 400 would read "100-200", "200-300" and "300-400".
        const std::array<int64_t, 4> bounds = {rank.minranktrophyxp(), rank.minranktrophylevel_2(),
                                               rank.minranktrophylevel_3(), rank.maxranktrophyxp()};
        // The template decides how many levels there are, and it may hold three at most: a fourth
        // would ask for bounds.at(4), which throws.
        for (size_t i = 0; i < levels_.size(); ++i) {
            // The player's own rank at each level, counted from 0, whatever level he has reached.
            levels_[i].medal->SetSprite(ResourceManager::GetRankMedalFromAtlas(player.rankid(), int(i)));
            levels_[i].range->SetText(std::to_string(bounds.at(i)) + "-" + std::to_string(bounds.at(i + 1)));
        }
    }

private:
    struct Level {
        Ref<Image> medal;
        Ref<Label> range;

        void Describe(Fields& f) {
            f("medal", medal, Needed);
            f("range", range, Needed);
        }
    };

    Ref<Label> NameTxt, TrophyTxt;
    Ref<Image> CurrentRankImg;
    std::vector<Level> levels_;
};
REGISTER_COMPONENT(TournamentDialogController);
