// The scores in assets/music/*.mus, read into notes. SOUND.md beside the recipes holds the rules of the notation.
#pragma once

#include <memory>
#include <optional>

#include "Job.h"
#include "SoundSources.h"

struct Note {
    double start, length;  // in eighths
    int key;
    double force;  // 1 to 127
    std::string part;
};

struct Chord {
    std::vector<int> classes;  // upward from the root
    int bass;
};
using Harmony = std::vector<std::vector<std::shared_ptr<const Chord>>>;  // the chords of each bar

struct ScoreLine {
    std::string part, text;
    double share;
    fs::path file;
    int number;
};

struct Section {
    Keys keys;
    std::vector<ScoreLine> lines;
    Harmony chords;
};

struct Piece {
    std::string name;
    Keys keys;
    std::map<std::string, Keys> parts;
    std::map<std::string, Section> sections;
    std::vector<std::string> form;
    std::string source;  // its text and what it uses of its file, by which a change is noticed
    fs::path file;
    int number;

    bool Loops() const { return keys.Has("loop"); }
    double Tempo() const { return keys.Value("tempo"); }
    std::vector<Note> Notes(double& length) const;  // by start, part and key; and the whole length in eighths
};

std::vector<Piece> ReadScores(const fs::path& folder);
