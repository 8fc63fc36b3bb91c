/*
 * Checks how a rectangle's place comes from its anchors, its pivot and its parent, and that the
 * object's transform tells the same place. The tests change one side, such as the screen, the
 * anchors, the transform or the parent, and read the other.
 */
#include "engine/ui/UiRect.h"

#include "UiFixture.h"

TEST_F(UiTest, RectanglesFollowTheirAnchorsOnEveryScreen) {
    const Ref<Object> corner = Object::Create("corner", canvas), wide = Object::Create("wide", canvas),
                      inner = Object::Create("inner", wide);
    const Ref<UiRect> cornerRect = corner->Add<UiRect>(), wideRect = wide->Add<UiRect>(),
                      innerRect = inner->Add<UiRect>();
    cornerRect->SetAnchor(Anchor::TopRight);
    cornerRect->SetSize({100, 50});
    cornerRect->SetAnchoredPosition({-10, -20});
    wideRect->SetAnchor(Anchor::StretchBottom);
    wideRect->SetSizeDelta({-40, 80});
    innerRect->SetAnchor(Anchor::Right);
    innerRect->SetSize({10, 10});

    struct Case {
        const char* name;
        Vec2 screen;
    } cases[] = {{"4:3", {1920, 1440}}, {"16:9", {1920, 1080}}, {"21:9", {2520, 1080}}};
    for (const Case& c : cases) {
        Input::SetScreen(c.screen, {0, 0, c.screen.x, c.screen.y});
        World::Step();
        // Corners count from the lower left: 0 is lower left, 2 upper right and 3 lower right. The
        // TopRight anchor sets the pivot too, so the offset of -10, -20 belongs to the upper right
        // corner.
        EXPECT_EQ(cornerRect->WorldCorners()[2], (c.screen - Vec2{10, 20})) << c.name;
        EXPECT_EQ(wideRect->WorldCorners()[0], (Vec2{20, 0})) << c.name;
        // A stretched side takes the parent's length plus the delta, 1920 - 40 = 1880, which
        // leaves 20 free at either end.
        EXPECT_EQ(wideRect->Size(), (Vec2{c.screen.x - 40, 80})) << c.name;
        // The right edge is that of the wide box, 20 from the screen's. The middle of its height
        // of 80 is 40, and half of the inner box's 10 below that is 35.
        EXPECT_EQ(innerRect->WorldCorners()[3], (Vec2{c.screen.x - 20, 35})) << c.name;
    }
}

TEST_F(UiTest, AnchoredPositionKeepsItsNumberWhenAnchorsChange) {
    const Ref<UiRect> rect = Box("box", {30, 40, 100, 100})->Get<UiRect>();
    rect->SetAnchors({1, 1}, {1, 1});
    EXPECT_EQ(rect->AnchoredPosition(), (Vec2{30, 40}));
    // The number stays and the box moves: the anchor is now the canvas's upper right corner, so
    // 1920 + 30 and 1080 + 40.
    EXPECT_EQ(rect->transform().Position().xy(), (Vec2{1950, 1120}));
}

TEST_F(UiTest, TransformAndRectangleAreOnePlace) {
    const Ref<Object> box = Box("box", {30, 40, 100, 100});
    const Ref<UiRect> rect = box->Get<UiRect>();
    box->transform.SetPosition({500, 600, 0});
    EXPECT_EQ(rect->AnchoredPosition(), (Vec2{500, 600}));
    rect->SetAnchoredX(100);
    EXPECT_EQ(box->transform.Position().xy(), (Vec2{100, 600}));

    const Ref<Object> panel = Box("panel", {200, 200, 400, 400});
    // The place on the screen stays, so the number is counted anew from the panel's corner: 100 -
    // 200 and 600 - 200.
    box->SetParent(panel, Keep::World);
    EXPECT_EQ(box->transform.Position().xy(), (Vec2{100, 600}));
    EXPECT_EQ(rect->AnchoredPosition(), (Vec2{-100, 400}));
    // Now the number stays and the box moves, since the canvas's corner lies at 0, 0.
    box->SetParent(canvas, Keep::Local);
    EXPECT_EQ(rect->AnchoredPosition(), (Vec2{-100, 400}));
    EXPECT_EQ(box->transform.Position().xy(), (Vec2{-100, 400}));
}

TEST_F(UiTest, AnObjectThatWasNeverActiveCanBeFilled) {
    const Ref<Object> hidden = Object::Create("hidden", canvas);
    // Switched off before the box is made, so the box is sized and placed without ever having been
    // active.
    hidden->SetActive(false);
    const Ref<Object> box = Box("box", {10, 20, 30, 40}, hidden);
    EXPECT_EQ(box->Get<UiRect>()->Size(), (Vec2{30, 40}));
    hidden->SetActive(true);
    EXPECT_EQ(box->Get<UiRect>()->AnchoredPosition(), (Vec2{10, 20}));
}
