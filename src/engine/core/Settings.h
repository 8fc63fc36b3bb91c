// Small things that are remembered on this device: a number or a text by name. New values are seen at once and reach
// the disk with Save.
#pragma once

#include <string>
#include <string_view>

namespace Settings {
int Int(std::string_view key, int otherwise = 0);
float Float(std::string_view key, float otherwise = 0);
std::string Text(std::string_view key, std::string_view otherwise = "");
bool Has(std::string_view key);

void Set(std::string_view key, int value);
void Set(std::string_view key, float value);
void Set(std::string_view key, std::string_view value);
void Set(std::string_view key, const char* value);
void Remove(std::string_view key);

bool Save();    // does nothing when nothing has changed
void Reload();  // from the disk; what was not saved is forgotten
}  // namespace Settings
