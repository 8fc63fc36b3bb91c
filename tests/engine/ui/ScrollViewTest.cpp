/*
 * Scrolls windows, a pager and a long list with simulated fingers and wheel turns, and compares
 * where they come to rest. Vertically, Position is 1 at the top and 0 at the bottom of the part
 * that does not fit the window; the pager runs from 0 at its first page to 1 at its last. Finger
 * events step the world one frame each, and Run gives glides and springs time to end before an
 * exact place is expected.
 */
#include "engine/ui/ScrollView.h"

#include <map>

#include "UiFixture.h"
#include "engine/ui/ListView.h"

TEST_F(UiTest, ListsGlideSpringBackAndRestExactlyAtTheirEnds) {
    const Ref<Object> window = Box("window", {100, 100, 400, 400}), content = Box("content", {0, 0, 400, 1000}, window);
    const Ref<ScrollView> scroll = window->Add<ScrollView>();
    scroll->content = content->Get<UiRect>();
    std::vector<float> told;
    scroll->changed.Add([&](Vec2 position) { told.push_back(position.y); });

    scroll->SetVertical(1);
    World::Step();
    EXPECT_EQ(scroll->Position().y, 1);
    EXPECT_EQ(told, std::vector<float>{1}) << "a change by code is told too";

    Drag({300, 200}, {300, 400});
    const float left = scroll->Position().y;
    // Content of 1000 in a window of 400 leaves 600 to scroll, so 200 units of finger are worth
    // 200 / 600, from 1 to about 0.67. The limit of 0.7 allows 20 units to get lost.
    EXPECT_LT(left, 1 - 180.0f / 600);
    World::Step();
    EXPECT_LT(scroll->Position().y, left) << "goes on by itself";
    Run(5);
    EXPECT_EQ(scroll->Position().y, 0);

    Down({300, 400});
    Move({300, 200});  // pulled past the end
    // The list rested at 0 when the finger went down. Ending 50 above that place takes the content
    // past its end, so the position falls below 0.
    Move({300, 450});
    EXPECT_LT(scroll->Position().y, 0);
    Up({300, 450});
    Run(2);
    EXPECT_EQ(scroll->Position().y, 0);

    Down({300, 450});
    for (const float y : {400, 350, 300}) Move({300, y});
    Run(0.5f);
    const float held = scroll->Position().y;
    Up({300, 300});
    Run(1);
    EXPECT_EQ(scroll->Position().y, held) << "a finger that has come to rest throws nothing";
}

TEST_F(UiTest, TheWheelStopsAtAnEndAndLeavesClicksAlone) {
    const Ref<Object> window = Box("window", {0, 0, 400, 400}), content = Box("content", {0, 0, 400, 1400}, window);
    const Ref<ScrollView> scroll = window->Add<ScrollView>();
    scroll->content = content->Get<UiRect>();
    const Ref<PointerTrigger> button = content->Add<PointerTrigger>();
    int clicks = 0;
    button->Add(PointerKind::Click, [&](PointerEvent&) { ++clicks; });
    scroll->SetVertical(1);
    Input::HoverAt(Vec2{200, 200});
    const auto turn = [](float notches) { Input::TurnWheel(notches), World::Step(); };
    for (int i = 0; i < 2; ++i) turn(-1);
    Tap({200, 200});
    EXPECT_EQ(clicks, 1) << "though it still moves";
    // One notch is worth about 300 of the 1000 to scroll, so eleven ask for far too much. The
    // surplus must not be stored, or the one notch back would not arrive at 0.3.
    for (int i = 0; i < 9; ++i) turn(-1);
    Run(0.6f);
    EXPECT_EQ(scroll->Position().y, 0);
    turn(1);
    Run(0.6f);
    EXPECT_NEAR(scroll->Position().y, 0.3f, 0.01f);
    Input::HoverAt(std::nullopt);
}

