/*
 * Checks helpers that empty a parent, set anchors, remove components and test a point against a
 * turned box. Each test builds its few objects itself and clears the world at its end, as there is
 * no fixture to do so.
 */
#include "foundation/FBUtils.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/scene/Shapes.h"

TEST(FBUtils, AnEmptiedParentCanBeFilledAtOnce) {
    const Ref<Object> list = Object::Create("list");
    const Ref<Object> old = Object::Create("row", list);
    FBUtils::destroyChildren(*list);
    // No frame has run since the call, so children must be gone at once and not at the end of the
    // frame.
    EXPECT_EQ(list->ChildCount(), 0u);
    EXPECT_FALSE(old);
    World::Clear();
}

TEST(FBUtils, AnchorsMoveAndThePivotStays) {
    const Ref<UiRect> rect = Object::Create("page")->Add<UiRect>();
    rect->SetPivot({0.2f, 0.4f});
    // Unlike UiRect::SetAnchor, this leaves the pivot alone.
    FBUtils::SetAnchor(*rect, Anchor::Left, 7, -3);
    EXPECT_EQ(rect->AnchorMin(), (Vec2{0, 0.5f}));
    EXPECT_EQ(rect->AnchorMax(), (Vec2{0, 0.5f}));
    EXPECT_EQ(rect->Pivot(), (Vec2{0.2f, 0.4f}));
    EXPECT_EQ(rect->AnchoredPosition(), (Vec2{7, -3}));

    // Own keeps the anchors as they are and sets just the position.
    FBUtils::SetAnchor(*rect, Anchor::Own, 1, 2);
    EXPECT_EQ(rect->AnchorMin(), (Vec2{0, 0.5f}));
    EXPECT_EQ(rect->AnchoredPosition(), (Vec2{1, 2}));
    World::Clear();
}

TEST(FBUtils, ComponentsGoFromOneObjectOrFromAllBelow) {
    const Ref<Object> parent = Object::Create("parent"), child = Object::Create("child", parent);
    // The parent is named twice to give it two boxes, both of which one call has to remove.
    for (const Ref<Object>& each : {parent, parent, child}) each->Add<BoxShape>();
    parent->Add<UiRect>();
    child->SetActive(false);
    FBUtils::removeComponents<BoxShape>(*parent, false);
    EXPECT_FALSE(parent->Get<BoxShape>());
    EXPECT_TRUE(child->Get<BoxShape>());
    // Asking for the base type Shape takes the BoxShape too, and the child is reached although it
    // is switched off.
    FBUtils::removeComponents<Shape>(*parent, true);
    EXPECT_FALSE(child->Get<BoxShape>());
    EXPECT_TRUE(parent->Get<UiRect>());
    World::Clear();
}

TEST(FBUtils, ABoxTurnsWithItsObjectAndEndsBeforeItsBorder) {
    const Ref<BoxShape> box = Object::Create("box")->Add<BoxShape>();
    box->size = {4, 2};
    // The box reaches from 1 - 2 = -1 to 3 along x, and 3 itself no longer counts. Turned by 90
    // degrees, the offset points upwards, so the same reach lies along y.
    box->offset = {1, 0};
    EXPECT_TRUE(FBUtils::PointInOABB({2.9f, 0}, *box));
    EXPECT_FALSE(FBUtils::PointInOABB({3, 0}, *box));
    box->transform().SetAngle(90);
    EXPECT_FALSE(FBUtils::PointInOABB({2.9f, 0}, *box));
    EXPECT_TRUE(FBUtils::PointInOABB({0, 2.9f}, *box));
    World::Clear();
}
