/*
 * Reads scores from .mus text and works out the notes of a piece. ReadScores goes line by line,
 * keeps the current piece and section, and checks chords at once, but stores the musical lines as
 * text. That text is read when Piece::Notes walks through the form: a LinePlayer for each line
 * picks the melody, pattern or stroke reader, gets Written notes, and gives them key and force by
 * part, chord and place in the bar. Times are in eighths, first from the start of the section and
 * in the resulting notes from the start of the piece.
 */
#include "MusicScore.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <sstream>
#include <tuple>

#include "SoundBook.h"

namespace {

// A number from 0 for C to 11 for B. The callers see to it that the first character is A to G;
// what follows counts as a flat unless it is '#'. "Cb" is 0 - 1, brought back to 11.
int PitchClass(std::string_view text) {
    constexpr int STEPS[] = {9, 11, 0, 2, 4, 5, 7};  // A to G above C
    int steps = STEPS[text[0] - 'A'];
    for (const char sign : text.substr(1)) steps += sign == '#' ? 1 : -1;
    return (steps + 12) % 12;
}

// "F#m7/A"
std::shared_ptr<const Chord> ReadChord(const std::string& text) {
    static const std::map<std::string_view, std::vector<int>> KINDS = {
        {"", {0, 4, 7}},         {"m", {0, 3, 7}},       {"7", {0, 4, 7, 10}}, {"m7", {0, 3, 7, 10}},
        {"maj7", {0, 4, 7, 11}}, {"sus4", {0, 5, 7}},    {"sus2", {0, 2, 7}},  {"7sus4", {0, 5, 7, 10}},
        {"dim", {0, 3, 6}},      {"dim7", {0, 3, 6, 9}}, {"aug", {0, 4, 8}},   {"6", {0, 4, 7, 9}},
        {"m6", {0, 3, 7, 9}},    {"add9", {0, 2, 4, 7}}, {"5", {0, 7}},        {"m7b5", {0, 3, 6, 10}}};
    const auto rootLength = [](std::string_view t) {
        return t.size() > 1 && (t[1] == '#' || t[1] == 'b') ? size_t(2) : size_t(1);
    };
    const auto isNote = [](std::string_view t) { return !t.empty() && t[0] >= 'A' && t[0] <= 'G'; };
    const std::string_view all = text, upper = all.substr(0, all.find('/'));
    std::string_view bass = upper.size() == all.size() ? all : all.substr(upper.size() + 1);
    if (!isNote(upper) || !isNote(bass)) throw std::runtime_error("unknown chord " + text);
    const auto kind = KINDS.find(upper.substr(rootLength(upper)));
    if (kind == KINDS.end()) throw std::runtime_error("unknown chord " + text);
    Chord chord;
    // "F#m7/A" has root 6, so its classes are 6, 9, 1 and 4, and its bass is 9.
    for (const int step : kind->second)
        chord.classes.push_back((PitchClass(upper.substr(0, rootLength(upper))) + step) % 12);
    chord.bass = PitchClass(bass.substr(0, rootLength(bass)));
    // Each written chord is an object of its own, and LinePlayer compares addresses: "Am | Am"
    // counts as a change of harmony.
    return std::make_shared<const Chord>(chord);
}

// A note as written: keys for a melody, a pattern's step or a drum's stroke else.
struct Written {
    double start, length;
    std::vector<int> keys;
    std::string step;
    bool isShort, isStrong;
    char stroke;
};

class MelodyReader {
public:
    MelodyReader(int sharps) {
        constexpr std::string_view ORDER = "FCGDAEB";
        // Flats come in the reverse order of sharps: -2 marks B and E. More than seven would run
        // off ORDER.
        for (int i = 0; i < std::abs(sharps); ++i)
            signature_[size_t(sharps > 0 ? ORDER[i] : ORDER[6 - i])] = sharps > 0 ? 1 : -1;
    }

