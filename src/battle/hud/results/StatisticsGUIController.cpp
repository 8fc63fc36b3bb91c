/*
 * Fills and moves a panel that shows both sides' results after a battle. AssignData splits one
 * statistics message into two calls of the same helper, with the scores swapped for the second.
 * Showing and hiding both end in Slide, which moves ParentPnl between y 0 and its own height. The
 * position of ParentPnl is the state they share, so each slide first drops the one before.
 */
#include "battle/hud/results/StatisticsGUIController.h"

#include "app/loading/LoadingController.h"
#include "battle/client/GameManagerController.h"
#include "battle/hud/ReplayBattleController.h"
#include "battle/hud/results/StatisticSlotController.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/StoredSettings.h"
#include "save/userdata.pb.h"

REGISTER_COMPONENT(StatisticsGUIController);

using Units = google::protobuf::RepeatedPtrField<userdata::UnitStatisticsInformation>;

static void SetStatisticsDataPnl(const StatisticsGUIInformation& side, const std::string& name, bool isWin, int scores,
                                 const Units& units) {
    side.PlayerNameTxt->SetText(name);
    side.WinTitleImg->SetActive(isWin);
    side.LoseTitleImg->SetActive(!isWin);
    // The comparisons give alpha 1 or 0: with a score of 1 the wall image shows and the castle
    // image does not, from 2 on both do.
    side.WallScoreImg->SetAlpha(scores >= 1);
    side.CastleScoreImg->SetAlpha(scores >= 2);
    int i = 0;
    for (Object* row : side.rows->Children()) {
        // Rows and units pair up by index, so an entry of class 0 leaves its row hidden and does
        // not move later ones up. The size test comes first because units[i] must not be read past
        // the end.
        row->SetActive(i < units.size() && units[i].kind().soldierclass() != 0);
        if (row->IsActiveSelf()) row->Get<StatisticSlotController>()->Show(units[i]);
        ++i;
    }
}

void StatisticsGUIInformation::Describe(Fields& f) {
    f("name", PlayerNameTxt, Needed);
    f("win", WinTitleImg, Needed);
    f("lose", LoseTitleImg, Needed);
    f("wall", WallScoreImg, Needed);
    f("castle", CastleScoreImg, Needed);
    f("rows", rows, Needed);
}

void StatisticsGUIController::Describe(Fields& f) {
    f("ParentPnl", ParentPnl, Needed);
    f("PlayerStatistics", PlayerStatistics, Needed);
    f("EnemyStatistics", EnemyStatistics, Needed);
    f("CloseBtn", CloseBtn, Needed);
    f("ReplayClosePnl", ReplayClosePnl, Needed);
    f("ButtonReleaseEffectPrefab", ButtonReleaseEffectPrefab, Needed);
    f.Operation("OnCloseBtnTouched", [this] { OnCloseBtnTouched(); });
    f.Operation("OnReplayCloseTouch", [] {
        if (ReplayBattleController::Instance) ReplayBattleController::Instance->ExitScene();
    });
    f.Operation("ReplayBtnTouch", [] { LoadingController::Instance->LoadingScene(SCENE_NAME::REPLAY); });
}

void StatisticsGUIController::Created() {
    VellGameObject::Created();
    ReplayClosePnl->SetActive(GameManagerController::IsIntoReplayMode());
    CloseBtn->SetActive(!GameManagerController::IsIntoReplayMode());
}

void StatisticsGUIController::AssignData(const userdata::StatisticsInformation& data) {
    const int own = data.playerscore(), other = data.enemyscore();
    SetStatisticsDataPnl(PlayerStatistics, data.playername(), own > other, own, data.playerunitstatistics());
    SetStatisticsDataPnl(EnemyStatistics, data.enemyname(), other > own, other, data.enemyunitstatistics());
}

void StatisticsGUIController::DisplayGUI(bool isAnim, const Callback& callback) {
    ParentPnl->object().SetActive(true);
    Slide(0, isAnim, Ease::OutBack, callback);
}

void StatisticsGUIController::DisplayGUI(bool isShowCloseBtn, bool isAnim, const Callback& callback) {
    // False hides the button; true leaves it as Created set it, so in a replay it stays hidden.
    if (!isShowCloseBtn) CloseBtn->SetActive(false);
    DisplayGUI(isAnim, callback);
}

void StatisticsGUIController::HideGUI(bool isAnim, const Callback& callback) {
    // The panel must stay active while it moves, so it is turned off in the slide's end callback,
    // just before the caller's callback runs.
    Slide(ParentPnl->Size().y, isAnim, Ease::InBack, [this, callback] {
        ParentPnl->object().SetActive(false);
        if (callback) callback();
    });
}

void StatisticsGUIController::Slide(float toY, bool isAnim, Ease ease, const Callback& callback) {
    Tween::DropAll(ParentPnl->transform());
    const Tween slide = Tween::LocalMoveY(&ParentPnl->object(), toY, 0.25f).Ease(ease).Then([callback] {
        if (callback) callback();
    });
    if (!isAnim) slide.Complete();
}

void StatisticsGUIController::OnCloseBtnTouched() {
    HideGUI(true, {});
    ReleaseBtnEffect(*CloseBtn);
}

void StatisticsGUIController::ReleaseBtnEffect(Object& button) {
    const Ref<Effect> effect = Instantiate(ButtonReleaseEffectPrefab, &button)->Get<Effect>();
    effect->Play();
    // An effect of length 0.5 is destroyed after 0.7, so it can play out.
    effect->object().Destroy(effect->Length() + 0.2f);
}
