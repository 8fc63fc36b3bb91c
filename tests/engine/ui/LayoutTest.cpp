/*
 * Puts boxes into rows, columns and grids and compares where their corners come to lie. Arranging
 * happens in World::Step, or at once through ArrangeNow. Heights count upwards from the lower left
 * corner, so the first entry of a column has the greatest y.
 */
#include "engine/ui/Layout.h"

#include "UiFixture.h"

static std::vector<Vec2> Places(const Ref<Object>& parent) {
    std::vector<Vec2> places;  // lower left corners, from the parent's
    const Vec2 origin = parent->Get<UiRect>()->WorldCorners()[0];
    for (const Object* child : parent->Children()) places.push_back(child->Get<UiRect>()->WorldCorners()[0] - origin);
    return places;
}

TEST_F(UiTest, RowsLeaveOutWhatIsInactiveOrDying) {
    const Ref<Object> row = Box("row", {0, 0, 500, 100});
    const Ref<HorizontalLayout> layout = row->Add<HorizontalLayout>();
    layout->spacing = 10;
    layout->padding = {20, 5, 0, 0};
    Ref<Object> boxes[4];
    for (Ref<Object>& box : boxes) box = Box("box", {0, 0, 50, 40}, row);
    World::Step();
    // From 20 on the left, each box is 50 wide with 10 between: 20, 80, 140, 200. The height is
    // 100 - 5 - 40, so the second padding is the one at the top.
    EXPECT_EQ(Places(row), (std::vector<Vec2>{{20, 55}, {80, 55}, {140, 55}, {200, 55}}));

    // It is still a child until the frame ends but must not take up a place any more.
    boxes[0]->Destroy();
    boxes[1]->SetActive(false);
    boxes[3]->SetSiblingIndex(0);
    World::Step();
    EXPECT_EQ(boxes[3]->Get<UiRect>()->WorldCorners()[0], (Vec2{20, 55}));
    EXPECT_EQ(boxes[2]->Get<UiRect>()->WorldCorners()[0], (Vec2{80, 55}));

    layout->SetEnabled(false);  // all stay where they are
    // Were the layout still at work, the other box would move to 20 + 90 + 10 = 120.
    boxes[3]->Get<UiRect>()->SetWidth(90);
    World::Step();
    EXPECT_EQ(boxes[2]->Get<UiRect>()->WorldCorners()[0], (Vec2{80, 55}));
}

TEST_F(UiTest, LayoutsAlignShareAndGrowWithTheirContent) {
    const Ref<Object> column = Box("column", {0, 0, 300, 400});
    const Ref<VerticalLayout> layout = column->Add<VerticalLayout>();
    layout->align = Anchor::BottomRight;
    Box("a", {0, 0, 100, 50}, column);
    Box("b", {0, 0, 200, 50}, column);
    World::Step();
    // The first is 100 wide and ends at the right edge of 300, so it starts at 200, and it stands
    // on the 50 of the second.
    EXPECT_EQ(Places(column), (std::vector<Vec2>{{200, 50}, {100, 0}}));

    layout->share = layout->stretch = true;
    layout->ArrangeNow();
    EXPECT_EQ(Places(column), (std::vector<Vec2>{{0, 200}, {0, 0}}));
    // Two share the height of 400, and each is stretched to the full width.
    EXPECT_EQ(column->Child(0)->Get<UiRect>()->Size(), (Vec2{300, 200}));

    // A fitted grid inside a fitted column: the inner size reaches the outer in the same frame.
    layout->share = layout->stretch = false;
    const Ref<Object> grid = Box("grid", {0, 0, 250, 10}, column);
    grid->Add<GridLayout>()->cell = {100, 60};
    grid->Add<ContentFitter>()->width = false;
    column->Add<ContentFitter>();
    for (int i = 0; i < 5; ++i) Box("cell", {0, 0, 1, 1}, grid);
    World::Step();
    // Two cells of 100 fit into 250, so five need three rows of 60. The width is not fitted and
    // stays.
    EXPECT_EQ(grid->Get<UiRect>()->Size(), (Vec2{250, 180}));
    // The two boxes keep the 200 that sharing gave them, although sharing is off by now.
    EXPECT_EQ(column->Get<UiRect>()->Size().y, 200 + 200 + 180);
}
