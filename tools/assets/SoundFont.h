// FluidSynth with the General MIDI sound font: single notes for recipes, whole parts for the music.
#pragma once

#include <set>
#include <string>

#include "Loudness.h"

int InstrumentNumber(const std::string& name);  // "harp" -> 46

class SoundFont {
public:
    // A synthesiser of one's own for a while. There is one for each core; who comes later waits.
    class Lease {
    public:
        Lease();
        ~Lease();
        Lease(const Lease&) = delete;
        SoundFont* operator->() const { return font_; }

    private:
        SoundFont* font_;
        unsigned arithmetic_;  // the thread's way to calculate, as it was before
    };
    SoundFont();
    ~SoundFont();
    SoundFont(const SoundFont&) = delete;

    // One dry note, both sides summed. For drums the bank is 128. `skip`: samples of the recording to leave out.
    Samples Note(int bank, int program, int key, double bend, int force, size_t n, int skip = 0);
    // Recorded notes begin late, strings and horns by up to 0.3 s. How many samples to leave out, in thousands, until a
    // note reaches half its loudness within 20 ms.
    int Skip(int program, int key);

    // What a part plays, sample by sample. Ends with Silence.
    void Silence(bool reverb);
    void SetReverb(double size, double damp, double wet);
    void SetSkip(int channel, int samples);
    static constexpr int CHANNELS = 48;
    void Program(int channel, int bank, int program);
    void Tune(int channel, double cents);
    void Shade(int channel, double cents);  // brighter by that much
    void Control(int channel, int control, int value);
    void On(int channel, int key, int force);
    void Off(int channel, int key);
    void Write(float* left, float* right, size_t n);
    Stereo paper;  // to write on: fresh memory for every part would cost more than the notes

private:
    struct _fluid_hashtable_t* settings_ = nullptr;
    struct _fluid_synth_t* synth_ = nullptr;
    std::set<std::pair<int, int>> pinned_;  // banks and programs whose recordings stay loaded
};
