// The bar across the top of the menu: level, experience, stamina, coins and gems. It only reads the profile.
//
// Showing a gain that is in the profile already:
//
//     top.AnimateIconToTopPnl(from, coins, DropType::Coin, ApproximateLevel::Approximate);
//     top.ProcessGainCoin(coins, ALREADY_ADDED);
#pragma once

#include <cstdint>
#include <functional>

#include "battle/hud/UpgradePointItemController.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

class PlayerData;
class RewardFlight;

class MenuTopPanelController : public VellGameObject {
public:
    using DropType = UpgradePointItemController::DropType;
    enum class ApproximateLevel { Exactly, Approximate };     // a piece for each unit; or 10, 20 or 30 pieces
    static constexpr int ALREADY_ADDED = 0, ADDED_AFTER = 1;  // to the balance, when a count-up is asked for

    Ref<Object> LevelBoardPnl, CoinImg, GemImg;  // where the pieces fly to
    Ref<Image> CoinBtn, GemBtn;
    Ref<Image> AvatarImg, SettingBtn;
    Ref<Label> NameTxt;

    void Describe(Fields& f) override;
    void Created() override;

    // What is counting up goes on doing so.
    void RefreshMenuTopPanelInfo(const PlayerData& playerData);
    void RefreshMenuTopPanelInfoNotIncludeXp(const PlayerData& playerData);
    void AnimateTextTopPanelAfterLevelUp(const PlayerData& playerData, std::function<void()> callback);
    void UpdateProcessXpImgSize(int64_t xp, int64_t maxXp);
    void UpdateStaminaGUI(int stamina, int maxStamina);
    void UpdateNextEnergyTimeText(int minute, int second);

    void OnBtnGemClick();
    void OnBtnCoinClick();

    // A count-up begins when the first piece is about to land, or at once when none flies.
    void AnimateIconToTopPnl(Vec2 pos, int64_t number, DropType dropType, ApproximateLevel approximateLevel);
    void ProcessGainCoin(int64_t coinNumber, int type);
    void ProcessGainGem(int64_t gemNumber, int type = ADDED_AFTER);
    void ProcessGainXp(bool isLevelUp, int thisLevel, int64_t thisXP, int64_t desXP, int64_t bonusXP,
                       bool needToCheckFirstPiece);
    void TakeNextLevel();                                  // if what the last gain has left over reaches it
    bool IsCountingXp() const { return xpCountUps_ > 0; }  // a new level is celebrated after that

private:
    struct Purse {
        Ref<Label> text;
        int countUps = 0;

        void Show(int64_t amount) const;
    };

    void ShowXpTexts(const PlayerData& playerData);
    void ShowXp(int level, int64_t xp, int64_t needed);
    void AnimateLevelText(int newLevel, std::function<void()> callback);
    void CountUp(Purse& purse, int64_t balance, int64_t gain, int type);
    Routine IncreaseMoneyNumberOnGUI(Purse* purse, int64_t from, int64_t to);
    Routine IncreaseNumberOnGUI(int level, int64_t from, int64_t to, bool waitsForPiece, bool isLevelUp);

    Ref<Label> LevelTxt, LevelXPTxt, LevelXPSlashTxt, LevelMaxXPTxt, StaminaTxt, NextEnergyTimeTxt;
    Ref<Label> TotalCardTxt, TalentStoneTxt;  // where the scene has them
    Purse coins_, gems_;
    Ref<UiRect> StaminaCoreImg, ProcessXp;
    Ref<Button> FullStaminaBtn;
    Ref<Effect> ProcessXpEffect;
    Ref<RewardFlight> flight_;
    float PlusDurationGain = 0;
    Vec2 ProcessXpMaxSize_;
    int xpCountUps_ = 0;
};
