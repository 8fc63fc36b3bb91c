/*
 * Runs the registered benches in the order of their names and prints name, value and unit of each.
 * RegisterBench fills a list, from which main picks those whose names begin as asked. The global
 * new and delete are replaced here, so that benches can read the count of allocations. When
 * several benches are wanted, those for memory each run in a child process.
 */
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <new>
#include <string_view>
#include <vector>

#include "Bench.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"

namespace {
struct Bench {
    std::string_view name;
    const char* unit;
    double (*measure)();
};
// Built on the first call, so a bench can register before the globals of this file are
// constructed.
std::vector<Bench>& Benches() {
    static std::vector<Bench> benches;
    return benches;
}
std::atomic<size_t> allocations;
}  // namespace

void* operator new(size_t size) {
    // Relaxed is enough: the counter orders no other memory.
    allocations.fetch_add(1, std::memory_order_relaxed);
    // malloc(0) may return null, which would look like memory running out.
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

size_t Allocations() {
    return allocations;
}

bool RegisterBench(const char* name, const char* unit, double (*measure)()) {
    Benches().push_back({name, unit, measure});
    return true;
}

// What a process holds depends on all that it has done before.
static bool MeasureInNewProcess(char* program, const Bench& bench) {
    std::string name(bench.name);
    char* const words[] = {program, name.data(), nullptr};
    pid_t child = 0;
    int status = 0;
    return posix_spawnp(&child, program, nullptr, nullptr, words, environ) == 0 &&
           waitpid(child, &status, 0) == child && status == 0;
}

int main(int argc, char** argv) {
    std::vector<std::string> beginnings;
    CommandLine line("./tool bench", "Prints the figures of the project: name, value, unit.");
    line.Option("names", beginnings, "only those whose names begin so");
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;

    std::vector<Bench> wanted = Benches();
    std::ranges::sort(wanted, {}, &Bench::name);
    std::erase_if(wanted, [&](const Bench& bench) {
        return !beginnings.empty() && std::ranges::none_of(beginnings, [&](const std::string& beginning) {
            return bench.name.starts_with(beginning);
        });
    });
    if (wanted.empty()) {
        std::fprintf(stderr, "no figure begins like that\n");
        return 2;
    }
    const Log::SinkGuard quiet([](LogLevel level, std::string_view said) {
        if (level != LogLevel::Info) std::cerr << said << '\n';
    });
    for (const Bench& bench : wanted) {
        // The child gets the full name as its argument. As long as no other name begins with it,
        // the child finds one bench wanted and measures it, instead of starting a process again.
        if (wanted.size() > 1 && bench.name.ends_with("_memory_mb")) {
            if (!MeasureInNewProcess(argv[0], bench)) return 1;
            continue;
        }
        std::printf("%s %.4g %s\n", bench.name.data(), bench.measure(), bench.unit);
        // Flushed at once, so that the line stands before what a child prints next.
        std::fflush(stdout);
        World::Clear();
    }
}
