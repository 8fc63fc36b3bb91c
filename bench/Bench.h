// A figure of the project. In any file of this folder:
//
//     BENCH(scene_load_ms, "ms") { return Median(20, [] { LoadTheScene(); }); }
//
// "./tool bench" prints all as "name value unit", a line each; arguments are beginnings of names to run only those.
#pragma once

#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <utility>
#include <vector>

bool RegisterBench(const char* name, const char* unit, double (*measure)());

#define BENCH(name, unit)                                                                         \
    static double measure_##name();                                                               \
    [[maybe_unused]] static const bool bench_##name = RegisterBench(#name, unit, measure_##name); \
    static double measure_##name()

// Milliseconds that one call takes.
template <class Action>
double Milliseconds(Action action) {
    const auto start = std::chrono::steady_clock::now();
    action();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Time of one core: a frame that waits for the software renderer costs nothing meanwhile.
template <class Action>
double CoreMilliseconds(Action action) {
    const auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    };
    const double start = now();
    action();
    return now() - start;
}

inline double ResidentMegabytes() {
    long pages = 0, resident = 0;
    if (std::FILE* file = std::fopen("/proc/self/statm", "r")) {
        if (std::fscanf(file, "%ld %ld", &pages, &resident) != 2) resident = 0;
        std::fclose(file);
    }
    return double(resident) * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

// The middle one of several measurements: what else the machine does moves it least.
inline double Middle(std::vector<double> all) {
    const auto middle = all.begin() + std::ptrdiff_t(all.size() / 2);
    std::nth_element(all.begin(), middle, all.end());
    return *middle;
}
template <class Action>
double Median(int times, Action action) {
    std::vector<double> all;
    for (int i = 0; i < times; ++i) all.push_back(Milliseconds(action));
    return Middle(std::move(all));
}

// Heap allocations of the whole process since it began.
size_t Allocations();
