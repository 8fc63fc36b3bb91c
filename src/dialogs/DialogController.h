// The menu's dialogs as a stack: the newest stands before a dim background, those beneath it are faded out.
// Every dialog is one line in the template "DialogLayer".
#pragma once

#include <string>
#include <vector>

#include "dialogs/IDialogGUIPanel.h"
#include "engine/core/Event.h"
#include "engine/core/Tween.h"

namespace userdata {
class DailyDealShopItem;
class RewardItem;
class WinningChestItemData;
}  // namespace userdata
class ActivityLogController;
class CheatDialogController;
class Image;
class SearchBattleDialogController;
struct AvatarShopItem;
struct CharacterSoldierKind;
struct CoinPromotionShopItem;
struct OpenedChest;
struct RoyalChestShopItem;
struct TradingShopItem;

enum class ShopConfirmItemType { DAILYDEAL, COIN, COIN_PROMOTION, CHEST, GOLD_CARD, OPEN_CHEST, TALENT_RESET };
enum class ClaimRewardDialogType { REWARD_LEVEL_UP, REWARD_CHEST };

class DialogController : public VellGameObject {
public:
    using Callback = std::function<void()>;
    using Rewards = std::vector<userdata::RewardItem>;
    enum class DialogNavigationEnum { GEM, COIN, START_BATTLE_FULL_CHEST };  // where "yes" leads

    static inline Ref<DialogController> Instance;  // none outside the menu

    std::vector<Ref<IDialogGUIPanel>> Dialogs;
    Ref<Group> TabContentPnlCanvasGroup;  // the pages
    Ref<Image> BackgroundPnl;
    Color BackgroundColor;
    bool IsActive = false;      // the layer is up
    Event<> BattleConfirmed;    // by "yes", though it would bring no chest
    Vec2 SelectedPackPosition;  // of the shop's item touched last: what it holds flies from there

    void Describe(Fields& f) override;
    void Created() override;

    void Initialize();
    void OnTablesTaken();  // those that are open show none of them
    void SetActiveDialogGUI(bool isActive);
    void SetDeactivePanelActive(bool isActive);  // swallows every touch

    // One that is open already is stacked once more: callers guard against double taps. Over a search or a loading
    // screen nothing opens: news goes through DialogQueueManagerController.
    void DisplayDiaLogByID(DIALOG_MENU_GUI id, bool isAnim, const std::any& contents = {});
    template <class Contents>  // of DialogContents.h
    void Show(Contents contents, bool isAnim = true) {
        DisplayDiaLogByID(Contents::ID, isAnim, std::move(contents));
    }
    // When none is open the callback does not run.
    void HideDialog(const Callback& callback, bool isAnim);
    void HideAllDialog(const Callback& callback, bool isAnim);
    void Dismiss(const IDialogGUIPanel& panel);  // by its close button: with the sound, and only while it is in front
    void OnTouchBlackScreenExit();
    void SetIsExit(bool isExit) { isExit_ = isExit; }  // false: a chest was bought, its question goes without a sound
    void HandleAndroidBackkey();

    bool IsDialogActive() const { return !stack_.empty(); }
    bool IsAllAnswered() const { return stack_.empty() || stack_.back()->IsAnswered(); }
    bool IsADialogBeingActive(DIALOG_MENU_GUI id) const;  // also beneath another, or fading
    bool CheckIDialogActive(DIALOG_MENU_GUI id) const { return IsDialogActive() && stack_.back()->DialogID == id; }
    bool IsCharacterDetailInfoActive() const { return CheckIDialogActive(DIALOG_MENU_GUI::DETAIL_INFO_DIALOG); }

    // None when there is no such dialog. Whoever asks includes its header.
    Ref<IDialogGUIPanel> GetDialogByID(DIALOG_MENU_GUI id) const;
    template <class Panel>
    Ref<Panel> GetDialog(DIALOG_MENU_GUI id) const {
        return dynamic_cast<Panel*>(GetDialogByID(id).get());
    }
    template <class Panel = ActivityLogController>
    Ref<Panel> GetActivityLogDialog() const {
        return GetDialog<Panel>(DIALOG_MENU_GUI::ACTIVITY_LOG_DIALOG);
    }
    template <class Panel = SearchBattleDialogController>
    Ref<Panel> GetSearchBattleDialog() const {
        return GetDialog<Panel>(DIALOG_MENU_GUI::SEARCH_BATTLE_DIALOG);
    }
    template <class Panel = CheatDialogController>
    Ref<Panel> GetCheatDialog() const {
        return GetDialog<Panel>(DIALOG_MENU_GUI::CHEAT_DIALOG);
    }
    Ref<Image> GetCharacterDetailDialogCloseBtn() const { return DetailImage("CloseBtn"); }
    Ref<Image> GetCharacterDetailDialogCloseBtnHighlight() const { return DetailImage("CloseButtonHighlight"); }

