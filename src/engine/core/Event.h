// A list of listeners. Handlers may add, remove and destroy from inside a call.
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"

void LogFailure(std::string_view where);  // logs the exception that is being handled

using ListenerKey = uint32_t;

template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;

    ListenerKey Add(Handler handler) {
        listeners_.push_back(std::make_shared<Listener>(Listener{++lastKey_, std::move(handler), false}));
        return lastKey_;
    }
    // Bound to a thing: says nothing more once that is gone.
    template <class T>
    ListenerKey Add(T* owner, void (T::*operation)(Args...)) {
        return Add([ref = Ref<T>(owner), operation](Args... args) {
            if (T* thing = ref.get()) (thing->*operation)(args...);
        });
    }
    void Remove(ListenerKey key) {
        std::erase_if(listeners_, [&](const auto& listener) {
            if (listener->key != key) return false;
            listener->removed = true;
            return true;
        });
    }
    void Clear() {
        for (auto& listener : listeners_) listener->removed = true;
        listeners_.clear();
    }
    size_t Count() const { return listeners_.size(); }

    // Those that listened when the call began and were not removed since. One that fails does not stop the others.
    void operator()(Args... args) const {
        if (listeners_.empty()) return;
        const auto now = listeners_;
        for (const auto& listener : now) {
            if (listener->removed) continue;
            try {
                listener->handler(args...);
            } catch (...) {
                LogFailure("event handler");
            }
        }
    }

private:
    struct Listener {
        ListenerKey key;
        Handler handler;
        bool removed;
    };
    std::vector<std::shared_ptr<Listener>> listeners_;
    ListenerKey lastKey_ = 0;
};
