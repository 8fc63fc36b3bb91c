// The one screen without a window of this process. Drawings that are loaded belong to it, so it is never given back.
#pragma once

#include "engine/platform/Screen.h"

Screen& SharedScreen(Vec2 size);
// For those who rarely draw: until they ask for the screen, letters wait in plain memory and drawings on the disk.
void MayNeedSharedScreen();
