/*
 * Runs small animated widgets frame by frame on a bare canvas and looks at the texts, alphas,
 * places and active states they leave behind. Each test adds a component to a fresh object, sets
 * its fields, lets some frames pass and compares. Much of it is about endings: what is stopped,
 * switched off or played out must leave its object as it was, or take it away.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "foundation/AnimatedWidgets.h"
#include "foundation/OneShotEffects.h"
#include "foundation/PageDots.h"
#include "foundation/TouchPass.h"
#include "foundation/VerticalSoftMaskObjectManager.h"

namespace {

class Widgets : public testing::Test {
protected:
    Widgets() { canvas_->Add<Canvas>(); }
    ~Widgets() override { World::Clear(); }

    Ref<Object> Make() { return Object::Create("widget", canvas_); }
    static void Run(float seconds) {
        // Counts whole frames at 60 a second. The added half guards against float errors: 0.9f *
        // 60 may come out a hair under 54 and would otherwise be cut to 53.
        for (int i = 0; i < static_cast<int>(seconds * 60 + 0.5f); ++i) World::Step();
    }
    Ref<Object> canvas_ = Object::Create("canvas");
};

TEST_F(Widgets, DotsComeAndGo) {
    const Ref<Object> object = Make();
    const Ref<Label> label = object->Add<Label>();
    const Ref<DotsAnimation> dots = object->Add<DotsAnimation>();
    dots->AnimText = label;
    dots->PreDefineText = "Wait";
    dots->StartAnim();
    dots->StartAnim();  // the second one must not run beside the first
    std::string seen;
    for (int i = 0; i < 5; ++i) {
        Run(0.2f);
        seen += label->Text() + " ";
    }
    // A dot comes every 0.2 seconds, and after three the text starts again without any. Two
    // animations side by side would run ahead of this.
    EXPECT_EQ(seen, "Wait. Wait.. Wait... Wait Wait. ");
    dots->StopAnim();
    Run(1);
    // Stopping leaves the text as it stood, without taking the dots away.
    EXPECT_EQ(label->Text(), "Wait.");
}

TEST_F(Widgets, ATextFadesInFromBelowAndVanishesAbove) {
    const Ref<Object> area = Make(), column = Object::Create("column", area);
    area->Add<UiRect>()->SetSize({400, 200});
    column->Add<UiRect>();
    const Ref<Label> text = Object::Create("text", column)->Add<Label>();
    text->rect().SetSize({100, 40});
    area->Add<VerticalSoftMaskObjectManager>()->Initialize("", *area->Get<UiRect>(), *column);
    // The area reaches from -100 to 100 and the text 20 to either side of its middle, so at -80
    // its lower edge stands on the bottom. From there it fades in over 20 units, half of it at
    // -70. At the top there is no fade: at 80 it vanishes at once.
    constexpr std::pair<float, float> ALPHA_AT[] = {{-200, 0}, {-80, 0}, {-70, 0.5f}, {-59, 1}, {79, 1}, {80, 0}};
    for (const auto& [y, alpha] : ALPHA_AT) {
        text->rect().SetAnchoredY(y);
        Run(0.05f);
        EXPECT_NEAR(text->Alpha(), alpha, 0.001f) << y;
    }
}

TEST_F(Widgets, TypedDotsLeaveTheTextAsItWas) {
    const Ref<Object> object = Make();
    const Ref<Label> label = object->Add<Label>();
    label->SetText("Loading");
    const Ref<DotAnimatingText> dots = object->Add<DotAnimatingText>();
    dots->mainText = label;
    // Switching off and on starts the widget afresh, now that it knows its label.
    object->SetActive(false);
    object->SetActive(true);
    size_t longest = 0;
    for (int i = 0; i < 90; ++i) {
        World::Step();
        ASSERT_TRUE(label->Text().starts_with("Loading")) << label->Text();
        longest = std::max(longest, label->Text().size());
    }
    // Seven letters and three dots.
    EXPECT_EQ(longest, 10u);
    object->SetActive(false);
    EXPECT_EQ(label->Text(), "Loading");

    // This sign is three bytes long in UTF-8. Adding it byte by byte would show broken letters in
    // between.
    dots->ExtendString = "…";
    object->SetActive(true);
    std::set<std::string> shown;
    for (int i = 0; i < 90; ++i) {
        World::Step();
        shown.insert(label->Text());
    }
    EXPECT_EQ(shown, (std::set<std::string>{"Loading", "Loading…"})) << "whole letters";
}

TEST_F(Widgets, PageDotsAreAsManyAsTheyAreTold) {
    const Ref<Object> row = Object::Create("dots", canvas_), window = Object::Create("window", canvas_);
    for (const Ref<Object>& each : {row, window}) each->Add<UiRect>();
    const Ref<ScrollViewSnapPagingController> dots = row->Add<ScrollViewSnapPagingController>();
    dots->PagePrefab = Template::Find("GalleryDot");
    dots->RefreshPage(3);
    EXPECT_EQ(row->ChildCount(), 0u) << "without a pager";

    // A child left in the row from before must go when the dots are made, or there would be four.
    Object::Create("left over", row);
    dots->Initialize(window->Add<Pager>(), 3);
    ASSERT_EQ(row->ChildCount(), 3u);
    EXPECT_EQ(row->Child(0)->Get<Image>()->color, dots->ActiveColor);
    EXPECT_EQ(row->Child(1)->Get<Image>()->color, dots->InActiveColor);
    dots->RefreshPage(1);
    // A single page needs no dot, so the one that is there is hidden.
    EXPECT_FALSE(row->Child(0)->IsActive());
    dots->RefreshPage(0);
    // Start after a count of 0 must not bring dots back.
    dots->Start();
    EXPECT_EQ(row->ChildCount(), 0u);
}

TEST_F(Widgets, SkeletonEffectIsGoneWhenItHasPlayed) {
    const Ref<SkeletonRenderer> figure = Object::Create("effect", canvas_)->Add<SkeletonRenderer>();
    figure->Show("swordman", "blue");
    const SpineGraphicEffect effect(figure);
    // Making the effect hides the figure, so it does not stand there before it is played.
    EXPECT_EQ(figure->color.a, 0);
    effect.PlaySpineGraphicEffect("anim_run");
    World::Step();
    EXPECT_EQ(figure->color.a, 1);
    for (int i = 0; i < 300; ++i) World::Step();
    // The figure is destroyed after its one playing, so the effect cannot be played again.
    EXPECT_TRUE(figure.IsGone());
}

TEST_F(Widgets, AJumpEndsWhereItBegan) {
    const Ref<Object> arrow = Make();
    arrow->transform.SetLocalPosition({3, 4});
    arrow->Add<AutoJump>();
    float highest = 4;
    for (int i = 0; i < 45; ++i) {
        World::Step();
        highest = std::max(highest, arrow->transform.LocalPosition().y);
    }
    EXPECT_GT(highest, 10);
    // Switched off after 45 frames, wherever the arrow is by then. It has to return to where it
    // began, or each pause would shift it.
    arrow->SetActive(false);
    World::Step();
    EXPECT_EQ(arrow->transform.LocalPosition(), Vec3(3, 4));
}

TEST_F(Widgets, ALayoutArrangesOnceAndSleeps) {
    const Ref<Object> list = Make();
    const Ref<HorizontalLayout> layout = list->Add<HorizontalLayout>();
    const Ref<AutoDisableLayoutGroup> sleeper = list->Add<AutoDisableLayoutGroup>();
    EXPECT_TRUE(layout->IsEnabled());
    Run(0.2f);
    EXPECT_FALSE(layout->IsEnabled());
    // Wakes the layout for another arrangement, for use after its children have changed.
    sleeper->AutoDisable();
    EXPECT_TRUE(layout->IsEnabled());
}

TEST_F(Widgets, AGraphicGoesAfterASecond) {
    const Ref<Object> object = Make();
    object->Add<Label>();
    object->Add<AutoFadingGraphic>();
    // Looks on both sides of one second, at 0.9 and 1.3, so that the exact frame does not matter.
    Run(0.9f);
    EXPECT_TRUE(object->IsActive());
    Run(0.4f);
    EXPECT_FALSE(object->IsActive());
}

// Counts presses and handles no other kind of event, so the test can tell whether a passed event
// was one its target wanted.
struct Button : Component, PointerHandler {
    int presses = 0;
    bool Handles(PointerKind kind) const override { return kind == PointerKind::Down; }
    void OnPointer(PointerEvent&) override { ++presses; }
};

TEST_F(Widgets, TouchesArePassedOn) {
    const Ref<Object> area = Make(), target = Make();
    const Ref<Button> button = target->Add<Button>();
    const Ref<TouchPass> pass = area->Add<TouchPass>();
    PointerEvent press{.kind = PointerKind::Down}, click{.kind = PointerKind::Click};
    Pointer::Send(*area, press);  // nobody there yet
    pass->objectToPassEvent = target;
    Pointer::Send(*area, press);
    Pointer::Send(*area, click);
    // Just the second press counts: the first had no target, and the click is a kind the button
    // does not handle.
    EXPECT_EQ(button->presses, 1);
}

}  // namespace
