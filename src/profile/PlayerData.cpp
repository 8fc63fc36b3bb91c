/*
 * Owns the running profile: the player record, its companion and the decks, held in one arena and
 * replaced by pointer. LoadPlayerData locks the data folder, reads or creates the records, brings
 * them up to date and saves only if that changed something. Changes later go through Change, which
 * marks the profile, or through Unmarked where the mark is set separately or not wanted. Played
 * time is counted beside this, from touches and battles, and added to the record at saves, where
 * it also tells which of two states is further on.
 */
#include "profile/PlayerData.h"

#include <algorithm>
#include <cstdio>
#include <random>

#include "design/GameDesignScriptableObject.h"
#include "design/Progression.h"
#include "design/Talents.h"
#include "engine/core/Input.h"
#include "engine/core/Log.h"
#include "engine/core/Settings.h"
#include "engine/core/World.h"
#include "foundation/EventSystemService.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/StoredSettings.h"
#include "foundation/TimeService.h"
#include "profile/GameDataHelper.h"
#include "profile/NewProfile.h"
#include "profile/Player.h"
#include "profile/ProfileRepair.h"
#include "profile/ProfileTimers.h"
#include "profile/SaveHistory.h"
#include "profile/StoredLimits.h"
#include "profile/StoredTimes.h"

REGISTER_COMPONENT(PlayerData);

using GameDataHelper::Found;
using google::protobuf::Arena;

namespace {

constexpr int64_t TICKS_OF_SECOND = 10'000'000;

// A clock that is put right is no play.
int64_t RealTicks() {
    // Ten million ticks to the second: 1.5 seconds give 15,000,000.
    return int64_t(World::RealTime() * TICKS_OF_SECOND);
}

// Random, in the usual form: 8-4-4-4-12 hexadecimal digits.
std::string NewGuid() {
    std::random_device chance;
    // Room for 32 digits, 4 hyphens and the closing zero. The fixed 4 and the 0x8000 mark the
    // identifier as a random one; the latter makes the fourth group begin with 8, 9, a or b.
    char text[37];
    std::snprintf(text, sizeof text, "%08x-%04x-4%03x-%04x-%04x%08x", chance(), chance() & 0xffff, chance() & 0xfff,
                  0x8000 | (chance() & 0x3fff), chance() & 0xffff, chance());
    return text;
}

template <class Record>
Record* CopyInto(Arena& arena, const Record& record) {
    // The arena owns the copy, so nobody deletes it. A record that is replaced stays in memory
    // until the arena goes.
    Record* const copy = Arena::CreateMessage<Record>(&arena);
    copy->CopyFrom(record);
    return copy;
}

void ChooseFirstTitle(userdata::SavedPlayerData& player) {
    // A title once chosen is kept. The text is stored as it reads in the language of that moment,
    // and does not follow a later change of language.
    if (!player.winnerannouncer().empty()) return;
    player.set_winnerannouncer(LocalizeService::Instance ? LocalizeService::Instance->GetText("title_text_1")
                                                         : "title_text_1");
    // An index above zero is also what the loader looks for to take a player file as whole.
    player.set_winnerannouncerindex(1);
}

TalentBranchIndices SelectedTalents(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    const PlayerData* const profile = PlayerData::Instance.get();
    // Can be asked before a profile is loaded; no talents are selected then.
    if (profile == nullptr || profile->PlayerDataFile == nullptr) return {};
    return profile->GetCard(race, soldierClass).TalentBranchSelectedIndices;
}

}  // namespace

const userdata::SavedPlayerData& Player() {
    return *PlayerData::Instance->PlayerDataFile;
}

void PlayerData::Created() {
    SingleService::Created();
    DesignHelper::GetTalentSelectedBranchIndices = SelectedTalents;
    playedSince_ = RealTicks();
    // Time counts from the start for one span of REST, even before the first touch.
    playedUntil_ = playedSince_ + REST;
}

