// The interface's steps of a frame, and its part of the picture.
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/draw/Picture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Elements.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollView.h"

[[maybe_unused]] static const bool joined = [] {
    World::AddStage(World::Stage::Pointer, [](float) {
        for (Canvas* canvas : Canvas::All()) canvas->FitToScreen();
        Pointer::Step();
    });
    World::AddStage(World::Stage::Scrolling, [](float) { ScrollView::StepAll(World::UnscaledDelta()); });
    World::AddStage(World::Stage::Layout, [](float) { Layout::ArrangeAll(); });
    // What the interface draws itself must be known before the world is drawn.
    Picture::AddPainter(-1000, [](DrawList&) { Elements::Now(); });
    Picture::AddPainter(0, [](DrawList& list) { Elements::Now().Draw(list); });
    return true;
}();
