/*
 * Keeps a pool of FluidSynth synthesisers and plays single notes or whole parts on them. A Lease
 * borrows one for a thread and gives it back when it ends; its settings stay as the last user left
 * them, so Silence comes before new work. Note does so itself, then sets program, bend and skip
 * before the key goes down. Skip plays trial notes through Note and remembers its answers for all
 * synthesisers together.
 */
#include "SoundFont.h"

#include <fluidsynth.h>

#include <algorithm>
#include <cmath>
#include <condition_variable>
#include <map>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <thread>

#ifdef __SSE2__
#include <xmmintrin.h>
// Tails that have long faded into silence: as zeros they cost a hundredth of the time.
static unsigned TinyNumbersBecomeZero() {
    // Sets flush-to-zero and denormals-are-zero in the SSE control register. That register belongs
    // to the thread, so a Lease must end on the thread that began it.
    const unsigned before = _mm_getcsr();
    _mm_setcsr(before | 0x8040);
    return before;
}
static void Restore(unsigned before) {
    _mm_setcsr(before);
}
#else
static unsigned TinyNumbersBecomeZero() {
    return 0;
}
static void Restore(unsigned) {}
#endif

// Programs count from 0, as they go over the wire, not from 1 as in printed General MIDI lists.
int InstrumentNumber(const std::string& name) {
    static const std::map<std::string, int> NUMBERS = {
        {"celesta", 8},      {"glockenspiel", 9}, {"musicbox", 10},  {"vibraphone", 11},   {"marimba", 12},
        {"xylophone", 13},   {"tubular", 14},     {"dulcimer", 15},  {"accordion", 21},    {"guitar", 24},
        {"steelguitar", 25}, {"bass", 32},        {"violin", 40},    {"viola", 41},        {"cello", 42},
        {"contrabass", 43},  {"tremolo", 44},     {"pizzicato", 45}, {"harp", 46},         {"timpani", 47},
        {"strings", 48},     {"slowstrings", 49}, {"choir", 52},     {"orchestrahit", 55}, {"trumpet", 56},
        {"trombone", 57},    {"tuba", 58},        {"horn", 60},      {"brass", 61},        {"oboe", 68},
        {"englishhorn", 69}, {"bassoon", 70},     {"clarinet", 71},  {"piccolo", 72},      {"flute", 73},
        {"recorder", 74},    {"whistle", 78},     {"ocarina", 79},   {"banjo", 105},       {"kalimba", 108},
        {"fiddle", 110},     {"tinklebell", 112}, {"agogo", 113},    {"woodblock", 115},   {"taiko", 116},
        {"tom", 117},        {"reverse", 119},    {"gunshot", 127}};
    const auto found = NUMBERS.find(name);
    if (found == NUMBERS.end()) throw std::runtime_error("unknown instrument \"" + name + "\"");
    return found->second;
}

namespace {
// `all` owns the synthesisers, `free` points to those not lent out, and `lock` guards both. They
// are held by pointer, so they stay in place when `all` grows.
struct Fonts {
    std::mutex lock;
    std::condition_variable returned;
    std::vector<std::unique_ptr<SoundFont>> all;
    std::vector<SoundFont*> free;
};
Fonts& Shared() {
    static Fonts fonts;
    return fonts;
}
}  // namespace

SoundFont::Lease::Lease() : arithmetic_(TinyNumbersBecomeZero()) {
    Fonts& fonts = Shared();
    std::unique_lock guard(fonts.lock);
    // Another is made only when none is free and the limit is not reached. hardware_concurrency
    // may answer 0, hence the 1. A thread that holds a Lease should not ask for a second: on a
    // single core it would wait for itself for ever.
    if (fonts.free.empty() && fonts.all.size() < std::max(1u, std::thread::hardware_concurrency())) {
        fonts.all.push_back(std::make_unique<SoundFont>());
        fonts.free.push_back(fonts.all.back().get());
    }
    fonts.returned.wait(guard, [&] { return !fonts.free.empty(); });
    font_ = fonts.free.back();
    fonts.free.pop_back();
}

SoundFont::Lease::~Lease() {
    Restore(arithmetic_);
    Fonts& fonts = Shared();
    {
        const std::lock_guard guard(fonts.lock);
        fonts.free.push_back(font_);
    }
    // After the lock is released, so that the woken thread does not run straight into it.
    fonts.returned.notify_one();
}

SoundFont::SoundFont() {
    fluid_set_log_function(FLUID_WARN, nullptr, nullptr);
    settings_ = new_fluid_settings();
    // The settings must stand before the synthesiser is made from them; RATE keeps its output in
    // step with all other Samples.
    fluid_settings_setnum(settings_, "synth.sample-rate", RATE);
    fluid_settings_setint(settings_, "synth.chorus.active", 0);
    fluid_settings_setint(settings_, "synth.lock-memory", 0);
    fluid_settings_setint(settings_, "synth.midi-channels", CHANNELS);
    // Of 140 MB only what is played.
    fluid_settings_setint(settings_, "synth.dynamic-sample-loading", 1);
    synth_ = new_fluid_synth(settings_);
    // The first font loaded gets the number 1, which Program relies on.
    if (fluid_synth_sfload(synth_, SOUND_FONT, 1) < 0)
        throw std::runtime_error("the sound font does not load; is the package fluid-soundfont-gm installed?");
}

SoundFont::~SoundFont() {
    // The synthesiser goes first, because it still uses the settings.
    delete_fluid_synth(synth_);
    delete_fluid_settings(settings_);
}

