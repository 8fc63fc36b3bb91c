// One frame's picture: the world as the main camera sees it, then what the painters add.
#pragma once

#include <functional>
#include <string_view>

#include "engine/core/Log.h"
#include "engine/draw/DrawList.h"

namespace Picture {
// A painter's list has the canvas as its view. Smaller orders first: the interface is 0, debug drawing 100;
// those below 0 come before the world.
void AddPainter(int order, std::function<void(DrawList&)> paint);

void Draw(DrawList& list, Vec2 pixels);
Vec2 LastPixels();  // zero before the first picture

// The canvas on a screen of so many pixels: 1920 x 1080, longer in one direction when the screen is wider or taller.
Vec2 CanvasSize(Vec2 pixels);
// Of so many pixels, those that the picture fills. Only a desktop's longest screens have bands beside it.
Vec2 FilledPart(Vec2 pixels);

// What fails while it draws spoils nothing else.
template <class Paint>
void Guarded(DrawList& list, std::string_view name, Paint&& paint) {
    const DrawList::Level level = list.Now();
    try {
        paint();
    } catch (...) {
        LogFailure(name);
        list.GoBack(level);
    }
}
}  // namespace Picture
