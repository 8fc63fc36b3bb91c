// Ears for those who cannot listen.
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <map>

#include "../assets/Spectrum.h"
#include "app/audio/AudioController.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Content.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "engine/platform/SoundMixer.h"
#include "startup/Services.h"

namespace {

double Decibels(double power) {
    return 10 * std::log10(power + 1e-12);
}

// One side: what a phone plays.
Samples Read(const Clip& clip, uint32_t take = 0) {
    const auto reader = SoundReader::Open(clip, take);
    std::vector<float> both(2 * clip.Header().frames[take]);
    if (reader) reader->Read(both.data(), both.size() / 2, false);
    Samples mono(both.size() / 2);
    for (size_t i = 0; i < mono.size(); ++i) mono[i] = (double(both[2 * i]) + double(both[2 * i + 1])) / 2;
    return mono;
}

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

// Energy in 40 bands from 60 Hz to 16 kHz, a row every 20 ms.
constexpr int BANDS = 40;
std::vector<std::array<double, BANDS>> PictureOf(Samples x) {
    constexpr size_t WIDTH = 2048, STEP = RATE / 50;
    x.insert(x.begin(), WIDTH / 2, 0);  // the window is widest in its middle: there the blow must fall
    Spectrum spectrum(WIDTH);
    std::vector<std::array<double, BANDS>> rows;
    for (size_t from = 0; from < x.size(); from += STEP) {
        const Samples power = PowerOf(x, from, WIDTH, spectrum);
        rows.emplace_back();
        for (size_t i = 0; i < power.size(); ++i) {
            const double band = std::log(std::max(spectrum.Frequency(i), 1.0) / 60) / std::log(16000.0 / 60) * BANDS;
            if (band >= 0 && band < BANDS) rows.back()[size_t(band)] += power[i];
        }
    }
    return rows;
}

std::vector<const Clip*> Pick(const std::vector<std::string>& words, bool withMusic) {
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(Content::Folder() / "sounds"))
        names.push_back(entry.path().stem().string());
    std::sort(names.begin(), names.end());
    std::vector<const Clip*> clips;
    for (const std::string& name : names) {
        const bool isMeant = words.empty() || std::any_of(words.begin(), words.end(), [&](const std::string& w) {
                                 return name.find(w) != name.npos;
                             });
        const Clip* clip = isMeant ? Clip::Find(name) : nullptr;
        if (clip && (withMusic || clip->Header().coding == ClipHeader::Samples)) clips.push_back(clip);
    }
    return clips;
}

struct Family {
    const char* prefix;
    double longest, lowest, highest;  // seconds, and the band of the spectral centre
};
constexpr Family FAMILIES[] = {{"ATK_", 0.55, 250, 3400},
                               {"DIE_T", 1.5, 250, 3200},
                               {"DIE_", 0.85, 250, 3200},
                               {"DEPLOY_", 1.1, 230, 3300},
                               {"", 90, 250, 4500}};

void Measure(const std::vector<const Clip*>& clips) {
    std::printf("%-34s%7s%7s%7s%7s%8s\n", "clip", "s", "peak", "loud", "phone", "centre");
    for (const Clip* clip : clips) {
        constexpr size_t WINDOW = RATE / 5;
        Samples x = Read(*clip);
        x.insert(x.begin(), WINDOW / 2, 0);
        Spectrum spectrum(2 * WINDOW);
        double loudest = 0, all = 1e-12, high = 0, centre = 0;
        for (size_t from = 0; from < x.size(); from += WINDOW / 2) {
            const Samples power = PowerOf(x, from, WINDOW, spectrum);
            double heard = 0;
            for (size_t i = 0; i < power.size(); ++i) {
                const double f = spectrum.Frequency(i);
                heard += power[i] * EarPower(f);
                all += power[i];
                centre += power[i] * f;
                if (f > 300) high += power[i];
            }
            loudest = std::max(loudest, heard / double(WINDOW) * 8 / 3);  // the window keeps 3/8 of the power
        }
        const Family& family = *std::find_if(std::begin(FAMILIES), std::end(FAMILIES),
                                             [&](const Family& f) { return clip->Name().starts_with(f.prefix); });
        const double seconds = double(clip->Seconds()), phone = Decibels(high / all);
        centre /= all;
        std::printf("%-34s%7.2f%7.1f%7.1f%7.1f%8.0f  %s%s%s%s\n", clip->Name().c_str(), seconds, 2 * Decibels(Peak(x)),
                    Decibels(loudest), phone, centre, seconds > family.longest ? "LONG " : "",
                    centre < family.lowest ? "DULL " : "", centre > family.highest ? "SHRILL " : "",
                    phone < -9 ? "PHONE" : "");
    }
}

