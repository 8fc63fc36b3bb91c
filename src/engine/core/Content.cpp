/*
 * Finds the content folder at the first use, keeps it in one shared path, and reads whole files or
 * parts below it. UseFolder replaces that path, which changes what Folder and both forms of Read
 * see from then on.
 */
#include "engine/core/Content.h"

#include <cstdlib>
#include <fstream>

#include "engine/core/Files.h"

namespace fs = std::filesystem;

namespace {
fs::path FindFolder() {
    // Taken as it is, without a look whether the folder exists.
    if (const char* given = std::getenv("CRESTFALL_CONTENT")) return given;
    std::error_code unknown;
    const fs::path program = fs::read_symlink("/proc/self/exe", unknown);
    for (fs::path folder = unknown ? fs::current_path() : program.parent_path();; folder = folder.parent_path()) {
        if (fs::is_directory(folder / "content")) return folder / "content";
        // The root is its own parent, so the climb ends here with a path relative to the working
        // directory.
        if (folder == folder.parent_path()) return "content";
    }
}

fs::path& CurrentContent() {
    static fs::path& folder =
        *new fs::path(FindFolder());  // never destroyed: drawings may still be read while the program ends
    return folder;
}
}  // namespace

const fs::path& Content::Folder() {
    return CurrentContent();
}
void Content::UseFolder(fs::path folder) {
    CurrentContent() = std::move(folder);
}

std::optional<std::string> Content::Read(std::string_view name) {
    return Files::Read(Folder() / name);
}

std::optional<std::string> Content::Read(std::string_view name, size_t from, size_t bytes) {
    std::ifstream file(Folder() / name, std::ios::binary);
    // Fails as well when the file could not be opened.
    if (!file.seekg(std::streamoff(from))) return std::nullopt;
    std::string part(bytes, 0);
    file.read(part.data(), std::streamsize(bytes));
    // Cut to what was really read: 5 bytes from position 8 of a 10-byte file give 2.
    part.resize(size_t(file.gcount()));
    return part;
}
