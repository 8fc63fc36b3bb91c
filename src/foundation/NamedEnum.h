// Enums whose member names are data: text keys, log lines, scene files and battle commands carry them.
//
//     NAMED_ENUM(WEATHER, Sunny = 0, Stormy = 3);
//
//     NameOf(WEATHER::Stormy)          "Stormy"
//     FromName<WEATHER>("Stormy")      WEATHER::Stormy; nothing for an unknown name
//     EnumNames<WEATHER>::All()        every member, in the order of the list
//
// Every member states its number: save files and battle records keep these.
#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <ostream>
#include <span>
#include <string_view>

#include "engine/core/Fields.h"

namespace named_enum {
// Splits "Sunny = 0, Stormy = 3".
template <size_t count>
consteval std::array<EnumName, count> Members(std::string_view list) {
    std::array<EnumName, count> members{};
    for (EnumName& member : members) {
        const size_t comma = std::min(list.find(','), list.size());
        const std::string_view entry = list.substr(0, comma);
        const size_t equals = entry.find('=');
        if (equals == entry.npos) throw "a member without its number";
        const size_t first = entry.find_first_not_of(" \n");
        member.name = entry.substr(first, entry.find_first_of(" =", first) - first);
        for (const char digit : entry.substr(equals + 1))
            if (digit >= '0' && digit <= '9') member.value = member.value * 10 + (digit - '0');
        if (entry.find('-', equals) != entry.npos) member.value = -member.value;
        list.remove_prefix(std::min(comma + 1, list.size()));
    }
    return members;
}
}  // namespace named_enum

#define NAMED_ENUM(Type, ...)                                                                                     \
    enum class Type : int { __VA_ARGS__ };                                                                        \
    template <>                                                                                                   \
    struct EnumNames<Type> {                                                                                      \
        static constexpr std::string_view list = #__VA_ARGS__;                                                    \
        static constexpr auto members = named_enum::Members<std::count(list.begin(), list.end(), ',') + 1>(list); \
        static constexpr std::span<const EnumName> All() { return members; }                                      \
    }

// Empty for a number that no member has.
template <class E>
constexpr std::string_view NameOf(E value) {
    for (const EnumName& member : EnumNames<E>::All())
        if (member.value == static_cast<int>(value)) return member.name;
    return {};
}

// Failed tests show the name: GoogleTest looks for this function.
template <class E>
requires requires {
    EnumNames<E>::members;
}
void PrintTo(const E& value, std::ostream* out) {
    const std::string_view name = NameOf(value);
    name.empty() ? *out << static_cast<int>(value) : *out << name;
}

template <class E>
constexpr std::optional<E> FromName(std::string_view name) {
    for (const EnumName& member : EnumNames<E>::All())
        if (member.name == name) return static_cast<E>(member.value);
    return std::nullopt;
}