// Distance of two sounds: their pictures in dB, 40 dB deep, level aside.
void ShowAlike(const std::vector<const Clip*>& clips) {
    constexpr size_t ROWS = 40;
    std::vector<std::vector<double>> pictures;
    for (const Clip* clip : clips) {
        const auto rows = PictureOf(Read(*clip));
        std::vector<double> picture;
        for (size_t r = 0; r < ROWS; ++r)
            for (int b = 0; b < BANDS; b += 2)
                picture.push_back(r < rows.size() ? Decibels(rows[r][size_t(b)] + rows[r][size_t(b) + 1]) : -120);
        const double top = *std::max_element(picture.begin(), picture.end());
        for (double& v : picture) v = std::max(v - top + 40, 0.0);
        pictures.push_back(std::move(picture));
    }
    std::vector<std::pair<double, std::string>> pairs;
    for (size_t i = 0; i < clips.size(); ++i)
        for (size_t j = 0; j < i; ++j) {
            double sum = 0, count = 0;
            for (size_t k = 0; k < pictures[i].size(); ++k) {
                if (pictures[i][k] == 0 && pictures[j][k] == 0) continue;
                sum += std::pow(pictures[i][k] - pictures[j][k], 2);
                ++count;
            }
            pairs.emplace_back(std::sqrt(sum / std::max(count, 1.0)), clips[i]->Name() + "  " + clips[j]->Name());
        }
    std::sort(pairs.begin(), pairs.end());
    for (size_t i = 0; i < std::min<size_t>(25, pairs.size()); ++i)
        std::printf("%5.1f dB  %s\n", pairs[i].first, pairs[i].second.c_str());
    if (!pairs.empty())
        std::printf("middle distance %.1f dB of %zu pairs\n", pairs[pairs.size() / 2].first, pairs.size());
}

// The mixer, and a note of what it was asked for.
struct NotingMixer : SoundMixer {
    struct Note {
        const Clip* clip;
        uint32_t take;
        size_t at;
        float volume;
    };
    std::vector<Note> notes;
    size_t now = 0;
    void Start(uint32_t channel, const Clip& clip, uint32_t take, bool loop, float volume) override {
        if (clip.Header().coding == ClipHeader::Samples && !loop) notes.push_back({&clip, take, now, volume});
        SoundMixer::Start(channel, clip, take, loop, volume);
    }
};

void SaveWave(const std::string& path, const std::vector<float>& x) {
    std::ofstream out(path, std::ios::binary);
    const auto number = [&](uint32_t value, int bytes) { out.write(reinterpret_cast<const char*>(&value), bytes); };
    const uint32_t size = uint32_t(x.size() * 2);
    out << "RIFF";
    number(36 + size, 4);
    out << "WAVEfmt ";
    for (const auto& [value, bytes] :
         {std::pair<uint32_t, int>{16, 4}, {1, 2}, {2, 2}, {RATE, 4}, {RATE * 4, 4}, {4, 2}, {16, 2}})
        number(value, bytes);
    out << "data";
    number(size, 4);
    for (const float v : x) number(uint32_t(int(v * 32767)), 2);
}

// How far a sound stands out of everything else, in dB, in the bands that make it: at its loudest 0.2 s.
double StandsOut(const NotingMixer::Note& note, const Samples& mix) {
    constexpr size_t WINDOW = RATE / 5;
    Samples own = Read(*note.clip, note.take), rest(WINDOW);
    own.resize(std::max(own.size(), WINDOW));
    for (double& v : own) v *= double(note.volume);
    for (size_t i = 0; i < WINDOW; ++i) rest[i] = (note.at + i < mix.size() ? mix[note.at + i] : 0) - own[i];
    own.resize(WINDOW);
    std::array<double, BANDS> mine{}, others{};
    for (const auto& row : PictureOf(own))
        for (size_t b = 0; b < BANDS; ++b) mine[b] += row[b];
    for (const auto& row : PictureOf(rest))
        for (size_t b = 0; b < BANDS; ++b) others[b] += row[b];
    double best = -100;
    const double top = *std::max_element(mine.begin(), mine.end());
    for (size_t b = 0; b < BANDS; ++b)
        if (mine[b] > top / 10) best = std::max(best, Decibels(mine[b] / (others[b] + 1e-12)));
    return best;
}

