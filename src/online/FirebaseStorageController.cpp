#include "online/FirebaseStorageController.h"

#include <sodium.h>

#include <future>

#include "design/GameDesignScriptableObject.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "foundation/GameSetting.h"
#include "online/JsonRecord.h"
#include "online/ServerConnection.h"
#include "online/link/Link.h"

REGISTER_COMPONENT(FirebaseStorageController);

namespace fs = std::filesystem;
using Bytes = online::Result<std::string>;

namespace {

constexpr size_t LARGEST_OWN_FILE = 1 << 20, LARGEST_BUNDLE = 16 << 20;
constexpr const char *BUNDLE = "gdab", *MANIFEST = "gdab.manifest";

std::string UserPath(const std::string& userID, const std::string& fileName) {
    return FirebaseStorageController::USER_FOLDER + ("/" + userID + "/" + fileName);
}

bool IsAsAnnounced(const std::string& bundle, const std::string& manifest) {
    unsigned char hash[crypto_hash_sha256_BYTES];
    char digits[2 * sizeof hash + 1];
    crypto_hash_sha256(hash, reinterpret_cast<const unsigned char*>(bundle.data()), bundle.size());
    return online::JsonRecord(manifest).Words("sha256") == sodium_bin2hex(digits, sizeof digits, hash, sizeof hash);
}

// Says whether there is a new bundle to try.
bool StoreBundle(const fs::path& folder, const std::string& bundle, const std::string& manifest) {
    if (!IsAsAnnounced(bundle, manifest)) {
        World::Post([] { Log::Warning("design bundle left out: not what its manifest says"); });
        return false;
    }
    if (Files::Read(folder / BUNDLE) == bundle) return false;  // in use since the start
    return Files::Write(GameDesignScriptableObject::Download(), bundle) && Files::Write(folder / MANIFEST, manifest);
}

// The next start has the shipped tables again.
void ForgetBundle() {
    std::error_code ignored;
    for (const char* name : {BUNDLE, MANIFEST}) fs::remove(GameDesignScriptableObject::VersionFolder() / name, ignored);
    fs::remove(GameDesignScriptableObject::Download(), ignored);
}

}  // namespace

void FirebaseStorageController::Initialize() {
    isStarted_ = NeedLoadDesigns = true;
}

void FirebaseStorageController::Update(float) {
    if (std::exchange(NeedLoadDesigns, false)) LoadDesigns([] {});
}

void FirebaseStorageController::LoadDesigns(std::function<void()> then) {
    DownloadDesignAssetBundles(BUNDLE, [this, then](const Bytes& bundle) {
        if (bundle.error == online::Error::NotFound) ForgetBundle();
        if (!bundle.Ok()) return then();
        DownloadDesignAssetBundles(MANIFEST, [this, then, bundle](const Bytes& manifest) {
            if (!manifest.Ok()) return then();
            StartRoutine(*this, TakeBundle(bundle.value, manifest.value, then));
        });
    });
}

void FirebaseStorageController::RefreshDesigns(std::function<void()> then) {
    DownloadDesignAssetBundles(MANIFEST, [this, then](const Bytes& manifest) {
        const bool isNew =
            manifest.Ok() && Files::Read(GameDesignScriptableObject::VersionFolder() / MANIFEST) != manifest.value;
        isNew ? LoadDesigns(then) : then();
    });
}

// No frame waits for the disk, unless the game is stepped by hand.
Routine FirebaseStorageController::TakeBundle(std::string bundle, std::string manifest, std::function<void()> then) {
    std::future<bool> isNew =
        std::async(ServerConnection::isPlayed ? std::launch::async : std::launch::deferred, StoreBundle,
                   GameDesignScriptableObject::VersionFolder(), std::move(bundle), std::move(manifest));
    while (isNew.wait_for(std::chrono::seconds(0)) == std::future_status::timeout) co_await NextFrame{};
    if (isNew.get() && GameDesignScriptableObject::Instance)
        GameDesignScriptableObject::Instance->SetNeedUpdateFromAssetBundle();
    then();
}

void FirebaseStorageController::DownloadDesignAssetBundles(const std::string& fileName,
                                                           online::Answer<std::string> callback) {
    const std::string version = std::to_string(GAME_SETTING::LASTEST_VERSION);
    Fetch(DESIGN_ASSET_BUNDLES_FOLDER + ("/" + version + "/" + fileName), LARGEST_BUNDLE, [=](const Bytes& file) {
        Log::Info(file.Ok() ? "<>==### Storage download design asset bundle success: " + fileName
                            : "<>===### Storage download design error: " + file.message);
        callback(file);
    });
}

void FirebaseStorageController::Fetch(const std::string& path, size_t mostBytes, online::Answer<std::string> callback) {
    if (!isStarted_) return callback({{online::Error::Unreachable, "the game has started without its server"}});
    online::Link::Current->Download(path, mostBytes, std::move(callback));
}

void FirebaseStorageController::UploadSaveFile(const std::string& userID, const std::string& fileName,
                                               const fs::path& localFilePath, Uploaded callback) {
    std::optional<std::string> bytes = Files::Read(localFilePath);
    if (bytes) return UploadDataWithBytes(userID, fileName, *std::move(bytes), std::move(callback));
    Log::Error("<>===###: " + fileName + " cannot be read");
    callback(false, "");
}

void FirebaseStorageController::UploadDataWithBytes(const std::string& userID, const std::string& fileName,
                                                    std::string fileContents, Uploaded callback) {
    if (!isStarted_) return callback(false, "");
    online::Link::Current->Upload(UserPath(userID, fileName), std::move(fileContents), [=](const Bytes& address) {
        if (address.Ok())
            Log::Info("<>===### Finished upload file name " + fileName + " download url = " + address.value);
        else
            Log::Error("<>===###: " + address.message);
        callback(address.Ok(), address.Ok() ? address.value : "");
    });
}

void FirebaseStorageController::DownloadSaveFile(const std::string& userID, const std::string& fileName,
                                                 const fs::path& localFileFullPath,
                                                 std::function<void(Download, const fs::path&)> callback) {
    Fetch(UserPath(userID, fileName), LARGEST_OWN_FILE, [=](const Bytes& file) {
        if (!file.Ok()) Log::Error("<>===### Storage download error: " + file.message);
        const Download result = file.error == online::Error::NotFound                      ? Download::NotThere
                                : file.Ok() && Files::Write(localFileFullPath, file.value) ? Download::Done
                                                                                           : Download::Failed;
        callback(result, localFileFullPath);
    });
}

void FirebaseStorageController::DownloadDataWithBytes(const std::string& userID, const std::string& fileName,
                                                      std::function<void(bool, const std::string&)> callback) {
    Fetch(UserPath(userID, fileName), LARGEST_OWN_FILE, [callback](Bytes file) {
        if (!file.Ok()) {
            Log::Error("<>===### Storage download error: " + file.message);
            return callback(false, "");
        }
        Log::Info("Finished downloading...");
        Text::MakeValid(file.value);
        callback(true, file.value);
    });
}
