#include "online/KeptKingdoms.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace fs = std::filesystem;

namespace {

fs::path Place(int number) {
    if (number == 1) return Files::DataFolder() / KeptKingdoms::NEWEST;
    return Files::DataFolder() / ("replaced-kingdom-" + std::to_string(number) + ".json");
}

std::optional<UserFirebaseSaveData> ReadKept(int number) {
    const std::optional<std::string> kingdom = Files::Read(Place(number));
    return kingdom ? UserFirebaseSaveData::FromJson(*kingdom) : std::nullopt;
}

// The first gap, or that of one that the new one has grown out of; else the one that has come least far gives way.
int PlaceFor(const std::optional<UserFirebaseSaveData>& added) {
    using Progress = decltype(added->Progress());
    int place = 0;
    std::pair<bool, Progress> least;  // whether it can be read at all comes first
    for (int number = 1; number <= KeptKingdoms::MOST; ++number) {
        if (Files::IsAbsent(Place(number))) return number;
        const std::optional<UserFirebaseSaveData> kept = ReadKept(number);
        if (added && kept && added->History.HasGrownOutOf(kept->History)) return number;
        const std::pair progress(kept.has_value(), kept ? kept->Progress() : Progress());
        if (place > 0 && progress > least) continue;
        least = progress;
        place = number;
    }
    return place;
}

bool IsSame(const UserFirebaseSaveData& one, const UserFirebaseSaveData& other) {
    return one.History.HasGrownOutOf(other.History) && other.History.HasGrownOutOf(one.History);
}

}  // namespace

bool KeptKingdoms::Keep(const std::string& kingdom) {
    const fs::path written = Place(MOST + 1);
    if (!Files::Write(written, kingdom)) return false;
    std::error_code failed;
    for (int free = PlaceFor(UserFirebaseSaveData::FromJson(kingdom)); free > 1 && !failed; --free)
        fs::rename(Place(free - 1), Place(free), failed);
    if (!failed) fs::rename(written, Place(1), failed);
    if (failed || !Files::SyncFolder(Files::DataFolder())) return false;
    Log::Info("the kingdom that is replaced now is kept as " + Place(1).string());
    return true;
}

std::vector<UserFirebaseSaveData> KeptKingdoms::Of(const std::string& userId) {
    std::vector<UserFirebaseSaveData> kingdoms;
    for (int number = 1; number <= MOST; ++number)
        if (std::optional<UserFirebaseSaveData> kept = ReadKept(number); kept && kept->Owner() == userId)
            kingdoms.push_back(*std::move(kept));
    return kingdoms;
}

std::optional<UserFirebaseSaveData> KeptKingdoms::ToOffer(const std::string& userId,
                                                          const UserFirebaseSaveData& local) {
    for (UserFirebaseSaveData& kept : Of(userId))
        if (!kept.IsFormerStateOf(local) && (!kept.WasDeclined || kept.Progress() > local.Progress()))
            return std::move(kept);
    return std::nullopt;
}

void KeptKingdoms::Decline(const UserFirebaseSaveData& offered) {
    for (int number = 1; number <= MOST; ++number) {
        std::optional<UserFirebaseSaveData> kept = ReadKept(number);
        if (!kept || !IsSame(*kept, offered)) continue;
        kept->WasDeclined = true;
        Files::Write(Place(number), kept->ToJson());
    }
}
