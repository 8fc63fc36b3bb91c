#include "menu/MenuGUIController.h"

#include "app/audio/AudioController.h"
#include "app/widgets/NotifyQuestController.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "dialogs/FreeBaseDialog.h"
#include "engine/core/Input.h"
#include "engine/core/Text.h"
#include "engine/scene/Template.h"
#include "engine/ui/Pointer.h"
#include "foundation/EventSystemService.h"
#include "foundation/Guarded.h"
#include "foundation/NativeDialog.h"
#include "foundation/TextOf.h"
#include "foundation/TutorialSteps.h"
#include "menu/MenuController.h"
#include "menu/tabs/MenuSelectTab.h"
#include "menu/tabs/StartBattleContentGUI.h"
#include "menu/top/MenuTopPanelController.h"
#include "online/ServerConnection.h"
#include "profile/PlayerData.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/OffersOnSale.h"
#include "shop/rules/PackOffers.h"

REGISTER_COMPONENT(MenuGUIController);

constexpr float OFFER_DIMMING = 0.92f;

MenuGUIController& MenuGUI() {
    return *MenuController::Instance->MenuGUI;
}

void MenuGUIController::Describe(Fields& f) {
    f("tabBar", tabBar_, Needed);
    f("pages", pages_, Needed);
    f("TopGUIPanel_GC", TopGUIPanel_GC, Needed);
    f("DialogPnl", DialogPnl, Needed);
    f("LoginDialog_GO", LoginDialog_GO);
    f("VertifyDialog_GO", VertifyDialog_GO);
    f("questNotice", questNotice_, Needed);
    f("DeActivePnl", DeActivePnl, Needed);
    f("OfferHolder", OfferHolder, Needed);
    f("offerPlace", offerPlace_, Needed);
    f("TutHand", TutHand, Needed);
    f("LeftTabDeactivePnl", LeftTabDeactivePnl, Needed);
    f("TexturesLayer", TexturesLayer, Needed);
    f("sky", sky_, Needed);
    f("hall", hall_, Needed);
    f.Operation("HideDialog", [this] { HideDialog(true); });
    f.Operation("OnBtnSkipOffer", [this] { OnBtnSkipOffer(); });
    f.Operation("SelectShopTab", [this] { SelectShopTab(); });
    f.Operation("SelectCardTab", [this] { SelectCardTab(); });
    f.Operation("SelectStartBattleTab", [this] { SelectStartBattleTab(); });
}

void MenuGUIController::Created() {
    MenuSelectTabs = tabBar_->GetAllInChildren<MenuSelectTab>();
    TabGUIContents = pages_->GetAllInChildren<TabGUI>();
}

void MenuGUIController::Initialize() {
    lockedTouch = false;
    RefreshTopGUI();
    DialogPnl->Initialize();
    DialogPnl->HideDialog({}, false);
    const Vec2 screen = Input::ScreenSize();
    TexturesLayer->transform.SetLocalScale({screen.x < 2 * screen.y ? 1.08f : 1, 1, 1});
    InitializeFreeDialogs();

    SelectedIndex_ = -1;
    for (size_t i = 0; i < TabGUIContents.size(); ++i) {
        // A page that cannot be set up has no button; the others can be played.
        const bool isSetUp = Guarded(TabGUIContents[i]->object().Name(), [&] { TabGUIContents[i]->Initialize(0.5f); });
        MenuSelectTabs[i]->object().SetActive(isSetUp);
        TabGUIContents[i]->Close({}, false);
        MenuSelectTabs[i]->Close(false);
    }
    SelectStartBattleTab();
    RefreshCardTabNotify();
    RefreshAchievementTab();
    AchievementManagerController::Instance->Reached.Add(this, &MenuGUIController::RefreshAchievementTab);
    IsNeedSynData = false;
    if (LevelPackOffer::TakePopUp() && OffersOnSale::LevelPack(false))
        DialogQueueManagerController::Instance->Add(DIALOG_MENU_GUI::PROMOTION_DIALOG,
                                                    [] { MenuGUI().ShowLevelPack(); });
    // Now, behind the loading screen, and not when a page or a dialog is first seen.
    object().ForEachInChildren<Image>([](const Image& image) { image.GetSprite(); }, Inactive::Included);

    const int step = PlayerData::Instance->PlayerDataFile->currenttutorialstep();
    if (TutHand && step > TUTORIAL_MAIN_STEP::MENU_3) TutHand->object().SetActive(false);
    if (TutHand && step >= TUTORIAL_MAIN_STEP::COMPLETED) TutHand->object().Destroy();
}

