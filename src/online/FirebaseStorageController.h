// Files on the server: the design bundle, which is fetched at the start and before each search, and a player's own.
#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "engine/core/Object.h"
#include "engine/core/Routine.h"
#include "online/link/Result.h"

class FirebaseStorageController : public Component {
public:
    static constexpr const char* USER_FOLDER = "USERS";
    static constexpr const char* DESIGN_ASSET_BUNDLES_FOLDER = "DESIGNS";

    enum class Download { Failed = -1, NotThere = 0, Done = 1 };
    using Uploaded = std::function<void(bool isSuccess, const std::string& address)>;

    void Initialize();
    void Update(float dt) override;
    // Two who meet must play by the same tables: takes in what was published since. Answers also when that fails.
    void RefreshDesigns(std::function<void()> then);

    void UploadSaveFile(const std::string& userID, const std::string& fileName,
                        const std::filesystem::path& localFilePath, Uploaded callback);
    void DownloadSaveFile(const std::string& userID, const std::string& fileName,
                          const std::filesystem::path& localFileFullPath,
                          std::function<void(Download, const std::filesystem::path&)> callback);
    void UploadDataWithBytes(const std::string& userID, const std::string& fileName, std::string fileContents,
                             Uploaded callback);
    void DownloadDataWithBytes(const std::string& userID, const std::string& fileName,
                               std::function<void(bool isSuccess, const std::string& text)> callback);

private:
    void DownloadDesignAssetBundles(const std::string& fileName, online::Answer<std::string> callback);
    void LoadDesigns(std::function<void()> then);
    Routine TakeBundle(std::string bundle, std::string manifest, std::function<void()> then);
    void Fetch(const std::string& path, size_t mostBytes, online::Answer<std::string> callback);

    bool isStarted_ = false, NeedLoadDesigns = false;
};
