// Memory that was freed stays with the process, for whatever is made next.
#pragma once

namespace Heap {
// For a process that draws. Pictures on their way into the graphics memory are large and short-lived: their room goes
// back at once. What the driver takes and frees in every frame stays, as asking the system for it would cost more than
// the frame.
void PrepareForDrawing();
void GiveBack();        // all that is free, to the system: takes longer than a frame has
void GiveBackExcess();  // the same, but only if much has become free since the last time
// For the rest of a process that changes scenes by the hundred: nothing goes back, and no page has to be fetched twice.
void KeepEverything();
}  // namespace Heap
