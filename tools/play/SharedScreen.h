// The one screen without a window of this process. Drawings that are loaded belong to it, so it is never given back.
#pragma once

#include "engine/platform/Screen.h"

Screen& SharedScreen(Vec2 size);
// For those who rarely draw: what is loaded waits in plain memory, which costs a fraction, until the screen is asked
// for.
void MayNeedSharedScreen();
