/*
 * Looks through the data folder and its "server" subfolder for files with ".unreadable" in their
 * name, picks a text for each and shows the texts one alert after another. Update polls for a lost
 * sign-in and for a save that the disk refused; TellOfDamage gathers the messages and Tell shows
 * them. The alerts form a chain through their callbacks, and isTelling_ is true until the last one
 * is answered.
 */
#include "dialogs/system/StorageNotices.h"

#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/Files.h"
#include "engine/core/Settings.h"
#include "engine/core/World.h"
#include "foundation/NativeDialog.h"
#include "foundation/TextOf.h"
#include "online/AuthenticationController.h"
#include "online/ServerConnection.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(StorageNotices);

using Gate = DialogQueueManagerController;

// The order of the tests matters: the folder decides before the name, and a damaged save counts as
// a lost kingdom only if the profile had to begin anew because of it. With an account signed in,
// that loss gets a text of its own.
static const char* KeyOf(const std::filesystem::path& file) {
    if (file.parent_path().filename() == "server") return "damaged_accounts";
    if (!file.filename().string().starts_with(GameDataHelper::DATA_PLAYER_SAVE_GAME)) return "damaged_file";
    if (PlayerData::Instance->Origin() != ProfileOrigin::NewAfterDamage) return "damaged_save";
    return AuthenticationController::SignedInId().empty() ? "damaged_kingdom" : "damaged_kingdom_account";
}

// Each is told once, also if the game was killed before the player had read it.
static std::vector<std::filesystem::path> TakeSetAside() {
    constexpr const char* TOLD = "ToldOfDamage";  // stored setting: their names
    std::vector<std::filesystem::path> untold;
    std::string told;
    for (const std::filesystem::path& folder : {Files::DataFolder(), Files::DataFolder() / "server"}) {
        // With an error code, a folder that cannot be opened gives an empty loop instead of an
        // exception.
        std::error_code none;
        for (const auto& entry : std::filesystem::directory_iterator(folder, none)) {
            const std::string name = entry.path().filename().string();
            if (name.find(".unreadable") == name.npos) continue;
            // Built anew from the files that lie there now, so names that are gone drop out at the
            // next write. The slash ends each name, as it cannot be part of one.
            told += name + "/";
            if (Settings::Text(TOLD).find(name + "/") == std::string::npos) untold.push_back(entry.path());
        }
    }
    if (untold.empty()) return {};
    Settings::Set(TOLD, told);
    Settings::Save();
    std::ranges::sort(untold, std::greater{});  // a file before its older copy
    return untold;
}

// Once until the disk has taken a save again, and never over a battle.
void StorageNotices::Update(float) {
    // Looks once in 60 frames, and not during a save, whose outcome is still open.
    if (World::Frame() % 60 != 0 || GameDataHelper::IsSaving()) return;
    // TellOfDamage clears mustSignInAgain, so this does not come again each second; isTelling_
    // keeps a second chain of alerts from starting beside the first.
    if (ServerConnection::Instance->mustSignInAgain && !isTelling_ && Gate::Now() == Gate::Moment::Menu)
        return TellOfDamage();  // a far server answers late
    if (!GameDataHelper::IsRefused()) return void(isRefusalTold_ = false);
    if (isRefusalTold_ || Gate::Now() != Gate::Moment::Menu) return;
    isRefusalTold_ = true;
    const std::filesystem::path& folder = Files::DataFolder();
    // The plus binds before the question mark, so only "save_denied" gets the folder's path
    // appended.
    Tell({Files::MayWriteInto(folder) ? TextOf("save_refused") : TextOf("save_denied") + "\n" + folder.string()});
}

void StorageNotices::TellOfDamage() {
    std::vector<std::string> messages;
    std::string last;
    for (const std::filesystem::path& file : TakeSetAside()) {
        // Up to the first dot: "a.b.unreadable" gives "a". The sorted order puts the copies of a
        // file next to each other, so comparing with the last stem is enough.
        const std::string stem = file.filename().string().substr(0, file.filename().string().find('.'));
        if (std::exchange(last, stem) == stem) continue;  // both copies of one file
        messages.push_back(TextOf(KeyOf(file)) + "\n" + file.filename().string());
    }
    const bool hadAccount = !PlayerData::Instance->PlayerDataFile->firebaseuserid().empty();
    // The exchange stands first so that the flag is cleared even if there was no account to speak
    // of.
    if (std::exchange(ServerConnection::Instance->mustSignInAgain, false) && hadAccount)
        messages.push_back(TextOf("device_forgotten"));
    Tell(std::move(messages));
}

// Shows the first message and hands the rest to the alert's callback, which calls this again. With
// two messages the third call gets an empty list, and that one sets isTelling_ back to false.
void StorageNotices::Tell(std::vector<std::string> messages) {
    isTelling_ = !messages.empty();
    if (!isTelling_) return;
    const std::string message = messages.front();
    messages.erase(messages.begin());
    NativeDialog::Alert(TextOf("storage_title"), message, TextOf("OK"),
                        [this, rest = std::move(messages)] { Tell(rest); });
}
