// A component lists its fields and operations once. Loading, copying and the debug page all use this list:
//
//     void Windmill::Describe(Fields& f) {
//         f("turnsPerMinute", turnsPerMinute);
//         f("sails", sails, Needed);              // a Ref<Object>; leaving it out is an error with file and line
//         f.Operation("StartTurning", [this] { StartTurning(); });
//     }
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class Object;
class Component;
class Template;  // scene/Template.h: a kind of object that can be instantiated

enum FieldNeed { Optional, Needed };

// An enum that scene files name by its members: specialise with a function that returns pairs of name and value.
struct EnumName {
    std::string_view name;
    int value;
};
template <class E>
struct EnumNames;  // static std::span<const EnumName> All();

// An operation of a component, bound to a button or an event by scene data: "onClick: Castle/CastleView.Repair".
struct Binding {
    Ref<Component> target;
    std::string operation;
    std::string type;  // without a target: the first such component that there is when the operation is called

    void operator()() const;  // nothing happens when there is no target
};
bool HasOperation(Component& component, std::string_view operation);

// All that is bound to one event. One that fails does not stop the others.
void CallAll(std::vector<Binding> bindings);

class Fields {
public:
    virtual ~Fields() = default;

    virtual void operator()(std::string_view name, bool& value, FieldNeed need = Optional) = 0;
    virtual void operator()(std::string_view name, int& value, FieldNeed need = Optional) = 0;
    virtual void operator()(std::string_view name, float& value, FieldNeed need = Optional) = 0;
    virtual void operator()(std::string_view name, std::string& value, FieldNeed need = Optional) = 0;
    virtual void operator()(std::string_view name, Vec2& value, FieldNeed need = Optional) = 0;
    virtual void operator()(std::string_view name, Vec3& value, FieldNeed need = Optional) = 0;
    virtual void operator()(std::string_view name, Color& value, FieldNeed need = Optional) = 0;
    virtual void operator()(std::string_view name, Rect& value, FieldNeed need = Optional) = 0;
    virtual void operator()(std::string_view name, Ref<Object>& value, FieldNeed need = Optional) = 0;
    virtual void operator()(std::string_view name, const Template*& value, FieldNeed need = Optional) = 0;
    virtual void operator()(std::string_view name, std::vector<Binding>& value, FieldNeed need = Optional) = 0;

    // A component, found on the object that the file names.
    template <class T>
    requires std::is_base_of_v<Component, T>
    void operator()(std::string_view name, Ref<T>& value, FieldNeed need = Optional) {
        Ref<Component> component = value;
        ComponentField(
            name, component, [](Component& c) { return dynamic_cast<T*>(&c) != nullptr; }, need);
        value = dynamic_cast<T*>(component.get());
    }

    template <class E>
    requires std::is_enum_v<E>
    void operator()(std::string_view name, E& value, FieldNeed need = Optional) {
        int number = static_cast<int>(value);
        EnumField(name, number, EnumNames<E>::All().data(), EnumNames<E>::All().size(), need);
        value = static_cast<E>(number);
    }

    // Lists of anything above, and of plain records that have a Describe of their own.
    template <class T>
    void operator()(std::string_view name, std::vector<T>& values, FieldNeed need = Optional) {
        const size_t count = BeginList(name, values.size(), need);
        values.resize(count);
        for (size_t i = 0; i < count; ++i) {
            BeginItem(i);
            if constexpr (requires { values[i].Describe(*this); })
                values[i].Describe(*this);
            else if constexpr (std::is_same_v<T, bool>)
                static_assert(!sizeof(T), "a list of bool has no items that can be referred to: use int");
            else
                (*this)("", values[i], Needed);
            EndItem();
        }
        EndList();
    }

    // A plain record with a Describe of its own.
    template <class T>
    requires(requires(T& record, Fields& fields) { record.Describe(fields); } && !std::is_base_of_v<Component, T>) void
    operator()(std::string_view name, T& record, FieldNeed need = Optional) {
        BeginRecord(name, need);
        record.Describe(*this);
        EndRecord();
    }

    virtual void Operation(std::string_view name, std::function<void()> operation) = 0;

protected:
    virtual void ComponentField(std::string_view name, Ref<Component>& value, bool (*fits)(Component&), FieldNeed) = 0;
    virtual void EnumField(std::string_view name, int& value, const EnumName* names, size_t count, FieldNeed) = 0;
    virtual size_t BeginList(std::string_view name, size_t present, FieldNeed need) = 0;
    virtual void BeginItem(size_t index) = 0;
    virtual void EndItem() = 0;
    virtual void EndList() = 0;
    virtual void BeginRecord(std::string_view name, FieldNeed need) = 0;
    virtual void EndRecord() = 0;
};
