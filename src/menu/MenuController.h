// The root of the scene "Menu": starts it, and leads out of it into lessons and replays.
#pragma once

#include <vector>

#include "engine/core/Device.h"
#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"
#include "engine/ui/Rehearsal.h"

class BreakWallChestCountdownManager;
class DailyCountdownManager;
class Group;
class MenuGUIController;
class MenuPromotionManager;
class PlayerData;
class ShopOffers;
class StaminaBattleController;
enum class MINI_MAP : int;
enum class TAB_GUI : int;

class MenuController : public Component {
public:
    static inline Ref<MenuController> Instance;    // none outside the menu
    static constexpr int STAY_MENU_DURATION = 15;  // minutes in the background, after which the game starts anew

    Ref<PlayerData> PlayerData_GC;
    Ref<MenuGUIController> MenuGUI;
    Ref<DailyCountdownManager> DailyCountdownManager_GO;
    Ref<BreakWallChestCountdownManager> BreakWallChestCountdownManager_GO;
    Ref<StaminaBattleController> StaminaBattle_GC;
    Ref<ShopOffers> Offers;
    Ref<MenuPromotionManager> menuPromotionManager;
    bool AllTabMenuInit = false;

    void Describe(Fields& f) override;
    void Created() override { Instance = this; }
    void Start() override;
    void Update(float dt) override;
    void Paused(bool paused) override;
    void Destroyed() override;

    void Restart();
    void SwitchOffInActiveMenuTab(TAB_GUI tabID);  // all but this one
    void CheckTabGUIInit();
    void SetMainListCanvasActive(bool active);  // pages, tab bar and top panel
    void SetMainListTouchable(bool isTouchable);

    void GotoTutorialGameScene();
    void PlayPreviousVideo(int replayIndex);

    void ProcessGainXP();  // asks, once in a scene, whether the server answers and knows the player
    void OnVertifyFirebaseProcessingComplete();
    void DoneShowLevelUpProcess();
    void CallCheckShowRate();
    void UpdateRotationUnitsFromServer();  // the cards that everybody may play for some days

private:
    void DrawUnseen() { Rehearse(object()); }
    void VerifyFirebaseCallback(bool isSuccess);
    void OnArenaChanged(MINI_MAP) { OfferLandPack(); }
    void OfferLandPack();
    Routine SwitchOffOthers(TAB_GUI tabID);

    std::vector<Ref<Group>> MainCanvasList;
    RoutineHandle switchOff_;
    ListenerKey menuCovered_ = 0, languageChosen_ = 0, arenaChanged_ = 0, cardMarked_ = 0, tablesTaken_ = 0;
    bool IsOnBackground_ = false, hasVerified_ = false;
    double Current_Seconds_Enter_Background_ = Device::Get().SecondsSinceBoot();
};
