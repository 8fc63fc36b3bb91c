#include "online/CountryLookup.h"

#include "online/JsonRecord.h"
#include "online/link/Link.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(CountryLookup);

std::string CountryLookup::GetDeviceCountry() {
    return Instance ? Instance->currentLocationData_.countryCode : "";
}

void CountryLookup::Initialize() {
    PlayerData::Instance->Loaded.Add(this, &CountryLookup::GetAccuracyCountryCode);
    if (PlayerData::Instance->PlayerDataFile != nullptr) GetAccuracyCountryCode();
    SingleService::Initialize();
}

void CountryLookup::GetAccuracyCountryCode() {
    online::Link* const link = online::Link::Current;
    if (link == nullptr) return;
    link->Get("/country", [this](const online::HttpAnswer& answer) {
        const std::string prefix = "[LocalizeService][OnGotCountryData] ";
        if (!answer.Ok() || answer.body.empty()) return Log::Warning(prefix + "You must be connected to internet");
        const online::JsonRecord record(answer.body);
        if (!record.HasFields()) return Log::Error(prefix + "Exception: the answer is no record");
        const auto words = [&](const char* key) { return record.Words(key).value_or(""); };
        currentLocationData_ = {words("status"),     words("country"),  words("countryCode"), words("region"),
                                words("regionName"), words("city"),     words("zip"),         words("lat"),
                                words("lon"),        words("timezone"), words("isp"),         words("org"),
                                words("query")};
        Log::Info(prefix + "Success: Country:" + currentLocationData_.countryCode);
    });
}
