/*
 * Lets a script install the debug console and toggle its page by key.
 */
#include "Script.h"
#include "debug/DebugConsole.h"
#include "engine/core/Keys.h"

PLAY_STEP(debug, ": as with ./run --debug, from the next scene on") {
    DebugConsole::Install();
}
PLAY_STEP(console, ": the key that opens and closes the options page") {
    Keys::Release(ToolKey::Console);
    game.Step(3);
}
