/*
 * Draws a card's talent tree from a copy of the profile's entries and carries out what the player
 * does with it. AssignData loads the card's design, prices and texts, and RefreshTalentTreeGUI
 * then reads the entries and sets each option's look. A tap opens the box of one option. Choices,
 * resets and whole trees are paid for elsewhere; once a change has gone through, ShowChangedTree
 * reads the profile again and tells the top bar and the parent dialog. Initialize must come first,
 * because these paths use the parent.
 */
#include "cards/detail/TalentDetailGUIController.h"

#include "app/audio/AudioController.h"
#include "app/widgets/PriceButton.h"
#include "cards/detail/CharacterDetailDialogController.h"
#include "cards/detail/InfoSpellDetail.h"
#include "cards/rules/CardTexts.h"
#include "design/ResourceManager.h"
#include "dialogs/DialogController.h"
#include "engine/draw/Group.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "menu/MenuGUIController.h"
#include "online/AnalyticGoogleController.h"
#include "profile/PlayerData.h"
#include "shop/page/ShopTabGUI.h"

REGISTER_COMPONENT(IconTalentDetailGUIController);
REGISTER_COMPONENT(TalentDetailGUIController);

using TalentChoice::IsChosen;

// Level and whether it is the left side. The four ShowLevel operations in Describe pick by index,
// so this order must stay as it is.
constexpr TalentOption OPTIONS[] = {{2, true}, {2, false}, {3, true}, {3, false}};
constexpr float FADE_SECONDS = 0.25f;

void IconTalentDetailGUIController::Describe(Fields& f) {
    f("IconSkill", IconSkill, Needed);
    f("ShadowFillOverIcon", ShadowFillOverIcon, Needed);
    f("GlowSightIcon", GlowSightIcon, Needed);
}

void IconTalentDetailGUIController::ShowIcon(SIMPLE_TALENT_ID kind, bool isDisable, bool isReady) {
    IconSkill->SetSprite(ResourceManager::GetIconSkillTalent(isDisable, kind));
    // Shadow and glow go together: both show while the option can still be chosen, and are
    // transparent otherwise.
    ShadowFillOverIcon->SetAlpha(isReady ? 1 : 0);
    GlowSightIcon->SetAlpha(isReady ? 1 : 0);
}

// ---- the panel ----

void TalentDetailGUIController::Describe(Fields& f) {
    f("options", options_, Needed);
    f("ResetTalentButton", ResetTalentButton, Needed);
    f("PriceResetButton", PriceResetButton, Needed);
    f("DeativePanel", DeativePanel, Needed);
    f("InfoDetailSpellPanel", InfoDetailSpellPanel, Needed);
    f("TalentDescriptionBGActiveSprite", TalentDescriptionBGActiveSprite, Needed);
    f("TalentDescriptionBGDeActiveSprite", TalentDescriptionBGDeActiveSprite, Needed);
    f.Operation("ShowLevel2Left", [this] { ShowInfoDetailSpell(OPTIONS[0]); });
    f.Operation("ShowLevel2Right", [this] { ShowInfoDetailSpell(OPTIONS[1]); });
    f.Operation("ShowLevel3Left", [this] { ShowInfoDetailSpell(OPTIONS[2]); });
    f.Operation("ShowLevel3Right", [this] { ShowInfoDetailSpell(OPTIONS[3]); });
    f.Operation("TurnOffInfoDetailSpell", [this] { TurnOffInfoDetailSpell(); });
    f.Operation("OnBtnResetAllTalent", [this] { OnBtnResetAllTalent(); });
    f.Operation("OnBackBtnTouch", [this] { OnBackBtnTouch(); });
}

void TalentDetailGUIController::Initialize(CharacterDetailDialogController& parentDialog) {
    ParentDialogController_ = &parentDialog;
    TurnOffInfoDetailSpell();
    // Without animation the fade is completed at once, so the panel starts switched off.
    Hide(false, nullptr);
}

void TalentDetailGUIController::Show(bool isAnim, Callback callback) {
    Group& group = *Get<Group>();
    // A hide that is still fading would otherwise switch the object off after it has been shown
    // again.
    Tween::DropAll(group);
    object().SetActive(true);
    Pointer::TellMoving(object(), 0);
    const Tween fade = group.FadeTo(1, FADE_SECONDS).From(0).Ease(Ease::Linear).Then(std::move(callback));
    if (!isAnim) fade.Complete();
}

void TalentDetailGUIController::Hide(bool isAnim, Callback callback) {
    Group& group = *Get<Group>();
    Tween::DropAll(group);
    const Tween fade = group.FadeTo(0, FADE_SECONDS).Ease(Ease::Linear).Then([this, callback = std::move(callback)] {
        // Switched off after the fade, since the fade could not be seen on an inactive object. The
        // callback comes last and finds the panel gone.
        object().SetActive(false);
        if (callback) callback();
    });
    if (!isAnim) fade.Complete();
}

