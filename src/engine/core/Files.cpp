/*
 * Finds the folder for the game's own data, reads and writes whole files with plain POSIX calls,
 * and hands out folder locks and throwaway folders. Write fills a neighbour file, syncs it and
 * renames it over the old one. The data folder is one static path, which ScratchFolder swaps for
 * its own and puts back when it ends. Failures to read or write are logged here and returned to
 * the caller.
 */
#include "engine/core/Files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <system_error>
#include <vector>

#include "engine/core/Log.h"

namespace fs = std::filesystem;

namespace {
// An empty variable counts as not set. A relative XDG_DATA_HOME is passed over: "/data" gives
// "/data/crestfall", while "data" falls through to HOME.
fs::path FindDataFolder() {
    if (const char* given = std::getenv("CRESTFALL_DATA"); given != nullptr && *given) return given;
    if (const char* data = std::getenv("XDG_DATA_HOME"); data != nullptr && fs::path(data).is_absolute())
        return fs::path(data) / "crestfall";
    if (const char* home = std::getenv("HOME"); home != nullptr && *home)
        return fs::path(home) / ".local/share/crestfall";
    return fs::current_path() / "crestfall-data";
}

fs::path& Current() {
    // Looked up at the first call and then kept, so later changes to the environment have no
    // effect.
    static fs::path folder = FindDataFolder();
    return folder;
}

// Returns false in every case, so that a caller can log and give up in one statement.
bool Failed(const fs::path& file, const char* what, const std::string& why) {
    Log::Error(file.string() + " " + what + ": " + why);
    return false;
}

bool ReadThrough(const fs::path& file, std::string& bytes) {
    // O_NONBLOCK keeps the open from waiting for a writer if the path is a named pipe.
    const int handle = ::open(file.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (handle < 0) return false;
    std::error_code unknown;
    // The size only reserves room. The loop reads until the end, so a file that reports no size or
    // grows meanwhile is still read as far as it goes.
    if (const uintmax_t size = fs::file_size(file, unknown); !unknown) bytes.reserve(size);
    char block[1 << 16];
    ssize_t count = 0;
    do {
        count = ::read(handle, block, sizeof block);
        if (count > 0) bytes.append(block, size_t(count));
    } while (count > 0 || (count < 0 && errno == EINTR));
    // close may change errno, from which Read takes its message.
    const int reason = errno;
    ::close(handle);
    errno = reason;
    return count == 0;
}

// On the disk, not only handed to the system.
bool WriteThrough(const fs::path& file, std::string_view bytes) {
    const int handle = ::open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (handle < 0) return false;
    bool good = true;
    while (good && !bytes.empty()) {
        // The system may take fewer bytes than it is offered; the rest goes out in the next round.
        const ssize_t written = ::write(handle, bytes.data(), bytes.size());
        if (written >= 0)
            bytes.remove_prefix(size_t(written));
        else
            good = errno == EINTR;
    }
    // Synced before Write renames it, so that the final name does not come to stand for content
    // that is still on its way to the disk.
    good = good && ::fsync(handle) == 0;
    const int reason = errno;
    const bool closed = ::close(handle) == 0;
    if (!good) errno = reason;
    return good && closed;
}
}  // namespace

const fs::path& Files::DataFolder() {
    return Current();
}
void Files::UseDataFolder(fs::path folder) {
    Current() = std::move(folder);
}

constexpr std::string_view SCRATCH = "crestfall-scratch-";

// One of ours holds nothing but a folder of its own name. Others' data and copies that somebody keeps do not.
static bool IsScratch(const fs::path& folder) {
    std::error_code error;
    // An empty folder passes too: its maker may have died before it made the inner one.
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error))
        if (entry.path().filename() != folder.filename()) return false;
    return !error;
}

static void DeleteAbandoned(const fs::path& among) {
    std::error_code error;
    // Listed in full first, as the loop deletes from the folder it goes through. If the listing
    // cannot start, the list is empty.
    for (const fs::path& folder : std::vector<fs::path>(fs::directory_iterator(among, error), {})) {
        if (!folder.filename().string().starts_with(SCRATCH) || !IsScratch(folder)) continue;
        const auto made = fs::last_write_time(folder, error);
        // A new folder exists for a moment before its maker has locked it, so one changed within
        // the last minute is left alone.
        if (error || made > fs::file_time_type::clock::now() - std::chrono::minutes(1)) continue;  // not locked yet
        if (Files::FolderLock(folder).IsHeld()) fs::remove_all(folder, error);
    }
}