    // As in ABC, with an eighth as unit.
    std::vector<Written> Read(const std::string& text, double bar, size_t& bars) {
        std::vector<Written> notes;
        const std::vector<std::string> parts = Split(text, '|');
        bars = parts.size();
        double at = 0;
        constexpr size_t NONE = size_t(-1);
        // The index of the note that a '-' just left open. The same keys after it lengthen that
        // note, even beyond the bar line; other keys start a note of their own, as in a slur.
        size_t tied = NONE;
        for (size_t i = 0; i < parts.size(); ++i) {
            in_.clear();
            for (const char c : parts[i])
                if (c != ' ') in_ += c;
            for (pos_ = 0; pos_ < in_.size();) {
                Written note = ReadNote();
                const double length = note.length;
                if (tied != NONE && notes[tied].keys == note.keys) {
                    notes[tied].length += length;
                } else if (!note.keys.empty()) {
                    note.start = at;
                    notes.push_back(note);
                    tied = notes.size() - 1;
                } else {
                    tied = NONE;
                }
                if (!Take('-')) tied = NONE;
                at += length;
            }
            // `at` runs on through the bars, so a bar of the wrong length shows at its own end.
            // The tolerance is for lengths like 1/3, which don't add up exactly.
            if (std::abs(at - double(i + 1) * bar) > 1e-6) {
                std::ostringstream what;
                what << "bar " << i + 1 << " is " << at - double(i) * bar << " eighths long: \"" << parts[i] << '"';
                throw std::runtime_error(what.str());
            }
        }
        return notes;
    }

private:
    bool Take(char c) {
        if (pos_ >= in_.size() || in_[pos_] != c) return false;
        ++pos_;
        return true;
    }
    double TakeNumber(double otherwise) {
        double value = 0;
        const size_t begin = pos_;
        for (; pos_ < in_.size() && std::isdigit(static_cast<unsigned char>(in_[pos_])); ++pos_)
            value = value * 10 + (in_[pos_] - '0');
        return pos_ == begin ? otherwise : value;
    }
    int ReadKey() {
        // A sign counts for its own note alone and replaces the key signature; '=' gives 0, which
        // differs from no sign.
        std::optional<int> sign;
        if (Take('^'))
            sign = 1;
        else if (Take('_'))
            sign = -1;
        else if (Take('='))
            sign = 0;
        // The end of the bar reads as a null character and throws below; this also ends the loop
        // in ReadNote over a '[' that is never closed.
        const char letter = pos_ < in_.size() ? in_[pos_] : '\0';
        const char upper = char(std::toupper(letter));
        if (upper < 'A' || upper > 'G') throw std::runtime_error("what is \"" + in_.substr(pos_) + "\"?");
        ++pos_;
        // C is 60, c is 72. "^F," is 60 + 5 + 1 - 12 = 54.
        int key = 60 + PitchClass(std::string_view(&upper, 1)) + (letter != upper ? 12 : 0) +
                  sign.value_or(signature_[size_t(upper)]);
        while (true) {
            if (Take('\''))
                key += 12;
            else if (Take(','))
                key -= 12;
            else
                return key;
        }
    }
    Written ReadNote() {
        Written note{};
        while (true) {
            if (Take('.'))
                note.isShort = true;
            else if (Take('!'))
                note.isStrong = true;
            else
                break;
        }
        if (Take('[')) {
            while (!Take(']')) note.keys.push_back(ReadKey());
        } else if (!Take('z')) {
            note.keys.push_back(ReadKey());
        }
        note.length = TakeNumber(1);
        if (Take('/')) note.length /= TakeNumber(2);
        return note;
    }

