// The root of the battle's interface, and the one way in for the battle scene: who names a player by client id reaches
// that player's hand, stamina bar, flag and stars here. What has no piece for that player does nothing.
#pragma once

#include <array>
#include <functional>
#include <string>

#include "battle/sim/StaminaObject.h"
#include "engine/core/Object.h"
#include "foundation/Enums.h"

class GUIController : public Component {
public:
    static inline Ref<GUIController> Instance;
    using Talents = std::array<int, 3>;

    bool TutorialCanTouchCard = false;

    // A kingdom has joined: index 0 is this player's side, 1 the other.
    void InitializeGUIStamina(std::string_view clientID, int index);
    void InitializeSlots(std::string_view clientID, int index);
    void InitializeUpgradeGUI(std::string_view clientID);
    struct SlotCard {
        SOLDIER_RACE race{};
        SOLDIER_CLASS soldierClass{};
        int cardUpgradeLevel = 1;
        SOLDIER_SKIN_TYPE skin{};
        Talents talents{};
        int level = 1, cost = 0;
        bool isEnemy = false;
    };
    void createSlots(std::string_view clientID, const SlotCard& card);
    void setRandomSlots(std::string_view clientID);  // deals the opening hand
    void SetPlayerNameTxt(const std::string& name);
    void SetEnemyNameTxt(const std::string& name);
    void SetPlayerLevelTxt(int level);
    void SetEnemyLevelTxt(int level);
    void SetPlayerRankImg(int trophy);
    void SetEnemyRankImg(int trophy);

    // The start.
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
        float cooldownTime = 0;
        int energyNextUpgrade = 0, pointNextUpgrade = 0, currentPointUpgrade = 0, level = 1;
        bool isReadyUpgrade = false;
        bool hasAllPoints = false;
    };
    void UpdateUpgradeGUI(std::string_view clientID, const UpgradeState& state);
    void UpdateBattleTime(const std::string& time);

    // Deploys.
    void setDeploySuccess(std::string_view clientID, bool isSuccess);
    void DisplayConsumedAreaGUIStamina(std::string_view clientID, int consumedEnergy);
    void HideConsumedAreaGUIStamina(std::string_view clientID);
    SOLDIER_SKIN_TYPE GetSkinFromGUISlot(std::string_view clientID, SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    Talents GetTalentBranchIndicesFromGUISlot(std::string_view clientID, SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    void ResetSlots(std::string_view clientID);

    // Levels of the kingdom, stars.
    void SetUpgradeManagerOjbect(UpgradeObject* upgradeObject);
    void SetPlayUpgradePointItemEffect(int numPoint, Vec2 beginPos);  // in canvas units
    void UpgradeSlots(std::string_view clientID, int level);
    void UpgradeRewardTitan(std::string_view clientID, int level);
    void ShowLevelUpEffect(std::string_view clientID, int level);
    void OnUpgradeBtnPress();
    void PlayGettingStarEffect(bool isHome, bool isMainPillar, Vec2 beginPos);

    // The end: who won, and a new battle.
    void ShowEndOfBattle(bool isWin, int homeStars, int visitorStars);
    void PauseBtnClick();
    void ResumeBtnClick();
    void ExitGameBtnClick();

    void Describe(Fields& f) override;
    void Created() override;
    void Start() override;
    void Update(float dt) override;
    void Destroyed() override;
};
