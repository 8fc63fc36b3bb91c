// A list of listeners. Handlers may add, remove and destroy from inside a call.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Ref.h"

using ListenerKey = uint32_t;

template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;

    Event() = default;
    Event(Event&&) = default;
    Event& operator=(Event&&) = default;

    ListenerKey Add(Handler handler) { return Add(std::move(handler), {}); }
    // Bound to a thing: says nothing more once that is gone. The same operation of the same thing is there at most
    // once.
    template <class T>
    ListenerKey Add(T* owner, void (T::*operation)(Args...)) {
        Identity identity{owner, {}};
        static_assert(sizeof operation <= sizeof identity.operation);
        std::memcpy(identity.operation.data(), &operation, sizeof operation);
        RemoveIf([&](const Listener& listener) { return listener.identity == identity; });
        return Add(
            [ref = Ref<T>(owner), operation](Args... args) {
                if (T* thing = ref.get()) (thing->*operation)(args...);
            },
            identity);
    }
    void Remove(ListenerKey key) {
        RemoveIf([key](const Listener& listener) { return listener.key == key; });
    }
    void Clear() {
        RemoveIf([](const Listener&) { return true; });
    }
    size_t Count() const {
        if (list_ == nullptr) return 0;
        return size_t(
            std::count_if(list_->listeners.begin(), list_->listeners.end(), [](const auto& l) { return !l->removed; }));
    }

    // Those that listened when the call began and were not removed since. One that fails does not stop the others.
    void operator()(Args... args) const {
        if (list_ == nullptr) return;
        const std::shared_ptr<List> list = list_;  // a handler may end the event itself
        ++list->calls;
        const size_t count = list->listeners.size();
        for (size_t i = 0; i < count; ++i) {
            const Listener& listener = *list->listeners[i];
            if (listener.removed) continue;
            try {
                listener.handler(args...);
            } catch (...) {
                LogFailure("event handler");
            }
        }
        --list->calls;
        list->Sweep();
    }

private:
    struct Identity {
        const void* owner = nullptr;
        std::array<char, 16> operation{};
        bool operator==(const Identity&) const = default;
    };
    struct Listener {
        ListenerKey key;
        Handler handler;
        Identity identity;
        bool removed;
    };
    struct List {
        std::vector<std::unique_ptr<Listener>> listeners;
        int calls = 0;  // on the stack: nobody is taken off the list meanwhile

        void Sweep() {
            if (calls == 0) std::erase_if(listeners, [](const auto& listener) { return listener->removed; });
        }
    };
    ListenerKey Add(Handler handler, Identity identity) {
        if (list_ == nullptr) list_ = std::make_shared<List>();
        list_->listeners.push_back(
            std::make_unique<Listener>(Listener{++lastKey_, std::move(handler), identity, false}));
        return lastKey_;
    }
    template <class Test>
    void RemoveIf(Test test) {
        if (list_ == nullptr) return;
        for (const auto& listener : list_->listeners)
            if (test(*listener)) listener->removed = true;
        list_->Sweep();
    }
    std::shared_ptr<List> list_;
    ListenerKey lastKey_ = 0;
};