    int signature_[128] = {};
    std::string in_;
    size_t pos_ = 0;
};

// Steps that share a bar evenly.
std::vector<Written> ReadPattern(const std::string& text, double bar, size_t& bars) {
    std::vector<Written> notes;
    const std::vector<std::string> parts = Split(text, '|');
    bars = parts.size();
    for (size_t i = 0; i < parts.size(); ++i) {
        const std::vector<std::string> steps = Words(parts[i]);
        for (size_t j = 0; j < steps.size(); ++j) {
            // Each bar is shared by its own number of steps: in a bar of 8, "13 - 5 ." holds 13
            // for 4 eighths, then 5 for 2, and rests for 2.
            const double length = bar / double(steps.size());
            if (steps[j] == "-" && !notes.empty()) {
                notes.back().length += length;
            } else if (steps[j] != "." && steps[j] != "-") {
                Written note{};
                note.start = (double(i) + double(j) / double(steps.size())) * bar;
                note.length = length;
                note.isStrong = steps[j].find('!') != std::string::npos;
                for (const char c : steps[j])
                    if (c != '!') note.step += c;
                notes.push_back(note);
            }
        }
    }
    return notes;
}

// One character for each stroke, evenly spread: in a bar of 8, "x.o." strikes at 0 and 4. Unknown
// characters pass here and throw in StrokeForce.
std::vector<Written> ReadStrokes(const std::string& text, double bar, size_t& bars) {
    std::vector<Written> notes;
    const std::vector<std::string> parts = Split(text, '|');
    bars = parts.size();
    for (size_t i = 0; i < parts.size(); ++i) {
        const std::vector<std::string> words = Words(parts[i]);
        const std::string row = words.empty() ? "" : words[0];
        for (size_t j = 0; j < row.size(); ++j) {
            if (row[j] == '.') continue;
            Written note{};
            note.start = (double(i) + double(j) / double(row.size())) * bar;
            note.length = 1;
            note.stroke = row[j];
            notes.push_back(note);
        }
    }
    return notes;
}

double StrokeForce(char stroke) {
    switch (stroke) {
        case 'X': return 1.18;
        case 'x': return 1;
        case 'o': return 0.7;
        case ',': return 0.5;
    }
    throw std::runtime_error(std::string("unknown stroke \"") + stroke + '"');
}

int DrumKey(const Keys& part) {
    static const std::map<std::string, int> KIT = {
        {"kick", 36},   {"kick2", 35},    {"snare", 38},     {"rim", 37},        {"clap", 39},     {"tomlow", 41},
        {"tom", 45},    {"tomhigh", 48},  {"hat", 42},       {"hatopen", 46},    {"crash", 49},    {"crash2", 57},
        {"ride", 51},   {"bell", 53},     {"splash", 55},    {"tambourine", 54}, {"cowbell", 56},  {"bongo", 60},
        {"conga", 63},  {"shaker", 70},   {"cabasa", 69},    {"block", 76},      {"blocklow", 77}, {"triangle", 81},
        {"jingle", 83}, {"belltree", 84}, {"castanets", 85}, {"surdo", 87},      {"roll", 29},     {"china", 52}};
    if (part.Has("hit")) return int(part.Value("hit"));
    const auto found = KIT.find(part.Text("kit"));
    if (found == KIT.end()) throw std::runtime_error("unknown drum \"" + part.Text("kit") + '"');
    return found->second;
}

// The chord at a time within the section. The bars wrap around at both ends, so a moment before 0
// finds the last chord of the last bar. With two chords in a bar of 8, time 4 gives 4 / 8 * 2 = 1,
// the second; 1e-6 makes up for a time that rounding left just short. `bars` must not be empty: a
// section without chords repeats its lines zero times, so PlayNote isn't reached.
const Chord* ChordAt(const Harmony& bars, double bar, double at) {
    const long count = long(bars.size()), index = ((long(std::floor(at / bar)) % count) + count) % count;
    const double inside = at - std::floor(at / bar) * bar;
    const auto& here = bars[size_t(index)];
    return here[std::min(here.size() - 1, size_t(inside / bar * double(here.size()) + 1e-6))].get();
}

// Digits: chord tones counted upward from `low`; 0 the bass note, v the fifth, o the bass an octave up.
std::vector<int> Tones(const std::string& step, const Chord& chord, int low, bool fresh) {
    // The lowest key from `low` up with this pitch class; the remainder is taken twice since
    // pitchClass - low can be negative.
    const auto up = [low](int pitchClass) { return low + ((pitchClass - low) % 12 + 12) % 12; };
    // The set sorts by height, so digits count from `low` and not from the root: C major over low
    // 50 has the rungs 52, 55 and 60, and '4' is 52 + 12 = 64.
    std::set<int> ladder;
    for (const int c : chord.classes) ladder.insert(up(c));
    const std::vector<int> rungs(ladder.begin(), ladder.end());
    std::vector<int> keys;
    for (const char s : step) {
        // A new chord begins on its own bass.
        if (s == '0' || (s == 'v' && fresh)) {
            keys.push_back(up(chord.bass));
        } else if (s == 'o') {
            keys.push_back(up(chord.bass) + 12);
        } else if (s == 'v') {
            keys.push_back(up(chord.classes.size() < 3 ? chord.classes.back() : chord.classes[2]));
        } else if (s >= '1' && s <= '9') {
            const size_t n = size_t(s - '1');
            keys.push_back(rungs[n % rungs.size()] + 12 * int(n / rungs.size()));
        } else {
            throw std::runtime_error("unknown step \"" + step + '"');
        }
    }
    return keys;
}

bool Contains(const std::vector<int>& keys, int key) {
    return std::find(keys.begin(), keys.end(), key) != keys.end();
}

// One line of a section, repeated until the section ends.
class LinePlayer {
public:
    LinePlayer(const Section& section, const Keys& part, const ScoreLine& line, double bar, double begin,
               std::vector<Note>& out)
        : section_(section),
          part_(part),
          line_(line),
          bar_(bar),
          begin_(begin),
          out_(out),
          low_(int(part.Value("low", 48))),
          octave_(12 * int(part.Value("octave", 0))) {
        std::vector<double> shares;
        // "40>80" gives the shares 0.4 and 0.8, meant for the length of the whole section rather
        // than of the line.
        for (const std::string& dyn : Split(section.keys.Text("dyn", "80"), '>')) shares.push_back(Number(dyn) / 100);
        level_ = Even(double(section.chords.size()) * bar, shares);
    }

