// Where the player is, as the server sees it. Asked whenever the profile is loaded.
#pragma once

#include <string>

#include "foundation/GameService.h"

class CountryLookup : public SingleService<CountryLookup> {
public:
    struct LocationData {
        std::string status, country, countryCode, region, regionName, city, zip, lat, lon, timezone, isp, org, query;
    };

    static std::string GetDeviceCountry();  // "DE"; empty while it is not known

    void Initialize() override;
    void GetAccuracyCountryCode();

private:
    LocationData currentLocationData_;
};