void TalentDetailGUIController::OnBackBtnTouch() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    Pointer::TellClosed();
    // The parent's review group comes back when this panel has faded out, so the two do not
    // overlap.
    Hide(true, [this] { ParentDialogController_->ShowReviewGroup(true, nullptr); });
}

// ---- the tree ----

Object& TalentDetailGUIController::ViewOf(TalentOption option) const {
    // Two views for each level, left before right. Level 2 has entry 1 and level 3 has entry 2, so
    // level 3 right gives (2 - 1) * 2 + 1 = 3, the last view.
    return *options_[(option.Entry() - 1) * 2 + option.Side()];
}

SimpleSoldierTalentBranchDesign TalentDetailGUIController::DesignOf(TalentOption option) const {
    // A card without a talent design gets an empty branch, from which KindOf makes a default kind.
    if (!TalentDesign_) return {};
    return (option.level == 2 ? TalentDesign_->TalentBranchesAtLevel_2
                              : TalentDesign_->TalentBranchesAtLevel_3)[option.Side()];
}

SIMPLE_TALENT_ID TalentDetailGUIController::KindOf(TalentOption option) const {
    const auto effects = DesignOf(option).Talents;
    // The first talent of a branch gives the icon for the whole option.
    return effects.empty() ? SIMPLE_TALENT_ID{} : effects.front().TalentKind;
}

void TalentDetailGUIController::AssignData(const CharacterSoldierKind& kind) {
    // Spells have no tree here; the data of the card before stays in place.
    if (kind.SoldierRace == SOLDIER_RACE::Spell) return;
    SoldierKind_ = kind;
    TalentDesign_ = DesignHelper::GetDesignSoldierTalent(kind);
    // Prices are looked up only with a design, so wherever prices_ is set, TalentDesign_ is set
    // too.
    prices_ = TalentDesign_ ? DesignHelper::GetDesignSoldierTalentUnlockPrice(kind) : std::nullopt;
    for (const TalentOption option : OPTIONS) {
        const CardTexts::Talent texts = CardTexts::OfTalent(DesignOf(option));
        // Each view must have children with these names, and also "Tick" and "Padlock", which
        // ShowOption looks up.
        ViewOf(option).Find("TalentName")->Get<Label>()->SetText(texts.name);
        ViewOf(option).Find("TalentText")->Get<Label>()->SetText(texts.description);
    }
    RefreshTalentTreeGUI();
}

void TalentDetailGUIController::RefreshTalentTreeGUI() {
    // Before the first AssignData there is no card to look up in the profile.
    if (SoldierKind_.SoldierClass == SOLDIER_CLASS::NoneClass) return;
    const PlayerData& profile = *PlayerData::Instance;
    CurrentTalentTree_ = profile.GetDataSoldierTalentBranchIndices(SoldierKind_.SoldierRace, SoldierKind_.SoldierClass);
    for (const TalentOption option : OPTIONS) ShowOption(option);
    UpdateUpgradeSkillTree();
    PriceResetButton->ShowGems(prices_ ? prices_->reset : 0);
    // A reset needs a price, a choice at level 2 and at least the reset price in money. Level 2 is
    // enough to ask for, since level 3 opens only after it.
    ResetTalentButton->SetInteractable(prices_ && IsChosen(CurrentTalentTree_[1]) &&
                                       profile.PlayerDataFile->money() >= prices_->reset);
}

void TalentDetailGUIController::ShowOption(TalentOption option) {
    const int entry = CurrentTalentTree_[option.Entry()];
    // Level 3 opens once level 2 has a choice. With the left side of level 2 chosen, that side
    // gets the tick, its right side the disabled icon, and both sides of a still open level 3 the
    // ready icon. Until then level 3 shows padlocks, whatever its own entry holds.
    const bool isReachable = option.level == 2 || IsChosen(CurrentTalentTree_[1]);
    const bool isChosen = isReachable && entry == option.Value();
    Object& view = ViewOf(option);
    view.Get<Image>()->SetSprite(isChosen ? TalentDescriptionBGActiveSprite : TalentDescriptionBGDeActiveSprite);
    view.Find("Tick")->SetActive(isChosen);
    view.Find("Padlock")->SetActive(!isReachable);
    IconTalentDetailGUIController& icon = *view.Get<IconTalentDetailGUIController>();
    if (isChosen)
        icon.ShowIconAlreadyChoosed(KindOf(option));
    else if (isReachable && !IsChosen(entry) && prices_)
        icon.ShowIconReadyForChoose(KindOf(option));
    else
        icon.ShowIconDisable(KindOf(option));
}

