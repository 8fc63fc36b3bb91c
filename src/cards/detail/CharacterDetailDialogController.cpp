/*
 * Runs the detail dialog of one card: its texts, stats, skins, talents, preview clip and upgrade
 * button. Assign resets what the last card left behind and chooses Kind_, the copy of the card
 * that the other methods read; PrepareShowDialog then starts LoadDataInfo, which fills the widgets
 * over several frames and starts the preview last. A touch on the upgrade button buys through
 * CardUpgrade, takes the card afresh from the profile and opens CardUpgradeDialog over this one.
 * HideDialog shrinks the dialog and cleans up when the shrinking ends.
 */
#include "cards/detail/CharacterDetailDialogController.h"

#include "app/audio/AudioController.h"
#include "app/widgets/PriceButton.h"
#include "cards/detail/CardAvatar.h"
#include "cards/detail/CardUpgradeDialog.h"
#include "cards/detail/SkinColumn.h"
#include "cards/detail/StatTiles.h"
#include "cards/detail/TalentDetailGUIController.h"
#include "cards/detail/UpgradeArea.h"
#include "cards/preview/ClipReviewController.h"
#include "cards/rules/CardTexts.h"
#include "design/Cards.h"
#include "design/UnitNames.h"
#include "dialogs/DialogController.h"
#include "engine/core/Text.h"
#include "engine/draw/Group.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/TutorialSteps.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuLesson.h"
#include "menu/top/MenuTopPanelController.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(CharacterDetailDialogController);

constexpr float POP_SECONDS = 0.2f, REVEAL_SECONDS = 0.5f;
constexpr float BESIDE_TALENTS_X = -200;
constexpr float STAGE_BESIDE_SKINS = 910, STAGE_ALONE = 1030;  // its width
constexpr Stat ADVANCED_STATS[] = {Stat::SummonNumber, Stat::DeployTime, Stat::Count, Stat::MoveSpeed};

void CharacterDetailDialogController::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("NameTxt", NameTxt, Needed);
    f("TypeAndRarityTxt", TypeAndRarityTxt, Needed);
    f("DetailInfoTxt", DetailInfoTxt, Needed);
    f("raceIcon", raceIcon_, Needed);
    f("rarityIcon", rarityIcon_, Needed);
    f("BtnClose", BtnClose, Needed);
    f("avatar", avatar_, Needed);
    f("skins", skins_, Needed);
    f("stats", stats_, Needed);
    f("stage", stage_, Needed);
    f("upgrade", upgrade_, Needed);
    f("ClipReview_GC", ClipReview_GC, Needed);
    f("TalentTreeController", TalentTreeController, Needed);
    f("TalentBtn", TalentBtn, Needed);
    f("TalentBtnGlow", TalentBtnGlow, Needed);
    f("AdvancedInfoBtn", AdvancedInfoBtn, Needed);
    f.Operation("OnBtnUnlockTouch", [this] { OnBtnUnlockTouch(); });
    f.Operation("OnTalentBtnTouch", [this] { OnTalentBtnTouch(); });
    f.Operation("OnAdvanceInfoBtn", [this] { OnAdvanceInfoBtn(); });
    f.Operation("OnNormalBtnTouch", [this] { OnSkinBtnTouch(SOLDIER_SKIN_TYPE::Normal); });
    f.Operation("OnGoldenBtnTouch", [this] { OnSkinBtnTouch(SOLDIER_SKIN_TYPE::Golden); });
    f.Operation("OnUltimateBtnTouch", [this] { OnSkinBtnTouch(SOLDIER_SKIN_TYPE::Ultimate); });
}

void CharacterDetailDialogController::Initialize() {
    TalentTreeController->Initialize(*this);
    TalentBoardIsShow = false;
}

// ---- opening and closing ----