void PlayerData::Initialize() {
    // The profile comes before the subscription, because each new set of tables is applied to it
    // at once. Change marks it, so the repair is saved.
    LoadPlayerData();
    if (GameDesignScriptableObject::Instance)
        GameDesignScriptableObject::Instance->Taken.Add([profile = Ref(this)] {
            if (profile) RepairToTables(profile->Change());
        });
    SingleService::Initialize();
}

void PlayerData::LoadPlayerData() {
    // A repeated call keeps the records in memory, as they may be ahead of the disk. It only
    // follows the clock and writes what is still unsaved.
    if (PlayerDataFile == nullptr) {
        if (TakeDataFolder())
            ReadPlayer();
        else
            CreateNewPlayer();  // to show, until the game has ended
    } else {
        FollowTheClock();
        if (dataDirty_) SavePlayerData(true);  // nobody else writes to the folder: it holds nothing newer
    }
    Loaded();
}

bool PlayerData::TakeDataFolder() {
    // The lock is kept in a member, so the folder stays taken after this function returns.
    if (!folderLock_.emplace(Files::DataFolder()).IsRefused()) return true;
    GiveUp("another Crestfall is running with the saved game in " + Files::DataFolder().string());
    return false;
}

void PlayerData::GiveUp(const std::string& reason) {
    Log::Error(reason + "; this one ends and changes nothing");
    // Saving stops before the game is told to quit, so that nothing on the way out can still
    // write.
    StopSaving();
    World::Quit();
}

// The records as they are.
static std::string BytesOf(const PlayerData& profile) {
    // The order is fixed, because two results are compared byte by byte to see whether anything
    // changed.
    const google::protobuf::Message* const records[] = {profile.PlayerDataFile, profile.PlayerStuffDataFile,
                                                        profile.PlayerDecksData};
    std::string bytes;
    for (const google::protobuf::Message* const record : records)
        if (record != nullptr) record->AppendToString(&bytes);
    return bytes;
}

void PlayerData::ReadPlayer() {
    Found player{}, stuff{}, decks{};
    PlayerDataFile = GameDataHelper::LoadPlayerData(records_, &player);
    SaveHistory& history = SaveHistory::OfProfile();
    const std::string copy = player == Found::OlderCopy ? ".previous" : "";
    // Read after the player, whose loading finishes an interrupted save, and from the matching
    // copy: an older player with the newest history would not fit together.
    history = SaveHistory::FromText(Files::Read(Files::DataFolder() / (SaveHistory::FILE + copy)).value_or(""));
    PlayerStuffDataFile = GameDataHelper::LoadPlayerStuffData(records_, &stuff);
    PlayerDecksData = GameDataHelper::LoadPlayerEquipmentDeckCard(records_, &decks);
    // Reading goes on after giving up, so that there is a profile to show until the game ends.
    // With saving stopped, the files stay untouched.
    if (player == Found::OutOfReach || stuff == Found::OutOfReach || decks == Found::OutOfReach)
        GiveUp("the saved game in " + Files::DataFolder().string() + " cannot be read just now");
    // Taken before any repair or update; the comparison at the end depends on that.
    const std::string asStored = BytesOf(*this);

    if (PlayerDataFile == nullptr) {
        origin_ = player == Found::OnlyDamage ? ProfileOrigin::NewAfterDamage : ProfileOrigin::New;
        return CreateNewPlayer();
    }
    origin_ = player == Found::OlderCopy ? ProfileOrigin::OlderCopy : ProfileOrigin::Stored;
    // Stands before the updates, so whatever they change in the records stays in memory.
    if (IsOfLaterVersion(PlayerStuffDataFile)) StopSaving();  // this game would cut it down
    InitializePlayerDeckData();
    UpdatePlayerData();
    // An older copy is saved even if unchanged, since the newest file was set aside and its place
    // is empty.
    const bool isNew = dataDirty_ || origin_ == ProfileOrigin::OlderCopy || BytesOf(*this) != asStored;
    if (isNew) SavePlayerData(true, false);
}