void TalentDetailGUIController::UpdateUpgradeSkillTree() {
    // Wider than the ready icon: an option that is chosen, or whose other side is, can still be
    // tapped, and its box opens for reading.
    for (const TalentOption option : OPTIONS)
        ViewOf(option).Get<Button>()->SetInteractable(prices_ &&
                                                      (option.level == 2 || IsChosen(CurrentTalentTree_[1])));
}

// ---- the box of one option ----

void TalentDetailGUIController::ShowInfoDetailSpell(TalentOption option) {
    // The box shows a price, so without prices it stays shut.
    if (!prices_) return;
    AudioController::Instance->PlayButtonSound();
    DeativePanel->SetActive(true);
    InfoSpellDetail& box = *InfoDetailSpellPanel;
    box.Show(option, KindOf(option), CardTexts::OfTalent(DesignOf(option)),
             option.level == 2 ? prices_->unlockLevel2 : prices_->unlockLevel3);

    const int entry = CurrentTalentTree_[option.Entry()];
    // Asked first, because an entry that was reset counts as free, which is also how Choose treats
    // it.
    if (entry == TalentChoice::WAS_RESET)
        box.SetAnableButtonActiveFree();
    else if (entry == option.Value())
        box.SetDisableButtonActiveSpell();
    else if (IsChosen(entry) || (option.level == 3 && CurrentTalentTree_[1] < 1))
        box.SetDisableButtonActiveSpellNoMoney();
    else
        box.SetAnableButtonActiveSpell();
}

void TalentDetailGUIController::TurnOffInfoDetailSpell() {
    DeativePanel->SetActive(false);
    InfoDetailSpellPanel->object().SetActive(false);
}

// ---- what changes the tree ----

void TalentDetailGUIController::ShowChangedTree() {
    MenuGUI().RefreshTopGUI();
    // The entries come from the profile, so this must run after the change has been made there.
    RefreshTalentTreeGUI();
    ParentDialogController_->LoadDataInfos();
}

Payment TalentDetailGUIController::Choose(TalentOption option, int shownPrice) {
    // Read from the tree as it stood before the choice, since ShowChangedTree overwrites it.
    const bool isFree = CurrentTalentTree_[option.Entry()] == TalentChoice::WAS_RESET;
    const Payment purchase = TalentChoice::Choose(SoldierKind_, option, shownPrice);
    // The tree has not changed in this case. The answer goes back to the caller, as does every
    // other one but Done, without a refresh.
    if (purchase == Payment::Repriced) ParentDialogController_->ShowNewPrices();
    if (purchase != Payment::Done) return purchase;
    // Choices that fill a reset entry are not logged as unlocks.
    if (!isFree)
        AnalyticGoogleController::LogEventHeroUnlockTalent(CardTexts::AnalyticsName(SoldierKind_),
                                                           CardTexts::OfTalent(DesignOf(option)).name, false);
    ShowChangedTree();
    return purchase;
}

void TalentDetailGUIController::OnBtnResetAllTalent() {
    AudioController::Instance->PlayButtonSound();
    if (!prices_) return;
    const auto forgotten = [this] {
        ShowChangedTree();
        AnalyticGoogleController::LogEventHeroUnlockTalent(CardTexts::AnalyticsName(SoldierKind_), "", true);
    };
    // Nothing is forgotten yet. The dialog gets the purchase at the price known now, and the
    // refresh and the log entry wait in the callback, which uses this panel and so needs it alive.
    DialogController::Instance->Show(Purchase{TalentReset{SoldierKind_, prices_->reset}, {}, forgotten});
}

void TalentDetailGUIController::OnBtnTalentBranch3Unlock(bool isLeft) {
    AudioController::Instance->PlayButtonSound();
    TalentChoice::ChooseLevel3ForFree(SoldierKind_, isLeft);
    ShowChangedTree();
}

void TalentDetailGUIController::OnUnlockNewTalentTree(int price, const TalentBranchIndices& talentTree) {
    const Payment purchase = TalentChoice::BuyTalent(price, SoldierKind_, talentTree);
    if (purchase == Payment::Done) ShowChangedTree();
    // Too few stones lead to the shop: the dialogs close first, then the shop tab opens and
    // scrolls to the stones. Any answer but Done and TooDear changes nothing here.
    if (purchase == Payment::TooDear)
        DialogController::Instance->HideAllDialog(
            [] {
                MenuGUI().SelectShopTab();
                MenuGUI().GetTabShopGUI()->ScrollToTalentStoneItems();
            },
            true);
}