static fs::path FreshFolder() {
    const fs::path among = fs::temp_directory_path();
    DeleteAbandoned(among);
    std::string folder = among / SCRATCH;
    folder += "XXXXXX";
    // mkdtemp replaces the six X in place and makes the folder. The result looks like
    // crestfall-scratch-a1B2c3/crestfall-scratch-a1B2c3.
    if (::mkdtemp(folder.data()) == nullptr) throw std::system_error(errno, std::generic_category(), folder);
    return fs::path(folder) / fs::path(folder).filename();  // its last name alone is like no other, too
}
// The lock is on the folder around it: the game locks its data folder itself.
Files::ScratchFolder::ScratchFolder() : path(FreshFolder()), lock_(path.parent_path()), before_(DataFolder()) {
    fs::create_directory(path);
    UseDataFolder(path);
}
Files::ScratchFolder::~ScratchFolder() {
    UseDataFolder(before_);
    std::error_code error;
    // The lock is a member and outlives this body, so the folder is still locked while it is
    // deleted.
    fs::remove_all(path.parent_path(), error);
}

// A folder that cannot be locked at all, on some network drives, is nobody else's either.
Files::FolderLock::FolderLock(const fs::path& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    handle_ = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle_ < 0) return;
    // flock belongs to this one opening of the folder, so a second FolderLock in the same process
    // is refused as well.
    isHeld_ = ::flock(handle_, LOCK_EX | LOCK_NB) == 0;
    // Other errors leave both flags false: not locked, but not taken by somebody else either.
    isRefused_ = !isHeld_ && errno == EWOULDBLOCK;
}
Files::FolderLock::~FolderLock() {
    if (handle_ >= 0) ::close(handle_);
}

bool Files::IsAbsent(const fs::path& file) {
    std::error_code unknown;
    // The link itself is asked about, not its target, so a dangling link counts as present. A
    // folder that may not be searched gives another type than not_found.
    return fs::symlink_status(file, unknown).type() == fs::file_type::not_found;
}

std::optional<std::string> Files::Read(const fs::path& file) {
    std::string bytes;
    if (ReadThrough(file, bytes)) return bytes;
    // Taken before IsAbsent, whose own calls may change errno.
    const std::string reason = std::strerror(errno);
    if (!IsAbsent(file)) Failed(file, "cannot be read", reason);
    return std::nullopt;
}

bool Files::MayWriteInto(const fs::path& folder) {
    return ::access(folder.c_str(), W_OK) == 0;
}

bool Files::Write(const fs::path& file, std::string_view bytes) {
    if (file.empty()) return false;
    std::error_code error;
    fs::create_directories(file.parent_path(), error);
    // In the same folder, because a rename cannot cross from one file system to another.
    const fs::path fresh = file.string() + ".new";
    if (!WriteThrough(fresh, bytes)) {
        const std::string reason = std::strerror(errno);
        fs::remove(fresh, error);
        return Failed(file, "cannot be written", reason);
    }
    fs::rename(fresh, file, error);
    return error ? Failed(file, "cannot be written", error.message()) : true;
}

bool Files::SyncFolder(const fs::path& folder) {
    const int handle = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return false;
    const bool good = ::fsync(handle) == 0;
    ::close(handle);
    return good;
}

bool Files::SetAside(const fs::path& file) {
    std::error_code error;
    fs::path aside;
    // The empty name forces a first round. With .unreadable1 and .unreadable2 already there, the
    // file becomes .unreadable3.
    for (int i = 1; aside.empty() || fs::exists(aside, error); ++i)
        aside = file.string() + ".unreadable" + std::to_string(i);
    fs::rename(file, aside, error);
    if (error) return Failed(file, "cannot be set aside", error.message());
    Log::Error(file.string() + " could not be understood and is kept as " + aside.filename().string());
    return true;
}
