// The machine's loudspeaker. Without one the game goes on in silence, until there is one again.
#pragma once

#include <cstdint>

namespace SoundDevice {
void Open();
void Pause(bool paused);  // while the application is in the background: the machine may rest
void Lose(uint32_t id);   // the system has taken it away
void Pass(double seconds);
void Close();
}  // namespace SoundDevice
