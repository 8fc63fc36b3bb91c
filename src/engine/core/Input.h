// Fingers, the mouse as a finger, and the back key, in canvas units: 1920 x 1080, more on wider or taller screens,
// origin at the lower left.
#pragma once

#include <span>
#include <string>

#include "engine/core/Math.h"

struct Touch {
    enum Phase { Began, Moved, Still, Ended, Cancelled };
    int finger = 0;  // the mouse is finger 0
    Phase phase = Began;
    Vec2 position, previous;
};

namespace Input {
std::span<const Touch> Touches();      // a finished one is here for exactly one more frame, as Ended
bool BackPressed();                    // in this frame
Vec2 ScreenSize();
Rect SafeArea();

// What the platform, the tests and scripted play put in. Taken up at the beginning of the next frame.
void FingerDown(int finger, Vec2 position);
void FingerMoved(int finger, Vec2 position);
void FingerUp(int finger, Vec2 position);
void CancelTouches();                  // focus lost, finger left the window
void PressBack();
void TypeText(std::string text);       // what the platform's text input delivers
void SetScreen(Vec2 size, Rect safeArea);
}  // namespace Input