void CharacterDetailDialogController::Assign(const CardDetails& details) {
    Tween::CompleteAll(transform());  // the last closing, if it is still on its way
    // The sideways slide for the talents is tagged with the button rather than with the dialog's
    // transform, so it is dropped separately. Left running, it would move the dialog away from the
    // x of 0 set below.
    Tween::DropAll(*TalentBtn);
    StopRoutines(*this);
    ClipReview_GC->Clear();
    transform().SetLocalScale({1, 1, 1});
    C_RectTransform->SetAnchoredX(0);

    Kind_ = details.card;
    // For an unlocked card the profile's own copy replaces the one passed in, with its level,
    // pieces and skin. A locked card is kept as it came, but shown in its normal skin.
    if (PlayerData::Instance->IsUnlockCard(Kind_))
        Kind_ = PlayerData::Instance->GetCard(Kind_.SoldierRace, Kind_.SoldierClass);
    else
        Kind_.SoldierSkinType = SOLDIER_SKIN_TYPE::Normal;
    // Built from Kind_, so it has to follow the choice above; LoadDataInfo later fills this same
    // table.
    table_ = StatTable(Kind_);
    HideAdvancedRows();
    ShowTalentButton();
    skins_->Show(Kind_);
    stage_->SetWidth(SkinColumn::HasSkins(Kind_) ? STAGE_BESIDE_SKINS : STAGE_ALONE);
    TalentTreeController->AssignData(Kind_);
}

void CharacterDetailDialogController::PrepareShowDialog() {
    // Has to come after Assign, which stops the dialog's routines and would stop this one too.
    StartRoutine(*this, LoadDataInfo());
}

void CharacterDetailDialogController::ShowDialog(const Callback& callback, bool isAnim) {
    IDialogGUIPanel::ShowDialog(callback, isAnim);
    transform().SetLocalPosition({});
    Tween::Scale(&object(), 1, POP_SECONDS).From(0).Ease(Ease::OutQuart);
}

void CharacterDetailDialogController::HideDialog(const Callback& callback, bool isAnim) {
    // The opening may still be growing the dialog; both tweens would work on the same scale.
    Tween::DropAll(transform());
    const Tween shrinking = Tween::Scale(&object(), 0, POP_SECONDS).Ease(Ease::OutQuart).Then([this, callback] {
        CleanUp();
        if (callback) callback();
    });
    // Completing the tween takes the scale to 0 at once, and the clean-up and the callback hang on
    // that same end, so both ways of closing share one path.
    if (!isAnim) shrinking.Complete();
}

void CharacterDetailDialogController::CleanUp() {
    StopReview();
    // These parts keep their state while the dialog is hidden, so they are put back here and the
    // next card does not open with the talent board out or a clip playing.
    skins_->HideActiveSkinBtnImg(SOLDIER_SKIN_TYPE::Golden, false);
    TalentTreeController->TurnOffInfoDetailSpell();
    TalentTreeController->Hide(false, nullptr);
    TalentBoardIsShow = false;
}

// ---- filling ----

// Spread over the first frames, so that none of them is long while the dialog grows.
Routine CharacterDetailDialogController::LoadDataInfo() {
    // Compares two levels and leaves the differences in table_ before the table is filled and
    // shown a frame later.
    UpdateAddValueCard();
    FillHeader();
    MenuLesson::Instance->CardDetailsShown(upgrade_->InstantBuyBtn->Get<UiRect>(),
                                           skins_->ButtonOf(SOLDIER_SKIN_TYPE::Golden)->Get<UiRect>());
    co_await NextFrame{};
    // The header is already on the screen by now; the stats follow one frame later and the preview
    // after four more.
    table_.FillAll(LevelsOf(Kind_));
    stats_->Show(table_);
    for (int frame = 0; frame < 4; ++frame) co_await NextFrame{};
    ReviewClipCoroutine_ = StartRoutine(*this, DisplayReviewCoroutine());
}

void CharacterDetailDialogController::LoadDataInfos() {
    // Takes over the talent choices alone. The rest of Kind_ stays, including a locked skin that
    // is being tried on and that the profile does not hold.
    Kind_.TalentBranchSelectedIndices =
        PlayerData::Instance->GetCard(Kind_.SoldierRace, Kind_.SoldierClass).TalentBranchSelectedIndices;
    FillHeader();
    table_.Refill(LevelsOf(Kind_));
    stats_->Show(table_);
}

void CharacterDetailDialogController::ShowNewPrices() {
    NativeDialog::Toast(LocalizeService::Instance->GetText("price_changed"));
    LoadDataInfos();
    // The talent tree may show an old price as well, so its open detail is closed before it gets
    // the card again.
    TalentTreeController->TurnOffInfoDetailSpell();
    TalentTreeController->AssignData(Kind_);
}

