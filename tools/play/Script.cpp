/*
 * Splits a script into steps and runs them in order, finding each one by its first word in a table
 * that AddStep fills. The other words reach the step as Words, whose readers throw Driver::Failure
 * for a word that is missing or unreadable. Script::Run catches what a step throws and throws it
 * again with the place in the script, so the first failure ends the script.
 */
#include "Script.h"

#include <cassert>
#include <map>
#include <sstream>

#include "engine/core/Text.h"

namespace {

struct Step {
    const char* help;
    void (*run)(Driver&, const Words&);
};

// The table is made at the first call. PLAY_STEP adds steps from static initialisers of several
// files, whose order is not fixed, so a plain global map might be used before it is built.
std::map<std::string, Step>& Steps() {
    static std::map<std::string, Step> steps;
    return steps;
}

// tap "text:Play now"; wait 2 # rest gives {tap, text:Play now} and {wait, 2}. A "#" inside a word
// stays part of it, as in Card#2, and an unclosed quote lasts to the end of the line.
std::vector<std::vector<std::string>> StepsOfLine(const std::string& line) {
    std::vector<std::vector<std::string>> steps(1);
    bool isQuoted = false, isInWord = false;
    for (const char letter : line) {
        if (!isQuoted && !isInWord && letter == '#') break;
        if (!isQuoted && (letter == ' ' || letter == ';')) {
            if (letter == ';') steps.emplace_back();
            isInWord = false;
            continue;
        }
        // The word is opened before the quote is looked at, so "" counts as an empty word.
        if (!std::exchange(isInWord, true)) steps.back().emplace_back();
        if (letter == '"')
            isQuoted = !isQuoted;
        else
            steps.back().back() += letter;
    }
    // Blank lines, remarks and a trailing ";" leave lists without words. They must go, because
    // RunStep takes front() of each list.
    std::erase_if(steps, [](const auto& words) { return words.empty(); });
    return steps;
}

void RunStep(Driver& game, const std::vector<std::string>& words) {
    const auto step = Steps().find(words.front());
    if (step == Steps().end()) throw Driver::Failure("there is no step called " + words.front());
    step->second.run(game, {{words.begin() + 1, words.end()}});
}

}  // namespace

const std::string& Words::operator[](size_t index) const {
    if (index >= all.size()) throw Driver::Failure("a word is missing");
    return all[index];
}

int Words::Int(size_t index) const {
    if (const auto number = Text::ToInt((*this)[index])) return *number;
    throw Driver::Failure(all[index] + " is no whole number");
}

float Words::Seconds(size_t index) const {
    const std::string& word = (*this)[index];
    const float unit = word.ends_with('d') ? 86400 : word.ends_with('h') ? 3600 : word.ends_with('m') ? 60 : 1;
    // Only a word with a unit loses its last letter: "10m" is read as 10 and gives 600, while
    // "2.5" is read whole.
    if (const auto number = Text::ToFloat(word.substr(0, word.size() - (unit > 1)))) return *number * unit;
    throw Driver::Failure(word + " is no length of time");
}

void Script::Run(Driver& game, const std::string& script, const std::string& name) {
    std::istringstream lines(script);
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        for (const std::vector<std::string>& words : StepsOfLine(line)) {
            try {
                RunStep(game, words);
            } catch (const std::exception& failure) {
                std::string message = name + ":" + std::to_string(number) + ":";
                for (const std::string& word : words) message += " " + word;
                throw Driver::Failure(message + ": " + failure.what() + "\nsee " + game.Picture("failed").string());
            }
        }
    }
}

void Script::RunFile(Driver& game, const std::filesystem::path& file) {
    const std::optional<std::string> script = Files::Read(file);
    if (!script) throw Driver::Failure(file.string() + " cannot be read");
    Run(game, *script, file.filename());
}

std::string Script::Help() {
    std::string help = "Steps:\n";
    for (const auto& [name, step] : Steps()) help += "  " + name + " " + step.help + "\n";
    return help;
}

bool Script::AddStep(const char* name, const char* help, void (*step)(Driver&, const Words&)) {
    // emplace keeps the step that came first, so a second one of the same name is not added even
    // where assert is switched off.
    const bool isNew = Steps().emplace(name, Step{help, step}).second;
    assert(isNew && "two steps have one name");
    return isNew;
}