TEST_F(UiTest, AListFollowsOneFinger) {
    const Ref<Object> window = Box("window", {0, 0, 400, 400}), content = Box("content", {0, 0, 400, 1400}, window);
    const Ref<ScrollView> scroll = window->Add<ScrollView>();
    scroll->content = content->Get<UiRect>();
    scroll->SetVertical(1);
    Down({100, 100});
    for (const float y : {130, 160, 200}) Move({100, y});
    const float y = content->Get<UiRect>()->AnchoredPosition().y;
    // The second finger goes down and up while the first still holds the list. Its 100 units must
    // not count, and the first must go on from where it was, without a jump.
    Input::FingerDown(1, {300, 300}), World::Step();
    for (const float at : {250, 200}) Input::FingerMoved(1, {300, at}), World::Step();
    Input::FingerUp(1, {300, 200}), World::Step();
    EXPECT_EQ(content->Get<UiRect>()->AnchoredPosition().y, y);
    Move({100, 250});
    EXPECT_EQ(content->Get<UiRect>()->AnchoredPosition().y, y + 50);
    Up({100, 250});
}

TEST_F(UiTest, APagerReportsWhereItWasSentAtOnce) {
    const Ref<Object> window = Box("window", {0, 0, 400, 400}), content = Box("content", {0, 0, 1200, 400}, window);
    for (int i = 0; i < 3; ++i) Box("page", {float(i) * 400, 0, 400, 400}, content);
    const Ref<Pager> pager = window->Add<Pager>();
    pager->content = content->Get<UiRect>();
    std::vector<int> told;
    pager->pageChanged.Add([&](int page) { told.push_back(page); });

    // A page past the end becomes the last one, 2. Page() names the goal before any frame has run,
    // while Position() arrives later.
    pager->GoTo(7);
    EXPECT_EQ(pager->Page(), 2);
    Run(2);
    EXPECT_EQ(pager->Position().x, 1);
    pager->Next();
    EXPECT_EQ(pager->Page(), 0);
    Run(2);
    EXPECT_EQ(pager->Position().x, 0);
    EXPECT_FALSE(pager->WasMovedByTouch());

    Drag({300, 200}, {150, 200}, 3);  // a short flick turns the page
    EXPECT_EQ(pager->Page(), 1);
    EXPECT_TRUE(pager->WasMovedByTouch());
    EXPECT_EQ(told, (std::vector{2, 0, 1}));
}

TEST_F(UiTest, ALongListMakesOnlyTheRowsThatAreSeen) {
    const Ref<Object> window = Box("window", {0, 0, 400, 400}), content = Box("content", {0, 0, 400, 10}, window);
    const Ref<ListView> list = window->Add<ListView>();
    list->content = content->Get<UiRect>();
    list->row = Template::Find("GalleryRow");
    const float step = Instantiate(list->row, canvas)->Get<UiRect>()->Size().y;
    list->fill = [](Object& row, int index) { row.SetName(std::to_string(index)); };
    // The rows whose middle lies in the window, from above.
    const auto seen = [&] {
        // Sorted from the greatest height down, so the first entry is the top row and the last the
        // bottom one.
        std::map<float, std::string, std::greater<>> rows;
        for (const Object* row : content->Children()) {
            const float y = row->transform.ToWorld(row->Get<UiRect>()->Local().Center()).y;
            if (row->IsActive() && y > 0 && y < 400) rows[y] = row->Name();
        }
        return rows.empty() ? "" : rows.begin()->second + "-" + rows.rbegin()->second;
    };
    const auto range = [&](float from) {
        // With row i on top, the middle of the row n below it lies at (n + 0.5) * step, so n must
        // stay under 400 / step - 0.5. The extra 0.01 keeps out a middle exactly on the border: a
        // step of 160 gives 2.5 - 0.51 = 1.99, so n ends at 1.
        return std::to_string(int(from)) + "-" + std::to_string(int(from + 400 / step - 0.51f));
    };

    list->SetCount(1000);
    list->SetVertical(1);
    World::Step();
    EXPECT_EQ(seen(), range(0));
    list->ShowRow(500);
    EXPECT_EQ(seen(), range(500));
    list->ShowRow(5000);
    EXPECT_EQ(seen().substr(seen().find('-')), "-999");
    // Rows are used again instead of piling up, even after jumps through a list of 1000.
    EXPECT_LT(content->ChildCount(), 400 / step + 3);

    list->SetCount(2);
    Run(2);
    EXPECT_EQ(seen(), "0-1") << "a list that has become short comes back";
}
