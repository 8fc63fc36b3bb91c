#include "profile/PlayerData.h"

#include <algorithm>
#include <cstdio>
#include <random>

#include "design/Progression.h"
#include "design/Talents.h"
#include "engine/core/Log.h"
#include "engine/core/Settings.h"
#include "engine/core/World.h"
#include "foundation/EventSystemService.h"
#include "foundation/LocalizeService.h"
#include "foundation/Quality.h"
#include "foundation/StoredSettings.h"
#include "foundation/TimeService.h"
#include "profile/NewProfile.h"
#include "profile/ProfileRepair.h"
#include "profile/ProfileScreens.h"
#include "save/GameDataHelper.h"

REGISTER_COMPONENT(PlayerData);

using google::protobuf::Arena;

namespace {

constexpr float SECONDS_BETWEEN_SAVES = 15;
constexpr int64_t TICKS_OF_SECOND = 10'000'000;

// Random, in the usual form: 8-4-4-4-12 hexadecimal digits.
std::string NewGuid() {
    std::random_device chance;
    char text[37];
    std::snprintf(text, sizeof text, "%08x-%04x-4%03x-%04x-%04x%08x", chance(), chance() & 0xffff, chance() & 0xfff,
                  0x8000 | (chance() & 0x3fff), chance() & 0xffff, chance());
    return text;
}

template <class Record>
Record* CopyInto(Arena& arena, const Record& record) {
    Record* const copy = Arena::CreateMessage<Record>(&arena);
    copy->CopyFrom(record);
    return copy;
}

void ChooseFirstTitle(userdata::SavedPlayerData& player) {
    if (!player.winnerannouncer().empty()) return;
    player.set_winnerannouncer(LocalizeService::Instance ? LocalizeService::Instance->GetText("title_text_1")
                                                         : "title_text_1");
    player.set_winnerannouncerindex(1);
}

}  // namespace

void PlayerData::Created() {
    SingleService::Created();
    playedSince_ = World::Now();
}

void PlayerData::Initialize() {
    LoadPlayerData();
    InitializePlayerDeckData();
    DesignHelper::SetSavedTalentChoice([](SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
        return Instance ? Instance->GetCard(race, soldierClass).TalentBranchSelectedIndices : TalentBranchIndices{};
    });
    SingleService::Initialize();
}

void PlayerData::LoadPlayerData() {
    userdata::SavedPlayerData* const stored = GameDataHelper::LoadPlayerData(records_);
    if (stored == nullptr) {
        CreateNewPlayer();
    } else {
        PlayerDataFile = stored;
        UpdatePlayerData();
    }
    GraphicsQuality::IsHigh = PlayerDataFile->ishighquality();
}

void PlayerData::CreateNewPlayer() {
    PlayerDataFile = CopyInto(records_, InitSavedPlayerData());
    const std::string id = NewGuid();
    PlayerDataFile->set_playerid(id);
    PlayerDataFile->set_playername("Guest_" + id.substr(id.size() - 8));
    ChooseFirstTitle(*PlayerDataFile);
    ResetCurrentWinningChestCycle();
    CreateStuffData(GAME_SETTING::LASTEST_VERSION);
    PlayerStuffDataFile->set_syncxp(ConvertSyncXpFromOldData(PlayerDataFile->level(), PlayerDataFile->levelxp()));
    SavePlayerData(true);
}

void PlayerData::UpdatePlayerData() {
    userdata::SavedPlayerData& player = *PlayerDataFile;
    for (const std::string& repair : Repair(player)) Log::Warning("profile: " + repair);
    ChooseFirstTitle(player);
    if (player.dailycurrentvip() == 0) {
        player.set_dailycurrentday(1);
        player.set_dailycurrentvip(1);
        player.set_dailydatedaybegintimedata(TimeService::GetNextDaysMidnight(1) - 1);
    }
    if (player.maxremainstaminaforenterbattle() == 0) {
        player.set_maxremainstaminaforenterbattle(DesignHelper::GetDesignMaxStaminaAtLevel(player.level()));
        player.set_remainstaminaforenterbattle(player.maxremainstaminaforenterbattle());
        player.set_lastesttimegivestamina(TimeService::GetCurrentTimeStamp());
    }
    PlayerStuffDataFile = GameDataHelper::LoadPlayerStuffData(records_);
    if (PlayerStuffDataFile == nullptr)
        CreateStuffData(0);  // never migrated
    else
        UpdateStuffData();
}

