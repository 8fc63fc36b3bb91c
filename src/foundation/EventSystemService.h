// News by name, between things that must not know each other:
//
//     bus->AddListener(nullptr, "QUALITY_SETTING_CHANGED", {this, &Field::ShowDetails});
//     bus->DispatchAll("QUALITY_SETTING_CHANGED", {});
#pragma once

#include <any>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "foundation/GameService.h"

using EventArgs = std::vector<std::any>;

// An operation of a component. Two are equal when both are.
class EventCallback {
public:
    template <class T, class... Args>
    EventCallback(T* receiver, void (T::*operation)(Args...)) : call_(std::make_shared<Bound<T, Args...>>(receiver, operation)) {}

    bool operator==(const EventCallback& other) const { return call_->Equals(*other.call_); }
    // Throws when the values are not those that the operation takes. Does nothing once the receiver is gone.
    void operator()(const EventArgs& args) const { call_->Run(args); }

private:
    struct Call {
        virtual ~Call() = default;
        virtual bool Equals(const Call& other) const = 0;
        virtual void Run(const EventArgs& args) const = 0;
    };
    template <class T, class... Args>
    struct Bound : Call {
        Ref<T> receiver;
        void (T::*operation)(Args...);

        Bound(T* receiver, void (T::*operation)(Args...)) : receiver(receiver), operation(operation) {}
        bool Equals(const Call& other) const override {
            const auto* same = dynamic_cast<const Bound*>(&other);
            return same && same->receiver == receiver && same->operation == operation;
        }
        void Run(const EventArgs& args) const override {
            if (args.size() != sizeof...(Args)) throw std::bad_any_cast();
            if (receiver) RunWith(args, std::index_sequence_for<Args...>());
        }
        template <size_t... I>
        void RunWith([[maybe_unused]] const EventArgs& args, std::index_sequence<I...>) const {
            ((*receiver).*operation)(std::any_cast<const std::decay_t<Args>&>(args[I])...);
        }
    };
    std::shared_ptr<const Call> call_;
};

class EventSystemService : public GameService {
public:
    static inline Ref<EventSystemService> Instance;

    void Created() override;
    void Destroyed() override;
    // Nothing is heard or told before this.
    void Initialize() override;

    // Bound to a target: Dispatch reaches it only for that one. Adding the same again changes nothing.
    void AddListener(const Referable* target, std::string_view eventName, const EventCallback& callback);
    void RemoveListener(const Referable* target, std::string_view eventName, const EventCallback& callback);

    // Those that listen when the call begins. A failure ends it and reaches the caller.
    void DispatchAll(std::string_view eventName, const EventArgs& args);
    void Dispatch(const Referable* target, std::string_view eventName, const EventArgs& args);
    // These come even when the caller's object is gone by then.
    void DispatchAllOnNextFrame(std::string_view eventName, const EventArgs& args);
    void DispatchOnNextFrame(const Referable* target, std::string_view eventName, const EventArgs& args);

    static void AppQuit();

private:
    struct EventBatch {
        const Referable* target;
        EventCallback callback;
        bool operator==(const EventBatch&) const = default;
    };
    template <class Test> void Tell(std::string_view eventName, const EventArgs& args, Test isMeant);

    std::map<std::string, std::vector<EventBatch>, std::less<>> eventBatch_;
};