void CharacterDetailDialogController::FillHeader() {
    const int rarity = DesignHelper::GetDesignSoldierRarityType(Kind_.SoldierRace, Kind_.SoldierClass);
    NameTxt->SetText(CardTexts::LevelAndName(Kind_));
    TypeAndRarityTxt->SetText(CardTexts::RaceAndRarity(Kind_));
    // Local copies are swapped, not the members. Swapping the members would turn the icons round
    // again at each filling.
    Ref<Image> raceIcon = raceIcon_, rarityIcon = rarityIcon_;
    if (LocalizeService::Instance->GetCurrentGameLanguage() == "fa") std::swap(raceIcon, rarityIcon);  // as their words
    raceIcon->SetSprite("race_" + Text::Lower(NameOf(Kind_.SoldierRace)));
    // A negative rarity is treated as 0, so that the name lookup gets no negative id.
    rarityIcon->SetSprite("rarity_" + std::string(DesignHelper::GetSoldierRarityNameFromId(std::max(0, rarity))));
    DetailInfoTxt->SetText(CardTexts::Description(Kind_));
    // DisplayReviewGroup can have faded this text out, and setting new words does not make it
    // visible.
    DetailInfoTxt->SetAlpha(1);
    avatar_->Show(Kind_);
    if (PlayerData::Instance->IsUnlockCard(Kind_))
        avatar_->HideLockedCharacterContent(false);
    else
        avatar_->ShowLockedCharacterContent();
    upgrade_->Show(Kind_);
}

void CharacterDetailDialogController::UpdateAddValueCard() {
    const DesignSoldierCardUpgradeInfo step = DesignHelper::GetDesignSoldierUpgradeInfo(Kind_);
    // The gain of the next level is worked out when the pieces for it are there: with 20 required,
    // 20 held pass and 19 do not. The coins are not looked at, so the gain is shown even if the
    // price is too high.
    if (Kind_.CardUpgradeLevel >= step._max_level || Kind_.CurrentOwnedCardPieces < step._piece_require_next_level)
        return;
    CharacterSoldierKind next = Kind_;
    ++next.CardUpgradeLevel;
    table_.UpdateAddValueCard(StatTexts::RecordOf(Kind_), StatTexts::RecordOf(next));
}

// ---- the advanced rows ----

void CharacterDetailDialogController::HideAdvancedRows() {
    for (const Stat stat : ADVANCED_STATS) {
        // Drops a reveal still running from the last card, which would raise the alpha again after
        // it is set to 0.
        Tween::DropAll(*stats_->Tile(stat));
        stats_->Tile(stat)->alpha = 0;
    }
    const Ref<Group> button = AdvancedInfoBtn->Get<Group>();
    // This fade ends by switching the button off, so it must be gone before the button is made
    // ready again.
    Tween::DropAll(*button);
    button->alpha = 1;
    button->interactable = true;
    const bool isSpell = Kind_.SoldierRace == SOLDIER_RACE::Spell;
    // Without the button a spell's advanced tiles stay at alpha 0, since OnAdvanceInfoBtn is what
    // fades them in.
    button->object().SetActive(!isSpell);
    // A spell has one row of tiles only: text and tiles spread over the room of the others.
    const Ref<UiRect> text = object().Find("Description")->Get<UiRect>();
    // The text gets 26 higher and sits 13 lower, half of that, so with a pivot in its middle the
    // upper edge stays at -10. The tiles move down by 44.
    text->SetAnchoredY(isSpell ? -73 : -60);
    text->SetSize({text->Size().x, isSpell ? 126.0f : 100.0f});
    stats_->Get<UiRect>()->SetAnchoredY(isSpell ? -256 : -212);
}

void CharacterDetailDialogController::OnAdvanceInfoBtn() {
    AudioController::Instance->PlayButtonSound();
    const Ref<Group> button = AdvancedInfoBtn->Get<Group>();
    // Set before the fade, as the button stays active for another half second and could be pressed
    // again.
    button->interactable = false;
    button->FadeTo(0, REVEAL_SECONDS).Ease(Ease::OutQuart).Then([button] { button->object().SetActive(false); });
    // Whether the summon tile is shown follows from isSummoner, except for BombShip, which keeps
    // what the table already says. Show has to run after this for the tile to follow.
    if (Kind_.SoldierClass != SOLDIER_CLASS::BombShip) table_[Stat::SummonNumber].isShown = table_.isSummoner;
    stats_->Show(table_);
    for (const Stat stat : ADVANCED_STATS) stats_->Tile(stat)->FadeTo(1, REVEAL_SECONDS).Ease(Ease::OutQuart);
}