void MenuGUIController::OnTablesTaken() {
    DialogPnl->OnTablesTaken();
    for (const Ref<TabGUI>& page : TabGUIContents) Guarded(page->object().Name(), [&] { page->OnTablesTaken(); });
    RefreshTopGUI();
}

void MenuGUIController::InitializeFreeDialogs() {
    for (const Ref<FreeBaseDialog>& dialog : {LoginDialog_GO, VertifyDialog_GO}) {
        if (!dialog) continue;
        dialog->Initialize();
        dialog->HideDialog({}, false);
    }
    if (LoginDialog_GO) LoginDialog_GO->object().SetActive(false);
    DisplayDeActiveDialog(false);
}

// ---- tabs ----

void MenuGUIController::SelectTab(int index, bool isAnim) {
    if (index == SelectedIndex_)
        ClearHighLightTab(index, true);
    else
        SwitchTab(index, isAnim);
    if (index == CARDS_TAB) MenuSelectTabs[CARDS_TAB]->StopNotification();
}

void MenuGUIController::SwitchTab(int index, bool isAnim) {
    for (const Ref<TabGUI>& page : TabGUIContents) page->CloseContent();
    MenuSelectTabs[size_t(std::max(SelectedIndex_, 0))]->Close(isAnim);
    MenuSelectTabs.at(size_t(index))->Open(isAnim);
    TabGUIContents[size_t(SelectedTabContentIndex_)]->Close({}, false);
    SelectedIndex_ = SelectedTabContentIndex_ = index;
    TabGUIContents[size_t(index)]->Open({}, isAnim);
    ShowBackdrop(isAnim);
    if (DailyQuestController::Instance->needShowNotifyQuest) questNotice_->NotifyDisable();
}

// The sky behind the arena, the hall behind everything else. What is covered is not drawn.
void MenuGUIController::ShowBackdrop(bool isAnim) {
    const bool isOutside = SelectedIndex_ == START_BATTLE_TAB;
    Tween::DropAll(*hall_);
    sky_->SetEnabled(true);
    hall_->SetEnabled(true);
    const Tween fade = hall_->FadeTo(isOutside ? 0 : 1, 0.2f).Then([covered = isOutside ? hall_ : sky_] {
        covered->SetEnabled(false);
    });
    if (!isAnim) fade.Complete();
}

void MenuGUIController::SelectUpTab() {
    if (SelectedIndex_ > 0) SelectTab(SelectedIndex_ - 1, true);
}

void MenuGUIController::SelectDownTab() {
    if (SelectedIndex_ + 1 < int(MenuSelectTabs.size())) SelectTab(SelectedIndex_ + 1, true);
}

void MenuGUIController::ShowInShop(Currency currency) {
    SelectShopTab();
    currency == Currency::Gems ? GetTabShopGUI()->ScrollToPremiumItems() : GetTabShopGUI()->ScrollToGoldItems();
}

bool MenuGUIController::CheckActiveTab(TAB_GUI tabID) const {
    return TabGUIContents[size_t(SelectedTabContentIndex_)]->TabID == tabID;
}

Ref<TabGUI> MenuGUIController::GetTabGUIBaseOnID(TAB_GUI tabID) const {
    for (const Ref<TabGUI>& page : TabGUIContents)
        if (page->TabID == tabID) return page;
    return nullptr;
}

void MenuGUIController::OnTabPressed(int index) {
    AudioController::Instance->PlayButtonSound();
    DialogPnl->OnTouchBlackScreenExit();
    SelectTab(index, true);
}

void MenuGUIController::OnTabHightLighted(int index) {
    MenuSelectTabs.at(size_t(index))->HighLightedOn(true);
}

void MenuGUIController::ClearHighLightTab(int index, bool isAnim) {
    MenuSelectTabs.at(size_t(index))->HighLightedOff(isAnim);
}

void MenuGUIController::EnableAllTabButton() {
    for (const Ref<MenuSelectTab>& tab : MenuSelectTabs) tab->TabButton->takesTouches = true;
}

void MenuGUIController::LockTabCurrent() {
    MenuSelectTabs.at(size_t(SelectedIndex_))->TabButton->takesTouches = false;
}

void MenuGUIController::RefreshCardTabNotify() {
    if (PlayerData::Instance->GetNumNewUnits() > 0)
        MenuSelectTabs[CARDS_TAB]->ShowNewNotification(TextOf("NEW"));
    else
        ShowBadgeNumber(CARDS_TAB);
}

