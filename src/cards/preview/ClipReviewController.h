// The place in a dialog where one card's preview plays.
#pragma once

#include <functional>

#include "foundation/CharacterSoldierKind.h"
#include "foundation/VellGameObject.h"

class ClipSpineReviewController;

class ClipReviewController : public VellGameObject {
public:
    static const Template* GetClipSpineReviewPrefab(const CharacterSoldierKind& kind);  // null: it has no preview

    // Whatever was there before goes at once.
    void DisplayReview(const CharacterSoldierKind& kind) { LoadASyncReviewClip(kind, true); }
    void PreloadReview(const CharacterSoldierKind& kind) { LoadASyncReviewClip(kind, false); }
    void LoadASyncReviewClip(const CharacterSoldierKind& kind, bool isPlay);

    // These do nothing while no clip is held.
    void StartReview(bool isHaveLand);
    void StopReview();  // it fades, and is destroyed
    void ChangeSkin(SOLDIER_SKIN_TYPE skinType, bool isAnim);
    void DisplayClipReviewAndResetAnim(bool isDisplay, std::function<void()> callback, bool isAnim);
    void Clear();  // also of a clip that still fades

    void Describe(Fields& f) override;
    void Start() override;

    Ref<ClipSpineReviewController> Clip_GC;

private:
    CharacterSoldierKind shownAtStart_;  // for looking at a preview by itself
};