void PlayerData::FollowTheClock() {
    if (PlayerDataFile == nullptr) return;
    const ClockJump jump = FollowClock(Unmarked(PlayerDataFile), SaveHistory::OfProfile());
    // Adds to the mark and does not clear one that was already set.
    dataDirty_ |= !jump.told.empty();
    // This date moves with the clock: a jump of 3600 seconds shifts it by one hour, so the
    // remaining wait stays the same.
    calendarRestsUntil = TimeService::AddSeconds(calendarRestsUntil, jump.seconds);
    for (const std::string& line : jump.told) Log::Warning("profile: " + line);
}

static void InitSyncXp(const userdata::SavedPlayerData& player, userdata::SavedPlayerStuffData& stuff) {
    // Worked out once from level and experience. A positive value is kept, as it may have grown
    // since.
    if (stuff.syncxp() > 0) return;
    stuff.set_syncxp(PlayerData::ConvertSyncXpFromOldData(player.level(), player.levelxp()));
}

void PlayerData::CreateNewPlayer() {
    // Cleared wherever the records are replaced, here and in Adopt.
    onDisk_ = nullptr;
    userdata::SavedPlayerData& player = *CopyInto(records_, InitSavedPlayerData());
    PlayerDataFile = &player;
    // Emptied before the save below, which writes the history along with the player.
    SaveHistory::OfProfile() = {};
    const std::string id = NewGuid();
    player.set_playerid(id);
    // An id ending in 9f3a gives "Guest9f3a".
    player.set_playername("Guest" + id.substr(id.size() - 4));  // as long as opponents see a name in full
    ChooseFirstTitle(player);
    ResetCurrentWinningChestCycle();
    // Starts at the present version, so the steps for older ones in UpdateStuffData do not touch
    // it. It copies the level from PlayerDataFile, which therefore has to be set by now.
    CreateStuffData(GAME_SETTING::LASTEST_VERSION);
    InitSyncXp(player, Unmarked(PlayerStuffDataFile));
    // Decks that are already in memory are kept and only checked, also after a reset.
    InitializePlayerDeckData();
    SavePlayerData(true);
    NewPlayerMade();
}

void PlayerData::UpdatePlayerData() {
    userdata::SavedPlayerData& player = Unmarked(PlayerDataFile);
    // The repair goes first, so that the later steps find a record that fits the tables.
    RepairToTables(player);
    FollowTheClock();
    ChooseFirstTitle(player);
    // A new profile begins with 1 here, so zero means that the login rewards were never set up.
    if (player.dailycurrentvip() == 0) {
        player.set_dailycurrentday(1);
        player.set_dailycurrentvip(1);
        player.set_ismaxvip(false);
        player.set_dailydatedaybegintimedata(DailyCountdownManager::GetDailyDateThrehold());
    }
    // Likewise zero stands for stamina never set up. It is filled to the maximum of the player's
    // level, not of the first one.
    if (player.maxremainstaminaforenterbattle() == 0) {
        player.set_maxremainstaminaforenterbattle(DesignHelper::GetDesignMaxStaminaAtLevel(player.level()));
        player.set_remainstaminaforenterbattle(player.maxremainstaminaforenterbattle());
        player.set_lastesttimegivestamina(TimeService::GetCurrentTimeStamp());
    }
    // The version 0 given here matches none of the steps in UpdateStuffData, so later starts leave
    // the counters alone.
    if (PlayerStuffDataFile == nullptr)
        CreateStuffData(0);  // never migrated
    else
        UpdateStuffData();
}

