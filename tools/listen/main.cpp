// Ears for those who cannot listen.
#include <algorithm>
#include <cstdio>
#include <fstream>

#include "Clips.h"
#include "Mix.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Content.h"
#include "engine/core/Log.h"

namespace {

// A word matches anywhere in a name, and no words at all mean every clip. A word that matches
// nothing throws, so a typing error does not pass for an empty result.
std::vector<const Clip*> Pick(const std::vector<std::string>& words, bool withMusic) {
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(Content::Folder() / "sounds"))
        names.push_back(entry.path().stem().string());
    // The directory is listed in no particular order; sorting keeps the output the same from run
    // to run.
    std::sort(names.begin(), names.end());
    for (const std::string& word : words)
        if (std::ranges::none_of(names, [&](const std::string& name) { return name.find(word) != name.npos; }))
            throw std::invalid_argument("no clip is called " + word);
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
// The first matching prefix wins, so DIE_T must stand before DIE_, or its longer limit of 1.5 s
// would never apply. The empty prefix matches any name and must stay last: thanks to it the search
// in Measure always finds a family.
constexpr Family FAMILIES[] = {{"ATK_", 0.55, 250, 3400},
                               {"DIE_T", 1.5, 250, 3200},
                               {"DIE_", 0.85, 250, 3200},
                               {"DEPLOY_", 1.1, 230, 3300},
                               {"", 90, 250, 4500}};

void Measure(const std::vector<const Clip*>& clips) {
    std::printf("%-34s%7s%7s%7s%7s%8s\n", "clip", "s", "peak", "loud", "phone", "centre");
    for (const Clip* clip : clips) {
        constexpr size_t WINDOW = RATE / 5;
        Samples x = Middle(ReadClip(*clip));
        // Half a window of silence in front puts the clip's first sample under the middle of the
        // first window, where it counts in full.
        x.insert(x.begin(), WINDOW / 2, 0);
        Spectrum spectrum(2 * WINDOW);
        // all starts just above zero so that a silent clip can be divided by it. Such a clip ends
        // with -120 dB in the phone column and gets the PHONE mark.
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
        // The share of the energy that lies above 300 Hz. The mark comes below -9 dB, which is
        // about an eighth: with a tenth up there the value is -10 and the clip is marked.
        const double seconds = double(clip->Seconds()), phone = Decibels(high / all);
        centre /= all;
        // Decibels expects a power, but the peak is an amplitude, hence the doubling: a peak of
        // 0.5 reads -6.0.
        std::printf("%-34s%7.2f%7.1f%7.1f%7.1f%8.0f  %s%s%s%s\n", clip->Name().c_str(), seconds, 2 * Decibels(Peak(x)),
                    Decibels(loudest), phone, centre, seconds > family.longest ? "LONG " : "",
                    centre < family.lowest ? "DULL " : "", centre > family.highest ? "SHRILL " : "",
                    phone < -9 ? "PHONE" : "");
    }
}

// Distance of two sounds: their pictures in dB, 40 dB deep, level aside.
void ShowAlike(const std::vector<const Clip*>& clips) {
    // Rows are 20 ms apart, so the first 0.8 s are compared. Neighbouring bands are added in
    // pairs, which leaves 20 numbers a row; rows after the clip's end count as silence. All
    // pictures thus have the same size and can be compared cell by cell.
    constexpr size_t ROWS = 40;
    std::vector<std::vector<double>> pictures;
    for (const Clip* clip : clips) {
        const auto rows = PictureOf(Middle(ReadClip(*clip)));
        std::vector<double> picture;
        for (size_t r = 0; r < ROWS; ++r)
            for (int b = 0; b < BANDS; b += 2)
                picture.push_back(r < rows.size() ? Decibels(rows[r][size_t(b)] + rows[r][size_t(b) + 1]) : -120);
        const double top = *std::max_element(picture.begin(), picture.end());
        // The loudest cell becomes 40 and whatever lies 40 dB or more beneath it becomes 0.
        for (double& v : picture) v = std::max(v - top + 40, 0.0);
        pictures.push_back(std::move(picture));
    }
    std::vector<std::pair<double, std::string>> pairs;
    for (size_t i = 0; i < clips.size(); ++i)
        for (size_t j = 0; j < i; ++j) {
            double sum = 0, count = 0;
            for (size_t k = 0; k < pictures[i].size(); ++k) {
                // Where both are silent there is nothing to compare. Counting these cells would
                // make any two short sounds seem alike.
                if (pictures[i][k] == 0 && pictures[j][k] == 0) continue;
                sum += std::pow(pictures[i][k] - pictures[j][k], 2);
                ++count;
            }
            pairs.emplace_back(std::sqrt(sum / std::max(count, 1.0)), clips[i]->Name() + "  " + clips[j]->Name());
        }
    // The smallest distance comes first, so the 25 printed are the pairs most easily confused, and
    // the element halfway along is the median.
    std::sort(pairs.begin(), pairs.end());
    for (size_t i = 0; i < std::min<size_t>(25, pairs.size()); ++i)
        std::printf("%5.1f dB  %s\n", pairs[i].first, pairs[i].second.c_str());
    if (!pairs.empty())
        std::printf("middle distance %.1f dB of %zu pairs\n", pairs[pairs.size() / 2].first, pairs.size());
}

void SaveWave(const std::string& path, const std::vector<Stereo>& scenes) {
    std::string samples;
    for (const Stereo& x : scenes)
        for (size_t i = 0; i < x.size(); ++i)
            for (const double v : {x.left[i], x.right[i]}) {
                // Sixteen bits, low byte first: 0.5 becomes 16383, written as 255 and 63. Values
                // must lie within -1 and 1, as larger ones do not fit into the two bytes.
                const int sample = int(v * 32767);
                samples += {char(sample & 255), char(sample >> 8)};
            }
    std::ofstream out(path, std::ios::binary);
    // Writes the first bytes of the number as they lie in memory, which is the order WAVE wants on
    // a little-endian machine.
    const auto number = [&](size_t value, int bytes) { out.write(reinterpret_cast<const char*>(&value), bytes); };
    out << "RIFF";
    // What follows this field: 36 bytes of header, then the samples.
    number(36 + samples.size(), 4);
    out << "WAVEfmt ";
    // Size of the format block, PCM, two channels, frames a second, bytes a second, bytes a frame,
    // bits a sample.
    for (const auto& [value, bytes] :
         {std::pair<size_t, int>{16, 4}, {1, 2}, {2, 2}, {RATE, 4}, {RATE * 4, 4}, {4, 2}, {16, 2}})
        number(value, bytes);
    out << "data";
    number(samples.size(), 4);
    out << samples;
}

// Short battles end before they get fierce, and are quieter: they say little about the mix.
std::vector<Mix::Report> HearUsualBattles() {
    constexpr size_t SHORTEST = 180 * RATE;
    std::vector<Mix::Report> reports;
    // Seeds are tried from 3 upwards until three battles were long enough, so the number of
    // battles played is not fixed. The length includes the wait after the battle's end.
    for (uint64_t seed = 3; reports.size() < 3; ++seed)
        if (Mix::Report battle = Mix::Battle(seed); battle.heard.size() >= SHORTEST)
            reports.push_back(std::move(battle));
    return reports;
}

bool CheckMix(int seed, const std::string& path) {
    // Seed 0 stands for none given. A seed named by the user is heard however short its battle is.
    std::vector<Mix::Report> reports = seed ? std::vector{Mix::Battle(uint64_t(seed))} : HearUsualBattles();
    reports.push_back(Mix::Menu());
    reports.push_back(Mix::Chest());
    reports.push_back(Mix::Clips());
    bool isRight = true;
    std::vector<Stereo> heard;
    for (Mix::Report& report : reports) {
        for (const std::string& remark : report.remarks) std::printf("%s\n", remark.c_str());
        for (const Mix::Value& value : report.values) {
            // Does not stop at the first wrong value: everything is printed and the wave is
            // written, whatever the result.
            isRight &= value.IsRight();
            std::printf("%s %-48s%7.2f   %s\n", value.IsRight() ? " " : "!", value.what.c_str(), value.heard,
                        value.Band().c_str());
        }
        // Moved out last, once the report's values are printed. The wave holds the scenes one
        // after another in the order of the reports.
        heard.push_back(std::move(report.heard));
    }
    SaveWave(path, heard);
    std::printf("%s\n", path.c_str());
    return isRight;
}

}  // namespace

// Ends with 0 when all went well, 1 when --check found a value outside its band, and 2 for an
// exception, such as the one Pick throws.
int main(int argc, char** argv) try {
    std::vector<std::string> names;
    std::string heard = "heard.wav";
    int seed = 0;
    bool isAlike = false, isCheck = false;
    CommandLine line("./tool listen", "A line a clip, with a mark where a value leaves its band.");
    line.Option("names", names, "only these clips");
    line.Flag("--alike", isAlike, "the pairs that are hardest to tell apart");
    line.Flag("--check", isCheck, "hears three battles, the menu and a chest, and fails when the mix is wrong");
    line.Option("--seed", seed, "only the battle of this seed");
    line.Option("-o", heard, "where what was heard goes (heard.wav)");
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;
    Log::SetEnabled(false);
    // Goes before --alike and pays no heed to the names.
    if (isCheck) return CheckMix(seed, heard) ? 0 : 1;
    if (isAlike)
        ShowAlike(Pick(names, false));
    else
        Measure(Pick(names, true));
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 2;
}