    void Play(int sharps) {
        const bool beaten = part_.Has("kit") || part_.Has("hit");
        size_t span = 0;
        const std::vector<Written> notes = beaten                 ? ReadStrokes(line_.text, bar_, span)
                                           : line_.text[0] == '~' ? ReadPattern(line_.text.substr(1), bar_, span)
                                                                  : MelodyReader(sharps).Read(line_.text, bar_, span);
        const size_t bars = section_.chords.size();
        // A line must fit a whole number of times: 2 bars play four times in a section of 8, 3
        // bars are an error.
        if (bars % span != 0)
            throw std::runtime_error(std::to_string(span) + " bars do not fit into " + std::to_string(bars));
        double middle = 0, count = 0;
        for (const Written& note : notes)
            for (const int key : note.keys) middle += key, ++count;
        for (size_t again = 0; again < bars / span; ++again)
            for (const Written& note : notes)
                PlayNote(note, note.start + double(again * span) * bar_, beaten, count ? middle / count : 0);
    }

private:
    void PlayNote(const Written& note, double at, bool beaten, double middle) {
        const Chord* harmony = ChordAt(section_.chords, bar_, at);
        std::vector<int> sounding = note.keys;
        double force = note.isStrong ? 1.18 : 1;
        if (beaten) {
            sounding = {DrumKey(part_)};
            force = StrokeForce(note.stroke);
        } else if (!note.step.empty()) {
            // A chord is fresh when another one holds 0.01 eighths earlier; Tones then puts the
            // bass in place of 'v'.
            sounding = Tones(note.step, *harmony, low_, harmony != ChordAt(section_.chords, bar_, at - 0.01));
        } else {
            // Nine keys above the middle is a tenth louder; of several keys the highest decides.
            force *=
                1 + (*std::max_element(sounding.begin(), sounding.end()) - middle) / 90;  // a melody grows as it climbs
        }
        const double beat = std::fmod(at, bar_);
        force *= beat == 0 ? 1.06 : std::fmod(beat, 2) == 0 ? 1 : 0.92;  // the bar leans on its beats
        // With a share of 1, a plain pattern note at the start of a bar at dyn 80 comes to 1.06 *
        // 0.8 * 100 = 84.8, on the scale of MIDI velocity.
        force *= level_(at) * line_.share * part_.Value("force", 100);
        const double length = note.isShort ? note.length * 0.5 : note.length;
        // Above 1 the notes overlap a little, for a part that swells; else a small gap parts them.
        const double gate = part_.Value("gate", part_.Has("swell") ? 1.03 : 0.96);
        for (const int key : sounding) {
            double stop = at + length;
            // Only patterns have a step and follow the harmony; a melody's keys are taken as
            // written.
            if (!note.step.empty()) stop = FollowHarmony(note.step, harmony, sounding, key, at, length, force);
            out_.push_back({begin_ + at, (stop - at) * gate, key + octave_, force, line_.part});
        }
    }

