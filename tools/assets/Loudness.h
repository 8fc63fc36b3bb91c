// How loud a sound is to the ear, by EBU R128 (ITU-R BS.1770). What is one-sided is heard from the middle.
#pragma once

#include "SoundDsp.h"

struct Stereo {
    Samples left, right;
    size_t size() const { return left.size(); }
};

namespace Loudness {
double Whole(const Stereo& x);     // integrated, in LUFS: silence and what is far quieter don't count
double Loudest(const Stereo& x);   // of any 0.4 s; a shorter sound is followed by silence
double TruePeak(const Stereo& x);  // in dB, between the samples too
}  // namespace Loudness
