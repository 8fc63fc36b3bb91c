// What moves on the first screens. Scenes bind the operations.
#include <cmath>

#include "engine/core/Routine.h"
#include "engine/core/World.h"
#include "engine/draw/Group.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/ui/Image.h"
#include "foundation/VellGameObject.h"

namespace {
// This name and the event's must match the skeleton's data, since OnLogoEvent compares both as
// text.
constexpr const char* LOGO_APPEARANCE_ANIM_NAME = "title_appear2";
constexpr const char* LOGO_APPEARANCE_ANIM_EVENT_NAME = "end_anim";
// Both are white and differ only in alpha, so a tween from one to the other changes nothing but
// the opacity.
constexpr Color UNSEEN{1, 1, 1, 0}, SEEN{1, 1, 1, 1};
}  // namespace

// The title builds itself up once, across the three first scenes: each shows it as far as the game's clock has come.
class TitleLogo : public Component {
public:
    // Puts the animation where the clock says it should be, so that a change of scene does not
    // restart it: at 2 seconds of real time the track stands at 2.5, or at its end if it is
    // shorter.
    void Enabled() override {
        constexpr float SPEED = 1.25f;
        TrackEntry& entry = Get<SkeletonRenderer>()->SetAnimation(LOGO_APPEARANCE_ANIM_NAME, false);
        entry.timeScale = SPEED;
        // No blending from an earlier pose, which would blur the jump to the right place.
        entry.mixDuration = 0;
        entry.trackTime = std::min(float(World::RealTime()) * SPEED, entry.Length());
        // Applies the pose now without moving the time on.
        Get<SkeletonRenderer>()->skeleton.Advance(0);
    }
};
REGISTER_COMPONENT(TitleLogo);

// Rises and sinks, by the same clock.
class Afloat : public Component {
public:
    void Describe(Fields& f) override {
        f("height", height_);
        f("phase", phase_);
    }
    // The resting height is read once, before the first Update moves the picture; reading it later
    // would add one offset to the next.
    void Created() override { restY_ = Get<UiRect>()->AnchoredPosition().y; }
    void Enabled() override { Update(0); }
    void Update(float) override {
        // One full swing takes 2π / 1.3, about 4.8 seconds. height_ is the reach to either side,
        // so 10 makes a path of 20, and phase_ is in radians.
        Get<UiRect>()->SetAnchoredY(restY_ + height_ * float(std::sin(World::RealTime() * 1.3 + phase_)));
    }

private:
    float height_ = 10, phase_ = 0, restY_ = 0;
};
REGISTER_COMPONENT(Afloat);

// Initialize has to run before StartAnim, because it fetches the group that the fades use and
// clears IsCompletedRole. The derived Appear does the showing and sets that flag when its part is
// done.
class SplashLayer : public VellGameObject {
public:
    bool IsCompletedRole = false;
    Ref<Group> CanvasGroup_CP;

    void Describe(Fields& f) override {
        f.Operation("Initialize", [this] { Initialize(); });
        f.Operation("StartAnim", [this] { StartAnim(); });
    }
    virtual void Initialize() {
        CanvasGroup_CP = object().GetOrAdd<Group>();
        IsCompletedRole = false;
    }
    void StartAnim() { StartRoutine(*this, Appear()); }
    void UpdateCanvasGroupAlpha(float alpha) { CanvasGroup_CP->alpha = alpha; }

private:
    virtual Routine Appear() = 0;
};

// A backdrop that fades in.
class BackSplashScreenController : public SplashLayer {
public:
    void Initialize() override {
        SplashLayer::Initialize();
        UpdateCanvasGroupAlpha(0);
    }

private:
    Routine Appear() override {
        CanvasGroup_CP->FadeTo(1, 1).From(0).Ease(Ease::Linear);
        // A little longer than the fade of one second, so that the backdrop is full before it
        // counts as completed.
        co_await Seconds{1.1f};
        IsCompletedRole = true;
    }
};
REGISTER_COMPONENT(BackSplashScreenController);

// When the title has appeared, three pictures take its place.
class FrontSlashScreenController : public SplashLayer {
public:
    void Describe(Fields& f) override {
        SplashLayer::Describe(f);
        f("LogoSkeleton", LogoSkeleton, Needed);
        f("LayerImg_1", LayerImg_1, Needed);
        f("LayerImg_2", LayerImg_2, Needed);
        f("LayerImg_3", LayerImg_3, Needed);
    }
    void Initialize() override {
        SplashLayer::Initialize();
        // The listener is what starts this layer: Appear runs when the title's animation reaches
        // its end event.
        LogoSkeleton->skeleton.keyed.Add(this, &FrontSlashScreenController::OnLogoEvent);
        LogoSkeleton->skeleton.SetEmptyAnimation();
        LayerImg_1->color = LayerImg_2->color = LayerImg_3->color = UNSEEN;
    }

private:
    void OnLogoEvent(const TrackEntry& entry, std::string_view event) {
        if (entry.Name() == LOGO_APPEARANCE_ANIM_NAME && event == LOGO_APPEARANCE_ANIM_EVENT_NAME) StartAnim();
    }
    Routine Appear() override {
        // The title vanishes at once, and a second passes before the first picture begins to show.
        LogoSkeleton->color = UNSEEN;
        co_await Seconds{1};
        LayerImg_1->ColorTo(SEEN, 1).Ease(Ease::Linear);
        co_await Seconds{1.1f};
        LayerImg_2->ColorTo(SEEN, 1).Ease(Ease::Linear);
        LayerImg_3->ColorTo(SEEN, 1).Ease(Ease::Linear);
        // The last two pictures are still fading when the layer counts as completed, 2.3 seconds
        // after it began.
        co_await Seconds{0.2f};
        IsCompletedRole = true;
    }

    Ref<SkeletonRenderer> LogoSkeleton;
    Ref<Image> LayerImg_1, LayerImg_2, LayerImg_3;
};
REGISTER_COMPONENT(FrontSlashScreenController);
