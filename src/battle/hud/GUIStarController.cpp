/*
 * Flies stars from a point on the screen to their places in the panel of the side that won them.
 * GUIStarController makes one item for each place in Initialize, which has to come before
 * PlayGettingStarAnim; each item then runs its own flight as a routine: wait, drop, hover, travel,
 * land. PlayGetStarAnim is a separate path that borrows a star picture from a given panel and
 * returns it afterwards. FadeOutGUIWhenEndBattle cuts the items' flights short.
 */
#include "battle/hud/GUIStarController.h"

#include <array>

#include "app/audio/AudioController.h"
#include "app/device/ParticleTrimming.h"
#include "engine/core/Random.h"
#include "engine/draw/Group.h"
#include "engine/scene/Template.h"

REGISTER_COMPONENT(StarEffectItemController);
REGISTER_COMPONENT(GUIStarController);

constexpr float DROP_X = 10, DROP_Y = 10;  // canvas units
constexpr float HOVER_HEIGHT = 10;
constexpr float HOVER_SCALE = 2.2f;  // of its size in the panel
constexpr float SHIMMER = 0.05f, SHIMMER_SECONDS = 0.05f;
constexpr float BUMP_SCALE = 1.5f, BUMP_SECONDS = 0.2f, BUMP_BEFORE_LANDING = 0.05f;
// Read by the star's index, so a side may have at most three places.
constexpr std::array<float, 3> SHIFT_X = {0, -50, 50};  // by star
constexpr float SPARKLES_AGAIN = 0.5f;                  // seconds after the landing
constexpr float SOUND_VOLUME = 0.5f;

static void PlayStarSound() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_STAR_REWARD, SOUND_VOLUME);
}

void StarEffectItemController::Describe(Fields& f) {
    f("icon", icon_, Needed);
    f("trail", trail_);
    f("burst", burst_);
}

// Also the way to abort a flight. The routine has to stop along with the tweens, or its next step
// would start new ones. Scale 0 hides the star until Fly lets it grow.
void StarEffectItemController::Initialized() {
    StopRoutines(*this);
    Tween::DropAll(transform());
    transform().SetLocalScale({0, 0, 0});
    if (trail_) trail_->Stop();
    if (burst_) burst_->Stop();
}

void StarEffectItemController::StartEffect(Vec2 beginPos, Vec2 targetPos, Ref<Effect> doneEffect, bool playSound,
                                           float shiftX) {
    transform().SetPosition(beginPos);
    StartRoutine(*this, Fly(targetPos, doneEffect, playSound, shiftX));
}

Routine StarEffectItemController::Fly(Vec2 target, Ref<Effect> doneEffect, bool playSound, float shiftX) {
    co_await Seconds{BeginDropTime};
    if (playSound) PlayStarSound();
    if (trail_) ExtensionHelper::PlayOptimize(trail_);
    const Ref<Object> self = &object();
    const Vec3 from = transform().Position();
    Tween::Scale(self, HOVER_SCALE, DropTime * 2 / 3).Ease(Ease::Linear);
    // X and Y are separate tweens so that each has its own easing: even sideways, while the height
    // first pulls back and then speeds up.
    Tween::PositionX(self, from.x + DROP_X + shiftX, DropTime).Ease(Ease::Linear);
    Tween::PositionY(self, from.y + Random::Shared().Real(-DROP_Y, DROP_Y), DropTime).Ease(Ease::InBack);
    co_await Seconds{DropTime};

    if (burst_) ExtensionHelper::PlayOptimize(burst_);
    Tween::PositionY(self, transform().Position().y + HOVER_HEIGHT, EndDropTime).Ease(Ease::OutSine);
    // Shimmers between 2.15 and 2.25, one leg each 0.05 seconds. An EndDropTime of 0.52 gives
    // int(10.4) = 10 legs.
    transform().SetLocalScale(Vec3{1, 1, 1} * (HOVER_SCALE - SHIMMER));
    Tween::Scale(self, HOVER_SCALE + SHIMMER, SHIMMER_SECONDS)
        .Ease(Ease::Linear)
        .Loops(int(EndDropTime / SHIMMER_SECONDS), Loop::BackAndForth);
    co_await Seconds{EndDropTime};

    // Ends what is left of the hover and the shimmer, which would work against the tweens below.
    Tween::DropAll(transform());
    Tween::Position(self, target, MoveTime);
    const Ref<Effect> burst = burst_;
    // With a MoveTime of 0.6 the shrinking to 1.5 starts at 0.55, ends at 0.75, and the star
    // settles at size 1 at 0.95. MoveTime must not be below 0.05, or the delay turns negative.
    Tween::Scale(self, BUMP_SCALE, BUMP_SECONDS)
        .Ease(Ease::InQuad)
        .Delay(MoveTime - BUMP_BEFORE_LANDING)
        .Then([self, burst] {
            Tween::Scale(self, 1, BUMP_SECONDS);
            if (burst) ExtensionHelper::PlayOptimize(burst);
        });
    co_await Seconds{MoveTime};
    if (trail_) trail_->Stop();
    if (doneEffect) ExtensionHelper::PlayOptimize(doneEffect);
    if (playSound) PlayStarSound();
    co_await Seconds{SPARKLES_AGAIN};
    if (doneEffect) ExtensionHelper::PlayOptimize(doneEffect);
}

