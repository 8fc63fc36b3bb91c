// The menu's dialogs as a stack: the newest stands before a dim background, those beneath it are faded out.
// Every dialog is one line in the template "DialogLayer".
#pragma once

#include <string>
#include <vector>

#include "dialogs/DialogContents.h"
#include "engine/core/Event.h"
#include "engine/core/Tween.h"

class ActivityLogController;
class CheatDialogController;
class Image;
class SearchBattleDialogController;

class DialogController : public VellGameObject {
public:
    using Callback = IDialogGUIPanel::Callback;
    using DialogNavigationEnum = ::DialogNavigationEnum;
    using enum DIALOG_MENU_GUI;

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
    template <class Contents>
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
    bool IsCharacterDetailInfoActive() const { return CheckIDialogActive(DETAIL_INFO_DIALOG); }

    // None when there is no such dialog. Whoever asks includes its header.
    Ref<IDialogGUIPanel> GetDialogByID(DIALOG_MENU_GUI id) const;
    template <class Panel>
    Ref<Panel> GetDialog(DIALOG_MENU_GUI id) const {
        return dynamic_cast<Panel*>(GetDialogByID(id).get());
    }
    template <class Panel = ActivityLogController>
    Ref<Panel> GetActivityLogDialog() const {
        return GetDialog<Panel>(ACTIVITY_LOG_DIALOG);
    }
    template <class Panel = SearchBattleDialogController>
    Ref<Panel> GetSearchBattleDialog() const {
        return GetDialog<Panel>(SEARCH_BATTLE_DIALOG);
    }
    template <class Panel = CheatDialogController>
    Ref<Panel> GetCheatDialog() const {
        return GetDialog<Panel>(CHEAT_DIALOG);
    }
    Ref<Image> GetCharacterDetailDialogCloseBtn() const { return DetailImage("CloseBtn"); }
    Ref<Image> GetCharacterDetailDialogCloseBtnHighlight() const { return DetailImage("CloseButtonHighlight"); }

    // Each dialog by its name.
    void ShowActivityLog(bool isAnim) { DisplayDiaLogByID(ACTIVITY_LOG_DIALOG, isAnim); }
    void ShowSearchBattleDialog(bool isAnim) { DisplayDiaLogByID(SEARCH_BATTLE_DIALOG, isAnim); }
    void ShowProfileDialog(bool isAnim) { DisplayDiaLogByID(PROFILE_DIALOG, isAnim); }
    void ShowSettingDialog(bool isAnim) { DisplayDiaLogByID(SETTING_DIALOG, isAnim); }
    void ShowUltimateThankYouDialog(bool isAnim) { DisplayDiaLogByID(ULTIMATE_THANK_YOU_DIALOG, isAnim); }
    void ShowRatingGameDialog(bool) { DisplayDiaLogByID(RATING_DIALOG, true); }
    void ShowRankUpDialog(bool isAnim) { DisplayDiaLogByID(RANK_UP, isAnim); }
    void ShowLevelUp(int level, bool isAnim) { Show(LevelUp{level}, isAnim); }
    void ShowCharacterDetailInfoDialog(CharacterSoldierKind card, bool isAnim) { Show(CardDetails{card}, isAnim); }
    void ShowCardUpgrade(CharacterSoldierKind card, bool isAnim) { Show(UpgradedCard{card}, isAnim); }
    void ShowArenaInfo(int arena, bool isNew, bool isAnim) {
        Show(ShownArena{arena, ShownArena::Reason(isNew)}, isAnim);
    }
    void ShowClaimRewardLevelUpDialog(bool isAnim) {
        Show(OpenedChest{.type = ClaimRewardDialogType::REWARD_LEVEL_UP}, isAnim);
    }
    void ShowClaimRewardChestDialog(const OpenedChest& chest, bool isAnim) {
        if (!chest.rewards.empty()) Show(chest, isAnim);
    }
    void ShowConfirmNavigationDialog(const Question& question, bool isAnim) { Show(question, isAnim); }
    void ShowConfirmStartBattleCheckChest(const Question& question, bool isAnim) { Show(question, isAnim); }
    void ShowNotEnoughNotify(DialogNavigationEnum lacking) {
        if (!CheckIDialogActive(Question::ID)) Show(Question{lacking});
    }
    void ShowConfirmOpenChestDialog(const Purchase& chest, bool isAnim) { Show(chest, isAnim); }
    void ShowConfirmBuyDailydealShopItemDialog(const Purchase& deal, bool isAnim) { Show(deal, isAnim); }
    void ShowConfirmBuyRoyalChestShopItemDialog(const Purchase& chest, bool isAnim) { Show(chest, isAnim); }
    void ShowConfirmBuyCoinShopItemDialog(const Purchase& coins, bool isAnim) { Show(coins, isAnim); }
    void ShowConfirmBuyCoinPromotionShopItemDialog(const Purchase& coins, bool isAnim) { Show(coins, isAnim); }
    void ShowConfirmBuyGoldenAvatarShopItemDialog(const Purchase& skin, bool isAnim) { Show(skin, isAnim); }

private:
    struct Hiding {
        Ref<IDialogGUIPanel> panel;
        Callback callback;
        uint32_t timer;
    };

    static void Prepare(IDialogGUIPanel& panel);
    void ShowAtOnce(IDialogGUIPanel& panel, const Ref<IDialogGUIPanel>& behind);
    void ShowAnimated(IDialogGUIPanel& panel, const Ref<IDialogGUIPanel>& behind);
    void DimFor(const IDialogGUIPanel& panel, bool isAnim);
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
