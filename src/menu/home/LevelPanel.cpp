// The player's level and the way to the next, on the start-battle page. It follows the profile by itself.
#include <tuple>

#include "app/widgets/ProgressBar.h"
#include "engine/ui/Label.h"
#include "foundation/GameSetting.h"
#include "foundation/OutOf.h"
#include "profile/Player.h"

// Compares the profile with the last values shown in every frame and touches the label and bar
// only when level, experience or the next threshold has changed, so no caller has to announce a
// change.
class LevelPanel : public Component {
public:
    void Describe(Fields& f) override {
        f("LevelTxt", LevelTxt, Needed);
        f("bar", bar_, Needed);
    }
    void Update(float) override { RefreshLevelInfo(); }

private:
    void RefreshLevelInfo() {
        const userdata::SavedPlayerData& player = Player();
        const Progress now{player.level(), player.levelxp(), player.design_data().nextlevelexppoint()};
        if (std::exchange(shown_, now) == now) return;
        const auto [level, xp, next] = now;
        LevelTxt->SetText(std::to_string(level));
        if (level >= GAME_SETTING::MAX_PLAYER_LEVEL) return bar_->ShowPart(1, "MAX");
        // A threshold of zero gives an empty bar instead of a division by zero. The text stops at
        // the threshold: 130 of 100 is written with 100 as its first figure.
        bar_->ShowPart(next > 0 ? float(xp) / float(next) : 0, OutOf(std::min(xp, next), next));
    }

    using Progress = std::tuple<int, int64_t, int64_t>;
    Ref<Label> LevelTxt;
    Ref<ProgressBar> bar_;
    Progress shown_;
};
REGISTER_COMPONENT(LevelPanel);
