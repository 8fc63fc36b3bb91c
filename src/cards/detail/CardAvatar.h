// The large card of the detail dialog: its picture changes with the skin, its lock flies off.
#pragma once

#include "engine/core/Routine.h"
#include "foundation/CharacterSoldierKind.h"
#include "foundation/VellGameObject.h"

class CardView;
class Image;
class Label;

class CardAvatar : public VellGameObject {
public:
    void Describe(Fields& f) override;
    void Created() override;

    void Show(const CharacterSoldierKind& card);  // with its level where others have their name
    void ChangeAvatarImg(SOLDIER_SKIN_TYPE skinType, bool isAnim);
    void ShowLockedCharacterContent();
    void HideLockedCharacterContent(bool isAnim);

private:
    Routine ChangeAvatarImgCoroutine(const struct Sprite* picture);
    void FlyLockOff();

    Ref<CardView> view_;
    Ref<Image> AvatarImg, LockImg;
    Ref<Label> AvatarLevelText;
    Vec3 OriginAvatarPosition_;
    RoutineHandle AvatarImgFadeCoroutine_;
};
