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

bool IsSame(const UserFirebaseSaveData& one, const UserFirebaseSaveData& other) {
    return one.History.HasGrownOutOf(other.History) && other.History.HasGrownOutOf(one.History);
}

}  // namespace

void KeptKingdoms::Keep(const std::string& kingdom) {
    const std::optional<UserFirebaseSaveData> added = UserFirebaseSaveData::FromJson(kingdom);
    int free = 1;  // the first gap, or the place of one that the new one has grown out of
    for (; free < MOST; ++free) {
        if (Files::IsAbsent(Place(free))) break;
        const std::optional<UserFirebaseSaveData> kept = ReadKept(free);
        if (added && kept && added->History.HasGrownOutOf(kept->History)) break;
    }
    std::error_code failed;
    for (; free > 1; --free) fs::rename(Place(free - 1), Place(free), failed);
    if (Files::Write(Place(1), kingdom)) Log::Info("the kingdom that is replaced now is kept as " + Place(1).string());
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
