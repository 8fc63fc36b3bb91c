// The strip of arenas in the middle of the start-battle page: one page for each that the profile lists as unlocked.
#pragma once

#include <vector>

#include "engine/core/Tween.h"
#include "foundation/Enums.h"
#include "foundation/VellGameObject.h"

class Group;
class Image;
class MapContentSlot;
class Pager;
class ScrollViewSnapPagingController;
class Template;

class MapContentManager : public VellGameObject {
public:
    Ref<Group> CanvasGroupComponent;
    std::vector<Ref<MapContentSlot>> MapSlots;

    void Describe(Fields& f) override;
    void Created() override;
    void Update(float) override;

    void Initialize();
    void Refresh();
    void ResetMapScrollViewPosition() { GotoMiniMap(); }
    void SetPlayEffects(bool isPlay);

private:
    void GotoMiniMap();
    MINI_MAP ArenaInView() const;
    void FadeObjects(bool isOut);

    std::vector<const Template*> templates_;
    Ref<Object> ScrollViewContent;
    Ref<UiRect> MaskAlphaRectTransform;
    Ref<Pager> ScrollSnap_GC;
    Ref<ScrollViewSnapPagingController> dots_;
    std::vector<Ref<Image>> FadeImgs;  // the arrows: gone while the strip is dragged
    float FadeDuration = 0.25f;
    bool IsInFadeOut = false;
    Tween fade_;
};