void SoundFont::Silence(bool reverb) {
    fluid_synth_reverb_on(synth_, -1, reverb);
    // The reset alone does not silence what still sounds.
    fluid_synth_system_reset(synth_);
    fluid_synth_all_sounds_off(synth_, -1);
    // One block is played and thrown away, so that what was cut off does not reach the next note.
    float left[64], right[64];
    Write(left, right, 64);
}

void SoundFont::SetReverb(double size, double damp, double wet) {
    fluid_synth_set_reverb_group_roomsize(synth_, -1, size);
    fluid_synth_set_reverb_group_damp(synth_, -1, damp);
    fluid_synth_set_reverb_group_width(synth_, -1, 0.9);
    fluid_synth_set_reverb_group_level(synth_, -1, wet);
}

void SoundFont::SetSkip(int channel, int samples) {
    // Both values are offsets to what the instrument itself says. The attack counts in timecents,
    // 1200 to a doubling, so 4500 makes it about 13.5 times as long.
    fluid_synth_set_gen(synth_, channel, GEN_STARTADDROFS, float(samples));
    // A note that begins inside its recording is faded in over some 14 ms.
    fluid_synth_set_gen(synth_, channel, GEN_VOLENVATTACK, samples ? 4500 : 0);
}

void SoundFont::Program(int channel, int bank, int program) {
    // Pinned on first use only. With dynamic loading, a recording would otherwise be dropped once
    // no channel has it selected, and be read again later.
    if (pinned_.emplace(bank, program).second) fluid_synth_pin_preset(synth_, 1, bank, program);
    fluid_synth_program_select(synth_, channel, 1, bank, program);
}
void SoundFont::Tune(int channel, double cents) {
    fluid_synth_set_gen(synth_, channel, GEN_FINETUNE, float(cents));
}
void SoundFont::Shade(int channel, double cents) {
    fluid_synth_set_gen(synth_, channel, GEN_FILTERFC, float(cents));
}
void SoundFont::Control(int channel, int control, int value) {
    fluid_synth_cc(synth_, channel, control, value);
}
void SoundFont::On(int channel, int key, int force) {
    // A force of 0 counts as letting the key go.
    fluid_synth_noteon(synth_, channel, key, force);
}
void SoundFont::Off(int channel, int key) {
    fluid_synth_noteoff(synth_, channel, key);
}
void SoundFont::Write(float* left, float* right, size_t n) {
    fluid_synth_write_float(synth_, int(n), left, 0, 1, right, 0, 1);
}

Samples SoundFont::Note(int bank, int program, int key, double bend, int force, size_t n, int skip) {
    Silence(false);
    Program(0, bank, program);
    fluid_synth_pitch_wheel_sens(synth_, 0, 24);
    // The wheel spans 24 semitones each way around 8192: a bend of 1 gives 8533. A full 24 would
    // give 16384, one too many for 14 bits, hence the clamp.
    fluid_synth_pitch_bend(synth_, 0, int(std::clamp(std::nearbyint(8192 + 8192 * bend / 24), 0.0, 16383.0)));
    SetSkip(0, skip);
    On(0, key, force);
    // Whole blocks of the synthesiser, so that the next note begins on one.
    const size_t whole = (n + 63) / 64 * 64;
    std::vector<float> left(whole), right(whole);
    Write(left.data(), right.data(), whole);
    SetSkip(0, 0);  // not earlier: it would reach the note that sounds
    Samples out(n);
    // The key is never let go here; the next Silence ends the note.
    for (size_t i = 0; i < n; ++i) out[i] = double(left[i]) + double(right[i]);
    return out;
}

int SoundFont::Skip(int program, int key) {
    static std::mutex lock;
    static std::map<std::pair<int, int>, int> known;
    {
        // The lock is not held during the search, so two threads may search for the same note at
        // once, but none waits for another's trial notes.
        const std::lock_guard guard(lock);
        const auto found = known.find({program, key});
        if (found != known.end()) return found->second;
    }
    // At 44100 samples a second: 0.4 s of note, a window of 5 ms, and the 20 ms that count as soon
    // enough.
    constexpr size_t LENGTH = 17640, WINDOW = 220, SOON = 882;
    size_t bestRise = size_t(-1);
    int best = 0;
    for (int skip = 0; skip < 13000; skip += 1000) {
        const Samples note = Note(0, program, key, 0, 100, LENGTH, skip);
        Samples sum(LENGTH + 1);
        // Running sums of the squares, so the power of any window is one subtraction.
        for (size_t i = 0; i < LENGTH; ++i) sum[i + 1] = sum[i] + note[i] * note[i];
        Samples power(LENGTH);
        for (size_t i = 0; i < LENGTH; ++i) {
            // The window is centred on i and cut off at both ends. The test comes before the
            // subtraction because size_t cannot go below zero: at i = 0 it covers 0 to 110, at i =
            // 200 it covers 90 to 310.
            const size_t end = std::min(i + WINDOW / 2, LENGTH),
                         begin = i + WINDOW / 2 < WINDOW ? 0 : i + WINDOW / 2 - WINDOW;
            power[i] = sum[end] - sum[begin];
        }
        // A quarter of the power is half the amplitude.
        const double half = *std::max_element(power.begin(), power.end()) / 4;
        const size_t rise =
            size_t(std::find_if(power.begin(), power.end(), [&](double p) { return p > half; }) - power.begin());
        // Strictly less, so of equal results the smallest skip stays. A silent note never rises
        // above 0 and gets LENGTH, which leaves the skip at 0.
        if (rise < bestRise) {
            bestRise = rise;
            best = skip;
        }
        if (rise < SOON) break;
    }
    const std::lock_guard guard(lock);
    return known[{program, key}] = best;
}
