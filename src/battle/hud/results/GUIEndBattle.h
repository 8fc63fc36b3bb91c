// Closes a battle: who has won, the stars, what it has brought, and a page of statistics. Template "EndScreen".
#pragma once

#include <string>
#include <vector>

#include "engine/core/Routine.h"
#include "foundation/VellGameObject.h"
#include "menu/rules/Settlement.h"

namespace userdata {
class StatisticsInformation;
}
class EndBattleAnimation;
class Group;
class Image;
class Label;
class NotifyQuestController;
class ScrollView;

class GUIEndBattle : public VellGameObject {
public:
    struct Player {
        std::string name, slogan;
        int stars = 0;
    };

    void Describe(Fields& f) override;

    void LoadBanners();  // which else happens in the moment of victory
    void AssignData(const userdata::StatisticsInformation& data);
    void Initialize(const Player& home, const Player& visitor, bool isWin, const Settlement::Rewards& rewards);
    void PlayAnimEndBattle();
    bool LeaveStatistics();  // false: they are not open

    // Counts from 0 to the difference of the two numbers, and then shows the second.
    static Routine CountingScoreAnimate(Ref<Label> text, int startNumber, int endNumber, float duration,
                                        float delayTime, std::string prefix, std::string affix,
                                        std::function<void()> callback);

private:
    struct Side {
        Ref<UiRect> NamePanel;
        Ref<Label> Name, SloganTxt;
        Ref<Image> AnimWinningMedal;
        Ref<Effect> AnimWinningGroupPartical;
        Ref<Group> StarCanvasGroup;
        std::vector<Ref<Image>> stars;
        Ref<ScrollView> StatisticScrollRect;
        int numberStar = 0;

        void Describe(Fields& f);
        void Prepare(const Player& player);
        void SlideIn(float fromX);
        void ShowStars();
    };

    void PrepareChest();
    void ShowMedal();
    Routine ShowStarsAndRewards();
    Routine FillStatistics(Ref<Object> contentView, bool isHome);
    void ShowStatistics(bool isShown);
    bool HasCoinsOrChest() const { return rewards_.coins > 0 || rewards_.mayGiveChest; }
    bool TakePress();  // only one: it leads away from here
    void OnBtnOkPress();
    void OnBtnReplayPress();
    void OnBtnClosePress();

    Ref<Group> GUIEndBattleCanvasGroup, LineBgGroupCanvas, rewardsGroup_, buttons_;
    Ref<Group> StaticBtnCanvasGroup, BackStaticBtnCanvasGroup, StaticsPanelCGroup;
    Ref<Image> PanelImage, ChestRewardImg;
    Ref<UiRect> LineBgImg;
    Ref<Object> okButton_, replayButton_, closeButton_, confetti_;
    Ref<Object> trophiesBlock_, coinsBlock_, chestBlock_, slotsFullBlock_, chronicle_;
    Ref<Label> TropicalBonusText, CoinBonusText, ChestRewardTxt;
    Ref<EndBattleAnimation> winBanner_, loseBanner_;
    Ref<NotifyQuestController> notifyController;
    Side home_, visitor_;

    std::shared_ptr<const userdata::StatisticsInformation> statistics_;
    Settlement::Rewards rewards_;
    bool isWin_ = false, isLocked_ = true, areStatisticsOpen_ = false;
};
