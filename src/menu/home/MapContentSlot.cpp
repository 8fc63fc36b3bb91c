/*
 * Each slot carries an open and a locked look, of which SetLockMapSlot() shows one. Initialize()
 * must supply the mask before UpdateMapContent() has any effect; from then on, size, opacity and
 * touch follow from the distance between the look and the middle of the mask's window.
 */
#include "menu/home/MapContentSlot.h"

#include <cmath>

#include "app/audio/AudioController.h"
#include "app/device/ParticleTrimming.h"
#include "design/Progression.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/Text.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/Panels.h"

REGISTER_COMPONENT(MapContentSlot);

// Distances from the middle, in widths of the window.
constexpr float FULL_SIZE_WITHIN = 0.15f, OPAQUE_WITHIN = 0.35f;
// These two are factors of scale, not distances.
constexpr float SMALLEST = 0.7f, PRESSED = 0.95f;

std::string ArenaName(int arenaId) {
    // Ids count from 0 but the text keys from 1, so arena 0 looks up "Arena_name_1".
    return Text::Upper(LocalizeService::Instance->GetText("Arena_name_" + std::to_string(arenaId + 1)));
}

void MapContentSlot::Describe(Fields& f) {
    f("MapId", MapId, Needed);
    f("MapUnlockableRectTransform", MapUnlockableRectTransform, Needed);
    f("MapLockedRectTransform", MapLockedRectTransform, Needed);
    f("GemTxt", GemTxt, Needed);
    f("NameUnlockableTxt", NameUnlockableTxt, Needed);
    f("NameLockedTxt", NameLockedTxt, Needed);
    f.Operation("OnClickViewArenaInfo", [this] { OnClickViewArenaInfo(); });
}

void MapContentSlot::Created() {
    VellGameObject::Created();
    CanvasGroupComponent = object().GetOrAdd<Group>();
    SkeletonGraphics_ = object().GetAllInChildren<SkeletonRenderer>(Inactive::Included);
    ParticleEffChilds_ = object().GetAllInChildren<Particles>(Inactive::Included);
}

void MapContentSlot::Initialize(Ref<UiRect> maskRectTransform, bool isLocked) {
    MaskRectTransform_ = maskRectTransform;
    const std::string name = ArenaName(int(MapId));
    NameUnlockableTxt->SetText(name);
    NameLockedTxt->SetText(name);
    GemTxt->SetText(std::to_string(DesignHelper::GetDesignMapMoney(MapId)));
    SetLockMapSlot(isLocked);
}

void MapContentSlot::SetLockMapSlot(bool isLocked) {
    IsLocked = isLocked;
    MapUnlockableRectTransform->object().SetActive(!isLocked);
    MapLockedRectTransform->object().SetActive(isLocked);
}

void MapContentSlot::ShowIslandOnly() {
    NameUnlockableTxt->object().Parent()->SetActive(false);
    // Holds only as long as UpdateMapContent() does not get past its mask test, since that sets
    // touch anew from the opacity.
    SetTouchable(*CanvasGroupComponent, false);
}

void MapContentSlot::OnPointer(PointerEvent& event) {
    IsTouchDown_ = event.kind == PointerKind::Down;
}

void MapContentSlot::UpdateMapContent() {
    if (!MaskRectTransform_) return;
    Transform& look = (IsLocked ? MapLockedRectTransform : MapUnlockableRectTransform)->transform();
    const std::array<Vec2, 4> window = MaskRectTransform_->WorldCorners();
    const float left = window[0].x, right = window[3].x;
    // A window without width would make the division below meaningless.
    if (right <= left) return;
    const float away = std::abs(look.Position().x - (left + right) / 2) / (right - left);
    // Fully opaque up to 0.35 widths from the middle, half at 0.525 and gone at 0.7, where touch
    // ends too.
    CanvasGroupComponent->alpha = Clamp01(2 - away / OPAQUE_WITHIN);
    SetTouchable(*CanvasGroupComponent, CanvasGroupComponent->alpha > 0);
    // Full size up to 0.15 widths away, 0.8 at 0.35 and the smallest from 0.45 on. The press is
    // applied after the limits, so a pressed slot can shrink to 0.665.
    const float scale = std::clamp(1 + FULL_SIZE_WITHIN - away, SMALLEST, 1.0f) * (IsTouchDown_ ? PRESSED : 1);
    look.SetLocalScale({scale, scale, scale});
}

void MapContentSlot::SetPlayEffects(bool isPlay) {
    for (const Ref<Particles>& effect : ParticleEffChilds_)
        isPlay ? ExtensionHelper::PlayOptimize(effect) : effect->Stop();
    // Figures are switched off as whole objects, whereas particles are only stopped. Created()
    // gathers inactive children too, so those are reached as well.
    for (const Ref<SkeletonRenderer>& figure : SkeletonGraphics_) figure->object().SetActive(isPlay);
}

void MapContentSlot::OnClickViewArenaInfo() {
    if (!DialogQueueManagerController::IsFree()) return;
    AudioController::Instance->PlayButtonSound();
    DialogController::Instance->Show(ShownArena{int(MapId)});
}
