// The few keys of a keyboard that our own tools listen to. The game itself is played without any.
#pragma once

enum class ToolKey { Up, Down, Left, Right, Console };

namespace Keys {
bool WasReleased(ToolKey key);  // in this frame
void Release(ToolKey key);      // by the platform or a test; taken up at the beginning of the next frame
}  // namespace Keys
