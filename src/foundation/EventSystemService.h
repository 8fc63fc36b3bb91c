// Messages by name between services and screens that need not know each other:
//
//     EventSystemService::Instance->AddListener(nullptr, "Localize.Language.Changed", this, &Caption::ShowText);
//     EventSystemService::Instance->DispatchAll("Localize.Language.Changed", language, kind);
//
// The names and what they carry: "FIREBASE_READY" (), "FIREBASE_LOGIN" and "FIREBASE_LOGOUT" (user id),
// "FIREBASE_LOGIN_COMPLETE" (user id, empty when cancelled), "RECEIVED_ENEMY_IDENTITY" (), "Localize.Language.Changed"
// (language code, LocalizeService::LanguageSelectType), "QUALITY_SETTING_CHANGED" (), "TUT_CAN_TOUCH_CARDS" (bool).
// Texts travel as std::string.
#pragma once

#include <any>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Routine.h"
#include "foundation/GameService.h"

class EventSystemService : public SingleService<EventSystemService> {
public:
    void Initialize() override;

    // A subscription may be bound to a target: Dispatch for another target then passes it by. The same one made twice
    // counts once. It ends with its receiver.
    template <class Receiver, class... Parameters>
    void AddListener(const Referable* target, std::string_view eventName, Receiver* receiver,
                     void (Receiver::*operation)(Parameters...)) {
        Add(target, eventName, std::make_shared<BoundCallback<Receiver, Parameters...>>(receiver, operation));
    }
    template <class Receiver, class... Parameters>
    void RemoveListener(const Referable* target, std::string_view eventName, Receiver* receiver,
                        void (Receiver::*operation)(Parameters...)) {
        Remove(target, eventName, BoundCallback<Receiver, Parameters...>(receiver, operation));
    }

    // Reaches those who listened when it began. A listener that fails, or takes other arguments, ends the dispatch, and
    // the caller gets its exception.
    template <class... Values>
    void DispatchAll(std::string_view eventName, const Values&... values) {
        Send(nullptr, true, eventName, {Pack(values)...});
    }
    template <class... Values>
    void Dispatch(const Referable* target, std::string_view eventName, const Values&... values) {
        Send(target, false, eventName, {Pack(values)...});
    }
    // One frame later, even if the caller is gone by then.
    template <class... Values>
    void DispatchAllOnNextFrame(std::string_view eventName, const Values&... values) {
        StartRoutine(*this, SendNextFrame(nullptr, true, std::string(eventName), {Pack(values)...}));
    }
    template <class... Values>
    void DispatchOnNextFrame(const Referable* target, std::string_view eventName, const Values&... values) {
        StartRoutine(*this, SendNextFrame(target, false, std::string(eventName), {Pack(values)...}));
    }

    static void AppQuit();

private:
    using Arguments = std::vector<std::any>;

    struct Callback {
        virtual ~Callback() = default;
        virtual bool Lives() const = 0;
        virtual bool Equals(const Callback& other) const = 0;
        virtual void operator()(const Arguments& arguments) const = 0;
    };
    template <class Receiver, class... Parameters>
    struct BoundCallback : Callback {
        Ref<Receiver> receiver;
        void (Receiver::*operation)(Parameters...);

        BoundCallback(Receiver* receiver, void (Receiver::*operation)(Parameters...))
            : receiver(receiver), operation(operation) {}
        bool Lives() const override { return receiver.get() != nullptr; }
        bool Equals(const Callback& other) const override {
            const auto* same = dynamic_cast<const BoundCallback*>(&other);
            return same != nullptr && same->receiver == receiver && same->operation == operation;
        }
        void operator()(const Arguments& arguments) const override {
            if (arguments.size() != sizeof...(Parameters)) throw std::bad_any_cast();
            Call(arguments, std::index_sequence_for<Parameters...>());
        }
        template <size_t... index>
        void Call(const Arguments& arguments, std::index_sequence<index...>) const {
            ((*receiver).*operation)(std::any_cast<const std::decay_t<Parameters>&>(arguments[index])...);
        }
    };
    struct EventBatch {
        const Referable* target;  // only compared
        std::shared_ptr<const Callback> callback;
    };

    template <class Value>
    static std::any Pack(const Value& value) {
        if constexpr (std::is_convertible_v<const Value&, std::string_view>)
            return std::string(value);
        else
            return value;
    }
    void Add(const Referable* target, std::string_view eventName, std::shared_ptr<const Callback> callback);
    void Remove(const Referable* target, std::string_view eventName, const Callback& callback);
    void Send(const Referable* target, bool toAll, std::string_view eventName, const Arguments& arguments);
    Routine SendNextFrame(const Referable* target, bool toAll, std::string eventName, Arguments arguments);

    std::map<std::string, std::vector<EventBatch>, std::less<>> eventBatch_;
};
