// Work that goes on over several frames:
//
//     Routine Gate::OpenSlowly(float seconds) {
//         co_await Seconds{seconds};
//         ...
//     }
//     handle_ = StartRoutine(*this, OpenSlowly(2));
//
// A routine belongs to the component that starts it, runs at once up to its first wait, and ends for good when its
// object turns inactive, is destroyed or goes back to its pool. It takes its arguments by value and is never a lambda
// with captures. A co_await line creates nothing that owns memory: g++ 12 destroys such temporaries twice.
#pragma once

#include <coroutine>
#include <cstdint>
#include <type_traits>
#include <utility>

#include "engine/core/Ref.h"

class Component;

struct NextFrame {};
struct EndOfFrame {};  // after layout, before the picture
struct Seconds {
    float seconds;
};  // follows the time scale
struct RealSeconds {
    float seconds;
};  // does not
// Asked once a frame. The test holds plain values and Refs only.
template <class Test>
struct Until {
    static_assert(std::is_trivially_destructible_v<Test>, "an Until test owns nothing");
    Test test;
};
template <class Test>
Until(Test) -> Until<Test>;

class Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    struct Wait {
        enum Kind { None, Frame, FrameEnd, Scaled, Real, Test } kind = None;
        float seconds = 0;
        bool (*test)(void*) = nullptr;
        void* testData = nullptr;
    };
    struct promise_type {
        Wait wait;
        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { throw; }

        std::suspend_always await_transform(NextFrame) {
            wait = {Wait::Frame};
            return {};
        }
        std::suspend_always await_transform(EndOfFrame) {
            wait = {Wait::FrameEnd};
            return {};
        }
        std::suspend_always await_transform(Seconds w) {
            wait = {Wait::Scaled, w.seconds};
            return {};
        }
        std::suspend_always await_transform(RealSeconds w) {
            wait = {Wait::Real, w.seconds};
            return {};
        }
        template <class Test>
        struct TestAwaiter {
            Test test;
            promise_type& promise;
            bool await_ready() { return test(); }
            void await_suspend(Handle) {
                promise.wait = {Wait::Test, 0, [](void* t) { return bool((*static_cast<Test*>(t))()); }, &test};
            }
            void await_resume() {}
        };
        template <class Test>
        TestAwaiter<Test> await_transform(Until<Test> w) {
            return {w.test, *this};
        }
    };

    Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (handle_) handle_.destroy();
    }
    Handle Release() { return std::exchange(handle_, {}); }

private:
    explicit Routine(Handle handle) : handle_(handle) {}
    Handle handle_;
};

// Stopping a finished or empty handle does nothing. A routine may stop itself; the rest of the step still runs.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(uint64_t key) : key_(key) {}
    void Stop();
    bool IsRunning() const;

private:
    uint64_t key_ = 0;
};

RoutineHandle StartRoutine(Component& owner, Routine routine);
RoutineHandle StartGlobalRoutine(Routine routine);  // belongs to no object
void StopRoutines(Component& owner);
