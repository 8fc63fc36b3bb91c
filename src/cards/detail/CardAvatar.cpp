/*
 * Shows one card large and switches its picture and its lock, either at once or animated. Show
 * comes first, since ChangeAvatarImg reads the soldier's class from the card that view_ holds. A
 * picture change in progress is stopped by the next one, and both paths bring the picture back to
 * the height that Created has stored.
 */
#include "cards/detail/CardAvatar.h"

#include "app/widgets/CardView.h"
#include "cards/rules/CardTexts.h"
#include "design/ResourceManager.h"
#include "engine/core/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

REGISTER_COMPONENT(CardAvatar);

void CardAvatar::Describe(Fields& f) {
    f("view", view_, Needed);
    f("AvatarImg", AvatarImg, Needed);
    f("LockImg", LockImg, Needed);
    f("AvatarLevelText", AvatarLevelText, Needed);
}

void CardAvatar::Created() {
    VellGameObject::Created();
    OriginAvatarPosition_ = AvatarImg->rect().AnchoredPosition();
}

void CardAvatar::Show(const CharacterSoldierKind& card) {
    view_->Show(card);
    AvatarLevelText->SetText(CardTexts::Level(card));
    ChangeAvatarImg(card.SoldierSkinType, false);
}

void CardAvatar::ChangeAvatarImg(SOLDIER_SKIN_TYPE skinType, bool isAnim) {
    const Sprite* picture = ResourceManager::GetLargeSlotSprite(view_->Card().SoldierClass, skinType, false, false);
    // A routine cut short here can leave the picture half faded and below its place. The direct
    // path therefore sets alpha and height again, while the animated one starts from wherever they
    // are.
    AvatarImgFadeCoroutine_.Stop();
    if (isAnim) {
        AvatarImgFadeCoroutine_ = StartRoutine(*this, ChangeAvatarImgCoroutine(picture));
        return;
    }
    AvatarImg->SetSprite(picture);
    AvatarImg->SetAlpha(1);
    AvatarImg->rect().SetAnchoredY(OriginAvatarPosition_.y);
}

// The old picture sinks and fades, the new one rises in its place.
Routine CardAvatar::ChangeAvatarImgCoroutine(const Sprite* picture) {
    constexpr float PHASE_SECONDS = 0.5f, SINKS_BY = 10;
    co_await Seconds{0.2f};
    for (int phase = 0; phase < 2; ++phase) {
        const bool isRising = phase == 1;
        if (isRising) AvatarImg->SetSprite(picture);
        // Read anew for each phase: the sinking starts from the present state, the rising from
        // alpha 0 and 10 below the stored height.
        const float fromY = AvatarImg->rect().AnchoredPosition().y, fromAlpha = AvatarImg->Alpha();
        for (float t = 0; t < 1;) {
            t = std::min(1.0f, t + World::DeltaTime() / PHASE_SECONDS);
            AvatarImg->SetAlpha(Lerp(fromAlpha, isRising ? 1.0f : 0.0f, t));
            AvatarImg->rect().SetAnchoredY(Lerp(fromY, OriginAvatarPosition_.y - (isRising ? 0 : SINKS_BY), t));
            co_await NextFrame{};
        }
    }
}

void CardAvatar::ShowLockedCharacterContent() {
    // Ends a flight still under way, whose fade would otherwise take the lock's alpha back to 0.
    HideLockedCharacterContent(false);
    LockImg->SetAlpha(1);
}

void CardAvatar::HideLockedCharacterContent(bool isAnim) {
    Tween::CompleteAll(AvatarImg->transform());
    Tween::CompleteAll(*LockImg);
    if (isAnim) return FlyLockOff();
    LockImg->SetAlpha(0);
}

void CardAvatar::FlyLockOff() {
    const Ref<Object> lock = &LockImg->object();
    const Vec3 home = lock->transform.LocalPosition();
    const float away = 5 * LockImg->rect().Size().x;
    Tween::Scale(&AvatarImg->object(), 1.1f, 0.3f).Ease(Ease::OutQuart).Loops(2, Loop::BackAndForth);
    Tween::Rotate(lock, -900, 0.35f).Ease(Ease::OutQuart).Loops(20, Loop::Incremental);
    Tween::LocalMoveX(lock, home.x + away, 0.3f).Ease(Ease::InCubic);
    Tween::LocalMoveY(lock, home.y + away, 0.6f).Ease(Ease::OutCubic);
    LockImg->FadeTo(0, 0.25f).Ease(Ease::OutQuart).Delay(0.105f).Then([lock, home] {
        // The fade ends after 0.105 + 0.25 = 0.355 seconds, but the upward move takes 0.6 and the
        // 20 loops of the rotation take 7. They are dropped first, or they would carry the lock
        // away from home again.
        Tween::DropAll(lock->transform);
        lock->transform.SetLocalPosition(home);
        lock->transform.SetLocalAngle(0);
    });
}
