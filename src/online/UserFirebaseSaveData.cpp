#include "online/UserFirebaseSaveData.h"

#include "foundation/TimeService.h"
#include "online/JsonRecord.h"
#include "profile/PlayerData.h"
#include "save/Record.h"

// One number for each byte. Written by hand because a tree of so many numbers would cost a frame its time.
static void ExportRaw(std::string& json, std::string_view key, const google::protobuf::Message& message) {
    json.append(",\"").append(key).append("\":[");
    for (const unsigned char byte : EncodeRecord(message)) {
        if (json.back() != '[') json += ',';
        Text::Append(json, int{byte});
    }
    json += ']';
}

static bool ImportRaw(const nlohmann::json* numbers, google::protobuf::Message& message) {
    if (numbers == nullptr || !numbers->is_array()) return false;
    std::string bytes;
    for (const nlohmann::json& number : *numbers) {
        if (!number.is_number_unsigned() || number.get<uint64_t>() > UINT8_MAX) return false;
        bytes += char(number.get<uint8_t>());
    }
    return DecodeRecord(bytes, message);
}

UserFirebaseSaveData UserFirebaseSaveData::CreateLocal() {
    const PlayerData& profile = *PlayerData::Instance;
    return Of(
        {*profile.PlayerDataFile, *profile.PlayerStuffDataFile, *profile.PlayerDecksData, SaveHistory::OfProfile()});
}

UserFirebaseSaveData UserFirebaseSaveData::Of(const ProfileOnDisk& saved) {
    return {.Level = saved.player.level(),
            .Version = SAVE_VERSION,
            .SaveUserId = saved.player.firebaseuserid(),
            .SaveUserName = saved.player.playername(),
            .SaveDeviceId = PlayerData::GetDeviceId(),
            .SaveTimestamp = TimeService::GetCurrentTimeStamp(),
            .MainData = saved.player,
            .StuffData = saved.stuff,
            .DeckData = saved.decks,
            .History = saved.history};
}

bool UserFirebaseSaveData::IsFormerStateOf(const UserFirebaseSaveData& other) const {
    constexpr int64_t MOMENT = 60 * 10'000'000LL;  // ticks; longer than what an upload may lack (Saving.cpp)
    const int64_t played = MainData.totalplayedtimeticks();
    const std::optional<int64_t> unknown = History.TicksUnknownTo(other.History, played);
    return unknown && *unknown <= MOMENT && History.lastGain <= played - *unknown;
}

std::optional<UserFirebaseSaveData> UserFirebaseSaveData::FromJson(std::string_view json) {
    constexpr size_t LARGEST_COPY = 512 << 10;  // the server takes no more
    const online::JsonRecord record(json, LARGEST_COPY);
    UserFirebaseSaveData data;
    data.Level = record.Int("Level").value_or(0);
    data.Version = record.Int("Version").value_or(0);
    data.SaveUserId = record.Words("SaveUserId").value_or("");
    data.SaveUserName = record.Words("SaveUserName").value_or("");
    data.SaveDeviceId = record.Words("SaveDeviceId").value_or("");
    data.SaveTimestamp = record.Int("SaveTimestamp").value_or(0);
    data.History = SaveHistory::FromText(record.Words("History").value_or(""));
    data.WasDeclined = record.Int("WasDeclined").value_or(0) != 0;
    const bool isRead = ImportRaw(record.Find("MainDataRaw"), data.MainData) &&
                        ImportRaw(record.Find("StuffDataRaw"), data.StuffData) &&
                        ImportRaw(record.Find("DeckDataRaw"), data.DeckData);
    // Smaller flaws are repaired when it is adopted.
    const bool isProfile =
        data.MainData.level() > 0 && data.MainData.equippedskintypes_size() > 0 && data.DeckData.decks_size() > 0;
    if (!isRead || !isProfile) return std::nullopt;
    return data;
}

std::string UserFirebaseSaveData::ToJson() const {
    std::string json = online::Written({{"Level", Level},
                                        {"Version", Version},
                                        {"SaveUserId", SaveUserId},
                                        {"SaveUserName", SaveUserName},
                                        {"SaveDeviceId", SaveDeviceId},
                                        {"SaveTimestamp", SaveTimestamp},
                                        {"DeckDataIndex", 0},
                                        {"History", History.ToText()}});
    json.pop_back();
    if (WasDeclined) json += ",\"WasDeclined\":1";
    ExportRaw(json, "DeckDataRaw", DeckData);
    ExportRaw(json, "StuffDataRaw", StuffData);
    ExportRaw(json, "MainDataRaw", MainData);
    return json + '}';
}
