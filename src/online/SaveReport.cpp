#include "online/SaveReport.h"

#include <sodium.h>
#include <zlib.h>

#include "engine/core/Files.h"
#include "engine/core/World.h"
#include "online/Base64.h"
#include "online/JsonRecord.h"
#include "profile/PlayerData.h"
#include "save/Record.h"

namespace fs = std::filesystem;
using online::FromBase64;
using online::ToBase64;

namespace {

constexpr size_t LARGEST_REPORT = 8 << 20;  // unpacked

auto* Bytes(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}
const auto* Bytes(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

std::optional<std::string> Packed(const std::string& text) {
    uLongf size = compressBound(text.size());
    std::string bytes(size, '\0');
    if (compress(Bytes(bytes), &size, Bytes(text), text.size()) != Z_OK) return std::nullopt;
    return bytes.substr(0, size);
}

std::optional<std::string> Unpacked(const std::string& bytes) {
    uLongf size = LARGEST_REPORT;
    std::string text(size, '\0');
    if (uncompress(Bytes(text), &size, Bytes(bytes), bytes.size()) != Z_OK) return std::nullopt;
    return text.substr(0, size);
}

template <class Record>
std::string AsText(Record* PlayerData::*record, const char* whenAbsent) {
    const Record* const loaded = PlayerData::Instance ? (*PlayerData::Instance).*record : nullptr;
    return loaded ? ToBase64(EncodeRecord(*loaded)) : whenAbsent;
}

template <class Record>
bool Restore(const std::string& text, const fs::path& file) {
    Record record;
    const std::optional<std::string> bytes = FromBase64(text);
    return bytes && DecodeRecord(*bytes, record) && Files::Write(file, EncodeRecord(record));
}

bool RestoreAll(const JsonReportOutline& report, const fs::path& folder) {
    return Restore<userdata::SavedPlayerData>(report.MAIN, folder / "main_test.bin") &&
           Restore<userdata::SavedPlayerStuffData>(report.STUFF, folder / "stuff_test.bin") &&
           Restore<userdata::PlayerDecks>(report.DECK, folder / "deck_test.bin");
}

std::string NewName() {
    unsigned char drawn[16];
    char digits[2 * sizeof drawn + 1];
    randombytes_buf(drawn, sizeof drawn);
    return sodium_bin2hex(digits, sizeof digits, drawn, sizeof drawn) + ("_" + std::to_string(World::Now()));
}

}  // namespace

JsonReportOutline JsonReportOutline::OfProfile(std::string meta) {
    return {std::move(meta), AsText(&PlayerData::PlayerDataFile, ""), AsText(&PlayerData::PlayerStuffDataFile, ""),
            AsText(&PlayerData::PlayerDecksData, ""), NewName()};
}

std::optional<JsonReportOutline> JsonReportOutline::FromJsonString(std::string_view json) {
    const online::JsonRecord record(json, LARGEST_REPORT);
    if (!record.HasFields()) return std::nullopt;
    const auto words = [&](const char* key) { return record.Words(key).value_or(""); };
    return JsonReportOutline{words("META"), words("MAIN"), words("STUFF"), words("DECK"), words("rand")};
}

std::string JsonReportOutline::ToJsonString() const {
    return online::Written({{"META", META}, {"MAIN", MAIN}, {"STUFF", STUFF}, {"DECK", DECK}, {"rand", rand}});
}

std::string SaveReport::GetMainDataString() {
    return AsText(&PlayerData::PlayerDataFile, "NULL");
}
std::string SaveReport::GetDeckDataString() {
    return AsText(&PlayerData::PlayerDecksData, "NULL");
}
std::string SaveReport::GetStuffDataString() {
    return AsText(&PlayerData::PlayerStuffDataFile, "NULL");
}

std::string SaveReport::GetFullJsonData(std::string& bytes, std::string meta) {
    const JsonReportOutline report = JsonReportOutline::OfProfile(std::move(meta));
    bytes = Packed(report.ToJsonString()).value_or("");
    if (!bytes.empty()) return report.rand;
    Log::Error(" GetFullJsonData error: the report cannot be packed");
    return "";
}

std::string SaveReport::GetFullJsonDataPath(fs::path& path) {
    std::string bytes;
    const std::string name = GetFullJsonData(bytes, "");
    path = Files::DataFolder() / "report_save.compress";
    if (!name.empty() && Files::Write(path, ToBase64(bytes))) return name;
    path.clear();
    return "";
}

bool SaveReport::ReadTestData(const fs::path& inputCompressPath, const fs::path& outputFullPath) {
    const std::optional<std::string> json = Unpacked(Files::Read(inputCompressPath).value_or(""));
    if (!json || (!outputFullPath.empty() && !Files::Write(outputFullPath, *json))) return false;
    const std::optional<JsonReportOutline> report = JsonReportOutline::FromJsonString(*json);
    return report && RestoreAll(*report, inputCompressPath.parent_path());
}

bool SaveReport::ParseBytes(const fs::path& folder) {
    const auto main = Files::Read(folder / "main.bytes"), stuff = Files::Read(folder / "stuff.bytes"),
               deck = Files::Read(folder / "deck.bytes");
    return main && stuff && deck && RestoreAll({"", *main, *stuff, *deck, ""}, folder);
}
