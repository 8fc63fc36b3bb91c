// The options of a program. The parser behind it compiles slowly, so it is read in one source file only.
//
//     CommandLine line("./tool cards", "Any card at any level.");
//     line.Option("card", name, "its class");              // without dashes: by its position
//     line.Option("--upgrade", upgrade, "its card level");
//     if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Math.h"

class CommandLine {
public:
    CommandLine(const std::string& program, const std::string& purpose);
    ~CommandLine();

    void Flag(const std::string& name, bool& isGiven, const std::string& help);
    // A value that is not given stays what it is.
    void Option(const std::string& name, std::string& value, const std::string& help);
    void Option(const std::string& name, std::vector<std::string>& values, const std::string& help);
    void Option(const std::string& name, int& value, const std::string& help);
    void Option(const std::string& name, uint64_t& value, const std::string& help);
    void Option(const std::string& name, float& value, const std::string& help);
    void Option(const std::string& name, Vec2& size, const std::string& help);  // 1920x1080
    // Called for each time that it is given; says whether it could read the text.
    void Option(const std::string& name, std::function<bool(const std::string&)> take, const std::string& help);
    void Require(const std::string& name);

    // The code to leave with, after the help or a complaint was printed; nothing when the program goes on.
    std::optional<int> Parse(int argc, const char* const* argv);
    bool Has(const std::string& name) const;
    std::string Help() const;

private:
    struct Parser;
    std::unique_ptr<Parser> parser_;
};