void GUIStarController::Side::Describe(Fields& f) {
    f("panel", panel, Needed);
    f("places", places, Needed);
    f("star", star, Needed);
}

void GUIStarController::Describe(Fields& f) {
    f("home", home_, Needed);
    f("visitor", visitor_, Needed);
    f("starParent", starParent_, Needed);
}

void GUIStarController::Initialize() {
    // Creates only what is missing, so a second call adds no stars.
    for (Side* const side : {&home_, &visitor_})
        while (side->items.size() < side->places.size()) {
            side->items.push_back(Instantiate(side->star, &starParent_->object())->Get<StarEffectItemController>());
            side->items.back()->Initialized();
        }
}

void GUIStarController::PlayGettingStarAnim(bool isHome, bool isMain, Vec2 beginPos) {
    const Side& side = isHome ? home_ : visitor_;
    // With three places the main call sends stars 1 and 2, shifted by -50 and 50; the other call
    // sends star 0 alone, unshifted. Only the home side is heard. A place without an effect is
    // fine, since Fly checks for it.
    const size_t first = isMain ? 1 : 0, end = isMain ? side.items.size() : 1;
    for (size_t i = first; i < end; ++i) {
        const UiRect& place = *side.places[i];
        side.items[i]->StartEffect(beginPos, place.transform().Position().xy(), place.GetInChildren<Effect>(), isHome,
                                   SHIFT_X[i]);
    }
}

void GUIStarController::PlayGetStarAnim(Ref<Group> starPanel, Ref<Image> gettingStar, Ref<Image> currentStar,
                                        Ref<Effect> gettingEffect) {
    StartRoutine(*this, ShowAndFly(starPanel, gettingStar, currentStar, gettingEffect));
}

Routine GUIStarController::ShowAndFly(Ref<Group> panel, Ref<Image> star, Ref<Image> place, Ref<Effect> landing) {
    const Ref<Object> flyer = &star->object(), home = flyer->Parent();
    const Ref<Object> sparkles = Instantiate(Template::Find("Sparkles"), flyer);
    flyer->transform.SetLocalScale(flyer->transform.LocalScale() * 4);
    panel->FadeTo(1, 0.15f).Ease(Ease::Linear);
    co_await Seconds{0.4f};
    Tween::Scale(flyer, 1, 0.25f);
    star->ColorTo({}, 0.25f);
    co_await Seconds{0.25f};

    ExtensionHelper::PlayOptimize(sparkles->Get<Effect>());
    // Moved out of its parent, the star no longer fades with a group above it there; keeping the
    // world position avoids a jump.
    flyer->SetParent(&object(), Keep::World);
    co_await Seconds{0.5f};
    Tween::Position(flyer, place->transform().Position(), 0.6f);
    // Swells to 3 from 0.2 to 0.4 seconds, then shrinks to 0.9 by 0.6, just as the move ends.
    Tween::Scale(flyer, 3, 0.2f).Delay(0.2f);
    Tween::Scale(flyer, 0.9f, 0.2f).Delay(0.4f);
    panel->FadeTo(0, 0.4f);
    co_await Seconds{0.6f};

    // Left on the star, the sparkles would go back to its old parent with it.
    sparkles->SetParent(&place->object());
    ExtensionHelper::PlayOptimize(sparkles->Get<Effect>());
    place->ColorTo({}, 0.1f).Ease(Ease::Linear);
    co_await Seconds{0.1f};
    // Back under its old parent at position zero, the picture is ready for another run.
    flyer->SetParent(home);
    star->rect().SetAnchoredPosition({});
    ExtensionHelper::PlayOptimize(landing);
    co_await Seconds{0.5f};
    sparkles->Destroy();
}

void GUIStarController::FadeOutGUIWhenEndBattle(float time) {
    for (const Side* const side : {&home_, &visitor_}) {
        side->panel->FadeTo(0, time);
        // The stars vanish at once, in flight or landed, while the panels take the given time to
        // fade.
        for (const Ref<StarEffectItemController>& item : side->items) item->Initialized();
    }
}
