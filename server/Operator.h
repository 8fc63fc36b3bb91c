// The operator's commands. They work on the store itself, whether a server runs or not; one that does hears of it.
#pragma once

#include <map>

#include "server/Checks.h"
#include "server/store/Store.h"

namespace server {

// A command line: "--name value" are options, all else are words. A new option is listed in Arguments.cpp.
struct Arguments {
    explicit Arguments(const std::vector<std::string>& given);
    std::optional<std::string> Take(std::string_view option);
    int64_t TakeNumber(std::string_view option, int64_t otherwise, int64_t least, int64_t most);
    bool TakeFlag(std::string_view option) { return Take(option).has_value(); }
    void RequireAllTaken() const;

    std::vector<std::string> words;
    std::map<std::string, std::string, std::less<>> options;
};

// Says what there is to print. Throws a Refusal at what cannot be done as it was said.
std::string Operate(Store& store, Arguments arguments, int64_t now);
bool IsCommand(std::string_view word);
std::string CommandsHelp();

}  // namespace server
