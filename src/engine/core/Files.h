// Files that the game writes. Nothing here throws: what cannot be done is logged and reported.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Files {
// Where the game keeps what it writes: the folder that CRESTFALL_DATA names, else the player's own data folder.
const std::filesystem::path& DataFolder();
void UseDataFolder(std::filesystem::path folder);  // another one from now on

std::optional<std::string> Read(const std::filesystem::path& file);  // nothing when there is none, or it cannot be read
bool IsAbsent(const std::filesystem::path& file);                    // for certain: not merely out of reach

// All or nothing: a crash or a full disk leaves the old file as it was. Makes its folder.
bool Write(const std::filesystem::path& file, std::string_view bytes);
bool MayWriteInto(const std::filesystem::path& folder);  // if it has room left

// What was made, renamed or deleted in a folder survives a loss of power from here on.
bool SyncFolder(const std::filesystem::path& folder);

// Renames a file that cannot be understood, so that nothing overwrites what may still be rescued.
bool SetAside(const std::filesystem::path& file);

// While one lives, nobody else gets one for the same folder, in any process. The system lets go when its holder dies.
class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder);  // makes the folder
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    bool IsRefused() const { return isRefused_; }  // somebody else has it
    bool IsHeld() const { return isHeld_; }        // not so either where nothing can be locked

private:
    int handle_ = -1;
    bool isHeld_ = false, isRefused_ = false;
};

// While one lives, the game writes into a folder that goes with it: for tools and tests. The next one deletes what a
// killed process has left.
class ScratchFolder {
public:
    ScratchFolder();
    ~ScratchFolder();
    ScratchFolder(const ScratchFolder&) = delete;
    ScratchFolder& operator=(const ScratchFolder&) = delete;

    const std::filesystem::path path;

private:
    FolderLock lock_;
    std::filesystem::path before_;
};
}  // namespace Files
