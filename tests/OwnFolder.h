// Tests run side by side, each in a process of its own.
#pragma once

#include <unistd.h>

#include <filesystem>
#include <string>

// Does not exist yet; whoever fills it removes it.
inline std::filesystem::path OwnFolder(const std::string& name) {
    return std::filesystem::temp_directory_path() / ("crestfall-" + name + "-" + std::to_string(::getpid()));
}
