// The sound recipes in assets/sounds/*.snd; SOUND.md beside them holds the rules of the format.
#pragma once

#include "Job.h"
#include "Loudness.h"
#include "SoundSources.h"

class SoundBook {
public:
    explicit SoundBook(const fs::path& folder);

    struct Line {
        std::string word;
        Keys keys;
        fs::path file;
        int number;
    };
    struct Block {
        Keys keys;
        std::vector<Line> lines;
        std::string source;  // its text, by which a change is noticed
    };

    const std::map<std::string, Block>& Clips() const { return clips_; }
    // Everything that the clip is made from, templates included.
    std::string SourceOf(const std::string& clip) const;
    // The finished clip, one-sided unless it is wide. Other takes differ in their chance and a little in pitch.
    Stereo Render(const std::string& clip, int take = 0) const;

private:
    Samples Lines(const std::vector<Line>& lines, double pitch, Chance chance, const Keys& given) const;
    Samples RenderLine(const Line& line, double pitch, Chance chance, const Keys& given) const;
    void Collect(const Block& block, std::map<std::string, std::string>& used) const;

    std::map<std::string, Block> templates_, clips_;
};

// A source line without its comment.
std::string WithoutComment(const std::string& line);
Keys ReadKeys(const std::vector<std::string>& words, size_t from);
std::vector<std::string> Words(const std::string& line);
