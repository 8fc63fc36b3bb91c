// The clocks of the machine on which tools and tests play: they run with the frames, and jump when they are told to.
#pragma once

#include <cstdint>

class HandClock {
public:
    explicit HandClock(int64_t now);  // seconds since 1970 (UTC)
    ~HandClock();
    HandClock(const HandClock&) = delete;
    HandClock& operator=(const HandClock&) = delete;

    void Set(int64_t now);          // so much time has passed. Also after World::Clear, which forgets it
    void SetWallOnly(int64_t now);  // somebody has put the clock there, and no time has passed
    void RestartMachine() { ++boots; }

    // What a device without a platform goes by.
    static int64_t SetBy() { return setBy; }  // seconds by which the wall's clock was put forward, all in all
    static int Boots() { return boots; }

private:
    static inline int64_t setBy = 0;
    static inline int boots = 1;
};
