#include "online/CloudFiles.h"

#include "engine/core/Files.h"
#include "online/AuthenticationController.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/FirebaseStorageController.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"
#include "save/Record.h"

namespace GameDataHelper {

using Download = FirebaseStorageController::Download;

namespace {

struct SaveFile {
    const char *name, *logLine;
};
constexpr SaveFile FILES[] = {{DATA_PLAYER_SAVE_GAME, "<>==### upload player save game: "},
                              {DATA_PLAYER_DECKS_SAVE_GAME, "<>==### upload Decksave game: "},
                              {DATA_PLAYER_STUFF_SAVE_GAME, "<>==### upload Stuff save game: "}};

// Shared with the answers, which may outlive a routine.
struct Tally {
    size_t answered = 0, succeeded = 0;
    Download last = Download::Failed;
};

FirebaseStorageController& Storage() {
    return *FirebaseModuleManagerController::Instance->Storage_GC;
}

void Stage(const char* name, const std::shared_ptr<Tally>& tally) {
    Storage().DownloadSaveFile(AuthenticationController::SignedInId(), name, GetGameTempDirectorySavePath() / name,
                               [tally](Download result, const std::filesystem::path&) {
                                   ++tally->answered;
                                   tally->succeeded += result == Download::Done;
                                   tally->last = result;
                               });
}

void Send(const SaveFile& file, const std::shared_ptr<Tally>& tally) {
    Storage().UploadSaveFile(
        AuthenticationController::SignedInId(), file.name, GetGameTempDirectorySavePath() / file.name,
        [file, tally](bool isSuccess, const std::string& address) {
            Log::Info(file.logLine + std::string(isSuccess ? "True" : "False") + " Url: " + address);
            if (isSuccess && std::string_view(file.name) == DATA_PLAYER_STUFF_SAVE_GAME)
                PlayerData::Instance->UpdateLastSyncFirebaseStorageTime();
            ++tally->answered;
            tally->succeeded += isSuccess;
        });
}

}  // namespace

Routine UploadPlayerDataFilesToServerCoroutine(std::function<void(bool)> callback) {
    const auto tally = std::make_shared<Tally>();
    if (CopyDataToTemp()) {
        for (const SaveFile& file : FILES) Send(file, tally);
        while (tally->answered < std::size(FILES)) co_await NextFrame{};
    }
    callback(tally->succeeded == std::size(FILES));
}

Routine DownloadPlayerFilesFromServerCoroutine(std::function<void(bool)> callback) {
    const auto tally = std::make_shared<Tally>();
    for (const SaveFile& file : FILES) Stage(file.name, tally);
    while (tally->answered < std::size(FILES)) co_await NextFrame{};
    Log::Info("<>===### Download save file success END");
    callback(tally->succeeded == std::size(FILES) && UpdateTempDataToRealData());
}

Routine DownloadCheckfileFromServerCoroutine(std::function<void(int, int64_t)> callback) {
    const auto tally = std::make_shared<Tally>();
    Stage(DATA_PLAYER_STUFF_SAVE_GAME, tally);
    while (tally->answered == 0) co_await NextFrame{};
    Log::Info("<>==### IsDownload Check file success: " + std::to_string(int(tally->last)));
    const std::optional<std::string> bytes = Files::Read(GetGameTempDirectorySavePath() / DATA_PLAYER_STUFF_SAVE_GAME);
    userdata::SavedPlayerStuffData stuff;
    if (tally->last != Download::Done || !bytes || !DecodeRecord(*bytes, stuff)) {
        callback(int(tally->last), 0);
        co_return;
    }
    callback(
        stuff.syncgameprocessperbattle(),
        stuff.syncxp() > 0 ? stuff.syncxp() : PlayerData::ConvertSyncXpFromOldData(stuff.level(), stuff.levelxp()));
}

void CheckCompareVersionData(std::function<void(bool)> callback) {
    StartGlobalRoutine(DownloadCheckfileFromServerCoroutine([callback](int syncProcess, int64_t syncXp) {
        if (syncProcess < 0) return callback(false);
        const bool isOursFurther = PlayerData::Instance->CompareHigherLevel(syncXp);
        Log::Info(std::string("<>==### CheckCompareVersionData ") + (isOursFurther ? "upload" : "download"));
        StartGlobalRoutine(isOursFurther ? UploadPlayerDataFilesToServerCoroutine([callback](bool) { callback(false); })
                                         : DownloadPlayerFilesFromServerCoroutine(callback));
    }));
}

}  // namespace GameDataHelper
