/*
 * Builds small trees of elements and reads the finished draw list back as pairs of red and alpha,
 * so order, fading and visibility are compared as numbers without any picture. The last test also
 * asks Pointer, since a canvas in the world has to be hit where it is drawn.
 */
#include "engine/ui/Canvas.h"

#include "UiFixture.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Group.h"
#include "engine/draw/Picture.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"

// The red and alpha of each plain box in the picture, in the order of drawing.
static std::vector<std::pair<int, int>> Drawn() {
    DrawList list;
    Picture::Draw(list, {1920, 1080});
    std::vector<std::pair<int, int>> boxes;
    // A box has four vertices, of which the first speaks for all.
    for (const DrawList::Command& command : list.Commands(0))
        for (uint32_t v = 0; v < command.vertexCount; v += 4)
            boxes.emplace_back(list.Vertices()[command.firstVertex + v].r, list.Vertices()[command.firstVertex + v].a);
    return boxes;
}

TEST_F(UiTest, ElementsAreDrawnInTreeOrderUnlessLifted) {
    const Ref<Object> panel = Box("panel", {0, 0, 100, 100});
    const Ref<Object> inner = Box("inner", {0, 0, 50, 50}, panel), next = Box("next", {0, 0, 50, 50});
    panel->Get<Image>()->color = {0.2f, 1, 1, 1};
    inner->Get<Image>()->color = {0.4f, 1, 1, 1};
    next->Get<Image>()->color = {0.6f, 1, 1, 1};
    EXPECT_EQ(Drawn(), (std::vector<std::pair<int, int>>{{51, 255}, {102, 255}, {153, 255}}));

    inner->Add<Canvas>()->SetOrder(3);
    panel->Add<Group>()->alpha = 0.5f;  // goes with what was lifted out of it
    // Colours are multiplied by their alpha: the panel's 51 and 255 are halved to 26 and 128, and
    // the inner 102 to 51. Order 3 puts the inner box behind next in the list, so it is drawn over
    // it.
    EXPECT_EQ(Drawn(), (std::vector<std::pair<int, int>>{{26, 128}, {153, 255}, {51, 128}}));
    next->Get<Image>()->SetEnabled(false);
    panel->SetActive(false);
    EXPECT_EQ(Drawn().size(), 0u);
}

TEST_F(UiTest, APanelFadesAsOnePicture) {
    const Ref<Object> panel = Box("panel", {0, 0, 100, 100});
    Box("inner", {0, 0, 50, 50}, panel);
    panel->Add<Group>()->alpha = 0.5f;
    // One box, not two: panel and inner are joined first and faded afterwards, so the panel does
    // not show through.
    EXPECT_EQ(Drawn(), (std::vector<std::pair<int, int>>{{128, 128}}));
}

TEST_F(UiTest, TextIsWholeAgainAfterATypingThatWasStopped) {
    const Ref<Label> label = Box("label", {0, 0, 400, 100})->Add<Label>();
    // Leaves only the letters to be counted.
    label->object().Get<Image>()->SetEnabled(false);
    label->SetText("Waiting");
    const size_t letters = Drawn().size();
    const Tween typing = label->TypeTo("Wanting", 1);
    Run(0.2f);
    EXPECT_LT(Drawn().size(), letters);
    typing.Drop();
    // The same text as before the typing: it must not be passed over as unchanged, or part of the
    // letters would stay hidden.
    label->SetText("Waiting");
    EXPECT_EQ(Drawn().size(), letters);
}

TEST_F(UiTest, ACanvasStandsInTheWorldAndIsTouchedThere) {
    const Ref<Camera> camera = Object::Create("Camera")->Add<Camera>();
    const Ref<Object> unit = Object::Create("unit");
    unit->SetActive(false);
    const Ref<Object> board = Object::Create("board", unit);
    board->Add<Canvas>()->SetInWorld(true);
    // 100 units of the bar become one unit of the world.
    board->transform.SetLocalScale({0.01f, 0.01f, 1});
    const Ref<Object> bar = Box("bar", {-50, -10, 100, 20}, board);
    bar->Get<UiRect>()->SetAnchor(Anchor::Center);
    bar->Get<UiRect>()->SetAnchoredPosition({});
    unit->SetActive(true);
    unit->transform.SetPosition({2, 1, 0});
    World::Step();

    const Vec2 middle = camera->ToScreen({2, 1, 0});
    // The bar reaches 50 to each side of its middle, so 45 hits and 55 misses.
    EXPECT_EQ(Pointer::TopAt(middle + Vec2{45, 0}), bar);
    EXPECT_EQ(Pointer::TopAt(middle + Vec2{55, 0}), nullptr);
    EXPECT_EQ(Drawn().size(), 1u) << "the bar, once";
}
