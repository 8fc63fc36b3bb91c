// The root of the battle's interface, and the one way in for the battle scene: what belongs to one player is at his
// Side.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "battle/hud/GUISlotManager.h"
#include "battle/hud/GUIStamina.h"
#include "engine/core/Object.h"
#include "foundation/Enums.h"

class Group;
class GUIEndBattle;
class GUIStarController;
class GUIStartBattleManager;
class GUIUpgrade;
class GUIUpgradeNew;
class LevelUpGUI;
class SkeletonRenderer;
class StickerGUIController;
class TutorialHand;
class UpgradeObject;
struct Sticker;

enum class StateGUIBattle { NONE, TUTORIAL, BATTLE, PAUSE, RESULT, REPLAY };

class GUIController : public Component {
public:
    static inline Ref<GUIController> Instance;

    bool TutorialCanTouchCard = false;

    // In a replay it only shows what happens: it takes no touch, and asks the battle for nothing.
    bool IsWatchOnly() const { return isWatchOnly_; }
    void showPopUpDialog(const std::string& text, std::function<void()> btnOkPress);

    void SetState(StateGUIBattle to);
    StateGUIBattle GetStateGUI() const { return state_; }

    struct UpgradeState {
        int level = 1;
        bool isReadyUpgrade = false;
        bool hasAllPoints = false;
        float cooldownTime = 0;  // seconds left
        int pointNextUpgrade = 0;
        std::string CooldownText() const;  // "01:15"
    };
    struct Side {
        Ref<Label> name;
        Ref<SkeletonRenderer> flag;
        Ref<Image> medal;
        Ref<GUISlotManager> hand;
        Ref<GUIStamina> stamina;
        Ref<LevelUpGUI> levelUp;
        Ref<GUIUpgradeNew> upgrade;    // of the player at this device,
        Ref<GUIUpgrade> plainUpgrade;  // whose screen has one of the two

        // His kingdom has joined.
        void InitializeGUIStamina(std::string_view clientID) { stamina->Initialize(clientID); }
        void InitializeSlots(std::string_view clientID) { hand->Initialize(clientID, GetGUIStaminaType2()); }
        void InitializeUpgradeGUI(std::string_view clientID);
        void createSlots(const GUISlotInfo& card) { hand->AddNewSlot(card); }
        void setRandomSlots() { hand->RandomCardToSlots(); }  // deals the opening hand
        // Every frame.
        void UpdateSlots(float updateTime, float currentStamina) { hand->UpdateGUISlot(updateTime, currentStamina); }
        void UpdateGUIStamina(float currentStamina, float maxStamina, float updateTime) {
            stamina->UpdateGUIStamina(currentStamina, maxStamina, updateTime);
        }
        void UpdateUpgradeGUI(const UpgradeState& state);
        // Deploys.
        void setDeploySuccess(bool isSuccess) { hand->SetOnDeploySuccess(isSuccess); }
        void SetDeploySuccessfulBOT(SOLDIER_CLASS soldierClass) { hand->SetOnDeploySuccessBOT(soldierClass); }
        Ref<GUIStaminaType2> GetGUIStaminaType2() const { return dynamic_cast<GUIStaminaType2*>(stamina.get()); }
        void DisplayConsumedAreaGUIStamina(int consumedEnergy);
        void HideConsumedAreaGUIStamina();
        void ResetSlots() { hand->ResetSlots(); }
        // Levels of the kingdom.
        void UpgradeSlots(int level) { hand->Upgrade(level); }
        void UpgradeRewardTitan(const ClientKingdom& kingdom, int level) { hand->AddTitanCardSlot(kingdom, level); }
        void ShowLevelUpEffect();
        void SetRunningUpgradeGUI(bool isRunning);
        void ShowKingdomRisen(int level);

        void Describe(Fields& f);
        void ShowRank(int trophy);
    };
    Side player, enemy;
    Side& SideOf(const ClientKingdom& kingdom);

    void SetPlayerNameTxt(const std::string& name);
    void SetEnemyNameTxt(const std::string& name);
    void SetPlayerLevelTxt(int level);
    void SetEnemyLevelTxt(int level);
    void SetPlayerRankImg(int trophy);
    void SetEnemyRankImg(int trophy);

    // The start.
    void DrawUnseen();  // all that it will show, also in the end: no frame of the battle has to load it
    void InitializeStartBattleAnim();
    void InitializeGUIStars();
    void SetStartBattleHomeName(const std::string& name);
    void SetStartBattleHomeSlogan(const std::string& slogan);
    void SetStartBattleVisitorName(const std::string& name);
    void SetStartBattleVisitorSlogan(const std::string& slogan);
    void PlayStartBattleAnim(std::function<void()> whenOver);
    void PlayStartBattleForTutorialAnim(std::function<void()> whenOver);
    void ToggleNextCardPnl();
    void StopWaitingDots();

    void UpdateBattleTime(const std::string& time);

    // Levels of the kingdom, stars.
    void SetUpgradeManagerOjbect(UpgradeObject* upgradeObject);
    void SetPlayUpgradePointItemEffect(int numPoint, Vec2 beginPos);  // in canvas units
    static void ShowLevelOn(SkeletonRenderer& flag, int level);
    void OnUpgradeBtnPress();
    void PlayGettingStarEffect(bool isHome, bool isMainPillar, Vec2 beginPos);

    // Lessons.
    void DisplayTutHandAnimation(bool isDisplay);  // drags the wanted card to the lesson's mark
    void ShowUpgradeTutHandAnim(bool isDisplay);   // taps on the kingdom's bar
    void DisplayHighlightCardTutorial(bool isDisplay);

    // Stickers: the button, one that the player has chosen, one from the other side.
    void OnStickerChatTouch();
    void HideStickers();
    void ShowPlayerSticker(const Sticker& sticker);
    void ShowEnemySticker(const Sticker& sticker);

    // The end: who won, and a new battle.
    GUIEndBattle& EndScreen() const;
    void PlayEndBattleAnim();  // the battle's controls give way to it
    void PauseBtnClick();
    void ResumeBtnClick();
    void ExitGameBtnClick();

    void Describe(Fields& f) override;
    void Created() override;
    void Start() override;
    void Update(float dt) override;
    void Destroyed() override;

private:
    void WatchOnly();
    void ScaleGUIForIpadResolution();
    void UpdateWaitingCover(float dt);
    void HideWaitingCover(float delay = 0);
    void OnBackKey();
    void ShowPausePanel(bool isShow);
    void OnTutorialCanTouchCards(bool canTouch) { TutorialCanTouchCard = canTouch; }

    Ref<Group> gameplay_, pausePanel_;
    Ref<GUIStartBattleManager> startBattle_;
    Ref<GUIStarController> stars_;
    Ref<GUIEndBattle> endBattle_;
    Ref<StickerGUIController> StickerGUI_GC;
    Ref<Object> stickerButton_;
    Ref<TutorialHand> tutHand_;
    Ref<Label> battleTime_, dots_, waitingWords_;
    Ref<Object> nextCardPanel_, waitingCover_, pauseButton_, coverWayBack_;
    std::vector<Ref<UiRect>> narrowScreenParts_;  // smaller on a 4:3 screen
    std::vector<Ref<UiRect>> startPlates_;        // nearer to the middle there
    Tween dotsTyping_;

    StateGUIBattle state_ = StateGUIBattle::NONE;
    bool isPause_ = false, isWatchOnly_ = false;
    float secondsToWait_ = 20;     // for the other player
    float coverShownSeconds_ = 0;  // below 0: nobody waits any more
};
