// Drawings are loaded and letters are made when they are first drawn, which would hold up that frame. A rehearsal
// behind a loading screen draws everything once where nobody sees it, also what is switched off.
#pragma once

class Object;

void Rehearse(const Object& screen);
