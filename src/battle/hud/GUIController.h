// The root of the battle's interface, and the one way in for the battle scene: who names a player by client id reaches
// that player's hand, stamina bar, flag and stars here. What has no piece for that player does nothing.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "battle/hud/GUISlot.h"
#include "engine/core/Object.h"
#include "foundation/Enums.h"

class Group;
class GUIEndBattle;
class GUISlotManager;
class GUIStamina;
class GUIStaminaType2;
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

    // A kingdom has joined: index 0 is this player's side, 1 the other.
    void InitializeGUIStamina(std::string_view clientID, int index);
    void InitializeSlots(std::string_view clientID, int index);
    void InitializeUpgradeGUI(std::string_view clientID);
    void createSlots(std::string_view clientID, const GUISlotInfo& card);
    void setRandomSlots(std::string_view clientID);  // deals the opening hand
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

    // Every frame.
    void UpdateSlots(float updateTime, std::string_view clientID, float currentStamina);
    void UpdateGUIStamina(std::string_view clientID, float currentStamina, float maxStamina, float updateTime);
    struct UpgradeState {
        int level = 1;
        bool isReadyUpgrade = false;
        bool hasAllPoints = false;
        float cooldownTime = 0;  // seconds left
        int pointNextUpgrade = 0;
        std::string CooldownText() const;  // "01:15"
    };
    void UpdateUpgradeGUI(std::string_view clientID, const UpgradeState& state);
    void UpdateBattleTime(const std::string& time);

    // Deploys.
    void setDeploySuccess(std::string_view clientID, bool isSuccess);
    void SetDeploySuccessfulBOT(std::string_view clientID, SOLDIER_CLASS soldierClass);
    std::vector<SOLDIER_SKIN_TYPE> GetAllSkinFromSlot(std::string_view clientID) const;
    void DisplayConsumedAreaGUIStamina(std::string_view clientID, int consumedEnergy);
    void HideConsumedAreaGUIStamina(std::string_view clientID);
    Ref<GUIStaminaType2> GetGUIStaminaType2(std::string_view clientID) const;
    Ref<GUISlotManager> GetHand(std::string_view clientID) const;
    void ResetSlots(std::string_view clientID);

    // Levels of the kingdom, stars.
    void SetUpgradeManagerOjbect(UpgradeObject* upgradeObject);
    void SetPlayUpgradePointItemEffect(int numPoint, Vec2 beginPos);  // in canvas units
    void UpgradeSlots(std::string_view clientID, int level);
    void UpgradeRewardTitan(std::string_view clientID, int level);
    static void ShowLevelOn(SkeletonRenderer& flag, int level);
    void ShowLevelUpEffect(std::string_view clientID, int level);
    void SetRunningUpgradeGUI(std::string_view clientID, bool isRunning);
    void ShowKingdomRisen(std::string_view clientID, int level);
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
    // What belongs to one player.
    struct Side {
        std::string clientID;  // once his kingdom has joined
        Ref<Label> name;
        Ref<SkeletonRenderer> flag;
        Ref<Image> medal;
        Ref<GUISlotManager> hand;
        Ref<GUIStamina> stamina;
        Ref<LevelUpGUI> levelUp;
        void Describe(Fields& f);
        void ShowRank(int trophy);
    };
    Side& SideAt(int index) { return index == 0 ? player_ : enemy_; }
    const Side* SideOf(std::string_view clientID) const;  // null: nobody of this id has joined
    void WatchOnly();
    void ScaleGUIForIpadResolution();
    void UpdateWaitingCover(float dt);
    void HideWaitingCover(float delay = 0);
    void OnBackKey();
    void ShowPausePanel(bool isShow);
    void OnTutorialCanTouchCards(bool canTouch) { TutorialCanTouchCard = canTouch; }

    Side player_, enemy_;
    Ref<Group> gameplay_, pausePanel_;
    Ref<GUIStartBattleManager> startBattle_;
    Ref<GUIStarController> stars_;
    Ref<GUIEndBattle> endBattle_;
    Ref<GUIUpgradeNew> upgrade_;
    Ref<GUIUpgrade> plainUpgrade_;  // a screen has one of the two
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
