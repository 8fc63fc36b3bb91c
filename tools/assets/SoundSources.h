// What a line of a recipe can sound like. Each source reads its keys and gives a buffer.
#pragma once

#include <map>
#include <stdexcept>

#include "SoundDsp.h"

class Keys {
public:
    std::map<std::string, std::string, std::less<>> text;

    bool Has(std::string_view key) const { return text.count(key) != 0; }
    const std::string& Text(std::string_view key) const {
        const auto found = text.find(key);
        if (found == text.end()) throw std::runtime_error("needs " + std::string(key) + "=");
        return found->second;
    }
    std::string Text(std::string_view key, std::string_view otherwise) const {
        const auto found = text.find(key);
        return found == text.end() ? std::string(otherwise) : found->second;
    }
    double Value(std::string_view key) const { return Number(Text(key)); }
    double Value(std::string_view key, double otherwise) const { return Has(key) ? Number(Text(key)) : otherwise; }
};

using Source = Samples (*)(const Keys& keys, double pitch, Chance chance);
Source FindSource(std::string_view word);  // null when there is none of that name
