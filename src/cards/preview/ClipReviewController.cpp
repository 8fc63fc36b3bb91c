/*
 * Holds at most one preview clip as a child and passes calls on to it. Loading clears the place,
 * finds a template by the name of the card's class, checks its race and prepares the clip before
 * it may play. Stopping lets go of the clip at once while its object lives on for the fade, so a
 * new clip can be loaded meanwhile.
 */
#include "cards/preview/ClipReviewController.h"

#include "cards/preview/ClipSpineReviewController.h"
#include "engine/scene/Template.h"
#include "foundation/FBUtils.h"

REGISTER_COMPONENT(ClipReviewController);

void ClipReviewController::Describe(Fields& f) {
    f("race", shownAtStart_.SoldierRace);
    f("class", shownAtStart_.SoldierClass);
    f("skin", shownAtStart_.SoldierSkinType);
}

void ClipReviewController::Start() {
    if (shownAtStart_.SoldierClass != SOLDIER_CLASS::NoneClass) DisplayReview(shownAtStart_);
}

const Template* ClipReviewController::GetClipSpineReviewPrefab(const CharacterSoldierKind& kind) {
    // The race is not part of the name, which is why loading compares it afterwards.
    return Template::FindIfAny("Preview" + std::string(NameOf(kind.SoldierClass)));
}

void ClipReviewController::LoadASyncReviewClip(const CharacterSoldierKind& kind, bool isPlay) {
    // Comes before the search, so a card without a preview leaves the place empty and not with the
    // last card's clip.
    Clear();
    const Template* prefab = GetClipSpineReviewPrefab(kind);
    const std::string name = "Preview" + std::string(NameOf(kind.SoldierClass));
    if (prefab == nullptr) return Log::Error("there is no template " + name);
    Clip_GC = Instantiate(prefab, &object())->Get<ClipSpineReviewController>();
    if (Clip_GC->SoldierRace != kind.SoldierRace) {
        Log::Error(name + ".yaml names another race than " + std::string(NameOf(kind.SoldierRace)));
        return Clear();
    }
    // Must come before the skin, since it finds the skeletons that the skin is put on.
    Clip_GC->Initialize();
    Clip_GC->ChangeSkin(kind.SoldierSkinType, false);
    if (isPlay) StartReview(true);
}

void ClipReviewController::StartReview(bool isHaveLand) {
    if (Clip_GC) Clip_GC->StartReview(nullptr, isHaveLand, true);
}

void ClipReviewController::StopReview() {
    if (!Clip_GC) return;
    Clip_GC->StopReview(nullptr, true);
    // Clip_GC is emptied first, so later calls do nothing to a clip that is on its way out. The
    // object waits HIDE_SECONDS for its fade.
    std::exchange(Clip_GC, nullptr)->DestroyVellGameObject(ClipSpineReviewController::HIDE_SECONDS);
}

void ClipReviewController::ChangeSkin(SOLDIER_SKIN_TYPE skinType, bool isAnim) {
    if (Clip_GC) Clip_GC->ChangeSkin(skinType, isAnim);
}

void ClipReviewController::DisplayClipReviewAndResetAnim(bool isDisplay, std::function<void()> callback, bool isAnim) {
    if (Clip_GC) Clip_GC->DisplayClipReviewAndResetAnim(isDisplay, std::move(callback), isAnim);
}

void ClipReviewController::Clear() {
    FBUtils::destroyChildren(object());
    Clip_GC = nullptr;
}
