#include "foundation/EventSystemService.h"

#include <algorithm>

#include "engine/core/Routine.h"
#include "engine/core/World.h"

void EventSystemService::Created() {
    Instance = this;
    object().SurviveSceneLoads();
}

void EventSystemService::Destroyed() {
    if (Instance == this) Instance = nullptr;
}

void EventSystemService::Initialize() {
    eventBatch_.clear();
    GameService::Initialize();
}

void EventSystemService::AddListener(const Referable* target, std::string_view eventName, const EventCallback& callback) {
    if (!isInitDone) return;
    std::vector<EventBatch>& listeners = eventBatch_[std::string(eventName)];
    const EventBatch fresh{target, callback};
    if (std::find(listeners.begin(), listeners.end(), fresh) == listeners.end()) listeners.push_back(fresh);
}

void EventSystemService::RemoveListener(const Referable* target, std::string_view eventName, const EventCallback& callback) {
    const auto found = eventBatch_.find(eventName);
    if (found != eventBatch_.end()) std::erase(found->second, EventBatch{target, callback});
}

template <class Test>
void EventSystemService::Tell(std::string_view eventName, const EventArgs& args, Test isMeant) {
    const auto found = eventBatch_.find(eventName);
    if (found == eventBatch_.end()) return;
    // A copy: listeners come and go while they are told.
    const std::vector<EventBatch> listeners = found->second;
    for (const EventBatch& listener : listeners)
        if (isMeant(listener)) listener.callback(args);
}

void EventSystemService::DispatchAll(std::string_view eventName, const EventArgs& args) {
    Tell(eventName, args, [](const EventBatch&) { return true; });
}

void EventSystemService::Dispatch(const Referable* target, std::string_view eventName, const EventArgs& args) {
    Tell(eventName, args, [target](const EventBatch& listener) { return listener.target == nullptr || listener.target == target; });
}

static Routine TellNextFrame(std::string eventName, EventArgs args) {
    co_await NextFrame{};
    if (EventSystemService::Instance) EventSystemService::Instance->DispatchAll(eventName, args);
}
static Routine TellNextFrame(const Referable* target, std::string eventName, EventArgs args) {
    co_await NextFrame{};
    if (EventSystemService::Instance) EventSystemService::Instance->Dispatch(target, eventName, args);
}

void EventSystemService::DispatchAllOnNextFrame(std::string_view eventName, const EventArgs& args) {
    StartGlobalRoutine(TellNextFrame(std::string(eventName), args));
}
void EventSystemService::DispatchOnNextFrame(const Referable* target, std::string_view eventName, const EventArgs& args) {
    StartGlobalRoutine(TellNextFrame(target, std::string(eventName), args));
}

void EventSystemService::AppQuit() { World::Quit(); }

REGISTER_COMPONENT(EventSystemService);
