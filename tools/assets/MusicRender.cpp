#include "MusicRender.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <future>
#include <set>

#include "SoundFont.h"
#include "Spectrum.h"
#include "engine/audio/SoftCeiling.h"

namespace {

struct Event {
    enum Kind { Program, Off, Control, On };  // in the order in which those of one moment are sent
    size_t when;
    Kind kind;
    int a, b;
};

// The messages of one part. A looping piece is played twice, so that the second pass hears the end of the first.
std::vector<Event> EventsOf(const Piece& piece, const std::string& label, const std::vector<Note>& notes, double length,
                            size_t total) {
    const double eighth = 30 / piece.Tempo(), swing = piece.keys.Value("swing", 0);
    const Keys& part = piece.parts.at(label);
    const auto seconds = [&](double at) { return (at + (std::fmod(at, 2) == 1 ? swing : 0)) * eighth; };
    std::vector<Event> events;
    const auto add = [&](double at, Event::Kind kind, int a, int b) {
        events.push_back({size_t(at * RATE + 0.5), kind, a, b});
    };

    const bool kit = part.Has("kit");
    add(0, Event::Program, kit ? 128 : 0, kit ? 0 : InstrumentNumber(part.Text("of")));
    add(0, Event::Control, 7, 100);
    add(0, Event::Control, 10, 64 + int(part.Value("pan", 0)));
    add(0, Event::Control, 91, int(part.Value("room", 50)));
    add(0, Event::Control, 11, 112);

    const Chance luck{SeedOf(piece.name)};
    const double loose = part.Value("loose", 7) / 1000, swell = part.Value("swell", 0);
    for (int turn = 0; turn < (piece.Loops() ? 2 : 1); ++turn) {
        const double begin = turn * double(total) / RATE;
        for (size_t i = 0; i < notes.size(); ++i) {
            const Note& note = notes[i];
            if (note.part != label) continue;
            const double start = std::max(0.0, seconds(note.start) + loose * (luck.At(2 * i) - 0.3)) + begin;
            const double force = note.force * (0.95 + 0.1 * luck.At(2 * i + 1));
            add(start, Event::On, note.key, std::clamp(int(std::nearbyint(force)), 1, 127));

            // The same key struck anew ends the old note just before.
            const auto again = std::find_if(notes.begin() + long(i) + 1, notes.end(),
                                            [&](const Note& n) { return n.key == note.key && n.part == label; });
            double stop = start + std::max(0.04, note.length * eighth);
            if (again != notes.end()) stop = std::min(stop, seconds(again->start) + begin - 0.012);
            add(std::max(0.0, stop), Event::Off, note.key, 0);

            if (!part.Has("swell")) continue;
            if (note.length < 3) {
                add(start, Event::Control, 11, 112);
                add(start, Event::Control, 1, 0);
                continue;
            }
            for (double s = 0; s < note.length; s += 0.5) {  // long notes breathe, and tremble late
                const double x = std::min(1.0, 0.15 + s / note.length);
                add(start + s * eighth, Event::Control, 11, int(127 * (0.72 + 0.28 * std::sin(M_PI * x))));
                add(start + s * eighth, Event::Control, 1, int(std::min(1.0, std::max(0.0, s - 1.5) / 2) * swell));
            }
        }
    }
    std::stable_sort(events.begin(), events.end(), [](const Event& a, const Event& b) {
        return a.when != b.when ? a.when < b.when : a.kind < b.kind;
    });
    return events;
}

// Filters by a curve over frequency. The length is rounded up so that the spectrum is quick.
void Equalise(Stereo& x, const std::function<double(double)>& gain) {
    const size_t n = (x.size() + 65535) / 65536 * 65536;
    Spectrum spectrum(n);
    Samples gains(n / 2 + 1);
    for (size_t i = 0; i < gains.size(); ++i) gains[i] = gain(spectrum.Frequency(i)) / double(n);
    for (Samples* side : {&x.left, &x.right}) {
        std::copy(side->begin(), side->end(), spectrum.Time().begin());
        std::fill(spectrum.Time().begin() + long(side->size()), spectrum.Time().end(), 0);
        spectrum.Forward();
        for (size_t i = 0; i < gains.size(); ++i) spectrum.Bins()[i] *= gains[i];
        spectrum.Back();
        std::copy_n(spectrum.Time().begin(), side->size(), side->begin());
    }
}

// Power of each half second (at least one) from `begin` on, with the ear's weighting of ITU-R BS.1770.
Samples Heard(const Stereo& x, size_t begin = 0) {
    constexpr size_t BLOCK = RATE / 2;
    Spectrum spectrum(BLOCK);
    Samples gain(BLOCK / 2 + 1);
    for (size_t i = 0; i < gain.size(); ++i) gain[i] = EarPower(spectrum.Frequency(i));
    Samples blocks(std::max<size_t>(1, (x.size() - begin) / BLOCK));
    for (size_t b = 0; b < blocks.size(); ++b)
        for (const Samples* side : {&x.left, &x.right}) {
            const size_t from = begin + b * BLOCK, count = std::min(BLOCK, side->size() - from);
            std::copy_n(side->begin() + long(from), count, spectrum.Time().begin());
            std::fill(spectrum.Time().begin() + long(count), spectrum.Time().end(), 0);
            spectrum.Forward();
            for (size_t i = 0; i < gain.size(); ++i)
                blocks[b] += std::norm(spectrum.Bins()[i]) * gain[i] * 2 / BLOCK / BLOCK;
        }
    return blocks;
}

double Mean(const Samples& x) {
    double sum = 0;
    for (const double v : x) sum += v;
    return sum / double(x.size());
}

template <class Change>
void Each(Stereo& x, Change change) {
    for (Samples* side : {&x.left, &x.right})
        for (size_t i = 0; i < side->size(); ++i) (*side)[i] = change((*side)[i], i);
}

// One part alone, as loud as its `level` says while it plays.
Stereo Stem(const Piece& piece, const std::string& label, const std::vector<Note>& notes, double length, size_t total) {
    const std::vector<Event> events = EventsOf(piece, label, notes, length, total);
    const Keys& part = piece.parts.at(label);
    const double tail = piece.Loops() ? double(MUSIC_OVERLAP) / RATE + 0.2 : piece.keys.Value("tail", 2.5);
    const size_t end = (total + size_t(tail * RATE)) / 64 * 64;

    const SoundFont::Lease font;
    // Notes begin inside their recording, or everything drags; a soft pad may swell in. One channel for each amount.
    std::map<int, int> channelOf;
    std::set<int> channels;
    for (const Event& event : events)
        if (event.kind == Event::On && !channelOf.count(event.a))
            channels.insert(channelOf[event.a] = part.Has("of") && !part.Has("soft")
                                                     ? font->Skip(InstrumentNumber(part.Text("of")), event.a) / 1000
                                                     : 0);

    font->Silence(true);
    for (const int channel : channels) font->SetSkip(channel, channel * 1000);
    const std::vector<std::string> room = Split(piece.keys.Text("room", "0.55:0.35:0.5"), ':');
    if (room.size() != 3) throw std::runtime_error("room should be size:damp:wet");
    font->SetReverb(Number(room[0]), Number(room[1]), Number(room[2]));

    std::vector<float> left(end), right(end);
    size_t at = 0;
    for (const Event& event : events) {
        if (event.when >= end) break;
        if (event.when > at) font->Write(&left[at], &right[at], event.when - at);
        at = event.when;
        switch (event.kind) {
            case Event::On: font->On(channelOf[event.a], event.a, event.b); break;
            case Event::Off: font->Off(channelOf[event.a], event.a); break;
            case Event::Control:
                for (const int channel : channels) font->Control(channel, event.a, event.b);
                break;
            case Event::Program:
                for (const int channel : channels) font->Program(channel, event.a, event.b);
                break;
        }
    }
    font->Write(&left[at], &right[at], end - at);
    for (const int channel : channels) font->SetSkip(channel, 0);

    Stereo x{Samples(left.begin(), left.end()), Samples(right.begin(), right.end())};
    if (part.Has("drive")) {  // overtones, so that a phone plays the bass line
        const double drive = part.Value("drive") / std::max(Peak(x.left), Peak(x.right));
        Each(x, [drive](double v, size_t) { return std::tanh(v * drive); });
    }
    const Samples power = Heard(x);
    const double audible = *std::max_element(power.begin(), power.end()) / 100;
    Samples busy;
    std::copy_if(power.begin(), power.end(), std::back_inserter(busy), [audible](double p) { return p > audible; });
    const double gain = Gain(part.Value("level", -8)) / std::sqrt((busy.empty() ? 0 : Mean(busy)) + 1e-12);
    Each(x, [gain](double v, size_t) { return v * gain; });
    return x;
}

// Brings the quiet and the loud stretches of a loop nearer, and lets its end flow into the place it jumps back to.
void EvenOutLoop(Stereo& x, size_t total) {
    const size_t begin = MUSIC_OVERLAP;
    for (Samples* side : {&x.left, &x.right}) side->resize(total + begin);
    const Samples blocks = Heard(x, begin);
    const long count = long(blocks.size());
    Samples slow(blocks.size()), gain(blocks.size() + 2);
    for (long i = 0; i < count; ++i)
        for (long d = -3; d <= 3; ++d) slow[size_t(i)] += blocks[size_t((i - d + 7 * count) % count)] / 7;
    const double mean = Mean(slow);
    for (size_t i = 0; i < slow.size(); ++i)
        gain[i + 1] = std::clamp(std::pow(mean / (slow[i] + 1e-12), 0.25), 0.5, 2.0);
    gain.front() = gain[slow.size()];  // a ring, so that the seam stays seamless
    gain.back() = gain[1];
    Line ring{{}, gain};
    for (size_t i = 0; i < gain.size(); ++i) ring.at.push_back((double(i) - 0.5) * double(total) / double(slow.size()));
    Samples ringAt(total);
    for (size_t i = 0; i < total; ++i) ringAt[i] = ring(double(i));
    Each(x, [&](double v, size_t i) { return v * ringAt[(i + total - begin % total) % total]; });

    const size_t blend = RATE / 10;
    for (Samples* side : {&x.left, &x.right})
        for (size_t i = 0; i < blend; ++i) {
            const double w = double(i) / double(blend - 1);
            double& late = (*side)[side->size() - blend + i];
            late = late * (1 - w) + (*side)[begin - blend + i] * w;
        }
}

void CutTail(Stereo& x) {
    size_t end = x.size();
    while (end > 0 && std::max(std::abs(x.left[end - 1]), std::abs(x.right[end - 1])) <= 0.002) --end;
    const size_t fade = std::min<size_t>(end, size_t(0.4 * RATE));
    for (Samples* side : {&x.left, &x.right}) {
        side->resize(end);
        for (size_t i = 0; i < fade; ++i) (*side)[end - fade + i] *= 1 - double(i) / double(fade - 1);
    }
}

}  // namespace

