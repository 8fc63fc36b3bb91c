// The wall clock of tools and tests: it runs with the frames, and jumps when it is told to.
#pragma once

#include <cstdint>

class HandClock {
public:
    explicit HandClock(int64_t now);  // seconds since 1970 (UTC)
    ~HandClock();
    HandClock(const HandClock&) = delete;
    HandClock& operator=(const HandClock&) = delete;

    void Set(int64_t now);  // also after World::Clear, which forgets it
};
