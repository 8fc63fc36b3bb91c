/*
 * Reads the .snd recipes of a folder into two shelves of named blocks, templates and clips, and
 * renders a clip to finished stereo samples. Each line of a block calls a sound source or a
 * template. Render hands the clip's lines to Lines, which mixes what RenderLine makes of them; a
 * call of a template leads back into Lines, with the keys of the call as values for its text.
 * Render then adds the room and Master sets loudness and ends. Chance is handed down in branches
 * from one seed per clip and take.
 */
#include "SoundBook.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "engine/audio/SoftCeiling.h"

// A # opens a comment only at the start or after a blank, and with a blank behind it. "tone f=220
// # low" loses its end, while the # in F#4 stays.
std::string WithoutComment(const std::string& line) {
    const auto blank = [](char c) { return c == ' ' || c == '\t'; };
    for (size_t i = 0; i + 1 < line.size(); ++i)
        if (line[i] == '#' && (i == 0 || blank(line[i - 1])) && blank(line[i + 1])) return line.substr(0, i);
    return line;
}

std::vector<std::string> Words(const std::string& line) {
    std::istringstream in(line);
    std::vector<std::string> words;
    for (std::string word; in >> word;) words.push_back(word);
    return words;
}

// Only the first = splits. "loop" has none, so the whole word becomes a key with empty text. Of a
// key given twice, the last text holds.
Keys ReadKeys(const std::vector<std::string>& words, size_t from) {
    Keys keys;
    for (size_t i = from; i < words.size(); ++i) {
        const size_t sign = words[i].find('=');
        keys.text[words[i].substr(0, sign)] = sign == std::string::npos ? "" : words[i].substr(sign + 1);
    }
    return keys;
}

// weight=heavy or weight=heavy@0.3: the thump of such a body, a template, at the moment of the blow or the fall.
static SoundBook::Line BodyOf(Keys& keys, const fs::path& file, int number) {
    std::vector<std::string> parts = Split(keys.Text("weight"), '@');
    parts.push_back("0");
    // Render looks the template up by this text, so the moment must be gone from it.
    keys.text["weight"] = parts[0];
    return {parts[0], ReadKeys({"at=" + parts[1]}, 0), file, number};
}

SoundBook::SoundBook(const fs::path& folder) {
    for (const fs::path& file : FilesIn(folder, ".snd")) {
        // Begins anew in each file, so a file cannot go on with the last block of the one before.
        Block* block = nullptr;
        std::istringstream in(ReadFile(file));
        int number = 0;
        for (std::string text; std::getline(in, text);) {
            ++number;
            const std::vector<std::string> words = Words(WithoutComment(text));
            if (words.empty()) continue;
            if (words[0] == "template" || words[0] == "clip") {
                if (words.size() < 2) throw SourceError(file, number, words[0] + " without a name");
                auto& shelf = words[0] == "template" ? templates_ : clips_;
                if (shelf.count(words[1])) throw SourceError(file, number, words[1] + " is there twice");
                block = &shelf[words[1]];
                block->keys = ReadKeys(words, 2);
                if (block->keys.Has("weight")) block->lines.push_back(BodyOf(block->keys, file, number));
            } else if (block == nullptr) {
                throw SourceError(file, number, "expected \"template NAME\" or \"clip NAME\" first");
            } else {
                block->lines.push_back({words[0], ReadKeys(words, 1), file, number});
            }
            // Put together from the words, so that comments, blank lines and spacing do not change
            // it.
            for (const std::string& word : words) block->source += word + ' ';
            block->source += '\n';
        }
    }
}

// emplace succeeds once for each template, so shared ones are added once and the descent ends.
void SoundBook::Collect(const Block& block, std::map<std::string, std::string>& used) const {
    for (const Line& line : block.lines) {
        const auto found = templates_.find(line.word);
        if (found != templates_.end() && used.emplace(line.word, found->second.source).second)
            Collect(found->second, used);
    }
}

