// The machine's loudspeaker. Without one the game goes on in silence.
#pragma once

namespace SoundDevice {
void Open();
void Pause(bool paused);  // while the application is in the background
void Close();
}  // namespace SoundDevice
