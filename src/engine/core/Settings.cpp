/*
 * Holds the player's settings as one JSON object in memory, loaded from settings.json at first
 * use. Reads fall back to the caller's value when the key is absent or has another type. Writes
 * change only the memory and set a flag; nothing reaches the disk until Save is called.
 */
#include "engine/core/Settings.h"

#include <nlohmann/json.hpp>

#include "engine/core/Files.h"

namespace {
struct Stored {
    nlohmann::json values = nlohmann::json::object();
    bool changed = false;
    bool mayWrite = true;  // not over a file that could neither be understood nor set aside
};

std::filesystem::path File() {
    return Files::DataFolder() / "settings.json";
}

Stored Load() {
    Stored stored;
    const auto text = Files::Read(File());
    if (!text) {
        // With no file yet, saving may create one. A file that exists but could not be read must
        // not be overwritten.
        stored.mayWrite = Files::IsAbsent(File());
        return stored;
    }
    // With exceptions off, broken text gives a discarded value, which is no object. It goes the
    // same way as valid JSON of another shape, such as a list.
    nlohmann::json read = nlohmann::json::parse(*text, nullptr, false);
    if (read.is_object())
        stored.values = std::move(read);
    else
        stored.mayWrite = Files::SetAside(File());
    return stored;
}

Stored& Get() {
    static Stored stored = Load();
    return stored;
}

const nlohmann::json* Find(std::string_view key) {
    const auto found = Get().values.find(key);
    return found == Get().values.end() ? nullptr : &*found;
}

template <class T>
void Put(std::string_view key, const T& value) {
    nlohmann::json& place = Get().values[std::string(key)];
    // A new key starts as null and so differs from the value; writing an equal value does not set
    // the flag.
    if (place == nlohmann::json(value)) return;
    place = value;
    Get().changed = true;
}
}  // namespace

int Settings::Int(std::string_view key, int otherwise) {
    const nlohmann::json* value = Find(key);
    return value != nullptr && value->is_number_integer() ? value->get<int>() : otherwise;
}
float Settings::Float(std::string_view key, float otherwise) {
    const nlohmann::json* value = Find(key);
    // Whole numbers count too: a 3 in the file reads as 3.0, while Int does not take 2.5.
    return value != nullptr && value->is_number() ? value->get<float>() : otherwise;
}
std::string Settings::Text(std::string_view key, std::string_view otherwise) {
    const nlohmann::json* value = Find(key);
    return value != nullptr && value->is_string() ? value->get<std::string>() : std::string(otherwise);
}
bool Settings::Has(std::string_view key) {
    return Find(key) != nullptr;
}

void Settings::Set(std::string_view key, int value) {
    Put(key, value);
}
void Settings::Set(std::string_view key, float value) {
    Put(key, value);
}
void Settings::Set(std::string_view key, std::string_view value) {
    Put(key, std::string(value));
}
void Settings::Set(std::string_view key, const char* value) {
    Put(key, std::string(value));
}

void Settings::Remove(std::string_view key) {
    if (Get().values.erase(std::string(key)) > 0) Get().changed = true;
}

bool Settings::Save() {
    Stored& stored = Get();
    if (!stored.changed) return true;
    // Text from elsewhere may not be valid UTF-8; that must not cost the player all other settings.
    const std::string text = stored.values.dump(2, ' ', false, nlohmann::json::error_handler_t::replace) + "\n";
    // The flag stays set on failure, so the next Save tries again.
    if (!stored.mayWrite || !Files::Write(File(), text)) return false;
    stored.changed = false;
    return true;
}

void Settings::Reload() {
    // Changes that were not saved are lost here, and whether the file may be written is decided
    // anew.
    Get() = Load();
}
