// The compiled content that the game loads: what the asset compiler wrote.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Content {
// The folder that CRESTFALL_CONTENT names, else "content" beside the program or in a folder above it.
const std::filesystem::path& Folder();
void UseFolder(std::filesystem::path folder);  // another one from now on: for tests with content of their own

// A whole file by its name below that folder ("art/ui.atlas"), or nothing.
std::optional<std::string> Read(std::string_view name);
// A part of it, shorter at the file's end.
std::optional<std::string> Read(std::string_view name, size_t from, size_t bytes);
}  // namespace Content
