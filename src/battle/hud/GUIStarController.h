// Stars of both sides: one for the other side's wall, two for its castle. They fall out of what is destroyed and fly to
// their places.
#pragma once

#include <vector>

#include "engine/core/Routine.h"
#include "engine/draw/Effect.h"
#include "engine/ui/Image.h"
#include "foundation/VellGameObject.h"

class Group;

class StarEffectItemController : public VellGameObject {
public:
    void Initialized();  // unseen
    // `shiftX`: of the place where it falls to, so that two of them part.
    void StartEffect(Vec2 beginPos, Vec2 targetPos, Ref<Effect> doneEffect, bool playSound, float shiftX);

    void Describe(Fields& f) override;

private:
    Routine Fly(Vec2 target, Ref<Effect> doneEffect, bool playSound, float shiftX);

    Ref<Image> icon_;
    Ref<Effect> trail_, burst_;
    float BeginDropTime = 0.3f, DropTime = 0.2f, EndDropTime = 0.5f, MoveTime = 0.2f;
};

class GUIStarController : public VellGameObject {
public:
    void Initialize();
    // Home: this player has won them. `beginPos` in canvas units.
    void PlayGettingStarAnim(bool isHome, bool isMain, Vec2 beginPos);
    // A star that is shown large on a panel of its own before it flies to its place.
    void PlayGetStarAnim(Ref<Group> starPanel, Ref<Image> gettingStar, Ref<Image> currentStar,
                         Ref<Effect> gettingEffect);
    void FadeOutGUIWhenEndBattle(float time);

    void Describe(Fields& f) override;

private:
    struct Side {
        Ref<Group> panel;
        std::vector<Ref<UiRect>> places;  // of the wall's star, then the castle's two
        const Template* star = nullptr;
        std::vector<Ref<StarEffectItemController>> items;
        void Describe(Fields& f);
    };
    Routine ShowAndFly(Ref<Group> panel, Ref<Image> star, Ref<Image> place, Ref<Effect> landing);

    Side home_, visitor_;
    Ref<UiRect> starParent_;
};
