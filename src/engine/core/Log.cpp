/*
 * Passes each line to the sink if there is one, otherwise to stderr with a mark for its level. One
 * lock guards the sink, the switch and the lines that Once remembers. It is held while the sink
 * runs, and being recursive it lets the sink log from the same thread.
 */
#include "engine/core/Log.h"

#include <cstdio>
#include <exception>
#include <mutex>
#include <string>
#include <unordered_set>
#include <utility>

#include "engine/core/Event.h"

namespace {
std::recursive_mutex lock;  // other threads log too, and a sink may log
Log::Sink sink;
bool enabled = true;
std::unordered_set<std::string> said;  // by Once

void Write(LogLevel level, std::string_view line) {
    const std::lock_guard guard(lock);
    if (sink && (enabled || level == LogLevel::Error)) sink(level, line);
    if (sink || !enabled) return;
    const char* mark = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
    // The length is passed along because a string_view need not end with a zero.
    std::fprintf(stderr, "%s%.*s\n", mark, int(line.size()), line.data());
}
}  // namespace

void Log::Info(std::string_view line) {
    Write(LogLevel::Info, line);
}
void Log::Warning(std::string_view line) {
    Write(LogLevel::Warning, line);
}
void Log::Error(std::string_view line) {
    Write(LogLevel::Error, line);
}

void Log::Once(LogLevel level, std::string_view line) {
    const std::lock_guard guard(lock);
    // The level is not part of what is remembered: a line said as a warning is not said again as
    // an error.
    if (said.emplace(line).second) Write(level, line);
}

void Log::SetEnabled(bool on) {
    const std::lock_guard guard(lock);
    enabled = on;
}

Log::SinkGuard::SinkGuard(Sink fresh) {
    const std::lock_guard guard(lock);
    previous_ = std::exchange(sink, std::move(fresh));
    said.clear();  // each test hears everything
}
Log::SinkGuard::~SinkGuard() {
    const std::lock_guard guard(lock);
    sink = std::move(previous_);
}

void LogFailure(std::string_view where) {
    std::string reason = "unknown exception";
    try {
        // Throws the current exception again to learn its type. Call this only from within a
        // catch: with no exception in hand, throw ends the program.
        throw;
    } catch (const std::exception& e) {
        reason = e.what();
    } catch (...) {
    }
    Log::Error(std::string(where) + " failed: " + reason);
}