void PlayerData::UpdateStuffData() {
    userdata::SavedPlayerData& player = *PlayerDataFile;
    userdata::SavedPlayerStuffData& stuff = *PlayerStuffDataFile;
    if (stuff.gameversion() == 1) {
        player.set_totalwin(0);
        player.set_totallose(0);
        player.set_losecountforranking(0);
    } else if (stuff.gameversion() == 2) {
        constexpr int64_t FOR_WIN = 25, FOR_LOSS = 20;
        const int64_t trophies = player.totalwin() * FOR_WIN - player.totallose() * FOR_LOSS;
        player.set_trophyexp(static_cast<int>(std::clamp<int64_t>(trophies, 0, INT32_MAX)));
    }
    if (stuff.gameversion() == 1 || stuff.gameversion() == 2) {
        Log::Info("profile: brought from version " + std::to_string(stuff.gameversion()) + " to the present one");
        stuff.set_gameversion(GAME_SETTING::LASTEST_VERSION);
        SetRankOfTrophies();
    }
    if (stuff.syncxp() <= 0) stuff.set_syncxp(ConvertSyncXpFromOldData(player.level(), player.levelxp()));
}

void PlayerData::CreateStuffData(int gameVersion) {
    PlayerStuffDataFile = Arena::CreateMessage<userdata::SavedPlayerStuffData>(&records_);
    PlayerStuffDataFile->set_gameversion(gameVersion);
    PlayerStuffDataFile->set_lastsyncfirebasestoragetime(TimeService::GetCurrentTimeStamp());
    PlayerStuffDataFile->set_level(PlayerDataFile->level());
    PlayerStuffDataFile->set_levelxp(PlayerDataFile->levelxp());
}

void PlayerData::SetPlayerData(const userdata::SavedPlayerData& player) {
    PlayerDataFile = CopyInto(records_, player);
    UpdatePlayerData();
    dataDirty_ = true;
}
void PlayerData::SetStuffData(const userdata::SavedPlayerStuffData& stuff) {
    PlayerStuffDataFile = CopyInto(records_, stuff);
    dataDirty_ = true;
}

void PlayerData::ResetPlayerData() {
    GameDataHelper::DeletePlayerData();
    LoadPlayerData();
}

void PlayerData::SavePlayerData(bool force) {
    if (PlayerDataFile == nullptr) return;
    dataDirty_ = true;
    if (!force) return;
    CountPlayedTime();
    if (PlayerDecksData != nullptr) StoreDecks();
    GameDataHelper::Save(PlayerDataFile, PlayerStuffDataFile, PlayerDecksData);
    dataDirty_ = false;
    isSaving_ = true;
}

void PlayerData::SavePlayerStuffData() {
    GameDataHelper::Save(nullptr, PlayerStuffDataFile, nullptr);
    isSaving_ = true;
}

void PlayerData::SaveNow() {
    SavePlayerData(true);
    dataDirty_ = !GameDataHelper::Finish();
    isSaving_ = false;
}

void PlayerData::Update(float dt) {
    if (isSaving_ && !GameDataHelper::IsSaving()) {
        isSaving_ = false;
        if (!GameDataHelper::Finish()) {  // a full disk may have room again later
            dataDirty_ = true;
            secondsToFlush_ = SECONDS_BETWEEN_SAVES;
        }
    }
    secondsToFlush_ -= dt;
    if (!dataDirty_ || isSaving_ || secondsToFlush_ > 0) return;
    secondsToFlush_ = SECONDS_BETWEEN_SAVES;
    SavePlayerData(true);
}

void PlayerData::FocusChanged(bool focused) {
    if (!focused) SavePlayerData(true);
}
// The game may never come back, and nobody sees a short wait.
void PlayerData::Paused(bool paused) {
    if (paused) SaveNow();
}
void PlayerData::Quitting() {
    SaveNow();
}

void PlayerData::Destroyed() {
    if (dataDirty_) SaveNow();
    GameDataHelper::Finish();
    SingleService::Destroyed();
}

void PlayerData::CountPlayedTime() {
    const int64_t now = World::Now(), played = std::max<int64_t>(0, now - playedSince_);
    PlayerDataFile->set_totalplayedtimeticks(PlayerDataFile->totalplayedtimeticks() + played * TICKS_OF_SECOND);
    playedSince_ = now;
}

int PlayerData::GetHoursFromBeginningToNow() const {
    const int64_t unsaved = std::max<int64_t>(0, World::Now() - playedSince_);
    return static_cast<int>((PlayerDataFile->totalplayedtimeticks() / TICKS_OF_SECOND + unsaved) /
                            TimeService::HOUR_SECONDS);
}

const std::string& PlayerData::GetDeviceId() {
    static const std::string id = [] {
        std::string stored = Settings::Text(PLAYER_PREF::DeviceId);
        if (stored.empty()) {
            stored = NewGuid();
            Settings::Set(PLAYER_PREF::DeviceId, stored);
            Settings::Save();
        }
        return stored;
    }();
    return id;
}

void PlayerData::SetHighQuality(bool isHigh) {
    PlayerDataFile->set_ishighquality(isHigh);
    GraphicsQuality::IsHigh = isHigh;
    SavePlayerData();
    if (EventSystemService::Instance) EventSystemService::Instance->DispatchAll("QUALITY_SETTING_CHANGED");
}
