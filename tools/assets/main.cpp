// Compiles everything that changed, on all cores. Results are kept in a cache that all checkouts share.
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <map>
#include <mutex>
#include <set>
#include <sstream>
#include <thread>

#include "Job.h"
#include "engine/core/CommandLine.h"

namespace {

// Built on first use, so planners that register during static initialisation find it ready,
// whatever order the files are initialised in.
std::vector<Planner>& Planners() {
    static std::vector<Planner> planners;
    return planners;
}

// Two 64-bit FNV-1a runs from different starts: no secret depends on it, only that different sources differ.
class Digest {
public:
    void Add(std::string_view bytes) {
        for (const unsigned char c : bytes) {
            a_ = (a_ ^ c) * 0x100000001b3ull;
            b_ = (b_ ^ (c + 0x9e)) * 0x100000001b3ull + (b_ >> 47);
        }
        // The length marks where one piece ends; without it, adding "ab" then "c" would leave a_
        // the same as "a" then "bc".
        a_ = (a_ ^ bytes.size()) * 0x100000001b3ull;
    }
    std::string Text() const {
        char text[33];
        std::snprintf(text, sizeof text, "%016llx%016llx", (unsigned long long)a_, (unsigned long long)b_);
        return text;
    }

private:
    uint64_t a_ = 0xcbf29ce484222325ull, b_ = 0x84222325cbf29ce4ull;
};

// Gives each job a key that changes with its recipe, output names or input contents. Hashes are
// remembered, so a file shared by several jobs is read once. There is no lock: Run uses it before
// the workers start.
class Sources {
public:
    std::string KeyOf(const Job& job) {
        Digest digest;
        digest.Add(job.recipe);
        for (const fs::path& output : job.outputs) digest.Add(output.generic_string());
        for (const fs::path& input : job.inputs) digest.Add(HashOf(input));
        return digest.Text();
    }

private:
    const std::string& HashOf(const fs::path& file) {
        std::string& hash = hashes_[file];
        if (hash.empty()) {
            Digest digest;
            digest.Add(ReadFile(file));
            hash = digest.Text();
        }
        return hash;
    }
    std::map<fs::path, std::string> hashes_;
};

fs::path CacheFolder() {
    if (const char* own = std::getenv("CRESTFALL_CACHE")) return own;
    if (const char* cache = std::getenv("XDG_CACHE_HOME")) return fs::path(cache) / "crestfall";
    if (const char* home = std::getenv("HOME")) return fs::path(home) / ".cache" / "crestfall";
    return fs::temp_directory_path() / "crestfall-cache";
}

// Reports failure by returning false and stops there, leaving files already copied in place. The
// process number keeps the temporary names of two processes apart, and lying beside the target
// lets the rename stay on one file system.
bool CopyAll(const std::vector<fs::path>& files, const fs::path& from, const fs::path& to) {
    std::error_code failed;
    for (const fs::path& file : files) {
        fs::create_directories((to / file).parent_path(), failed);
        // Renamed into place: a half-copied file is never read.
        const fs::path fresh = to / (file.string() + ".new" + std::to_string(::getpid()));
        fs::copy_file(from / file, fresh, fs::copy_options::overwrite_existing, failed);
        if (failed) return false;
        fs::rename(fresh, to / file, failed);
        if (failed) return false;
    }
    return true;
}

// One process at a time makes a result of the cache.
class MakersLock {
public:
    explicit MakersLock(const fs::path& result) : path_(result.string() + ".lock") {
        fs::create_directories(result.parent_path());
        file_ = ::open(path_.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
        // Blocks until the present holder lets go. The lock belongs to this opening of the file,
        // so it also works between threads of one process. If the file could not be opened, work
        // goes on without a lock.
        if (file_ >= 0) ::flock(file_, LOCK_EX);
    }
    ~MakersLock() {
        if (file_ < 0) return;
        ::unlink(path_.c_str());
        ::close(file_);
    }

private:
    std::string path_;
    int file_;
};

struct Compiler {
    fs::path assets = "assets", content = "content", cache = CacheFolder();
    std::string only;
    unsigned threads = std::max(1u, std::thread::hardware_concurrency());

