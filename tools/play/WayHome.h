// Out of wherever the game is, by the buttons that any player would find.
#pragma once

#include "Driver.h"

constexpr float STUCK_SECONDS = 60;  // of the game's time without a way on

// Closes dialogs, gives up a battle and waits for what is being paid out, until the start-battle page is at rest. Does
// what a lesson asks for on the way; a lesson's battle has no way out, and there it ends with one such step.
void GoHome(Driver& game);
