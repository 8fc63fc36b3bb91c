// The three save files, one by one, in the file storage of who is signed in. The cloud copy that players have is
// CloudSave.h; nothing in play starts these.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/core/Routine.h"

namespace GameDataHelper {

Routine UploadPlayerDataFilesToServerCoroutine(std::function<void(bool isSuccess)> callback);
Routine DownloadPlayerFilesFromServerCoroutine(std::function<void(bool isAdopted)> callback);
// How far the stored profile has come. Without a readable one: the download's result (1, 0, -1) and 0.
Routine DownloadCheckfileFromServerCoroutine(std::function<void(int syncProcess, int64_t syncXp)> callback);
// Of the profile and the stored one, that which has come further takes the other's place.
void CheckCompareVersionData(std::function<void(bool isAdopted)> callback);

}  // namespace GameDataHelper