void PlayerData::UpdateStuffData() {
    userdata::SavedPlayerData& player = Unmarked(PlayerDataFile);
    userdata::SavedPlayerStuffData& stuff = Unmarked(PlayerStuffDataFile);
    for (const std::string& repair : BringInside(stuff)) Log::Warning("profile: " + repair);
    if (stuff.gameversion() == 1) {
        player.set_totalwin(0);
        player.set_totallose(0);
        player.set_losecountforranking(0);
    } else if (stuff.gameversion() == 2) {
        constexpr int64_t FOR_WIN = 25, FOR_LOSS = 20;
        // 10 wins and 5 losses give 250 - 100 = 150 trophies; 1 win and 3 losses give 25 - 60 =
        // -35, which is raised to 0. The factors are 64 bits wide, so the products cannot overflow
        // before the upper limit is applied.
        const int64_t trophies = player.totalwin() * FOR_WIN - player.totallose() * FOR_LOSS;
        player.set_trophyexp(static_cast<int>(std::clamp<int64_t>(trophies, 0, INT32_MAX)));
    }
    // Both versions go straight to the present one: a profile of version 1 has its counts cleared
    // but does not pass through the trophy step.
    if (stuff.gameversion() == 1 || stuff.gameversion() == 2) {
        Log::Info("profile: brought from version " + std::to_string(stuff.gameversion()) + " to the present one");
        stuff.set_gameversion(GAME_SETTING::LASTEST_VERSION);
        // Has to follow the trophy step, as the rank is derived from its result.
        SetRankOfTrophies();
    }
    InitSyncXp(player, stuff);
}

void PlayerData::CreateStuffData(int gameVersion) {
    userdata::SavedPlayerStuffData& stuff = *Arena::CreateMessage<userdata::SavedPlayerStuffData>(&records_);
    PlayerStuffDataFile = &stuff;
    stuff.set_gameversion(gameVersion);
    // The loader takes this record as whole only with a time above zero here.
    stuff.set_lastsyncfirebasestoragetime(TimeService::GetCurrentTimeStamp());
    stuff.set_level(PlayerDataFile->level());
    stuff.set_levelxp(PlayerDataFile->levelxp());
}

void PlayerData::Adopt(const userdata::SavedPlayerData& player, const userdata::SavedPlayerStuffData& stuff,
                       const userdata::PlayerDecks& decks) {
    onDisk_ = nullptr;
    // Copies, because the caller's records may end with the caller's own arena.
    PlayerDataFile = CopyInto(records_, player);
    PlayerStuffDataFile = CopyInto(records_, stuff);
    PlayerDecksData = CopyInto(records_, decks);
    origin_ = ProfileOrigin::Adopted;
    // What was played on the replaced profile since its last save is not credited to the adopted
    // one.
    playedSince_ = RealTicks();
    // The decks are there by now, so the variant that only repairs them and sets up the battle is
    // enough.
    UpdatePlayerDeckData();
    UpdatePlayerData();
    SavePlayerData(true);
}

// The old profile goes with the save of the new one: a game that is killed in between still has it.
void PlayerData::ResetPlayerData() {
    origin_ = ProfileOrigin::New;
    CreateNewPlayer();
    Loaded();
    WasReset();
}

userdata::SavedPlayerData& PlayerData::Change() {
    // The mark comes before the change, so the caller has to use the reference at once and not
    // keep it beyond a save.
    SavePlayerData();
    return Unmarked(PlayerDataFile);
}

// A device that lies untouched in the menu, or after a battle, is not played: it would look as if it had come further
// than the account. Nor is one whose player reads a notice. True: the hands that were there have just gone.
bool PlayerData::NoticeHands(bool isFighting) {
    constexpr float MOMENT = 2;
    // A battle counts as play even without a touch, a touch only while no dialog is open.
    const bool isPlayed = isFighting || (!Input::Touches().empty() && !NativeDialog::IsOpen());
    // Keeps the rest before this frame and stores the new one, which any play sets back to zero.
    const float before = std::exchange(secondsAtRest_, isPlayed ? 0 : secondsAtRest_ + World::UnscaledDelta());
    // True in the one frame that crosses two seconds: from 1.9 to 2.1 it is, and in the next
    // frame, starting at 2.1, no longer.
    if (!isPlayed) return before < MOMENT && secondsAtRest_ >= MOMENT;
    const int64_t now = RealTicks();
    // Moves the start forward by the idle gap. With a start at 0, an end at 100 and hands back at
    // 130, the start becomes 30 and the 100 played ticks remain. If a save during the rest had set
    // the start to 110, it moves to 130 and nothing is counted.
    playedSince_ += std::max<int64_t>(0, now - std::max(playedSince_, playedUntil_));
    playedUntil_ = now + REST;
    return false;
}

