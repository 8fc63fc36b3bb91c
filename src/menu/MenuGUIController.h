// All that is seen in the menu hangs here: tab bar, pages, top panel, dialogs. Screens reach it as MenuGUI().
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/core/Routine.h"
#include "menu/tabs/TabGUI.h"

class CardTabGUIControllerNew;
class DailyQuestAndAchievementTabGUI;
class DialogController;
class FreeBaseDialog;
class Image;
class MenuSelectTab;
class MenuTopPanelController;
class NotifyQuestController;
class ShopTabGUI;
class StartBattleTabGUINew;

class MenuGUIController : public Component {
public:
    static constexpr int QUESTS_TAB = 0, SHOP_TAB = 1, CARDS_TAB = 2, START_BATTLE_TAB = 3;  // places in the bar

    // Both in the order of the scene.
    std::vector<Ref<MenuSelectTab>> MenuSelectTabs;
    std::vector<Ref<TabGUI>> TabGUIContents;
    Ref<MenuTopPanelController> TopGUIPanel_GC;
    Ref<DialogController> DialogPnl;
    Ref<FreeBaseDialog> LoginDialog_GO, VertifyDialog_GO;
    Ref<Object> DeActivePnl;        // swallows every touch while it is active
    Ref<Image> OfferHolder;         // of the offer that is shown once in a run
    Ref<UiRect> TutHand;            // gone after the lessons
    Ref<Image> LeftTabDeactivePnl;  // covers the tab bar during a lesson
    Ref<Object> cardSelected;       // the card view last chosen: experience flies from there
    bool lockedTouch = false;       // the chests ignore taps
    bool IsNeedSynData = false;     // leaving the cards leads to a comparison with the cloud

    void Describe(Fields& f) override;
    void Created() override;

    void Initialize();
    void OnTablesTaken();                  // a search hides all of this, and may end without a battle
    void ShowQuestNotice(bool isInSight);  // the next one, if any waits and could be read

    void SelectTab(int index, bool isAnim);
    void SelectUpTab();
    void SelectDownTab();
    void SelectShopTab() { SelectTab(SHOP_TAB, true); }
    void SelectCardTab() { SelectTab(CARDS_TAB, true); }
    void SelectStartBattleTab() { SelectTab(START_BATTLE_TAB, true); }
    enum class Currency { Gems, Coins };
    void ShowInShop(Currency currency);  // selects the shop and scrolls to where it is sold
    int SelectedIndex() const { return SelectedIndex_; }
    bool CheckActiveTab(TAB_GUI tabID) const;
    Ref<TabGUI> PageInSight() const { return TabGUIContents[size_t(SelectedTabContentIndex_)]; }

    void OnTabPressed(int index);
    void OnTabHightLighted(int index);
    void ClearHighLightTab(int index, bool isAnim);
    void EnableAllTabButton();
    void LockTabCurrent();
    void RefreshCardTabNotify();
    void RefreshAchievementTab();

    // None when the page is missing. Whoever asks includes the page's header.
    Ref<TabGUI> GetTabGUIBaseOnID(TAB_GUI tabID) const;
    template <class Page = ShopTabGUI>
    Ref<Page> GetTabShopGUI() const {
        return PageAs<Page>(TAB_GUI::SHOP);
    }
    template <class Page = CardTabGUIControllerNew>
    Ref<Page> GetTabCardEquipment() const {
        return PageAs<Page>(TAB_GUI::CARDS);
    }
    template <class Page = StartBattleTabGUINew>
    Ref<Page> GetTabStartBattleGUI() const {
        return PageAs<Page>(TAB_GUI::START_BATTLE);
    }
    template <class Page = DailyQuestAndAchievementTabGUI>
    Ref<Page> GetDailyQuestAndAchievementTabGUI() const {
        return PageAs<Page>(TAB_GUI::DAILYQUEST_ACHIEVEMENT);
    }

    void HideDialog(bool isAnim);
    void HideAllDialog(bool isAnim);
    void DisplayDeActiveDialog(bool isActive) { DeActivePnl->SetActive(isActive); }
    void ShowLoginSuccessDialog(std::function<void()> callback);
    void OnBtnSkipOffer();

    // The top panel's, see there.
    void RefreshTopGUI();
    void RefreshTopGUINotXp();
    void ProcessGainXP(bool isLevelUp, int thisLevel, int64_t thisXP, int64_t desXP, int64_t bonusXP,
                       bool needToCheckFirstPiece);
    void ProcessGainCoin(int64_t coinNumber, int type);
    void ProcessGainGem(int64_t gemNumber, int type = 1);
    void AnimateExpFromCardToPanel(int64_t bonusXP);

private:
    template <class Page>
    Ref<Page> PageAs(TAB_GUI tabID) const {
        return dynamic_cast<Page*>(GetTabGUIBaseOnID(tabID).get());
    }
    void InitializeFreeDialogs();
    void ShowLevelPack();
    void SwitchTab(int index, bool isAnim);
    void ShowBackdrop(bool isAnim);
    void ShowBadgeNumber(int index);

    Ref<Object> tabBar_, pages_, TexturesLayer, offerPlace_;
    Ref<Image> sky_, hall_;
    Ref<NotifyQuestController> questNotice_;
    int SelectedIndex_ = -1, SelectedTabContentIndex_ = 0;
    bool isSkippingOffer = false;
};

MenuGUIController& MenuGUI();  // throws outside the menu: MenuController::Instance tells
