// Finished clips, as numbers.
#pragma once

#include <array>

#include "../assets/Loudness.h"
#include "../assets/Spectrum.h"
#include "engine/audio/Clip.h"

double Decibels(double power);
Stereo ReadClip(const Clip& clip, uint32_t take = 0, double volume = 1);
Samples Middle(const Stereo& x);  // what a phone plays

Samples PowerOf(const Samples& x, size_t from, size_t length, Spectrum& spectrum);
// Energy in 40 bands from 60 Hz to 16 kHz, a row every 20 ms.
constexpr int BANDS = 40;
using Picture = std::vector<std::array<double, BANDS>>;
Picture PictureOf(Samples x);
// How far the first 0.2 s of a sound stand out of what else is heard, in dB, in the bands that make it.
double StandsOut(const Samples& sound, const Samples& others);
