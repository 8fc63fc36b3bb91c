// Drawings are loaded and letters are made when they are first drawn, which would hold up that frame. A rehearsal
// behind a loading screen draws everything once where nobody sees it, also what is switched off.
#pragma once

class Object;

void Rehearse(const Object& screen);
// The screen has ended, and the next needs the room: all drawings of the interface, and all letters, leave the graphics
// memory. What is drawn again comes back.
void PutRehearsedAway();
