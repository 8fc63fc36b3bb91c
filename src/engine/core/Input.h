// Fingers, the mouse as a finger, and the back key, in canvas units: 1920 x 1080, more on wider or taller screens,
// origin at the lower left.
#pragma once

#include <optional>
#include <span>
#include <string>

#include "engine/core/Math.h"

struct Touch {
    enum Phase { Began, Moved, Still, Ended, Cancelled };
    int finger = 0;  // the mouse is finger 0
    Phase phase = Began;
    Vec2 position, previous;
};

// What was typed: text, or a key that edits it.
struct Typing {
    enum Key { Text, Backspace, Delete, Left, Right, Home, End, Enter, Tab, Escape };
    Key key = Text;
    std::string text;
};

namespace Input {
std::span<const Touch> Touches();  // a finished one is here for exactly one more frame, as Ended
bool BackPressed();                // in this frame
bool TakeBack();                   // the same, and nobody after sees it
std::optional<Vec2> Hover();       // the mouse, also when no button is down; none on a touch screen
float Wheel();                     // notches in this frame, up is positive
std::span<const Typing> Typed();   // in this frame, in order
// An input field that has the focus asks for the platform's text input.
void AskForText(bool on);
bool IsTextAskedFor();
Vec2 ScreenSize();
Rect SafeArea();

// What the platform, the tests and scripted play put in. Taken up at the beginning of the next frame.
void FingerDown(int finger, Vec2 position);
void FingerMoved(int finger, Vec2 position);
void FingerUp(int finger, Vec2 position);
void CancelTouches();  // focus lost, finger left the window
void PressBack();
void HoverAt(std::optional<Vec2> position);
void TurnWheel(float notches);
void Type(Typing typing);
void SetScreen(Vec2 size, Rect safeArea);
}  // namespace Input
