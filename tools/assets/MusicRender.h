// Plays a piece through the sound font and masters it.
#pragma once

#include "Loudness.h"
#include "MusicScore.h"

constexpr int MUSIC_OVERLAP = 3 * RATE;  // a looping piece is its length plus this; it repeats from here

struct Recording {
    Stereo sound;
    size_t loopLength;
};
Recording Perform(const Piece& piece);
