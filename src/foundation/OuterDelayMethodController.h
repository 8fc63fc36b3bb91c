// What must happen in a battle a moment from now: a projectile lands, a message arrives. Counts battle time, so a
// paused battle delays everything. Nothing can cancel an action: it asks what is still true when its moment has come.
#pragma once

#include <cstddef>
#include <new>
#include <type_traits>
#include <utility>
#include <vector>

class OuterDelayMethodController {
public:
    // Runs in the first tick in which the delay has passed; in the order of adding if there are several.
    template <class Action>
    void AddNewDelayMethod(Action method, float delay) {
        entries_.push_back({delay, Callback(std::move(method))});
    }
    // An action that is added while this runs is reached in the same tick and already loses its time.
    void UpdateDelayMethod(float updateTime);

    size_t Waiting() const { return entries_.size(); }
    void Clear() { entries_.clear(); }

private:
    // Holds the captures itself: a battle step allocates nothing.
    class Callback {
    public:
        template <class Action>
        explicit Callback(Action&& action) {
            using Stored = std::decay_t<Action>;
            static_assert(sizeof(Stored) <= sizeof(storage_), "capture less, or a pointer to it");
            static_assert(std::is_nothrow_move_constructible_v<Stored>);
            new (storage_) Stored(std::forward<Action>(action));
            run_ = [](void* self) { (*static_cast<Stored*>(self))(); };
            moveOrEnd_ = [](void* self, void* target) {
                if (target != nullptr) new (target) Stored(std::move(*static_cast<Stored*>(self)));
                static_cast<Stored*>(self)->~Stored();
            };
        }
        Callback(Callback&& other) noexcept { Take(other); }
        Callback& operator=(Callback&& other) noexcept {
            if (this == &other) return *this;
            End();
            Take(other);
            return *this;
        }
        ~Callback() { End(); }
        void operator()() { run_(storage_); }

    private:
        void Take(Callback& other) {
            run_ = other.run_;
            moveOrEnd_ = std::exchange(other.moveOrEnd_, nullptr);
            if (moveOrEnd_ != nullptr) moveOrEnd_(other.storage_, storage_);
        }
        void End() {
            if (moveOrEnd_ != nullptr) moveOrEnd_(storage_, nullptr);
            moveOrEnd_ = nullptr;
        }
        alignas(std::max_align_t) std::byte storage_[80];
        void (*run_)(void*);
        void (*moveOrEnd_)(void* self, void* target) = nullptr;
    };
    struct OuterDelayMethod {
        float secondsLeft;
        Callback method;
        bool hasRun = false;
    };
    std::vector<OuterDelayMethod> entries_;
};
