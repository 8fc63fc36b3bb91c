/*
 * Turns sound into figures that can be compared. ReadClip unpacks a clip into left and right
 * samples and Middle folds them into one channel. PowerOf takes the spectrum of one window,
 * PictureOf strings such windows into rows of bands, and StandsOut sums two pictures over time to
 * compare a sound with its surroundings.
 */
#include "Clips.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/SoundReader.h"

// The tiny addend keeps the logarithm finite: silence gives -120 dB, a power of 0.01 gives -20.
double Decibels(double power) {
    return 10 * std::log10(power + 1e-12);
}

Stereo ReadClip(const Clip& clip, uint32_t take, double volume) {
    const auto reader = SoundReader::Open(clip, take);
    // Zeros to begin with: a clip that cannot be opened comes out as silence of its full length.
    std::vector<float> both(2 * clip.Header().frames[take]);
    if (reader) reader->Read(both.data(), both.size() / 2, false);
    Stereo x;
    for (size_t i = 0; i < both.size(); i += 2) {
        x.left.push_back(double(both[i]) * volume);
        x.right.push_back(double(both[i + 1]) * volume);
    }
    return x;
}

Samples Middle(const Stereo& x) {
    Samples mono(x.size());
    for (size_t i = 0; i < mono.size(); ++i) mono[i] = (x.left[i] + x.right[i]) / 2;
    return mono;
}

// Where the spectrum is longer than the window, or the window reaches past the end of x, zeros
// fill the rest.
Samples PowerOf(const Samples& x, size_t from, size_t length, Spectrum& spectrum) {
    for (size_t i = 0; i < spectrum.Time().size(); ++i) {
        const double window = 0.5 - 0.5 * std::cos(2 * M_PI * double(i) / double(length));
        spectrum.Time()[i] = i < length && from + i < x.size() ? x[from + i] * window : 0;
    }
    spectrum.Forward();
    Samples power;
    for (const auto& bin : spectrum.Bins()) power.push_back(std::norm(bin) / double(length));
    return power;
}

Picture PictureOf(Samples x) {
    constexpr size_t WIDTH = 2048, STEP = RATE / 50;
    x.insert(x.begin(), WIDTH / 2, 0);  // the window is widest in its middle: there the blow must fall
    Spectrum spectrum(WIDTH);
    Picture rows;
    for (size_t from = 0; from < x.size(); from += STEP) {
        const Samples power = PowerOf(x, from, WIDTH, spectrum);
        rows.emplace_back();
        for (size_t i = 0; i < power.size(); ++i) {
            // Bands are equally wide in pitch: 60 Hz falls at 0, about 980 Hz at 20, and 16 kHz at
            // 40, which is already outside. The floor of 1 Hz keeps the logarithm finite, and such
            // a bin gets a negative band and is skipped.
            const double band = std::log(std::max(spectrum.Frequency(i), 1.0) / 60) / std::log(16000.0 / 60) * BANDS;
            if (band >= 0 && band < BANDS) rows.back()[size_t(band)] += power[i];
        }
    }
    return rows;
}

double StandsOut(const Samples& sound, const Samples& others) {
    const auto bandsOf = [](Samples x) {
        x.resize(RATE / 5);
        std::array<double, BANDS> bands{};
        for (const auto& row : PictureOf(std::move(x)))
            for (size_t b = 0; b < BANDS; ++b) bands[b] += row[b];
        return bands;
    };
    const auto mine = bandsOf(sound), theirs = bandsOf(others);
    // Only bands within 10 dB of the sound's strongest count. A silent sound has none and keeps
    // the -100.
    const double top = std::ranges::max(mine);
    double best = -100;
    for (size_t b = 0; b < BANDS; ++b)
        if (mine[b] > top / 10) best = std::max(best, Decibels(mine[b] / (theirs[b] + 1e-12)));
    return best;
}