std::string SoundBook::SourceOf(const std::string& clip) const {
    const Block& block = clips_.at(clip);
    std::map<std::string, std::string> used;
    Collect(block, used);
    std::string all = block.source;
    for (const auto& [name, source] : used) all += source;
    return all;
}

// "$f*0.5" with the values that the template was given.
static std::string Fill(const std::string& text, const Keys& given) {
    std::string out;
    for (size_t i = 0; i < text.size();) {
        if (text[i] != '$') {
            out += text[i++];
            continue;
        }
        size_t end = i + 1;
        while (end < text.size() && (std::isalnum(static_cast<unsigned char>(text[end])) || text[end] == '_')) ++end;
        out += given.Text(text.substr(i + 1, end - i - 1));
        i = end;
    }
    return out;
}

Samples SoundBook::RenderLine(const Line& line, double pitch, Chance chance, const Keys& given) const {
    Keys keys, inner;
    for (const auto& [key, text] : line.keys.text) keys.text[key] = Fill(text, given);
    const Source source = FindSource(line.word);
    const Block* block = nullptr;
    if (source == nullptr) {
        const auto found = templates_.find(line.word);
        if (found == templates_.end()) throw std::runtime_error("neither a source nor a template");
        block = &found->second;
        // Keys that the template declares are its own; the others shape the whole call.
        inner = keys;
        // insert leaves alone what the caller gave. If thud declares f=80, the call "thud f=60
        // db=-6" gives inner f=60; f is then taken out of keys, where db=-6 stays and lowers the
        // finished thud.
        inner.text.insert(block->keys.text.begin(), block->keys.text.end());
        std::erase_if(keys.text, [&](const auto& entry) { return block->keys.Has(entry.first); });
    }

    Samples out;
    const int times = int(keys.Value("n", 1));
    for (int i = 0; i < times; ++i) {
        const Chance own{chance.Branch(uint64_t(i + 1))};
        const double semitones =
            keys.Value("semi", 0) + i * keys.Value("step", 0) + own.Signed(0) * keys.Value("vary", 0);
        // The pitch is multiplied on through nested templates. With n=3 and step=2 the repetitions
        // lie 0, 2 and 4 semitones up.
        const double here = pitch * std::pow(2, semitones / 12);
        Samples x = source ? source(keys, here, own) : Lines(block->lines, here, own, inner);

        if (keys.Has("am")) {  // rate:depth, beginning loud
            const auto [first, second] = Halves(keys.Text("am"));
            // The line's pitch is not passed in, so a transposed line keeps its rate. With a depth
            // of 0.6 the level swings between 1 and 0.4.
            const Samples rate = PitchCurve(first, x.size(), 1);
            const double depth = Number(second);
            double phase = 0;
            for (size_t s = 0; s < x.size(); ++s) {
                phase += rate[s] / RATE;
                x[s] *= 1 - depth * (0.5 - 0.5 * Sine(phase + 0.25));
            }
        }
        // The filters run in this order, however the line is written, and a given q holds for all
        // of them.
        constexpr std::pair<const char*, Pass> FILTERS[] = {{"hp", Pass::High}, {"lp", Pass::Low}, {"bp", Pass::Band}};
        for (const auto& [key, pass] : FILTERS)
            if (keys.Has(key))
                x = Filter(x, PitchCurve(keys.Text(key), x.size(), here),
                           keys.Value("q", pass == Pass::Band ? 1.5 : 0.7), pass);
        // Every line peaks at 1, so that db compares them.
        const double peak = Peak(x) + 1e-9;
        // The 1e-9 keeps silence from a division by zero. The result of a template is levelled
        // here too, so db inside it only weighs its lines against each other.
        for (double& v : x) v /= peak;
        if (keys.Has("drive")) Drive(x, keys.Value("drive"));
        if (keys.Has("room")) {
            const auto [seconds, share] = NumberPair(keys.Text("room"));
            x = Room(std::move(x), seconds, share);
        }
        const double level =
            Gain(keys.Value("db", 0) + i * keys.Value("fade", 0) + own.Signed(2) * keys.Value("uneven", 0));
        for (double& v : x) v *= level;
        const double start = keys.Value("at", 0) + i * keys.Value("every", 0) + own.Signed(1) * keys.Value("jit", 0);
        // jit can draw a moment before 0, which is held at 0 because the offset has no sign.
        MixIn(out, x, size_t(std::max(0.0, start) * RATE));
    }
    return out;
}

