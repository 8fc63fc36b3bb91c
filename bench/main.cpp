#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <new>
#include <string_view>
#include <vector>

#include "Bench.h"
#include "engine/core/World.h"

namespace {
struct Bench {
    std::string_view name;
    const char* unit;
    double (*measure)();
};
std::vector<Bench>& Benches() {
    static std::vector<Bench> benches;
    return benches;
}
std::atomic<size_t> allocations;
}  // namespace

void* operator new(size_t size) {
    allocations.fetch_add(1, std::memory_order_relaxed);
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

int main(int count, char** words) {
    std::sort(Benches().begin(), Benches().end(), [](const Bench& a, const Bench& b) { return a.name < b.name; });
    const auto isWanted = [&](const Bench& bench) {
        return count == 1 ||
               std::any_of(words + 1, words + count, [&](const char* word) { return bench.name.starts_with(word); });
    };
    bool any = false;
    for (const Bench& bench : Benches()) {
        if (!isWanted(bench)) continue;
        any = true;
        std::printf("%s %.4g %s\n", bench.name.data(), bench.measure(), bench.unit);
        std::fflush(stdout);
        World::Clear();
    }
    if (!any) std::fprintf(stderr, "no figure begins like that\n");
    return any ? 0 : 2;
}
