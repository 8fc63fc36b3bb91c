#include "SoundBook.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "engine/audio/SoftCeiling.h"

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

Keys ReadKeys(const std::vector<std::string>& words, size_t from) {
    Keys keys;
    for (size_t i = from; i < words.size(); ++i) {
        const size_t sign = words[i].find('=');
        keys.text[words[i].substr(0, sign)] = sign == std::string::npos ? "" : words[i].substr(sign + 1);
    }
    return keys;
}

SoundBook::SoundBook(const fs::path& folder) {
    for (const fs::path& file : FilesIn(folder, ".snd")) {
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
            } else if (block == nullptr) {
                throw SourceError(file, number, "expected \"template NAME\" or \"clip NAME\" first");
            } else {
                block->lines.push_back({words[0], ReadKeys(words, 1), file, number});
            }
            for (const std::string& word : words) block->source += word + ' ';
            block->source += '\n';
        }
    }
}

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
        inner.text.insert(block->keys.text.begin(), block->keys.text.end());
        std::erase_if(keys.text, [&](const auto& entry) { return block->keys.Has(entry.first); });
    }

    Samples out;
    const int times = int(keys.Value("n", 1));
    for (int i = 0; i < times; ++i) {
        const Chance own{chance.Branch(uint64_t(i + 1))};
        const double semitones =
            keys.Value("semi", 0) + i * keys.Value("step", 0) + own.Signed(0) * keys.Value("vary", 0);
        const double here = pitch * std::pow(2, semitones / 12);
        Samples x = source ? source(keys, here, own) : Lines(block->lines, here, own, inner);

        if (keys.Has("am")) {  // rate:depth, beginning loud
            const auto [first, second] = Halves(keys.Text("am"));
            const Samples rate = PitchCurve(first, x.size(), 1);
            const double depth = Number(second);
            double phase = 0;
            for (size_t s = 0; s < x.size(); ++s) {
                phase += rate[s] / RATE;
                x[s] *= 1 - depth * (0.5 - 0.5 * std::cos(2 * M_PI * phase));
            }
        }
        constexpr std::pair<const char*, Pass> FILTERS[] = {{"hp", Pass::High}, {"lp", Pass::Low}, {"bp", Pass::Band}};
        for (const auto& [key, pass] : FILTERS)
            if (keys.Has(key))
                x = Filter(x, PitchCurve(keys.Text(key), x.size(), here),
                           keys.Value("q", pass == Pass::Band ? 1.5 : 0.7), pass);
        // Every line peaks at 1, so that db compares them.
        const double peak = Peak(x) + 1e-9;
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
        MixIn(out, x, size_t(std::max(0.0, start) * RATE));
    }
    return out;
}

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

// RMS in dB of the loudest 0.2 s, heard through a phone: nothing below 250 Hz.
static double Loudness(const Samples& x) {
    constexpr size_t WINDOW = RATE / 5;
    const Samples heard = Filter(x, 250, 0.7, Pass::High);
    double sum = 0, loudest = 0;
    for (size_t i = 0; i < heard.size(); ++i) {
        sum += heard[i] * heard[i];
        if (i >= WINDOW) sum -= heard[i - WINDOW] * heard[i - WINDOW];
        loudest = std::max(loudest, sum);
    }
    return 10 * std::log10(loudest / WINDOW + 1e-12);
}

// No rumble, no dead tail, equal loudness, soft ceiling, faded ends.
static Samples Master(Samples x, double decibels, double longest, bool loop) {
    constexpr double TARGET = -16;
    x = Filter(x, 45, 0.7, Pass::High);
    if (loop) {  // the last 0.25 s fades over into the beginning
        const size_t n = RATE / 4;
        if (x.size() < 2 * n) throw std::runtime_error("too short to loop");
        for (size_t i = 0; i < n; ++i)
            x[i] = x[i] * std::sqrt(double(i) / double(n - 1)) +
                   x[x.size() - n + i] * std::sqrt(double(n - 1 - i) / double(n - 1));
        x.resize(x.size() - n);
    } else {
        const double audible = Peak(x) * 0.003;
        size_t end = x.size();
        while (end > 0 && std::abs(x[end - 1]) <= audible) --end;
        x.resize(std::min(end, size_t(longest * RATE)));
        const size_t fade = std::min(x.size(), size_t(0.015 * RATE));
        for (size_t i = 0; i < fade; ++i) x[x.size() - fade + i] *= 1 - double(i) / double(fade - 1);
    }
    const double gain = std::min(Gain(TARGET + decibels - Loudness(x)), 2.2 / (Peak(x) + 1e-12));
    for (double& v : x) v = SoftCeiling(v * gain);
    return x;
}

Samples SoundBook::Render(const std::string& clip, int take) const {
    const Block& block = clips_.at(clip);
    const Keys& keys = block.keys;
    const SoundBook::Line* first = block.lines.empty() ? nullptr : &block.lines[0];
    if (first == nullptr) throw std::runtime_error("clip " + clip + " has no lines");
    try {
        const Chance chance{SeedOf(clip) % (1ull << 53) + 977 * uint64_t(keys.Value("seed", 0)) +
                            104729 * uint64_t(take)};
        const double semitones =
            keys.Value("semi", 0) + (take == 0 ? 0 : keys.Value("vary", 0.7) * (take % 2 == 1 ? -1 : 1));
        Samples x = Lines(block.lines, std::pow(2, semitones / 12), chance, keys);
        if (keys.Has("drive")) Drive(x, keys.Value("drive"));
        const std::string room = keys.Text("room", "0.25:0.14");
        if (!keys.Has("loop") && room != "none") {
            const auto [seconds, share] = NumberPair(room);
            x = Room(std::move(x), seconds, share);
        }
        return Master(std::move(x), keys.Value("db", 0), keys.Value("len", 9), keys.Has("loop"));
    } catch (const SourceError&) {
        throw;
    } catch (const std::exception& e) {
        throw SourceError(first->file, first->number - 1, "clip " + clip + ": " + e.what());
    }
}