    int Run();

private:
    std::map<std::string, std::string> ReadStamps() const;
    void WriteStamps(const std::map<std::string, std::string>& stamps) const;
    // Looks only at presence: an output edited by hand still counts as there.
    bool OutputsExist(const Job& job) const {
        return std::all_of(job.outputs.begin(), job.outputs.end(),
                           [&](const fs::path& o) { return fs::exists(content / o); });
    }
    void Make(const Job& job, const std::string& key) const;
};

std::map<std::string, std::string> Compiler::ReadStamps() const {
    std::map<std::string, std::string> stamps;
    std::ifstream in(content / ".stamps");
    // The name comes last and takes the rest of the line, because it may contain spaces, as in
    // "texts en". Without a stamps file the map stays empty and no job counts as current.
    for (std::string key, name; in >> key && std::getline(in >> std::ws, name);) stamps[name] = key;
    return stamps;
}

void Compiler::WriteStamps(const std::map<std::string, std::string>& stamps) const {
    std::string text;
    for (const auto& [name, key] : stamps) text += key + " " + name + "\n";
    WriteFile(content / ".stamps", text);
}

// Takes the result from the cache, or runs the job in a folder of its own and then moves that
// folder into the cache. Only finished results get the final name, so finding kept means the job
// ran to its end. The second look is needed because another maker may have finished while this one
// waited.
void Compiler::Make(const Job& job, const std::string& key) const {
    const fs::path kept = cache / key.substr(0, 2) / key;
    if (fs::exists(kept) && CopyAll(job.outputs, kept, content)) return;
    const MakersLock lock(kept);  // another checkout may be making the same: its result will do
    if (fs::exists(kept) && CopyAll(job.outputs, kept, content)) return;
    const fs::path fresh = kept.string() + ".new" + std::to_string(::getpid());
    // A dead process with the same number may have left a folder here.
    fs::remove_all(fresh);
    fs::create_directories(fresh);
    try {
        job.run(fresh);
    } catch (...) {
        fs::remove_all(fresh);
        throw;
    }
    // Copied to content before the move into the cache, so a failing move does not cost this run
    // its result.
    if (!CopyAll(job.outputs, fresh, content)) throw std::runtime_error(job.name + ": its result cannot be written");
    std::error_code alreadyThere;
    fs::rename(fresh, kept, alreadyThere);
    if (alreadyThere) fs::remove_all(fresh);
}

int Compiler::Run() {
    std::vector<Job> jobs;
    for (const Planner plan : Planners())
        for (Job& job : plan(assets)) jobs.push_back(std::move(job));
    // Heavy jobs start first, so that a long one is not left running alone at the end.
    std::stable_sort(jobs.begin(), jobs.end(), [](const Job& a, const Job& b) { return a.weight > b.weight; });

    const auto before = ReadStamps();
    std::map<std::string, std::string> stamps;
    Sources sources;
    std::vector<std::pair<const Job*, std::string>> todo;
    for (const Job& job : jobs) {
        const std::string key = sources.KeyOf(job);
        const auto old = before.find(job.name);
        const bool current = old != before.end() && old->second == key && OutputsExist(job);
        // A job left out by only keeps its old stamp, even if its sources changed: the stamp still
        // differs from the new key, so a later full run makes it. A failed job gets no stamp and
        // is tried again.
        if (current || (!only.empty() && job.name.find(only) == std::string::npos)) {
            if (old != before.end()) stamps[job.name] = old->second;
        } else {
            todo.emplace_back(&job, key);
        }
    }

    std::atomic<size_t> next = 0, done = 0;
    std::mutex lock;
    int failures = 0;
    const bool live = ::isatty(STDERR_FILENO);
    auto work = [&] {
        for (size_t i; (i = next++) < todo.size();) {
            const auto& [job, key] = todo[i];
            std::string error;
            try {
                Make(*job, key);
            } catch (const std::exception& e) {
                error = e.what();
            }
            const std::lock_guard guard(lock);
            ++done;
            if (live) std::fprintf(stderr, "\r\033[K");
            if (error.empty()) {
                stamps[job->name] = key;
            } else {
                ++failures;
                std::fprintf(stderr, "%s\n", error.c_str());
            }
            if (live) std::fprintf(stderr, "assets: %zu of %zu, %s", done.load(), todo.size(), job->name.c_str());
        }
    };
    std::vector<std::thread> workers;
    for (unsigned i = 0; i < std::min<size_t>(threads, todo.size()); ++i) workers.emplace_back(work);
    for (std::thread& worker : workers) worker.join();
    if (live && !todo.empty()) std::fprintf(stderr, "\r\033[K");

    // Taken from all jobs, also skipped and failed ones, so their older outputs survive. Any other
    // regular file in content except .stamps is deleted, so nothing else can be kept in that
    // folder.
    std::set<fs::path> wanted;
    for (const Job& job : jobs) wanted.insert(job.outputs.begin(), job.outputs.end());
    if (fs::exists(content)) {
        // Collected first, because deleting while the iterator walks the folder could disturb it.
        std::vector<fs::path> left;
        for (const auto& entry : fs::recursive_directory_iterator(content))
            if (entry.is_regular_file() && entry.path().filename() != ".stamps" &&
                !wanted.count(entry.path().lexically_relative(content)))
                left.push_back(entry.path());
        for (const fs::path& file : left) fs::remove(file);
    }
    WriteStamps(stamps);
    if (!todo.empty()) std::fprintf(stderr, "assets: %zu made, %d failed\n", todo.size() - failures, failures);
    return failures == 0 ? 0 : 1;
}

}  // namespace

bool RegisterPlanner(Planner planner) {
    Planners().push_back(planner);
    return true;
}

std::string ReadFile(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) throw SourceError(file, 0, "cannot be read");
    std::ostringstream text;
    // An empty file sets the fail bit of text here, but str() still gives an empty string.
    text << in.rdbuf();
    return text.str();
}