void MixBattle(const std::string& path) {
    NotingMixer mixer;
    SoundOutput::current = &mixer;
    const Files::ScratchFolder folder;
    StartServices();
    AudioController& audio = *AudioController::Instance;
    const AudioClipDefines& clips = *AudioClipDefines::Instance;
    std::vector<std::pair<SOLDIER_RACE, SOLDIER_CLASS>> army;
    for (const EnumName& race : EnumNames<SOLDIER_RACE>::All())
        for (const EnumName& unit : EnumNames<SOLDIER_CLASS>::All())
            audio.PlayBasicSoundSoldier(SOLDIER_RACE(race.value), SOLDIER_CLASS(unit.value),
                                        [&](const Clip*, const Clip*, const Clip*) {
                                            if (SOLDIER_RACE(race.value) != SOLDIER_RACE::Titan)
                                                army.emplace_back(SOLDIER_RACE(race.value), SOLDIER_CLASS(unit.value));
                                        });

    // Squads meet every few seconds: blows from eight fighters at once, each about every second, and some fall.
    Random chance(11);
    std::vector<float> mix;
    int asked = 0;
    const auto soldier = [&] { return army[size_t(chance.Int(0, int(army.size())))]; };
    audio.PlayMusic(clips.BG_INGAME_LEVEL_1, false, 0, 0);
    for (int frame = 0; frame < 60 * 60; ++frame) {
        if (frame % 240 == 60) audio.PlaySoldierDeploySound(soldier().first, soldier().second);
        if (frame % 600 > 180)
            for (int i = 0; i < 8; ++i)
                if (chance.Unit() < 1 / 60.0f) {
                    const auto [race, unit] = soldier();
                    chance.Unit() < 0.85f ? audio.PlaySoldierAtkSound(race, unit)
                                          : audio.PlaySoldierDieSound(race, unit);
                    ++asked;
                }
        if (frame == 20 * 60) audio.PlayInGameLevelMusic(2);
        if (frame == 40 * 60) audio.PlayInGameLevelMusic(3);
        if (frame == 30 * 60) audio.PlayCastleBreakFireLoopSound(1);
        if (frame == 50 * 60) audio.PlaySound(clips.EFFECT_DESTROY_TOWER, 1);
        mix.resize(mix.size() + 2 * RATE / 60);
        mixer.Render(&mix[mix.size() - 2 * RATE / 60], RATE / 60);
        mixer.now = mix.size() / 2;
        World::Step();
    }
    SaveWave(path, mix);

    float peak = 0;
    size_t bent = 0;
    Samples mono(mix.size() / 2);
    for (size_t i = 0; i < mix.size(); ++i) {
        peak = std::max(peak, std::abs(mix[i]));
        bent += std::abs(mix[i]) > 0.6f;
        mono[i / 2] += double(mix[i]) / 2;
    }
    std::vector<double> standing;
    for (const NotingMixer::Note& note : mixer.notes) standing.push_back(StandsOut(note, mono));
    std::sort(standing.begin(), standing.end());
    const auto share = [&](double limit) {
        return 100.0 * double(std::lower_bound(standing.begin(), standing.end(), limit) - standing.begin()) /
               double(standing.size());
    };
    std::printf("peak %.1f dB; bent by the ceiling %.3f %% of all samples\n", 2 * Decibels(double(peak)),
                100.0 * double(bent) / double(mix.size()));
    std::printf("%zu sounds played, %d blows and deaths asked for\n", mixer.notes.size(), asked);
    std::printf("they stand out by %.0f dB in the middle; covered by others (below -6 dB): %.0f %%\n",
                standing[standing.size() / 2], share(-6));
    std::printf("loudness every 4 s:");
    Spectrum spectrum(4 * RATE);
    for (size_t from = 0; from + 4 * RATE <= mono.size(); from += 4 * RATE) {
        const Samples power = PowerOf(mono, from, 4 * RATE, spectrum);
        double heard = 0;
        for (size_t i = 0; i < power.size(); ++i) heard += power[i] * EarPower(spectrum.Frequency(i));
        std::printf(" %.0f", Decibels(heard / (4 * RATE) * 2 * 8 / 3));
    }
    std::printf("\n");
    SoundOutput::current = nullptr;
    World::Clear();
}

}  // namespace

int main(int argc, char** argv) {
    std::vector<std::string> names;
    std::string battle;
    bool isAlike = false;
    CommandLine line("./tool listen", "A line a clip, with a mark where a value leaves its band.");
    line.Option("names", names, "only these clips");
    line.Flag("--alike", isAlike, "the pairs that are hardest to tell apart");
    line.Option("--battle", battle, "writes a crowded minute, as the game mixes it, into this .wav");
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;
    Log::SetEnabled(false);
    if (!battle.empty())
        MixBattle(battle);
    else if (isAlike)
        ShowAlike(Pick(names, false));
    else
        Measure(Pick(names, true));
}
