// The player's choice between rich and light graphics. The profile sets it when it is loaded and when the choice
// changes.
#pragma once

struct GraphicsQuality {
    inline static bool IsHigh = true;
};
