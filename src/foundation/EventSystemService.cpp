/*
 * Passes named events to listeners, kept in one list for each event name. Add registers a callback
 * for a target, Send calls the living ones whose target fits, and SendNextFrame does the same a
 * frame later. Until isInitDone is set, Add does nothing.
 */
#include "foundation/EventSystemService.h"

#include <algorithm>

#include "engine/core/World.h"

REGISTER_COMPONENT(EventSystemService);

void EventSystemService::Initialize() {
    eventBatch_.clear();
    GameService::Initialize();
}

void EventSystemService::Add(const Referable* target, std::string_view eventName,
                             std::shared_ptr<const Callback> callback) {
    if (!isInitDone) return;
    std::vector<EventBatch>& listeners = eventBatch_.try_emplace(std::string(eventName)).first->second;
    // Dead listeners are dropped only when another is added to the same event; Send merely skips
    // them.
    std::erase_if(listeners, [](const EventBatch& listener) { return !listener.callback->Lives(); });
    // The same callback may be listed again for a different target, but not twice for one.
    if (std::ranges::any_of(listeners, [&](const EventBatch& listener) {
            return listener.target == target && listener.callback->Equals(*callback);
        }))
        return;
    listeners.push_back({target, std::move(callback)});
}

void EventSystemService::Remove(const Referable* target, std::string_view eventName, const Callback& callback) {
    const auto found = eventBatch_.find(eventName);
    if (found == eventBatch_.end()) return;
    std::erase_if(found->second, [&](const EventBatch& listener) {
        return listener.target == target && listener.callback->Equals(callback);
    });
}

void EventSystemService::Send(const Referable* target, bool toAll, std::string_view eventName,
                              const Arguments& arguments) {
    const auto found = eventBatch_.find(eventName);
    if (found == eventBatch_.end()) return;
    const std::vector<EventBatch> listeners = found->second;  // callbacks may add and remove
    for (const EventBatch& listener : listeners) {
        // Asked right before the call, since an earlier callback may have ended this one. A
        // listener removed during the sending is still in the copy and is called if it lives.
        if (!listener.callback->Lives()) continue;
        if (toAll || listener.target == nullptr || listener.target == target) (*listener.callback)(arguments);
    }
}

// Name and arguments are taken by value because the caller's own may be gone after the wait. The
// target is only compared, never followed.
Routine EventSystemService::SendNextFrame(const Referable* target, bool toAll, std::string eventName,
                                          Arguments arguments) {
    co_await NextFrame{};
    Send(target, toAll, eventName, arguments);
}

void EventSystemService::AppQuit() {
    World::Quit();
}
