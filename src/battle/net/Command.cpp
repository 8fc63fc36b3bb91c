/*
 * Packs commands into three arrays and reads them back through light views. CommandList::Add
 * writes one head per command, fixed-size values after one another, and all text characters into
 * one string, to which text values point by offset. The index operator hands out a Command that
 * only looks into those arrays, and its Read methods convert a value by the kind it was stored as.
 */
#include "battle/net/Command.h"

#include <cassert>

#include "battle/net/CommandText.h"
#include "engine/core/Text.h"

Parameter Command::At(size_t index) const {
    const Value& value = values_[index];
    switch (value.kind) {
        case Parameter::Kind::Int: return value.number;
        case Parameter::Kind::Float: return value.real;
        case Parameter::Kind::Bool: return value.number != 0;
        case Parameter::Kind::Text: break;
    }
    return TextOf(value);
}

size_t Command::Bytes() const {
    // Three values, one of them a text of 4 characters, count 3 * 8 + 4 = 28 bytes.
    size_t bytes = values_.size_bytes();
    for (const Value& value : values_)
        if (value.kind == Parameter::Kind::Text) bytes += value.length;
    return bytes;
}

std::string Command::Text(size_t index) const {
    std::string text;
    if (index < Count()) CommandText::Append(text, At(index));
    return text;
}

bool Command::Is(size_t index, std::string_view text) const {
    if (index >= Count()) return false;
    const Value& value = values_[index];
    // Texts are compared in place, other kinds by how they are written, so an Int 12 is equal to
    // "12".
    return value.kind == Parameter::Kind::Text ? TextOf(value) == text : Text(index) == text;
}

std::optional<int> Command::ReadInt(size_t index) const {
    if (index >= Count()) return std::nullopt;
    const Value& value = values_[index];
    if (value.kind == Parameter::Kind::Int) return value.number;
    if (value.kind == Parameter::Kind::Text) return ::Text::ToInt(TextOf(value));
    // A Float or a Bool does not pass for an int, so Int falls back on the caller's default.
    return std::nullopt;
}

std::optional<float> Command::ReadFloat(size_t index) const {
    if (index >= Count()) return std::nullopt;
    const Value& value = values_[index];
    if (value.kind == Parameter::Kind::Float) return value.real;
    if (value.kind == Parameter::Kind::Int) return float(value.number);
    if (value.kind == Parameter::Kind::Text) return ::Text::ToFloat(TextOf(value));
    return std::nullopt;
}

std::optional<bool> Command::ReadBool(size_t index) const {
    if (index >= Count()) return std::nullopt;
    const Value& value = values_[index];
    if (value.kind == Parameter::Kind::Bool) return value.number != 0;
    if (value.kind == Parameter::Kind::Text) return ::Text::ToBool(TextOf(value));
    return std::nullopt;
}

void CommandList::Add(COMMAND_ID id, std::span<const Parameter> parameters) {
    // The head counts values in 16 bits, and the length of a text has 24.
    assert(parameters.size() <= UINT16_MAX);
    heads_.push_back({uint32_t(values_.size()), uint16_t(parameters.size()), uint8_t(id)});
    for (const Parameter& parameter : parameters) {
        Command::Value value{};
        value.kind = parameter.kind;
        switch (parameter.kind) {
            case Parameter::Kind::Int:
            case Parameter::Kind::Bool: value.number = parameter.number; break;
            case Parameter::Kind::Float: value.real = parameter.real; break;
            case Parameter::Kind::Text:
                assert(parameter.text.size() < 1 << 24);
                value.length = uint32_t(parameter.text.size());
                // Must be taken before the text is appended: it is where that text will begin.
                value.offset = uint32_t(texts_.size());
                texts_ += parameter.text;
                break;
        }
        values_.push_back(value);
    }
}

// Offsets count from the start of a list's own characters, so each text gets a new one here. The
// command must come from another list, since growing this one can move what the command looks at.
void CommandList::Add(const Command& command) {
    heads_.push_back({uint32_t(values_.size()), uint16_t(command.Count()), uint8_t(command.CommandID)});
    for (Command::Value value : command.values_) {
        if (value.kind == Parameter::Kind::Text) {
            const std::string_view text = command.TextOf(value);
            value.offset = uint32_t(texts_.size());
            texts_ += text;
        }
        values_.push_back(value);
    }
}

void CommandList::Reserve(size_t commands) {
    // Most commands have about ten values, one or two of them texts.
    heads_.reserve(commands);
    // For 4096 commands this is room for 49152 values and 65536 characters; more only makes the
    // arrays grow.
    values_.reserve(commands * 12);
    texts_.reserve(commands * 16);
}

void CommandList::Clear() {
    heads_.clear();
    values_.clear();
    texts_.clear();
}

Command CommandList::operator[](size_t index) const {
    const Head& head = heads_[index];
    return {static_cast<COMMAND_ID>(head.id), std::span(values_).subspan(head.first, head.count), texts_.data()};
}
