/*
 * Runs the waiting screen of an online search. AssignData picks the arena picture and a tip,
 * starts the turning icon and the dots, and then starts the search itself, so filling the dialog
 * is what sets matchmaking going. ShowDialog only hides the menu list and moves the island in.
 * OnMatchFound shuts the way back, and HideDialog brings the menu list back and ends the
 * animations. Initialize has to come before AssignData, which switches the arena pictures built
 * there.
 */
#include "menu/home/SearchBattleDialogController.h"

#include <cmath>
#include <numbers>

#include "app/audio/AudioController.h"
#include "design/DesignTexts.h"
#include "dialogs/DialogController.h"
#include "engine/core/Random.h"
#include "engine/core/Stir.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/PlayerSceneData.h"
#include "menu/Matchmaking.h"
#include "menu/MenuController.h"
#include "menu/home/MapContentManager.h"
#include "menu/home/MapContentSlot.h"
#include "menu/home/StartBattleTabGUINew.h"

REGISTER_COMPONENT(SearchBattleDialogController);

// A thirtieth of pi is 6 degrees a frame, so the icon needs 60 frames for one turn.
constexpr float CIRCLE_RADIUS = 10, CIRCLE_STEP = std::numbers::pi_v<float> / 30;

void SearchBattleDialogController::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("FindingTxt", FindingTxt, Needed);
    f("DotTxt", DotTxt, Needed);
    f("TipText", TipText, Needed);
    f("IconSearch", IconSearch, Needed);
    f("mapTemplates", mapTemplates_, Needed);
    f("SlotDrawMap", SlotDrawMap, Needed);
    f("CancelButton", CancelButton, Needed);
    f("CancelButtonImg", CancelButtonImg, Needed);
    f.Operation("OnBtnCancelTouch", [this] { OnBtnCancelTouch(); });
}

void SearchBattleDialogController::Initialize() {
    FindingTxt->SetText(LocalizeService::Instance->GetText("searching_text_1"));
    Matchmaking::Instance->MatchFound.Add(this, &SearchBattleDialogController::OnMatchFound);
    // The arenas are built and the icon's resting place is read once only. On a later call the
    // icon may stand somewhere on its circle, and that point would become the new centre.
    if (SlotDrawMap->ChildCount() > 0) return;
    IconSearchOrigiPosition = IconSearch->AnchoredPosition();
    for (const Template* arena : mapTemplates_)
        Instantiate(arena, SlotDrawMap)->Get<MapContentSlot>()->ShowIslandOnly();
}

void SearchBattleDialogController::AssignData(const std::any&) {
    // An arena number past the end falls back to the last template: with 3 templates, 7 becomes 2.
    // Child i of the slot comes from template i, because Initialize made them in that order.
    const size_t arena = std::min(size_t(PLAYER_SCENE_DATA::SELECTED_MINI_MAP), mapTemplates_.size() - 1);
    for (size_t i = 0; i < mapTemplates_.size(); ++i) SlotDrawMap->Child(i)->SetActive(i == arena);
    TipText->SetText(DesignHelper::GetAdvicesRandom(Random::Shared()));
    // Ends the animations of an earlier search first, or two routines would move the same icon.
    StopAnimations();
    circling_ = StartRoutine(*this, AnimationSearchingIcon());
    if (LocalizeService::Instance->GetCurrentGameLanguage() != "fa") DotTxt->TypeTo("...", 1).Loops(-1);
    AllowCancel(true);
    Matchmaking::Instance->StartFindingMatchProcessing();
}

void SearchBattleDialogController::OnMatchFound() {
    // In training, or while the dialog is not active, the cancel button stays as it is.
    if (PLAYER_SCENE_DATA::IS_PLAY_TRAINNING || !IsActive) return;
    AllowCancel(false);
    Tween::Scale(CancelButtonImg, 1, 0.25f).From(0.8f).Ease(Ease::OutBack);
}

Routine SearchBattleDialogController::AnimationSearchingIcon() {
    // Sine goes to x and cosine to y, so the circle begins straight along y. After 15 steps the
    // angle is a quarter turn and the offset is (10, 0). The loop has no end of its own;
    // StopAnimations ends it through circling_.
    for (float angle = CIRCLE_STEP;; angle += CIRCLE_STEP) {
        co_await NextFrame{};
        Stir::Note();
        IconSearch->SetAnchoredPosition(IconSearchOrigiPosition +
                                        Vec2{std::sin(angle), std::cos(angle)} * CIRCLE_RADIUS);
    }
}

void SearchBattleDialogController::StopAnimations() {
    circling_.Stop();
    IconSearch->SetAnchoredPosition(IconSearchOrigiPosition);
    Tween::DropAll(*DotTxt);
    DotTxt->SetText("");
}

void SearchBattleDialogController::AllowCancel(bool isAllowed) {
    CancelButton->SetInteractable(isAllowed);
    CancelButtonImg->SetActive(!isAllowed);
}

void SearchBattleDialogController::OnBtnCancelTouch() {
    // A touch outside and the back key call this directly and not through the button, so the lock
    // set by AllowCancel has to be checked here too.
    if (CancelButton->IsInteractable()) Matchmaking::Instance->EndSearch();
}

void SearchBattleDialogController::ShowDialog(const Callback&, bool) {
    MenuController::Instance->SetMainListCanvasActive(false);
    // The island rises from where it stands in the menu, to its place in this dialog, which may be put away meanwhile.
    Tween::CompleteAll(SlotDrawMap->transform);
    // Read only after a running move has been completed. Halfway through one, this would take a
    // point on the path for the resting place, and the island would settle there.
    const Vec3 rest = SlotDrawMap->transform.LocalPosition();
    SlotDrawMap->transform.SetPosition(StartBattleTabGUINew::Instance->MapSlotManager_GC->transform().Position());
    Tween::LocalMove(SlotDrawMap, rest, seconds).Ease(Ease::OutQuart);
}

void SearchBattleDialogController::HideDialog(const Callback&, bool) {
    MenuController::Instance->SetMainListCanvasActive(true);
    StopAnimations();
}
