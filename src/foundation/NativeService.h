// Questions about the device, and the way to its browser and its mail program.
#pragma once

#include <string>
#include <string_view>

#include "foundation/GameService.h"

// Where the game sends players. Each address is a stored setting ("Link.Fans", ...) that whoever hands out the game
// fills in.
enum class OutsideLink { Fans, Community, Store, News, Terms, Policy, Feedback, SupportMail };

class NativeService : public SingleService<NativeService> {
public:
    static std::string GetDeviceLanguage();  // two letters; empty when unknown
    static std::string MapSystemLanguageToIso2(std::string_view language);
    static std::string MapIso3ToIso2(std::string_view iso3);

    static bool NetworkConnectivity();  // our server answers

    static std::string GetAppVersion() { return "1.0"; }
    static std::string GetStoreIdentifier() { return "game.crestfall"; }
    static void OpenStoreLink() { Open(OutsideLink::Store); }

    static std::string AddressOf(OutsideLink link);
    static bool IsSet(std::string_view address);  // the built-in ones only hold a place
    // An address that is not set, or that nothing opens, says so in a toast.
    static bool Open(OutsideLink link) { return OpenLink(AddressOf(link)); }
    static bool OpenLink(const std::string& address);
};
