// Apart from the operator's commands, as the parser compiles slowly.
#include <CLI/CLI.hpp>

#include "server/Operator.h"

namespace server {

constexpr const char* FLAGS[] = {"--lift", "--replace", "--remove", "--tls", "--help"};
constexpr const char* OPTIONS[] = {"--data",   "--database", "--port",    "--listen",      "--host",    "--key",
                                   "--region", "--country",  "--hours",   "--certificate", "--reason",  "--coins",
                                   "--gems",   "--count",    "--version", "--crowd",       "--patience"};

Arguments::Arguments(const std::vector<std::string>& given) {
    CLI::App parser;
    // The parser's own help would end parsing with an exception; without it, --help is a flag like
    // the others.
    parser.set_help_flag();
    parser.allow_extras();  // the words, of which an id may begin with a dash
    for (const char* name : FLAGS) parser.add_flag(name);
    // Of "--port 1 --port 2" the 2 holds.
    for (const char* name : OPTIONS) parser.add_option(name)->take_last();
    try {
        // CLI11 expects a vector of arguments in reverse and reads it from its end.
        parser.parse(std::vector(given.rbegin(), given.rend()));
    } catch (const CLI::ParseError& error) {
        throw Refusal{{Error::Malformed, error.what()}};
    }
    // Holds just what was given, so an option left out has no entry.
    for (const CLI::Option* option : parser.parse_order()) options[option->get_name()] = option->results().back();
    words = parser.remaining();
    // Because extras are allowed, a mistyped "--prot" would pass as a word.
    for (const std::string& word : words)
        Require(!word.starts_with("--"), Error::Malformed, word + " is no option; --help lists them");
}

}  // namespace server