    void ShowActivityLog(bool isAnim);
    void ShowLevelUp(int levelUp, bool isAnim);
    void ShowCharacterDetailInfoDialog(const CharacterSoldierKind& kind, bool isAnim);
    void ShowCardUpgrade(const CharacterSoldierKind& kind, bool isAnim);
    void ShowSearchBattleDialog(bool isAnim);
    void ShowProfileDialog(bool isAnim);
    void ShowSettingDialog(bool isAnim);
    void ShowUltimateThankYouDialog(bool isAnim);
    void ShowRatingGameDialog(bool isAnim);  // always animated
    void ShowRankUpDialog(bool isAnim);
    void ShowArenaInfo(int arenaId, bool isNew, bool isAnim);

    void ShowClaimRewardLevelUpDialog(bool isAnim);
    // By the gate: ChestOpening has granted it. One without rewards is not shown.
    void ShowClaimRewardChestDialog(const OpenedChest& chest, bool isAnim);

    void ShowConfirmNavigationDialog(const std::string& title, const std::string& detail,
                                     DialogNavigationEnum dialogNavigationEnum, bool isAnim);
    void ShowConfirmStartBattleCheckChest(const std::string& title, const std::string& detail,
                                          DialogNavigationEnum dialogNavigationEnum, Vec2 sizeDialog, bool isAnim);
    void ShowNotEnoughNotify(DialogNavigationEnum dialogConfirmTypeEnum);

    void ShowConfirmOpenChestDialog(int slot, const userdata::WinningChestItemData& item, const Rewards& rewardItems,
                                    const Callback& callback, bool isAnim);
    void ShowConfirmBuyDailydealShopItemDialog(const userdata::DailyDealShopItem& item, const Rewards& rewardItems,
                                               const Callback& callback, bool isAnim);
    void ShowConfirmBuyRoyalChestShopItemDialog(const RoyalChestShopItem& item, const Rewards& rewardItems,
                                                const Callback& callback, bool isAnim);
    void ShowConfirmBuyCoinShopItemDialog(const TradingShopItem& item, const Callback& callback, bool isAnim);
    void ShowConfirmBuyCoinPromotionShopItemDialog(const CoinPromotionShopItem& item, const Callback& callback,
                                                   bool isAnim);
    void ShowConfirmBuyGoldenAvatarShopItemDialog(const AvatarShopItem& item, const Callback& callback, bool isAnim);

private:
    struct Hiding {
        Ref<IDialogGUIPanel> panel;
        Callback callback;
        uint32_t timer;
    };

    static void Prepare(IDialogGUIPanel& panel);
    void ShowAtOnce(IDialogGUIPanel& panel, const Ref<IDialogGUIPanel>& behind);
    void ShowAnimated(IDialogGUIPanel& panel, const Ref<IDialogGUIPanel>& behind);
    void DimFor(const IDialogGUIPanel& panel);
    void SlideIn(IDialogGUIPanel& panel);
    void Hide(IDialogGUIPanel& panel, const Callback& callback, bool isAnim);
    void HideAtOnce(IDialogGUIPanel& panel);
    void FadeOut(IDialogGUIPanel& panel, const Callback& callback);
    void EndHiding(const IDialogGUIPanel& panel);
    void BringToFront(Object& child);
    Ref<Image> DetailImage(std::string_view name) const;

    Ref<Image> DeactivePnlImg;
    std::vector<Ref<IDialogGUIPanel>> PriorityDialogs;  // initialised first
    std::vector<Ref<IDialogGUIPanel>> stack_;
    std::vector<Hiding> hidings_;
    Ref<IDialogGUIPanel> currentDialog;   // shown last, even if it has gone since
    float DIALOG_ANIMATION_TIME_ = 0.1f;  // of the latest show
    Tween ShowSequence_;
    bool isExit_ = true;
};
