// One arena as a living island. Templates "ArenaGrassland" and its sisters.
#pragma once

#include <vector>

#include "engine/ui/Pointer.h"
#include "foundation/Enums.h"
#include "foundation/VellGameObject.h"

class Group;
class Label;
class Particles;
class SkeletonRenderer;

class MapContentSlot : public VellGameObject, public PointerHandler {
public:
    MINI_MAP MapId = MINI_MAP::HOLLY;
    bool IsLocked = false;

    void Describe(Fields& f) override;
    void Created() override;
    bool Handles(PointerKind kind) const override {
        return IsLocked && (kind == PointerKind::Down || kind == PointerKind::Up);
    }
    void OnPointer(PointerEvent& event) override;

    void Initialize(Ref<UiRect> maskRectTransform, bool isLocked);
    void SetLockMapSlot(bool isLocked);
    void ShowIslandOnly();    // no name, and nothing to tap
    void UpdateMapContent();  // smaller and paler the farther it is from the window's middle
    void SetPlayEffects(bool isPlay);

private:
    void OnClickViewArenaInfo();

    Ref<Group> CanvasGroupComponent;
    Ref<UiRect> MapUnlockableRectTransform, MapLockedRectTransform, MaskRectTransform_;
    Ref<Label> GemTxt, NameUnlockableTxt, NameLockedTxt;
    std::vector<Ref<SkeletonRenderer>> SkeletonGraphics_;
    std::vector<Ref<Particles>> ParticleEffChilds_;
    bool IsTouchDown_ = false;
};

std::string ArenaName(int arenaId);  // in capitals
