/*
 * Takes one tick off the waiting actions and runs those that are due, in the order of the list.
 */
#include "foundation/OuterDelayMethodController.h"

void OuterDelayMethodController::UpdateDelayMethod(float updateTime) {
    // Entries that have run stay until the next tick, so Waiting still counts them.
    std::erase_if(entries_, [](const OuterDelayMethod& entry) { return entry.hasRun; });
    for (size_t i = 0; i < entries_.size(); ++i) {
        entries_[i].secondsLeft -= updateTime;
        if (entries_[i].secondsLeft > 0) continue;
        entries_[i].hasRun = true;
        // The action may add others, which moves the entries.
        Callback method = std::move(entries_[i].method);
        method();
    }
}
