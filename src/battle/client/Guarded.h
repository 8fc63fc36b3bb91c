// What fails in one part of a battle's frame must not keep the others from their work.
#pragma once

#include <string_view>

#include "engine/core/Log.h"

template <class Work>
void Guarded(std::string_view part, Work work) {
    try {
        work();
    } catch (...) {
        LogFailure(part);
    }
}
