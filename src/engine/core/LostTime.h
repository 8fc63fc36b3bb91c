// Real time that this game's frames have not made up for. A slow device plays late; what another player's game may have
// done meanwhile is measured with this.
#pragma once

namespace LostTime {
inline double seconds = 0;  // since the start
}