void WriteFile(const fs::path& file, std::string_view bytes) {
    fs::create_directories(file.parent_path());
    std::ofstream out(file, std::ios::binary);
    out.write(bytes.data(), std::streamsize(bytes.size()));
    if (!out) throw std::runtime_error(file.string() + ": cannot be written");
}

// The extension includes its dot. A missing folder gives an empty list. Directory order is
// unspecified, and sorting keeps the cache keys and the bundle the same from run to run.
std::vector<fs::path> FilesIn(const fs::path& folder, std::string_view extension) {
    std::vector<fs::path> files;
    if (fs::exists(folder))
        for (const auto& entry : fs::recursive_directory_iterator(folder))
            if (entry.is_regular_file() && entry.path().extension() == extension) files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    return files;
}

int main(int argc, char** argv) {
    Compiler compiler;
    std::string assets = compiler.assets.string(), content = compiler.content.string();
    int jobs = int(compiler.threads);
    CommandLine line("./tool assets", "Compiles all content that has changed.");
    line.Option("--assets", assets, "the folder of the sources");
    line.Option("--content", content, "the folder that the game loads from");
    line.Option("--only", compiler.only, "only what has this word in its name");
    line.Option("--jobs", jobs, "so many at a time");
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;
    compiler.assets = assets;
    compiler.content = content;
    // Clamped before the conversion, as a negative number would turn into a huge unsigned one.
    compiler.threads = unsigned(std::max(1, jobs));
    // Errors while planning, hashing or cleaning up end here; those thrown by single jobs are
    // caught in the workers, so the other jobs go on.
    try {
        return compiler.Run();
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
}