// ---- the upgrade ----

void CharacterDetailDialogController::OnBtnUnlockTouch() {
    DialogController& dialogs = *DialogController::Instance;
    if (!dialogs.IsCharacterDetailInfoActive()) return;  // a second finger
    MenuLesson::Instance->UpgradePressed();
    // The price on the button goes along with the order, so a price that has changed in the
    // meantime comes back as Repriced, and the new one is shown instead of being charged.
    const CardUpgrade::Result result =
        CardUpgrade::BuySoldier(Kind_.SoldierRace, Kind_.SoldierClass, upgrade_->price->Price());
    if (result.purchase == Payment::Repriced) ShowNewPrices();
    if (result.purchase == Payment::TooDear) dialogs.ShowNotEnoughNotify(DialogNavigationEnum::COIN);
    // A result other than Done ends here, with Kind_ and the open dialog kept.
    if (result.purchase != Payment::Done) return;

    AudioController::Instance->PlayButtonSound();
    // Takes the new level and the remaining pieces from the profile before RefreshData and the
    // upgrade's dialog use them. A locked skin being tried on gives way to the stored one.
    Kind_ = PlayerData::Instance->GetCard(Kind_.SoldierRace, Kind_.SoldierClass);
    StopReview();
    StartRoutine(*this, RefreshData());
    // The gain is handed over before the dialog opens, so that it is there whenever that dialog
    // closes.
    dialogs.GetDialog<CardUpgradeDialog>(DIALOG_MENU_GUI::CARD_UPGRADE_DIALOG)->ShowWhenClosed(result.gain);
    dialogs.Show(UpgradedCard{Kind_});
}

// Behind the upgrade's dialog, which closes this one with itself.
Routine CharacterDetailDialogController::RefreshData() {
    // The work is split into steps with four such pauses, 0.4 seconds together, so that it does
    // not fall into one frame of the upgrade's animation.
    constexpr float PAUSE = 0.1f;
    LoadDataInfos();
    co_await Seconds{PAUSE};
    // Experience is left out because the upgrade's dialog passes it to the menu when it closes;
    // showing it now would give away the count.
    MenuGUI().RefreshTopGUINotXp();
    co_await Seconds{PAUSE};
    TalentTreeController->AssignData(Kind_);
    co_await Seconds{PAUSE};
    TalentTreeController->RefreshTalentTreeGUI();
    co_await Seconds{PAUSE};
    // Comes last, once the four steps are done and the dialog is covered.
    object().SetActive(false);
}

// ---- talents ----

void CharacterDetailDialogController::ShowTalentButton() {
    // A spell has no talent button. For a locked card it is visible but cannot be pressed.
    TalentBtn->object().SetActive(Kind_.SoldierRace != SOLDIER_RACE::Spell);
    TalentBtn->SetInteractable(PlayerData::Instance->IsUnlockCard(Kind_));
    TalentBtnGlow->SetAlpha(0);
}

void CharacterDetailDialogController::OnTalentBtnTouch() {
    // Before this step of the tutorial a touch does nothing and makes no sound.
    if (PlayerData::Instance->PlayerDataFile->currenttutorialstep() < TUTORIAL_MAIN_STEP::BATTLE_4) return;
    AudioController::Instance->PlayButtonSound();
    TalentBoardIsShow = !TalentBoardIsShow;
    if (TalentBoardIsShow)
        TalentTreeController->Show(true, nullptr);
    else
        TalentTreeController->Hide(true, nullptr);
    TalentBtnGlow->SetAlpha(TalentBoardIsShow ? 1 : 0);
    // A second touch during the slide drops it, and the new one starts from where the dialog is,
    // towards -200 or back to 0. The tag gives Assign and the next touch something to drop it by.
    Tween::DropAll(*TalentBtn);
    Tween::LocalMoveX(&object(), TalentBoardIsShow ? BESIDE_TALENTS_X : 0, 0.5f).Ease(Ease::OutQuint).Of(*TalentBtn);
}

