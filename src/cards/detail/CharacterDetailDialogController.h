// All about one card: the unit alive in its preview, its numbers, skins, upgrade and talents.
#pragma once

#include "cards/rules/StatTable.h"
#include "dialogs/DialogContents.h"
#include "engine/core/Routine.h"

class Button;
class CardAvatar;
class ClipReviewController;
class Image;
class Label;
class SkinColumn;
class StatTiles;
class TalentDetailGUIController;
class UpgradeArea;

class CharacterDetailDialogController : public DialogOf<CardDetails> {
public:
    void Describe(Fields& f) override;
    void Initialize() override;
    void Assign(const CardDetails& details) override;
    void PrepareShowDialog() override;
    void ShowDialog(const Callback& callback, bool isAnim) override;
    void HideDialog(const Callback& callback, bool isAnim) override;

    void LoadDataInfos();  // header and stats again, at once: after a talent or an upgrade
    void ShowNewPrices();  // instead of a purchase at another price than was shown
    // The preview, the skins and the description.
    void ShowReviewGroup(bool isAnim, Callback callback) { DisplayReviewGroup(true, isAnim, std::move(callback)); }
    void HideReviewGroup(bool isAnim, Callback callback) { DisplayReviewGroup(false, isAnim, std::move(callback)); }

    const CharacterSoldierKind& Kind() const { return Kind_; }
    Ref<Image> PrepareForTutorial();  // a light on the close button, unseen as yet
    static bool IsRotationSolder(const CharacterSoldierKind& kind);
    static bool GetIsDsiplayTalentSoldier(const CharacterSoldierKind& kind);

    bool TalentBoardIsShow = false;

private:
    Routine LoadDataInfo();
    Routine RefreshData();
    Routine DisplayReviewCoroutine();
    void FillHeader();
    void UpdateAddValueCard();
    void ShowTalentButton();
    void HideAdvancedRows();
    void DisplayReviewGroup(bool isShown, bool isAnim, Callback callback);
    void StopReview();
    void CleanUp();

    void OnBtnUnlockTouch();
    void OnTalentBtnTouch();
    void OnAdvanceInfoBtn();
    void OnSkinBtnTouch(SOLDIER_SKIN_TYPE skinType);
    void ChangeSkinBtnTouch(SOLDIER_SKIN_TYPE skinType);

    Ref<Label> NameTxt, TypeAndRarityTxt, DetailInfoTxt;
    Ref<Image> raceIcon_, rarityIcon_, BtnClose, TalentBtnGlow;
    Ref<CardAvatar> avatar_;
    Ref<SkinColumn> skins_;
    Ref<StatTiles> stats_;
    Ref<UiRect> stage_;
    Ref<UpgradeArea> upgrade_;
    Ref<ClipReviewController> ClipReview_GC;
    Ref<TalentDetailGUIController> TalentTreeController;
    Ref<Button> TalentBtn, AdvancedInfoBtn;

    CharacterSoldierKind Kind_;  // a copy: what must last goes through the profile
    StatTable table_;
    RoutineHandle ReviewClipCoroutine_;
};
