/*
 * Turns the notes of a piece into finished stereo sound. Perform splits the notes by part and
 * plays each part on a thread of its own: EventsOf makes timed messages of the notes, PlayPart
 * feeds them to a leased synthesizer, sets the part's level and adds it to a shared Sum under its
 * lock. The mix is then filtered, given reflections and mastered, a loop in one way and a cue in
 * another. Times are in eighths in the notes, in seconds while events are worked out and in
 * samples from then on.
 */
#include "MusicRender.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <future>
#include <mutex>
#include <set>

#include "SoundFont.h"
#include "Spectrum.h"

namespace {

struct Event {
    // Off comes before On, so that a key released and struck at one moment sounds again, and Tune
    // and Shade come before the On that they are meant for.
    enum Kind { Program, Pan, Control, Off, Tune, Shade, On };  // in the order in which those of one moment are sent
    size_t when;
    Kind kind;
    int a, b;
    size_t desk = 0;
};

// Strings, horns and choir are several people: not quite together, not quite in tune, side by side.
struct Desk {
    double late;  // seconds
    int cents, pan;
};
std::vector<Desk> DesksOf(const Keys& part) {
    static const std::set<std::string> CROWDS = {"strings", "slowstrings", "horn", "choir"};
    if (!CROWDS.count(part.Text("of", ""))) return {{0, 0, 0}};
    return {{0, 0, 0}, {0.012, -8, -16}, {0.025, 8, 16}};
}

// How far a part leans behind the beat, in seconds.
double LeanOf(const Keys& part) {
    static const std::map<std::string, double> LEANS = {{"strings", 0.007}, {"slowstrings", 0.009}, {"choir", 0.009},
                                                        {"horn", 0.005},    {"cello", 0.005},       {"tuba", 0.004},
                                                        {"snare", -0.006},  {"hat", -0.004}};
    const auto found = LEANS.find(part.Text(part.Has("kit") ? "kit" : "of", ""));
    return found == LEANS.end() ? 0 : found->second;
}

// How far each note strays from the beat, in seconds. Those of one chord come neither as one nor apart.
std::vector<double> StraysOf(const std::vector<Note>& notes, double lean, const Chance& luck) {
    constexpr double STRAY = 0.012, CLOSEST = 0.0095, WIDEST = 0.0135;
    std::vector<double> strays(notes.size());
    std::map<double, std::vector<size_t>> chords;
    for (size_t i = 0; i < notes.size(); ++i) {
        strays[i] = STRAY * luck.Signed(3 * i);
        chords[notes[i].start].push_back(i);
    }
    for (const auto& [start, chord] : chords) {
        if (chord.size() == 1) continue;
        const auto [earliest, latest] = std::ranges::minmax(chord, {}, [&](size_t i) { return strays[i]; });
        const double first = strays[earliest], last = strays[latest];
        // Strays of -6 and 6 ms lie half of the widest distance apart, so the spread is 9.5 + 4 *
        // 0.5 = 11.5 ms.
        const double spread = CLOSEST + (WIDEST - CLOSEST) * (last - first) / (2 * STRAY);
        // The middle may move as far as keeps the whole chord within STRAY: with that spread 12 -
        // 5.75 = 6.25 ms either way. At the very start there is no earlier time to stray into, so
        // the chord spreads from 0 upward.
        const double room = start > 0 ? STRAY - spread / 2 : 0, middle = std::clamp((first + last) / 2, -room, room);
        for (const size_t i : chord)
            strays[i] = middle + spread * ((strays[i] - first) / (last - first) - (start > 0 ? 0.5 : 0));
    }
    for (double& stray : strays) stray += lean;
    return strays;
}

// The messages of one part. A looping piece is played twice, so that the second pass hears the end of the first.
std::vector<Event> EventsOf(const Piece& piece, const Keys& part, const std::vector<Note>& notes,
                            const std::vector<Desk>& desks, size_t total) {
    constexpr double FORCE = 0.12, DRUM_CENTS = 30, DRUM_SHADE = 500;
    // An eighth in seconds: at tempo 120 it is 30 / 120 = 0.25.
    const double eighth = 30 / piece.Tempo(), swing = piece.keys.Value("swing", 0);
    // Swing delays just what starts exactly on an odd eighth: with a swing of 0.3 at tempo 120,
    // eighth 3 comes at 3.3 * 0.25 = 0.825 s. Sixteenths stay where they are.
    const auto seconds = [&](double at) { return (at + (std::fmod(at, 2) == 1 ? swing : 0)) * eighth; };
    std::vector<Event> events;
    const auto add = [&](double at, Event::Kind kind, int a, int b, size_t desk = 0) {
        events.push_back({size_t(std::max(at, 0.0) * RATE + 0.5), kind, a, b, desk});
    };

    const bool isKit = part.Has("kit"), isDrum = isKit || part.Has("hit");
    add(0, Event::Program, isKit ? 128 : 0, isKit ? 0 : InstrumentNumber(part.Text("of")));
    add(0, Event::Control, 7, 100);
    add(0, Event::Control, 91, int(part.Value("room", 50)));
    add(0, Event::Control, 11, 112);
    for (size_t desk = 0; desk < desks.size(); ++desk)
        add(0, Event::Pan, std::clamp(64 + int(part.Value("pan", 0)) + desks[desk].pan, 0, 127), 0, desk);

    // The seed comes from the names of piece and part. Note i draws the numbers 3i to 3i + 2, for
    // time, force and tune, so a note strays alike in both passes of a loop.
    const Chance luck{SeedOf(piece.name + notes[0].part)};
    const double swell = part.Value("swell", 0);
    const std::vector<double> strays = StraysOf(notes, LeanOf(part), luck);
    std::map<int, size_t> next;  // by key: where it is struck anew
    std::vector<size_t> again(notes.size());
    // Walks backward, so that `next` holds the nearest later note of the same key; notes.size()
    // stands for none. This relies on notes sorted by start.
    for (size_t i = notes.size(); i-- > 0;) {
        const auto found = next.find(notes[i].key);
        again[i] = found == next.end() ? notes.size() : found->second;
        next[notes[i].key] = i;
    }
    // The second pass is written out whole, but PlayPart stops at its own end, a little over three
    // seconds into it.
    for (int turn = 0; turn < (piece.Loops() ? 2 : 1); ++turn) {
        const double begin = turn * double(total) / RATE;
        for (size_t i = 0; i < notes.size(); ++i) {
            const Note& note = notes[i];
            const double start = std::max(0.0, seconds(note.start) + strays[i]) + begin;
            const double force = note.force * (1 + FORCE * luck.Signed(3 * i + 1));
            double stop = start + std::max(0.04, note.length * eighth);
            // The same key struck anew ends the old note just before.
            if (again[i] < notes.size())
                stop = std::min(stop, seconds(notes[again[i]].start) + strays[again[i]] + begin - 0.012);
            for (size_t desk = 0; desk < desks.size(); ++desk) {
                // A MIDI note-on with velocity 0 means release, so the force stays at 1 or more.
                add(start + desks[desk].late, Event::On, note.key, std::clamp(int(std::nearbyint(force)), 1, 127),
                    desk);
                add(stop + desks[desk].late, Event::Off, note.key, 0, desk);
            }
            if (isDrum) {
                add(start, Event::Tune, int(DRUM_CENTS * luck.Signed(3 * i + 2)), 0);
                add(start, Event::Shade, int(DRUM_SHADE * luck.Signed(3 * i + 1)), 0);
            }

            if (!part.Has("swell")) continue;
            if (note.length < 3) {
                add(start, Event::Control, 11, 112);
                add(start, Event::Control, 1, 0);
                continue;
            }
            for (double s = 0; s < note.length; s += 0.5) {  // long notes breathe, and tremble late
                // The arc begins at 0.15: expression starts at 107, rises towards 127 and sinks
                // towards 91. Modulation waits 1.5 eighths and has its full `swell` 2 eighths
                // later, if the note lasts that long.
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

// Power of each half second (at least one) from `begin` on, with the ear's weighting of ITU-R BS.1770.
Samples Heard(const Stereo& x, size_t begin = 0) {
    constexpr size_t BLOCK = RATE / 2;
    Spectrum spectrum(BLOCK);
    Samples gain(BLOCK / 2 + 1);
    for (size_t i = 0; i < gain.size(); ++i) gain[i] = EarPower(spectrum.Frequency(i));
    // A remainder shorter than half a second at the end is left out, unless it is all there is;
    // then it is measured with zeros behind it.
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

// Needs at least one value, or it divides 0 by 0; PlayPart checks for that, and Heard gives
// EvenOutLoop at least one block.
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

struct Sum {
    std::mutex lock;
    Stereo sound;
};

// Adds one part, as loud as its `level` says while it plays.
void PlayPart(const Piece& piece, const std::vector<Note>& notes, size_t total, Sum& sum) {
    constexpr int DESK_CHANNELS = 16;
    const Keys& part = piece.parts.at(notes[0].part);
    const std::vector<Desk> desks = DesksOf(part);
    const std::vector<Event> events = EventsOf(piece, part, notes, desks, total);
    const size_t end = sum.sound.size();

    const SoundFont::Lease font;
    // Notes begin inside their recording, or everything drags; a soft pad may swell in. One channel for each amount.
    std::map<int, int> skipOf;
    // Whole thousands, rounded down, so that keys with nearly the same skip share a channel: 12700
    // and 12100 both give 12.
    std::set<int> skips;
    for (const Note& note : notes)
        if (!skipOf.count(note.key))
            skips.insert(skipOf[note.key] = part.Has("of") && !part.Has("soft")
                                                ? font->Skip(InstrumentNumber(part.Text("of")), note.key) / 1000
                                                : 0);
    // Skip 12 at desk 2 is channel 12 + 16 * 2 = 44. A skip of 16 or more would land among the
    // channels of the next desk.
    const auto channelOf = [](int skip, size_t desk) { return skip + DESK_CHANNELS * int(desk); };
    const auto toAll = [&](auto change) {
        for (size_t desk = 0; desk < desks.size(); ++desk)
            for (const int skip : skips) change(channelOf(skip, desk), skip, desks[desk].cents);
    };

    font->Silence(true);
    toAll([&](int channel, int skip, int cents) {
        font->SetSkip(channel, skip * 1000);
        font->Tune(channel, cents);
    });
    const std::vector<std::string> room = Split(piece.keys.Text("room", "0.55:0.35:0.5"), ':');
    if (room.size() != 3) throw std::runtime_error("room should be size:damp:wet");
    font->SetReverb(Number(room[0]), Number(room[1]), Number(room[2]));

    Stereo& x = font->paper;
    x.left.clear();
    x.right.clear();
    const auto playUntil = [&](size_t when) {
        std::array<float, 4096> left, right;
        while (x.size() < when) {
            const size_t n = std::min(when - x.size(), left.size());
            font->Write(left.data(), right.data(), n);
            x.left.insert(x.left.end(), left.begin(), left.begin() + long(n));
            x.right.insert(x.right.end(), right.begin(), right.begin() + long(n));
        }
    };
    for (const Event& event : events) {
        if (event.when >= end) break;
        playUntil(event.when);
        const int a = event.a, b = event.b;
        switch (event.kind) {
            case Event::On: font->On(channelOf(skipOf[a], event.desk), a, b); break;
            case Event::Off: font->Off(channelOf(skipOf[a], event.desk), a); break;
            case Event::Pan:
                for (const int skip : skips) font->Control(channelOf(skip, event.desk), 10, a);
                break;
            case Event::Control: toAll([&](int channel, int, int) { font->Control(channel, a, b); }); break;
            case Event::Program: toAll([&](int channel, int, int) { font->Program(channel, a, b); }); break;
            case Event::Tune: toAll([&](int channel, int, int) { font->Tune(channel, a); }); break;
            case Event::Shade: toAll([&](int channel, int, int) { font->Shade(channel, a); }); break;
        }
    }
    playUntil(end);
    toAll([&](int channel, int, int) {
        font->SetSkip(channel, 0);
        font->Tune(channel, 0);
        font->Shade(channel, 0);
    });

    if (part.Has("drive")) {  // overtones, so that a phone plays the bass line
        // Scaled so that the highest sample enters tanh as `drive`: with 2 it comes out at 0.96,
        // and a sample half as high at 0.76 instead of half.
        const double drive = part.Value("drive") / std::max(Peak(x.left), Peak(x.right));
        Each(x, [drive](double v, size_t) { return std::tanh(v * drive); });
    }
    const Samples power = Heard(x);
    // A hundredth of the power is 20 dB below the loudest half second. Rests under that don't
    // count, or a part that plays seldom would be turned up for its silence.
    const double audible = *std::max_element(power.begin(), power.end()) / 100;
    Samples busy;
    std::copy_if(power.begin(), power.end(), std::back_inserter(busy), [audible](double p) { return p > audible; });
    // Power is squared amplitude, hence the root. For a silent part `busy` is empty, and the 1e-12
    // keeps the division finite.
    const double gain = Gain(part.Value("level", -8)) / std::sqrt((busy.empty() ? 0 : Mean(busy)) + 1e-12);
    const std::lock_guard guard(sum.lock);
    for (size_t i = 0; i < x.size(); ++i) {
        sum.sound.left[i] += gain * x.left[i];
        sum.sound.right[i] += gain * x.right[i];
    }
}

// Brings the quiet and the loud stretches of a loop nearer, and lets its end flow into the place it jumps back to.
void EvenOutLoop(Stereo& x, size_t total) {
    const size_t begin = MUSIC_OVERLAP;
    for (Samples* side : {&x.left, &x.right}) side->resize(total + begin);
    const Samples blocks = Heard(x, begin);
    const long count = long(blocks.size());
    Samples slow(blocks.size()), gain(blocks.size() + 2);
    // A mean over seven half seconds, three to either side, that wraps around the ends. 7 * count
    // keeps the index positive when a loop is shorter than that.
    for (long i = 0; i < count; ++i)
        for (long d = -3; d <= 3; ++d) slow[size_t(i)] += blocks[size_t((i - d + 7 * count) % count)] / 7;
    const double mean = Mean(slow);
    // The fourth root halves the distance in dB: a stretch with 16 times the mean power, 12 dB
    // above, gets 0.5, or -6 dB.
    for (size_t i = 0; i < slow.size(); ++i)
        gain[i + 1] = std::clamp(std::pow(mean / (slow[i] + 1e-12), 0.25), 0.5, 2.0);
    gain.front() = gain[slow.size()];  // a ring, so that the seam stays seamless
    gain.back() = gain[1];
    Line ring{{}, gain};
    // Puts each gain at the middle of its stretch. The two extra ones lie half a stretch outside
    // the loop, so that its first and last samples too have a gain on either side.
    for (size_t i = 0; i < gain.size(); ++i) ring.at.push_back((double(i) - 0.5) * double(total) / double(slow.size()));
    Samples ringAt(total);
    for (size_t i = 0; i < total; ++i) ringAt[i] = ring(double(i));
    // Sample `begin` takes the first place of the ring and the ones before it take the last, so
    // both sounds of the blend below get the same gain.
    Each(x, [&](double v, size_t i) { return v * ringAt[(i + total - begin % total) % total]; });

    const size_t blend = RATE / 10;
    for (Samples* side : {&x.left, &x.right})
        for (size_t i = 0; i < blend; ++i) {
            const double w = double(i) / double(blend - 1);
            // The end fades into what precedes `begin`. The last sample is then sample begin - 1,
            // and the jump back goes on from there.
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

// The first walls that the sound comes back from, crosswise, before the room as a whole answers.
void AddReflections(Stereo& x) {
    constexpr struct { double seconds, share; } WALLS[] = {{0.0113, 0.14}, {0.0191, -0.11}, {0.0297, 0.08}};
    const Stereo dry = x;
    for (const auto& [seconds, share] : WALLS) {
        const size_t late = size_t(seconds * RATE);
        for (size_t i = late; i < x.size(); ++i) {
            x.left[i] += share * dry.right[i - late];
            x.right[i] += share * dry.left[i - late];
        }
    }
}

// Half of what is louder than the piece as a whole; slowly, so that nobody hears it work.
void Compress(Stereo& x) {
    constexpr double RISE = 0.03, FALL = 0.25;
    double mean = 0;
    for (size_t i = 0; i < x.size(); ++i) mean += x.left[i] * x.left[i] + x.right[i] * x.right[i];
    mean /= double(x.size());
    const double up = 1 - std::exp(-1 / (RISE * RATE)), down = 1 - std::exp(-1 / (FALL * RATE));
    double power = mean;
    for (size_t i = 0; i < x.size(); ++i) {
        const double now = x.left[i] * x.left[i] + x.right[i] * x.right[i];
        power += (now - power) * (now > power ? up : down);
        // Power 16 times the mean gives 0.5: 12 dB above becomes 6. One gain for both sides keeps
        // the sound in its place between them. In silence the power isn't above the mean, so
        // nothing is divided by 0.
        const double gain = power > mean ? std::sqrt(std::sqrt(mean / power)) : 1;
        x.left[i] *= gain;
        x.right[i] *= gain;
    }
}

// Turns down before a peak comes, and lets go slowly after it.
void Limit(Stereo& x, double ceiling) {
    // Four milliseconds for a fall from 1 to 0; a peak that needs 0.5 is prepared for 2 ms ahead.
    constexpr size_t AHEAD = RATE * 4 / 1000;
    const double back = 1 - std::exp(-1 / (0.08 * RATE));
    Samples gain(x.size(), 1);
    for (size_t i = 0; i < x.size(); ++i) {
        const double peak = std::max(std::abs(x.left[i]), std::abs(x.right[i]));
        if (peak > ceiling) gain[i] = ceiling / peak;
    }
    // Down in a straight line that reaches each peak in time.
    for (size_t i = x.size() - 1; i-- > 0;) gain[i] = std::min(gain[i], gain[i + 1] + 1.0 / AHEAD);
    double held = 1;
    for (size_t i = 0; i < x.size(); ++i) {
        // Falls at once with the line, rises with a time constant of 80 ms. It is at most gain[i],
        // so no sample passes the ceiling.
        held = std::min(gain[i], held + (1 - held) * back);
        x.left[i] *= held;
        x.right[i] *= held;
    }
}

// A piece is so loud as a whole, a cue in its loudest moment. The limiter takes a little, hence several rounds.
void Master(Stereo& x, double loudness, double (*measure)(const Stereo&), double ceiling) {
    Compress(x);
    // Limit is the last step of a round: the ceiling is kept for certain, the loudness as nearly
    // as three rounds get.
    for (int round = 0; round < 3; ++round) {
        const double gain = Gain(loudness - measure(x));
        Each(x, [gain](double v, size_t) { return v * gain; });
        Limit(x, Gain(ceiling));
    }
}

}  // namespace

Recording Perform(const Piece& piece) {
    double length = 0;
    const std::vector<Note> notes = piece.Notes(length);
    // FluidSynth starts notes every 64 samples: a multiple keeps both passes alike.
    const size_t total = size_t(std::nearbyint(length * 30 / piece.Tempo() * RATE / 64)) * 64;
    // Just the parts that have notes get an entry, which is why PlayPart can count on notes[0].
    std::map<std::string, std::vector<Note>> parts;
    for (const Note& note : notes) parts[note.part].push_back(note);
    // The 0.2 s make up for the rounding down of `end`, so that EvenOutLoop has total +
    // MUSIC_OVERLAP samples to take.
    const double tail = piece.Loops() ? double(MUSIC_OVERLAP) / RATE + 0.2 : piece.keys.Value("tail", 2.5);
    const size_t end = (total + size_t(tail * RATE)) / 64 * 64;
    Sum sum{{}, {Samples(end), Samples(end)}};
    // Declared after what the threads use: if one part throws, the destructors of the other
    // futures wait for their threads before `sum` and `parts` go.
    std::vector<std::future<void>> players;
    for (const auto& [label, own] : parts)
        players.push_back(std::async(std::launch::async, [&, &own = own] { PlayPart(piece, own, total, sum); }));
    for (std::future<void>& player : players) player.get();

    Stereo mix = std::move(sum.sound);
    for (Samples* side : {&mix.left, &mix.right}) *side = Filter(*side, 45, 0.7, Pass::High);
    AddReflections(mix);
    const double loudness = piece.keys.Value("loud", piece.Loops() ? -15 : -16);
    if (piece.Loops()) {
        // Comes before Master, since it can double a stretch and the limiter has to see that.
        EvenOutLoop(mix, total);
        Master(mix, loudness, Loudness::Whole, -5.2);  // room for the battle
    } else {
        Master(mix, loudness, Loudness::Loudest, -2);
        // Comes last, because its 0.002 is meant for the final level.
        CutTail(mix);
    }
    return {std::move(mix), total};
}