// ---- skins and preview ----

void CharacterDetailDialogController::OnSkinBtnTouch(SOLDIER_SKIN_TYPE skinType) {
    AudioController::Instance->PlayButtonSound();
    // The lesson hears of the press even if the golden skin is already on, when nothing else
    // changes.
    if (skinType == SOLDIER_SKIN_TYPE::Golden) MenuLesson::Instance->GoldenSkinPressed();
    if (skinType != Kind_.SoldierSkinType) ChangeSkinBtnTouch(skinType);
}

void CharacterDetailDialogController::ChangeSkinBtnTouch(SOLDIER_SKIN_TYPE skinType) {
    Kind_.SoldierSkinType = skinType;
    // A locked skin can be looked at: picture and clip change below, but neither the profile nor
    // the highlight does, so the highlight stays on the skin in use.
    if (SkinColumn::IsUnlocked(Kind_, skinType)) {
        PlayerData::Instance->ChangeDataSoldierSkin(Kind_.SoldierRace, Kind_.SoldierClass, skinType);
        skins_->MoveHighlight(skinType);
    }
    avatar_->ChangeAvatarImg(skinType, true);
    ClipReview_GC->ChangeSkin(skinType, true);
}

Routine CharacterDetailDialogController::DisplayReviewCoroutine() {
    const Ref<Group> column = skins_->Get<Group>();
    // DisplayReviewGroup may have left the column faded and untouchable, so it is brought back
    // before the clip starts.
    column->alpha = 1;
    column->interactable = true;
    co_await Seconds{0.1f};
    ClipReview_GC->DisplayReview(Kind_);
}

void CharacterDetailDialogController::StopReview() {
    // The routine is stopped before the clip; during its wait of 0.1 seconds it has yet to start
    // the clip, and would do so after StopReview.
    ReviewClipCoroutine_.Stop();
    ClipReview_GC->StopReview();
}

void CharacterDetailDialogController::DisplayReviewGroup(bool isShown, bool isAnim, Callback callback) {
    constexpr float SECONDS = 0.35f;
    const Ref<Group> column = skins_->Get<Group>();
    const float alpha = isShown ? 1 : 0;
    const Ease ease = isShown ? Ease::OutQuad : Ease::OutQuart;
    ClipReview_GC->DisplayClipReviewAndResetAnim(isShown, nullptr, isAnim);
    // Column and text fade side by side, so the end of the sequence is the end of both, and the
    // callback runs once.
    const Tween fade = Sequence()
                           .Append(column->FadeTo(alpha, SECONDS).Ease(ease))
                           .Join(DetailInfoTxt->FadeTo(alpha, SECONDS).Ease(ease))
                           .Start()
                           .Then([column, isShown, callback = std::move(callback)] {
                               // Set at the end in both directions: a column fading in takes no
                               // touches until it is fully there, and one fading out still takes
                               // them until it is gone.
                               column->interactable = isShown;
                               if (callback) callback();
                           });
    // Without animation the end is reached at once, so the callback has already run when this
    // method returns.
    if (!isAnim) fade.Complete();
}

// ---- for others ----

Ref<Image> CharacterDetailDialogController::PrepareForTutorial() {
    const Ref<Object> light = Instantiate(Template::Find("TutCloseButtonHighlightThin"), &object());
    light->SetName("CloseButtonHighlight");
    // Copying a local position fits as long as the close button is a direct child of the dialog,
    // as the light is.
    light->transform.SetLocalPosition(BtnClose->transform().LocalPosition());
    // Handed over invisible; whoever asked for it has to raise its alpha.
    light->Get<Image>()->SetAlpha(0);
    return light->Get<Image>();
}

bool CharacterDetailDialogController::IsRotationSolder(const CharacterSoldierKind& kind) {
    return !PlayerData::Instance->CompareWithNewRotationHeroes({kind});
}

bool CharacterDetailDialogController::GetIsDsiplayTalentSoldier(const CharacterSoldierKind& kind) {
    using enum SOLDIER_CLASS;
    constexpr SOLDIER_CLASS CLASSES[] = {Huntress, Cavalry, Giant, Axe, Swordman};
    // Looks at the class alone, so the race makes no difference: Giant passes, BombShip does not.
    return std::ranges::count(CLASSES, kind.SoldierClass) > 0;
}
