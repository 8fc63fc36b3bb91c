/*
 * Answers questions about the device's language and network, and sends players to outside
 * addresses. An OutsideLink picks a row of the table, the row names a stored setting, and its text
 * must pass IsSet before the device is asked to open it. When that fails, a toast tells the
 * player, and the caller gets false.
 */
#include "foundation/NativeService.h"

#include "engine/core/Device.h"
#include "engine/core/Settings.h"
#include "foundation/GameSetting.h"
#include "foundation/LocalizeService.h"
#include "foundation/MapConstants.h"
#include "foundation/NativeDialog.h"
#include "online/link/Link.h"

REGISTER_COMPONENT(NativeService);

namespace {

struct LinkSetting {
    std::string_view key, otherwise;
};
// Indexed by the value of OutsideLink, so the rows keep the order of the enum: Store is 2 and
// finds the third row. The assertion below compares only the number of rows, so swapped ones would
// still compile.
constexpr LinkSetting LINKS[] = {
    {"Link.Fans", GAME_SETTING::FACEBOOK_LINK},
    {"Link.Community", GAME_SETTING::COMMUNITY_LINK},
    {"Link.Store", GAME_SETTING::PLAY_STORE_URL},
    {"Link.News", GAME_SETTING::TWITTER_LINK},
    {"Link.Terms", ""},
    {"Link.Policy", ""},
    {"Link.Feedback", ""},
    {"Link.SupportMail", ""},
};
static_assert(std::size(LINKS) == size_t(OutsideLink::SupportMail) + 1);

std::string LookUp(const MapConstants::Codes& codes, std::string_view name) {
    const auto found = codes.find(name);
    return found == codes.end() ? "" : found->second;
}

}  // namespace

std::string NativeService::GetDeviceLanguage() {
    std::string code = Device::Get().Language();
    // Two letters pass as they are. Anything else is looked up as a three-letter code and becomes
    // empty when the table does not have it.
    if (code.size() != 2) code = MapIso3ToIso2(code);
    return code == "ko" ? MapSystemLanguageToIso2("Korean") : code;
}

std::string NativeService::MapSystemLanguageToIso2(std::string_view language) {
    return LookUp(MapConstants::LANG_SYSTEM_TO_ISO2, language);
}
std::string NativeService::MapIso3ToIso2(std::string_view iso3) {
    return LookUp(MapConstants::LANG_ISO3_TO_ISO2, iso3);
}

bool NativeService::NetworkConnectivity() {
    const online::Link* const link = online::Link::Current;
    // Without a link, or with one that reads our clock, the device's network alone decides.
    const bool isAlone = link == nullptr || link->readsOurClock;  // whatever its own server does
    return Device::Get().HasNetwork() && (isAlone || link->MayBeReachable());
}

std::string NativeService::AddressOf(OutsideLink link) {
    const LinkSetting& setting = LINKS[size_t(link)];
    return Settings::Text(setting.key, setting.otherwise);
}

bool NativeService::IsSet(std::string_view address) {
    return !address.empty() && !address.starts_with("https://crestfall.example/");
}

bool NativeService::OpenLink(const std::string& address) {
    // The order matters: an address that is not set never reaches the device.
    if (IsSet(address) && Device::Get().OpenLink(address)) return true;
    if (LocalizeService::Instance)
        NativeDialog::Toast(LocalizeService::Instance->GetText(IsSet(address) ? "link_not_opened" : "link_not_set"));
    return false;
}