Recording Perform(const Piece& piece) {
    double length = 0;
    const std::vector<Note> notes = piece.Notes(length);
    // FluidSynth starts notes every 64 samples: a multiple keeps both passes alike.
    const size_t total = size_t(std::nearbyint(length * 30 / piece.Tempo() * RATE / 64)) * 64;
    std::set<std::string> labels;
    for (const Note& note : notes) labels.insert(note.part);
    std::vector<std::future<Stereo>> stems;
    for (const std::string& label : labels)
        stems.push_back(
            std::async(std::launch::async, [&, label] { return Stem(piece, label, notes, length, total); }));
    Stereo mix;
    for (std::future<Stereo>& stem : stems) {
        const Stereo x = stem.get();
        MixIn(mix.left, x.left, 0);
        MixIn(mix.right, x.right, 0);
    }

    const double dip = piece.keys.Value("dip", 0);  // room at 2.5 kHz, where the effects live
    Equalise(mix, [dip](double f) {
        const double octaves = std::log2(std::max(f, 1.0) / 2500) / 0.9;
        return f * f / (f * f + 50.0 * 50.0) * std::pow(10, -dip / 20 * std::exp(-octaves * octaves));
    });
    double power = 0;
    if (piece.Loops()) {
        EvenOutLoop(mix, total);
        power = Mean(Heard(mix, MUSIC_OVERLAP));
    } else {
        const Samples blocks = Heard(mix);
        power = *std::max_element(blocks.begin(), blocks.end());
    }
    const double gain = Gain(piece.keys.Value("loud", piece.Loops() ? -22 : -16) - 10 * std::log10(power));
    Each(mix, [gain](double v, size_t) { return SoftCeiling(v * gain); });
    if (!piece.Loops()) CutTail(mix);
    return {std::move(mix), total};
}
