// Objects that come and go often: given back, they wait for their next life.
#pragma once

#include <string_view>

#include "engine/scene/Template.h"

namespace Pool {
// Makes objects of this template ahead of time.
void Preload(std::string_view templateName, int count);

// The one that was given back last, or a new one; active, at the template's place below the parent. None when there is
// no such template. The enabled hooks run again, the created and start hooks do not.
Ref<Object> Take(std::string_view templateName, Ref<Object> parent = nullptr);

// Leaves its parent and turns inactive within the call; every Ref to it reads as none. Pooled objects below it go back
// on their own. What is gone already does no harm, and what came from no pool is destroyed.
void GiveBack(Ref<Object> object);
void GiveBackAll();  // whatever is in use

// Destroys what waits; those in use stay.
void Clear();
}  // namespace Pool