    // A held chord moves where the harmony does; common tones stay. Returns the end of the key.
    double FollowHarmony(const std::string& step, const Chord* harmony, const std::vector<int>& sounding, int key,
                         double at, double length, double force) {
        const double end = at + length;
        // Looks for a change at whole eighths, and returns at the first. With "123" over low 48
        // held from C to Am, 48 and 52 are in both chords and last to the end, 55 stops at the
        // change and 57 starts there.
        for (double cut = std::floor(at) + 1; cut < end; ++cut) {
            const Chord* next = ChordAt(section_.chords, bar_, cut);
            if (next == harmony) continue;
            const std::vector<int> moved = Tones(step, *next, low_, true);
            // This runs once for each sounding key, so the new keys are added along with the first
            // one alone.
            if (key == sounding[0])
                for (const int k : moved)
                    if (!Contains(sounding, k))
                        out_.push_back({begin_ + cut, (end - cut) * 0.96, k + octave_, force * 0.9, line_.part});
            return Contains(moved, key) ? end : cut;
        }
        return end;
    }

    const Section& section_;
    const Keys& part_;
    const ScoreLine& line_;
    double bar_, begin_;
    std::vector<Note>& out_;
    int low_, octave_;
    Line level_;
};

}  // namespace

std::vector<Note> Piece::Notes(double& length) const {
    const double bar = keys.Value("bar", 8);
    std::vector<Note> notes;
    // Grows section by section and is where the next one starts, so a section named twice in the
    // form plays twice.
    length = 0;
    for (const std::string& which : form) {
        const auto section = sections.find(which);
        // An unknown section is blamed on the line of the piece, a broken musical line on its own.
        if (section == sections.end()) throw SourceError(file, number, name + ": no section " + which);
        for (const ScoreLine& line : section->second.lines) {
            try {
                const auto part = parts.find(line.part);
                if (part == parts.end()) throw std::runtime_error("no such part");
                LinePlayer(section->second, part->second, line, bar, length, notes).Play(int(keys.Value("sharps", 0)));
            } catch (const std::exception& e) {
                throw SourceError(line.file, line.number, line.part + ": " + e.what());
            }
        }
        length += double(section->second.chords.size()) * bar;
    }
    // EventsOf depends on this order: it looks backward through the starts for the next stroke of
    // a key.
    std::stable_sort(notes.begin(), notes.end(), [](const Note& a, const Note& b) {
        return std::tie(a.start, a.part, a.key) < std::tie(b.start, b.part, b.key);
    });
    return notes;
}

// "=War" stands for the tune that "let War ..." keeps.
static std::string PutTunesIn(const std::string& text, const std::map<std::string, std::string>& tunes) {
    std::string out;
    for (size_t i = 0; i < text.size();) {
        size_t end = i + 1;
        // A '=' is also the natural sign of a melody. Names are therefore two characters or
        // longer, and "=F2" stays as it is unless a tune is called F2.
        if (text[i] == '=' && end < text.size() && std::isupper(static_cast<unsigned char>(text[end])))
            while (end < text.size() && (std::isalnum(static_cast<unsigned char>(text[end])) || text[end] == '_'))
                ++end;
        const auto tune = tunes.find(text.substr(i + 1, end - i - 1));
        // What is put in isn't searched again: a tune has its own tunes put in when it is kept.
        out += tune != tunes.end() && end > i + 2 ? tune->second : text.substr(i, end - i);
        i = end;
    }
    return out;
}

