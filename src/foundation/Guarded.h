// What fails in one part, of a battle's frame or of the menu, must not keep the others from their work.
#pragma once

#include <string_view>

#include "engine/core/Log.h"

template <class Work>
bool Guarded(std::string_view part, Work work) {
    try {
        work();
        return true;
    } catch (...) {
        LogFailure(part);
        return false;
    }
}
