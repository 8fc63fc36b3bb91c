#include "Play.h"

#include <cstdio>

#include "engine/core/Input.h"
#include "engine/draw/Picture.h"

bool Play::AddClick(const std::string& text) {
    Vec2 at;
    float time = 0;
    if (std::sscanf(text.c_str(), "%f,%f@%f", &at.x, &at.y, &time) != 3) return false;
    moves_.push_back({at, at, time, 0.1f});
    return true;
}

bool Play::AddDrag(const std::string& text) {
    Vec2 from, to;
    float time = 0;
    if (std::sscanf(text.c_str(), "%f,%f-%f,%f@%f", &from.x, &from.y, &to.x, &to.y, &time) != 5) return false;
    moves_.push_back({from, to, time, 0.5f});
    return true;
}

void Play::Step(float time, Vec2 pixels) {
    const Vec2 canvas = Picture::CanvasSize(pixels);
    const auto toCanvas = [&](Vec2 p) { return Vec2{p.x / pixels.x * canvas.x, (1 - p.y / pixels.y) * canvas.y}; };
    for (size_t i = 0; i < moves_.size(); ++i) {
        Move& move = moves_[i];
        const int finger = int(i);
        if (move.state == Move::Over || time < move.start) continue;
        const Vec2 position = toCanvas(Lerp(move.from, move.to, (time - move.start) / move.seconds));
        if (move.state == Move::Waiting) {
            Input::FingerDown(finger, position);
            move.state = Move::Down;
        } else if (time < move.start + move.seconds) {
            Input::FingerMoved(finger, position);
        } else {
            Input::FingerUp(finger, position);
            move.state = Move::Over;
        }
    }
}
