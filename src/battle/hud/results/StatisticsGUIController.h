// A battle's statistics on a panel that slides in from above. Template "StatisticsPanel".
#pragma once

#include <functional>

#include "engine/core/Tween.h"
#include "foundation/VellGameObject.h"

namespace userdata {
class StatisticsInformation;
}
class Image;
class Label;
class StatisticSlotController;

// One side of the panel. The controller holds two, so a side's layout is described once.
struct StatisticsGUIInformation {
    Ref<Label> PlayerNameTxt;
    Ref<Object> WinTitleImg, LoseTitleImg;
    Ref<Image> WallScoreImg, CastleScoreImg;
    // Its children are the unit slots; their order decides which unit each one shows.
    Ref<Object> rows;

    void Describe(Fields& f);
};

class StatisticsGUIController : public VellGameObject {
public:
    using Callback = std::function<void()>;

    void Describe(Fields& f) override;
    void Created() override;

    void AssignData(const userdata::StatisticsInformation& data);
    void DisplayGUI(bool isAnim, const Callback& callback);
    void DisplayGUI(bool isShowCloseBtn, bool isAnim, const Callback& callback);
    void HideGUI(bool isAnim, const Callback& callback);

private:
    // toY is 0 for the shown place and the panel's height for the hidden one; without isAnim the
    // tween is completed at once.
    void Slide(float toY, bool isAnim, Ease ease, const Callback& callback);
    void OnCloseBtnTouched();
    void ReleaseBtnEffect(Object& button);

    Ref<UiRect> ParentPnl;
    StatisticsGUIInformation PlayerStatistics, EnemyStatistics;
    // Created turns on one and hides the other, by the replay mode.
    Ref<Object> CloseBtn, ReplayClosePnl;
    const Template* ButtonReleaseEffectPrefab = nullptr;
};
