/*
 * Wraps the CLI11 parser behind a small interface. The options are declared first, each bound to a
 * variable of the caller; Parse then writes into those variables, so they must live until it has
 * run.
 */
#include "engine/core/CommandLine.h"

#include <CLI/CLI.hpp>
#include <cstdio>

// A struct of its own, so that the header can name it without knowing CLI11.
struct CommandLine::Parser : CLI::App {
    using App::App;
};

CommandLine::CommandLine(const std::string& program, const std::string& purpose)
    : parser_(std::make_unique<Parser>(purpose, program)) {}

// Defined here because the unique_ptr can delete a Parser only where that type is complete.
CommandLine::~CommandLine() = default;

void CommandLine::Flag(const std::string& name, bool& isGiven, const std::string& help) {
    parser_->add_flag(name, isGiven, help);
}

void CommandLine::Option(const std::string& name, std::string& value, const std::string& help) {
    parser_->add_option(name, value, help);
}

void CommandLine::Option(const std::string& name, std::vector<std::string>& values, const std::string& help) {
    parser_->add_option(name, values, help);
}

void CommandLine::Option(const std::string& name, int& value, const std::string& help) {
    parser_->add_option(name, value, help);
}

void CommandLine::Option(const std::string& name, uint64_t& value, const std::string& help) {
    parser_->add_option(name, value, help);
}

void CommandLine::Option(const std::string& name, float& value, const std::string& help) {
    parser_->add_option(name, value, help);
}

void CommandLine::Option(const std::string& name, Vec2& size, const std::string& help) {
    const auto take = [&size](const std::string& text) {
        // "1920x1080" gives 1920 and 1080. "1920" alone is refused for want of a second number,
        // "800x0" because both must be at least 1.
        return std::sscanf(text.c_str(), "%fx%f", &size.x, &size.y) == 2 && size.x >= 1 && size.y >= 1;
    };
    Option(name, take, help);
}

void CommandLine::Option(const std::string& name, std::function<bool(const std::string&)> take,
                         const std::string& help) {
    // Stops at the first text that is refused, and the parser then reports an error.
    const auto takeAll = [take](const CLI::results_t& texts) { return std::all_of(texts.begin(), texts.end(), take); };
    // Each mention takes one value and all mentions are collected: "--a x --a y" hands over x and
    // y, while in "--a x y" the y is left for other arguments.
    parser_->add_option(name, CLI::callback_t(takeAll), help)->type_name("TEXT")->take_all()->allow_extra_args(false);
}

void CommandLine::Require(const std::string& name) {
    // The option must have been declared before, else get_option throws.
    parser_->get_option(name)->required();
}

std::optional<int> CommandLine::Parse(int argc, const char* const* argv) {
    try {
        parser_->parse(argc, argv);
        return std::nullopt;
    } catch (const CLI::ParseError& error) {
        // CLI11 also throws when help is asked for; exit prints the fitting text and returns 0 for
        // that. Its various error codes all become 2.
        return parser_->exit(error) == 0 ? 0 : 2;
    }
}

bool CommandLine::Has(const std::string& name) const {
    return parser_->count(name) > 0;
}

std::string CommandLine::Help() const {
    return parser_->help();
}