// The chance of a line hangs on its position: a line added further up gives those below it other
// random values.
Samples SoundBook::Lines(const std::vector<Line>& lines, double pitch, Chance chance, const Keys& given) const {
    Samples out;
    for (size_t i = 0; i < lines.size(); ++i) {
        try {
            MixIn(out, RenderLine(lines[i], pitch, Chance{chance.Branch(1000 + i)}, given), 0);
        } catch (const std::exception& e) {
            // A template's fault may be the caller's: both places are named.
            throw SourceError(lines[i].file, lines[i].number, lines[i].word + ": " + e.what());
        }
    }
    return out;
}

// A phone plays little below 450 Hz: what it would lose is raised above that, until enough of the sound is left.
static void KeepOnPhones(Samples& x) {
    constexpr double MOST_LOST = 3.3, STEP = 0.4;
    const auto phone = [](const Samples& y) { return Filter(Filter(y, 450, 0.7, Pass::High), 11000, 0.7, Pass::Low); };
    const Samples upper = Filter(x, 600, 0.7, Pass::High);
    // At most ten steps of 0.4 add four times the upper part. It was taken once from the original,
    // so the steps do not build on each other.
    for (int steps = 0; steps < 10; ++steps) {
        if (Loudness::Loudest({x, {}}) - Loudness::Loudest({phone(x), {}}) < MOST_LOST) return;
        for (size_t i = 0; i < x.size(); ++i) x[i] += STEP * upper[i];
    }
}

// No rumble, no dead tail, as loud as wanted, soft ceiling, faded ends.
static Stereo Master(Stereo x, double loudness, double longest, bool loop) {
    // Both sides are measured before either is cut, so that they end together at the later of the
    // two ends. An empty side is left out.
    size_t end = 0;
    for (Samples* side : {&x.left, &x.right}) {
        if (side->empty()) continue;
        *side = Filter(*side, 45, 0.7, Pass::High);
        const double audible = Peak(*side) * 0.003;
        size_t last = side->size();
        while (last > 0 && std::abs((*side)[last - 1]) <= audible) --last;
        end = std::max(end, std::min(last, size_t(longest * RATE)));
    }
    for (Samples* side : {&x.left, &x.right}) {
        if (side->empty()) continue;
        if (loop) {  // the last 0.25 s fades over into the beginning
            const size_t n = RATE / 4;
            // The fade reads the last n samples while it writes the first n, so the two must not
            // overlap.
            if (side->size() < 2 * n) throw std::runtime_error("too short to loop");
            // The squares of the two factors add up to 1, about 0.71 each in the middle, which
            // holds the power. Once the tail is cut off, the new end runs on into the beginning as
            // it once did into the tail.
            for (size_t i = 0; i < n; ++i)
                (*side)[i] = (*side)[i] * std::sqrt(double(i) / double(n - 1)) +
                             (*side)[side->size() - n + i] * std::sqrt(double(n - 1 - i) / double(n - 1));
            side->resize(side->size() - n);
        } else {
            side->resize(end);
            const size_t fade = std::min(end, size_t(0.015 * RATE));
            for (size_t i = 0; i < fade; ++i) (*side)[end - fade + i] *= 1 - double(i) / double(fade - 1);
        }
    }
    // The ceiling takes from what is raised into it: a few rounds find the loudness all the same.
    const double most = 4 / (std::max(Peak(x.left), Peak(x.right)) + 1e-12);
    double gain = 1;
    Stereo out;
    for (int round = 0; round < 4; ++round) {
        // Each round starts from x, so the ceiling does not pile up. If -16 is wanted and -20
        // measured, the gain rises by 4 dB; if the ceiling then leaves -16.5, by another 0.5.
        out = x;
        for (Samples* side : {&out.left, &out.right})
            for (double& v : *side) v = SoftCeiling(v * gain);
        const double off = loudness - Loudness::Loudest(out);
        if (round > 0 && std::abs(off) < 0.1) break;
        gain = std::min(gain * Gain(off), most);
    }
    return out;
}

