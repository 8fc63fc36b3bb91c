// Protocol commands: an id and positional values. In memory they lie packed in a CommandList; their text and JSON forms
// (net/CommandText.h) are what travels and what is stored.
//
//     list.Add(COMMAND_ID::CLIENT_SET_UPGRADE, {kingdom.ClientID, kingdom.Level});
//     for (const Command command : list)
//         if (command.CommandID == COMMAND_ID::CLIENT_SET_UPGRADE) Show(command.Text(0), command.Int(1));
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "battle/sim/BattleEnums.h"

// One value as its writer gives it.
class Parameter {
public:
    enum class Kind : uint8_t { Int, Float, Bool, Text };

    Parameter(int value) : kind(Kind::Int), number(value) {}
    Parameter(float value) : kind(Kind::Float), real(value) {}
    Parameter(std::same_as<bool> auto value) : kind(Kind::Bool), number(value) {}  // not any pointer
    Parameter(std::string_view value) : kind(Kind::Text), text(value) {}
    Parameter(const std::string& value) : kind(Kind::Text), text(value) {}
    Parameter(const char* value) : kind(Kind::Text), text(value) {}
    template <class E>
    requires std::is_enum_v<E> Parameter(E value) : Parameter(static_cast<int>(value)) {}

    Kind kind;
    union {
        int32_t number;
        float real;
        std::string_view text;
    };
};

// A command that is read where it lies; good as long as its list is not changed. A value that came as text reads as the
// number that it spells.
class Command {
public:
    COMMAND_ID CommandID{};

    size_t Count() const { return values_.size(); }
    size_t Bytes() const;                  // that it takes to keep
    std::string Text(size_t index) const;  // empty when missing
    bool Is(size_t index, std::string_view text) const;

    // Nothing when missing or not written as such.
    std::optional<int> ReadInt(size_t index) const;
    std::optional<float> ReadFloat(size_t index) const;
    std::optional<bool> ReadBool(size_t index) const;
    int Int(size_t index, int otherwise = 0) const { return ReadInt(index).value_or(otherwise); }
    float Float(size_t index, float otherwise = 0) const { return ReadFloat(index).value_or(otherwise); }
    bool Bool(size_t index) const { return ReadBool(index).value_or(false); }
    template <class E>
    E Enum(size_t index) const {
        return static_cast<E>(Int(index));
    }

    Parameter At(size_t index) const;

private:
    friend class CommandList;
    struct Value {
        Parameter::Kind kind;
        uint32_t length : 24;  // of a text
        union {
            int32_t number;
            float real;
            uint32_t offset;  // of a text in the list's characters
        };
    };
    static_assert(sizeof(Value) == 8);
    Command(COMMAND_ID id, std::span<const Value> values, const char* texts)
        : CommandID(id), values_(values), texts_(texts) {}
    std::string_view TextOf(const Value& value) const { return {texts_ + value.offset, value.length}; }

    std::span<const Value> values_;
    const char* texts_ = nullptr;
};

// Commands in the order in which they were queued. Clearing keeps the memory.
class CommandList {
public:
    void Add(COMMAND_ID id, std::initializer_list<Parameter> values) {
        Add(id, std::span(values.begin(), values.size()));
    }
    void Add(COMMAND_ID id, std::span<const Parameter> values);
    void Add(const Command& command);
    void Clear();
    void Reserve(size_t commands);

    size_t Size() const { return heads_.size(); }
    bool IsEmpty() const { return heads_.empty(); }
    Command operator[](size_t index) const;

    class Iterator {
    public:
        Iterator(const CommandList& list, size_t index) : list_(list), index_(index) {}
        Command operator*() const { return list_[index_]; }
        void operator++() { ++index_; }
        bool operator!=(const Iterator& other) const { return index_ != other.index_; }

    private:
        const CommandList& list_;
        size_t index_;
    };
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, Size()}; }

private:
    struct Head {
        uint32_t first;
        uint16_t count;
        uint8_t id;
    };
    std::vector<Head> heads_;
    std::vector<Command::Value> values_;
    std::string texts_;
};

// The commands of one host tick, stamped with the frame of the first one queued.
struct PipeCommand {
    int32_t FrameIndex = 0;
    CommandList CommandListInFrame;
};
