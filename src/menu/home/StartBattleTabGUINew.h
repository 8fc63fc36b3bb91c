// The menu's first page: the arena, the battle buttons, the chests, and the payout of the last battle. Template
// "HomePage". Its buttons stand in BattleButtons.cpp, the payout in BattlePayout.cpp.
#pragma once

#include <array>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "menu/rules/BattleEntry.h"
#include "menu/tabs/StartBattleContentGUI.h"
#include "menu/tabs/TabGUI.h"

class Button;
class ChestDayCounter;
class Image;
class Label;
class MapContentManager;
class StarChestPanel;
class TomeBookBonusController;
class WinningChestController;

class StartBattleTabGUINew : public TabGUI {
public:
    static inline Ref<StartBattleTabGUINew> Instance;

    Ref<MapContentManager> MapSlotManager_GC;
    Ref<WinningChestController> WinningChestGUIController;
    Ref<StarChestPanel> starChest;
    Ref<TomeBookBonusController> tomeBoard;
    Ref<Object> CenterContentTransform;  // the middle of the arena: rewards fly from there
    Ref<UiRect> SearchBtnPnl;            // the battle button, for the lessons' hand
    Ref<Image> TutAvatarProfileHighlightImg_;
    Ref<Label> PlayerNameTxt, AnnounceTxt;
    bool StartBattleCheckChest = true, StartBattleCheckDayChest = true;  // the two warnings before a battle are armed
    bool contentShowing = true;                                          // no side panel is open

    void Describe(Fields& f) override;
    void Created() override;
    void Destroyed() override;
    void Initialize() override;
    bool AllowsSwipe() const override;
    bool OnBackKey() override;
    void OnProfileCorrected() override;
    void OnTablesTaken() override;
    bool AllowsNews() const override { return contentShowing && !IsPayingOut(); }

    void OnBtnStarBattleOnlinePressed();
    void OnBtnStartBattleOnlinePressedWithoutCheckStamina();
    void OnBtnStartBattleOfflinePressed();
    void OnBtnTrainningBattlePressed();
    void OnBtnCancelSearchingTouch();
    void DisplaySelectMapPanel(bool isDisplay);
    void DisplayDeactivePlane(bool display);

    // Once a second, one kind of reward each time, until nothing is pending.
    void StartUpdateCoroutine();
    void StopUpdateCoroutine() { Coroutine_.Stop(); }
    bool UpdateStartBattleTab();  // false: nothing is left to do
    bool IsPayingOut() const;     // until all of it has landed
    void ProcessGainStar(int starNumber);
    void ShowWonChest(int slot);

    void RefreshRankInfo();
    void SetAnnouceText(std::string_view text);
    void RefreshMap();

    // None where the page has no such panel.
    Ref<StartBattleContentGUI> SidePanel(StartBattleContentID id) const { return sidePanels_[size_t(id)]; }
    void OpenSidePanel(StartBattleContentID id);
    void CloseSidePanel(StartBattleContentID id);
    void CloseContent() override;  // whichever is open, at once and without a sound
    void AutoDisplayBattleLog();   // as soon as it is ready. SHOW_BATTLE_LOG_IN_MENU stands until it is open
    void ShowContent(bool isAnim) { MoveContent(true, isAnim); }
    void HideContent(bool isAnim) { MoveContent(false, isAnim); }

    // On the button of the daily quests.
    void RefreshDailyQuestNotification();
    void ShowNotification(int num);
    void StopNotification();

protected:
    void OnPrepareOpen() override;
    void OnEndOpen() override;
    void OnOpen() override;
    void OnClose() override;

private:
    void DescribeBattleButtons(Fields& f);
    void BuildContents();
    Routine FinishInitializing();
    Routine OpenBattleLogWhenReady();
    void MoveContent(bool isShown, bool isAnim);
    void RefreshEventButton();
    void OnQuestsChanged();
    void ReportLogin();  // on this page, and when a day begins anywhere in the menu
    Routine PunchButton(Ref<Object> target);

    bool WarnOfChests();
    void OnBattleConfirmed();
    void FightAI(BattleEntry::Kind kind);
    void BeginSearch(BattleEntry::Kind kind);
    void OnSearchEnded();
    Routine StartSearchingBattle();
    Routine CancelSearchingBattle();

    Routine UpdateCoroutine();
    void Bring(float delay, std::function<void()> show);
    void PayTrophies();
    Routine CountTrophies(int before);
    void LetTrophiesFly(int number);
    void PayCoins();
    void PayStars();
    void InvokeGainCoin(int bonusCoin);
    void InvokeGainStar(int bonusStar);
    void InvokeGainChest();
    bool IsArenaInSight() const;  // rewards fly from there

    Ref<UiRect> MovingLeftPnl, MovingRightPnl, MovingTopPnl, MovingBottomPnl;
    float MovingLeftTarget = -300, MovingRightTarget = 300, MovingTopTarget = 1920, MovingBottomTarget = -300;
    Ref<Object> sidePanelHolder_, eventButton_;
    std::array<Ref<StartBattleContentGUI>, 3> sidePanels_;
    Ref<StartBattleContentGUI> openPanel_;
    Ref<ChestDayCounter> dayCounter_;
    Ref<Label> TrophyTxt;
    Ref<Object> trophyCup_;  // beside it
    Ref<Image> RankAvatarProfileImg;

    Ref<Object> DailyQuestBtnPnl;
    Ref<Group> NotificationCanvasGroup;
    Ref<Label> NotificationNumTxt;
    float punchScale = 0.07f, punchDuration = 1.4f, elascity = 0, delayInterval = 2.3f;
    int vibration = 4;
    RoutineHandle PunchDailyQuestCoroutine;

    Ref<Image> FightBtn, DeactiveScrollview;
    Ref<Group> DeactiveCanvasGroup;
    Ref<UiRect> CancelBtn, SearchingBattleTxt;
    Tween MapSlotManagerCanvasGroupTween_;
    RoutineHandle searchStart_;
    bool checkOutOfChest_ = false, checkFullChest_ = false;  // the warning has been shown

    ListenerKey questsChanged_ = 0, questsDrawn_ = 0, giftClaimed_ = 0;
    RoutineHandle Coroutine_, trophyCount_;
    bool IsRankUp_ = false, IsUpdateGainChest_ = false;
    double landed_ = 0;  // when the last reward on its way will have
};
