// The profile as it is attached to a letter to support: JSON in a zlib stream, the save files in Base64.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

struct JsonReportOutline {
    std::string META, MAIN, STUFF, DECK;
    std::string rand;  // its name: nobody can guess it

    static JsonReportOutline OfProfile(std::string meta);
    static std::optional<JsonReportOutline> FromJsonString(std::string_view json);
    std::string ToJsonString() const;
};

namespace SaveReport {

// "NULL" when the record is not loaded.
std::string GetMainDataString();
std::string GetDeckDataString();
std::string GetStuffDataString();

// Both return the report's name; empty when it cannot be made.
std::string GetFullJsonData(std::string& bytes, std::string meta);
std::string GetFullJsonDataPath(std::filesystem::path& path);  // as Base64 in a file of the data folder

// For support. Both leave "main_test.bin", "stuff_test.bin" and "deck_test.bin" in the folder of their input.
bool ReadTestData(const std::filesystem::path& inputCompressPath, const std::filesystem::path& outputFullPath = {});
bool ParseBytes(const std::filesystem::path& folder);  // from "main.bytes", "stuff.bytes" and "deck.bytes"

}  // namespace SaveReport