int64_t PlayerData::TicksSinceSave() const {
    // Time beyond the end of the last play is cut off. After a save during a rest the difference
    // is negative and counts as zero.
    return std::max<int64_t>(0, std::min(RealTicks(), playedUntil_) - playedSince_);
}

// No two saves have come equally far, or the older one could pass for the newer.
void PlayerData::CountPlayedTime() {
    // The extra tick makes the total grow even if nothing was played. It is read before the start
    // is moved, which would make it zero.
    const int64_t played = TicksSinceSave() + 1;
    playedSince_ = RealTicks();
    ticksSinceSync_ += played;
    Unmarked(PlayerDataFile).set_totalplayedtimeticks(PlayerDataFile->totalplayedtimeticks() + played);
}

int PlayerData::GetHoursFromBeginningToNow() const {
    // Includes the time since the last save, which the record does not hold yet. The divisions
    // round down: 5,399 seconds are 1 hour.
    const int64_t played = PlayerDataFile->totalplayedtimeticks() + TicksSinceSave();
    return static_cast<int>(played / TICKS_OF_SECOND / TimeService::HOUR_SECONDS);
}

std::string PlayerData::GetDeviceId() {
    // Made when first asked for and stored at once, so that the next start gives the same id.
    if (Settings::Text(PLAYER_PREF::DeviceId).empty()) {
        Settings::Set(PLAYER_PREF::DeviceId, NewGuid());
        Settings::Save();
    }
    return Settings::Text(PLAYER_PREF::DeviceId);
}

std::string PlayerData::GetValidUserUID() const {
    // Without a loaded profile or an account the device stands in for the user, so the result is
    // not empty in either case.
    const bool hasAccount = PlayerDataFile != nullptr && !PlayerDataFile->firebaseuserid().empty();
    return hasAccount ? PlayerDataFile->firebaseuserid() : GetDeviceId();
}

void PlayerData::SetAuthenticationMethod(userdata::AUTHENTICATION_METHOD method) {
    // Needs the companion record, so it may be called only after loading.
    Unmarked(PlayerStuffDataFile).set_authenticationmethod(method);
    SaveAtEndOfFrame(false);
}

// Null until a profile is there. The three questions below can be asked earlier and then answer
// with high quality, sound and music on.
static const userdata::SavedPlayerData* LoadedPlayer() {
    return PlayerData::Instance ? PlayerData::Instance->PlayerDataFile : nullptr;
}
bool PlayerData::IsHighQuality() {
    return LoadedPlayer() == nullptr || LoadedPlayer()->ishighquality();
}
bool PlayerData::IsSoundMute() {
    return LoadedPlayer() != nullptr && LoadedPlayer()->issoundmute();
}
bool PlayerData::IsMusicMute() {
    return LoadedPlayer() != nullptr && LoadedPlayer()->ismusicmute();
}

void PlayerData::SetHighQuality(bool isHigh) {
    Change().set_ishighquality(isHigh);
    // Sent after the change, so that listeners who ask IsHighQuality get the new value.
    if (EventSystemService::Instance) EventSystemService::Instance->DispatchAll("QUALITY_SETTING_CHANGED");
}
void PlayerData::SetSoundMute(bool isMute) {
    Change().set_issoundmute(isMute);
}
void PlayerData::SetMusicMute(bool isMute) {
    Change().set_ismusicmute(isMute);
}