void MenuGUIController::RefreshAchievementTab() {
    ShowBadgeNumber(QUESTS_TAB);
}

void MenuGUIController::ShowBadgeNumber(int index) {
    MenuSelectTab& tab = *MenuSelectTabs[size_t(index)];
    tab.StopNotification();
    if (const int number = TabGUIContents[size_t(index)]->BadgeNumber(); number > 0) tab.ShowNotification(number);
}

// ---- dialogs ----

void MenuGUIController::HideDialog(bool isAnim) {
    DialogPnl->HideDialog({}, isAnim);
}

void MenuGUIController::HideAllDialog(bool isAnim) {
    DialogPnl->HideAllDialog({}, isAnim);
}

void MenuGUIController::ShowLoginSuccessDialog(std::function<void()> callback) {
    const char* const kept = ServerConnection::OwnServer() ? "connection_text_5_here" : "connection_text_5";
    NativeDialog::Alert(Text::Upper(TextOf("connection_text_4")), TextOf(kept), TextOf("YES"), std::move(callback));
}

// ---- what shows itself ----

void MenuGUIController::ShowQuestNotice(bool isInSight) {
    const auto isUnderPanel = [&] {
        const Ref<StartBattleContentGUI> panel = PageInSight()->object().GetInChildren<StartBattleContentGUI>();
        return panel && panel->IsActive;
    };
    const bool isAnyWaiting = !DailyQuestController::Instance->listNotifyQuest.empty();
    if (isAnyWaiting && (!isInSight || isUnderPanel()))
        questNotice_->GiveWay();
    else if (!questNotice_->notifyShowing)
        questNotice_->Show(true);
}

void MenuGUIController::ShowLevelPack() {
    const auto* pack = OffersOnSale::LevelPack(false);
    if (!pack) return;  // its time has run out meanwhile
    isSkippingOffer = false;
    OfferHolder->object().SetActive(true);
    OfferHolder->FadeTo(OFFER_DIMMING, 0.1f);
    if (const auto earlier = offerPlace_->GetInChildren<ShopItemGroupGUI>()) earlier->object().Destroy();

    const Ref<ShopTabGUI> shop = GetTabShopGUI();
    const ShopTabGUI::Stall& stall = shop->StallOf(SHOP_GROUP::PROMOTION_LEVEL_PACK);
    const Ref<ShopItemGroupGUI> group = Instantiate(stall.group, offerPlace_)->Get<ShopItemGroupGUI>();
    group->Initialize();
    group->AddItem(stall.slot, *pack, shop);
    group->object().SetSiblingIndex(0);  // under the close button
}

void MenuGUIController::OnBtnSkipOffer() {
    if (isSkippingOffer) return;
    isSkippingOffer = true;
    Pointer::TellClosed();
    OfferHolder->FadeTo(0, 0.1f).Ease(Ease::Linear).Then([this] { OfferHolder->object().SetActive(false); });
}

// ---- top panel ----

void MenuGUIController::RefreshTopGUI() {
    TopGUIPanel_GC->RefreshMenuTopPanelInfo(*PlayerData::Instance);
}

void MenuGUIController::RefreshTopGUINotXp() {
    TopGUIPanel_GC->RefreshMenuTopPanelInfoNotIncludeXp(*PlayerData::Instance);
}

void MenuGUIController::ProcessGainXP(bool isLevelUp, int thisLevel, int64_t thisXP, int64_t desXP, int64_t bonusXP,
                                      bool needToCheckFirstPiece) {
    TopGUIPanel_GC->ProcessGainXp(isLevelUp, thisLevel, thisXP, desXP, bonusXP, needToCheckFirstPiece);
}

void MenuGUIController::ProcessGainCoin(int64_t coinNumber, int type) {
    TopGUIPanel_GC->ProcessGainCoin(coinNumber, type);
}

void MenuGUIController::ProcessGainGem(int64_t gemNumber, int type) {
    TopGUIPanel_GC->ProcessGainGem(gemNumber, type);
}

void MenuGUIController::AnimateExpFromCardToPanel(int64_t bonusXP) {
    if (!cardSelected) return;
    TopGUIPanel_GC->AnimateIconToTopPnl(cardSelected->transform.Position().xy(), bonusXP,
                                        MenuTopPanelController::DropType::Exp,
                                        MenuTopPanelController::ApproximateLevel::Approximate);
}
