// The members of the options page. Each acts on its owner directly, and does nothing where that is absent.
#pragma once

#include <span>

struct DebugOption {
    enum Kind { Action, Switch, Integer, Decimal };
    const char* category;  // empty: the page's first section
    const char* displayName;
    int sort;
    void (*run)() = nullptr;
    Kind kind = Action;
    float (*read)() = nullptr;
    void (*write)(float) = nullptr;
    float least = 0, most = 1, increment = 1;
};

namespace DebugOptions {
std::span<const DebugOption> All();
}
