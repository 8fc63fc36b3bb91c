// ./tool unused: drawings, sprites and animations that exist and that nobody asks for. What is asked for and missing is
// an error of the asset compiler or of the tests.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include "engine/core/CommandLine.h"
#include "engine/core/Content.h"
#include "engine/draw/Skeleton.h"

namespace fs = std::filesystem;

namespace {

// An empty file, or one that can't be opened, gives an empty string.
std::string TextOf(const fs::path& file) {
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

// Gathers evidence of use from whole words, pieces of names and numbered names. It leans towards
// calling a name used: a mention in a comment is enough.
struct Asked {
    // std::less<> lets Has look up a string_view without building a string for it.
    std::set<std::string, std::less<>> words;
    std::vector<std::string> pieces;              // names that code puts together: "medal_" + rank, base + "_avatar"
    std::set<std::string, std::less<>> numbered;  // "lv" + level

    void Read(const fs::path& folder) {
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            if (!entry.is_regular_file()) continue;
            std::string text = TextOf(entry.path());
            const bool isTable = entry.path().extension() == ".tsv";
            // Tabs still part the cells, so a cell becomes one word: this one counts as
            // "wood_chest_1", not as "wood" and "chest".
            if (isTable) std::replace(text.begin(), text.end(), ' ', '_');  // "wood chest 1"
            // A piece is a whole literal that ends in an underscore, with or without a 0 after it,
            // or one that starts with an underscore and has lower-case letters after it. "medal_",
            // "medal_0" and "_avatar" match, "medal" does not.
            static const std::regex word("[A-Za-z0-9_]{2,}"), piece("\"([A-Za-z0-9]+_(?:[a-z]+_)*0?|_[a-z]+)\"");
            for (std::sregex_iterator found(text.begin(), text.end(), word), end; found != end; ++found)
                words.insert(found->str());
            if (isTable) continue;
            for (std::sregex_iterator found(text.begin(), text.end(), piece), end; found != end; ++found)
                pieces.push_back((*found)[1]);
            static const std::regex counted(R"re("([a-z]+)" \+ std::to_string)re");
            for (std::sregex_iterator found(text.begin(), text.end(), counted), end; found != end; ++found)
                numbered.insert((*found)[1]);
        }
    }
    bool Has(std::string_view name) const {
        // Cuts the digits off the end: "lv12" becomes "lv" and counts as used if code adds a
        // number to "lv".
        if (words.count(name) || numbered.count(name.substr(0, name.find_last_not_of("0123456789") + 1))) return true;
        return std::ranges::any_of(pieces, [&](const std::string& piece) {
            // Beginnings of three characters or fewer, such as "a_", are ignored, as they would
            // excuse too many names.
            if (piece.front() != '_') return piece.size() > 3 && name.starts_with(piece);
            // A longer ending may stand anywhere in the name: "_avatar" also covers
            // "hero_avatar_big".
            if (piece.size() > 4) return name.find(piece) != name.npos;
            // A short one such as "_off" must end the name, and the rest must be a known word:
            // "button_off" needs "button".
            return name.ends_with(piece) && words.count(name.substr(0, name.size() - piece.size()));
        });
    }
};

void Print(const char* title, const std::set<std::string>& names) {
    std::printf("%s: %zu\n", title, names.size());
    for (const std::string& name : names) std::printf("  %s\n", name.c_str());
}

}  // namespace

int main(int argc, char** argv) {
    CommandLine line("./tool unused", "Names the drawings, sprites and animations that nobody asks for.");
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;
    const fs::path assets = "assets", art = assets / "art";
    // The paths are relative to the working folder, so a start from elsewhere stops here instead
    // of reporting on nothing.
    if (!fs::exists(art)) {
        std::fprintf(stderr, "run this in the project's folder\n");
        return 2;
    }
    // Has is right only once all folders are read; a name checked earlier could be listed although
    // a later file uses it.
    Asked asked;
    for (const fs::path& folder : {fs::path("src"), assets / "templates", assets / "scenes", assets / "tables"})
        asked.Read(folder);
    asked.Read("tests/project");  // lists the clips that a skeleton must have

    std::set<std::string> sprites, skeletons, animations, parts;
    std::istringstream index(Content::Read("art/sprites.txt").value_or(""));
    // The index holds pairs of name and atlas. The atlas is read just to get to the next name.
    for (std::string name, atlas; index >> name >> atlas;)
        if (!asked.Has(name)) sprites.insert(name);
    for (const auto& entry : fs::directory_iterator(Content::Folder() / "art")) {
        if (!fs::exists(entry.path() / "skeleton")) continue;
        const SkeletonData* data = SkeletonData::Find(entry.path().filename().string());
        if (!asked.Has(data->name)) skeletons.insert(data->name);
        for (const auto& clip : data->clips)
            if (!asked.Has(data->Name(clip.name)))
                animations.insert(std::string(data->Name(clip.name)) + " (" + data->name + ")");
    }

    // Text of all drawings, the parts files included, so a part that only another part uses counts
    // as used.
    std::string drawn;
    std::set<std::string> known;
    for (const auto& entry : fs::recursive_directory_iterator(art)) {
        if (entry.path().extension() != ".svg") continue;
        const std::string text = TextOf(entry.path());
        drawn += text;
        if (entry.path().parent_path().filename() != "parts") continue;
        // Finds only elements that begin a line and have id as their first attribute.
        static const std::regex top("\n *<[a-zA-Z]+ id=\"([^\"]+)\"");
        for (std::sregex_iterator found(text.begin(), text.end(), top), end; found != end; ++found)
            known.insert((*found)[1]);
    }
    for (const auto& entry : fs::directory_iterator("tools/assets")) drawn += TextOf(entry.path());
    // The character after the name is part of each search, so "#arm_left" does not count as a use
    // of "arm". The forms cover links, url(#...), links inside escaped strings, and names quoted
    // in the tools' own code. The definition id="arm" matches none of them.
    for (const std::string& part : known)
        if (drawn.find("#" + part + "\"") == drawn.npos && drawn.find("#" + part + ")") == drawn.npos &&
            drawn.find("#" + part + "\\\"") == drawn.npos && drawn.find("\"" + part + "\", \"\"") == drawn.npos &&
            drawn.find("\"" + part + "\"}") == drawn.npos)
            parts.insert(part);

    Print("parts that no drawing uses", parts);
    Print("sprites that nobody asks for", sprites);
    Print("skeletons that nobody asks for", skeletons);
    Print("animations that nobody asks for", animations);
    // What was found does not change the exit code; the lists are for reading.
    return 0;
}