// The sound stays in the middle, and its echoes differ from side to side. Heard on one speaker, nothing is lost.
static Stereo WideRoom(Samples x, double seconds, double share) {
    constexpr double SIDES = -15;  // dB below the middle
    auto [middle, side] = Echoes(x, seconds);
    x.resize(middle.size());
    double inMiddle = 1e-12, atSides = 1e-12;
    for (size_t i = 0; i < x.size(); ++i) {
        x[i] += share * middle[i];
        inMiddle += x[i] * x[i];
        atSides += side[i] * side[i];
    }
    // Set from the measured energies, so the sides lie 15 dB below the middle whatever share is.
    const double width = std::sqrt(inMiddle / atSides) * Gain(SIDES);
    Stereo out{x, x};
    for (size_t i = 0; i < x.size(); ++i) {
        out.left[i] += width * side[i];
        out.right[i] -= width * side[i];
    }
    return out;
}

Stereo SoundBook::Render(const std::string& clip, int take) const {
    constexpr double USUAL_LOUDNESS = -16;
    const Block& block = clips_.at(clip);
    const Keys& keys = block.keys;
    const SoundBook::Line* first = block.lines.empty() ? nullptr : &block.lines[0];
    // Stands before the try, because the handler below takes its place from this line.
    if (first == nullptr) throw std::runtime_error("clip " + clip + " has no lines");
    try {
        const Chance chance{SeedOf(clip) % (1ull << 53) + 977 * uint64_t(keys.Value("seed", 0)) +
                            104729 * uint64_t(take)};
        constexpr double STEPS[] = {0, -1, 1, -0.5, 0.5, -0.25};
        // take must be 0 to 5. Take 0 keeps the written pitch; take 1 lies 0.7 semitones lower by
        // default, a factor of about 0.96.
        const double semitones = keys.Value("semi", 0) + keys.Value("vary", 0.7) * STEPS[take];
        Samples x = Lines(block.lines, std::pow(2, semitones / 12), chance, keys);
        if (keys.Has("drive")) Drive(x, keys.Value("drive"));
        const std::string weight = keys.Text("weight", "");
        if (!weight.empty()) KeepOnPhones(x);
        const double loudness = weight.empty() ? USUAL_LOUDNESS : templates_.at(weight).keys.Value("loud");
        const std::string room = keys.Text("room", "0.25:0.14");
        Stereo wide{std::move(x), {}};
        if (!keys.Has("loop") && room != "none") {
            const auto [seconds, share] = NumberPair(room);
            const bool isWide = keys.Has("wide") || (!weight.empty() && templates_.at(weight).keys.Has("wide"));
            if (isWide)
                wide = WideRoom(std::move(wide.left), seconds, share);
            else
                wide.left = Room(std::move(wide.left), seconds, share);
        }
        return Master(std::move(wide), loudness + keys.Value("db", 0), keys.Value("len", 25), keys.Has("loop"));
    } catch (const SourceError&) {
        // It names a file and a line already, so it goes on unchanged.
        throw;
    } catch (const std::exception& e) {
        throw SourceError(first->file, first->number - 1, "clip " + clip + ": " + e.what());
    }
}