std::vector<Piece> ReadScores(const fs::path& folder) {
    std::vector<Piece> pieces;
    // Shared by the files, which come in sorted order, so a later file can use the tunes of an
    // earlier one.
    std::map<std::string, std::string> tunes;
    for (const fs::path& file : FilesIn(folder, ".mus")) {
        // Points to the last element of `pieces`. Adding a piece may move them, so both pointers
        // are set anew right then.
        Piece* piece = nullptr;
        Section* section = nullptr;
        std::map<std::string, Keys> band;  // parts before the first piece play in all pieces of the file
        // Text of the band, which goes into the source of each piece in the file. Both hold the
        // lines with tunes put in, so a changed tune shows in the pieces that use it.
        std::string bandSource;
        std::istringstream in(ReadFile(file));
        int number = 0;
        for (std::string raw; std::getline(in, raw);) {
            ++number;
            const std::vector<std::string> words = Words(WithoutComment(raw));
            if (words.empty()) continue;
            std::string rest;
            for (size_t i = 1; i < words.size(); ++i) rest += (i > 1 ? " " : "") + words[i];
            const std::string& word = words[0];
            if (words.size() < 2) throw SourceError(file, number, word + " says nothing");
            if (word == "let") {
                tunes[words[1]] = PutTunesIn(rest.substr(std::min(rest.size(), words[1].size() + 1)), tunes);
                continue;
            }
            rest = PutTunesIn(rest, tunes);
            const std::vector<std::string> given = Words(rest);
            try {
                if (word == "piece") {
                    // The band is copied in, so a part of the same name inside the piece replaces
                    // it there alone.
                    pieces.push_back({given[0], ReadKeys(given, 1), band, {}, {}, bandSource, file, number});
                    piece = &pieces.back();
                    section = nullptr;
                } else if (word == "part") {
                    (piece ? piece->parts : band)[given[0]] = ReadKeys(given, 1);
                } else if (piece == nullptr) {
                    throw std::runtime_error(word + " before the first piece");
                } else if (word == "section") {
                    const Keys keys = ReadKeys(given, 1);
                    Section copy;
                    if (keys.Has("like")) {
                        const auto like = piece->sections.find(keys.Text("like"));
                        if (like == piece->sections.end())
                            throw std::runtime_error("no section " + keys.Text("like") + " before this one");
                        copy = like->second;
                    }
                    // `like` brings chords and lines, not keys: `dyn` has to be given again.
                    copy.keys = keys;
                    section = &(piece->sections[given[0]] = copy);
                } else if (word == "form") {
                    piece->form = given;
                } else if (section == nullptr) {
                    throw std::runtime_error(word + " before the first section");
                } else if (word == "chords") {
                    section->chords.clear();
                    for (const std::string& bar : Split(rest, '|')) {
                        section->chords.emplace_back();
                        for (const std::string& chord : Words(bar)) section->chords.back().push_back(ReadChord(chord));
                        // ChordAt counts on a chord in every bar; with none, its size() - 1 would
                        // wrap around.
                        if (section->chords.back().empty()) throw std::runtime_error("a bar without a chord");
                    }
                } else {
                    // What is none of the words above is taken for a part, which Notes looks up
                    // later. "horn@70" plays at a share of 0.7.
                    const std::vector<std::string> label = Split(word, '@');
                    // A new line takes the place of the one from `like`; "tacet" just removes it.
                    std::erase_if(section->lines, [&](const ScoreLine& line) { return line.part == label[0]; });
                    if (rest != "tacet")
                        section->lines.push_back(
                            {label[0], rest, label.size() > 1 ? Number(label[1]) / 100 : 1, file, number});
                }
            } catch (const std::exception& e) {
                throw SourceError(file, number, e.what());
            }
            (piece ? piece->source : bandSource) += word + ' ' + rest + '\n';
        }
    }
    return pieces;
}
