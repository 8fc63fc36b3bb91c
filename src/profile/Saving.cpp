// When the profile goes to the disk.
#include <limits>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"
#include "profile/ProfileOnDisk.h"

// Before a touch or a screen reads any time.
[[maybe_unused]] static const bool followsClock = (World::AddStage(World::Stage::Input,
                                                                   [](float) {
                                                                       if (PlayerData::Instance)
                                                                           PlayerData::Instance->FollowTheClock();
                                                                   }),
                                                   true);

void PlayerData::SavePlayerData(bool force, bool sync) {
    if (PlayerDataFile == nullptr) return;
    if (force) return Write(sync);
    dataDirty_ = true;
    isSyncDue_ |= sync;
}

void PlayerData::SaveGain() {
    SaveHistory::OfProfile().NoteGain();
    SavePlayerData(true, true);
}

void PlayerData::SaveAtEndOfFrame(bool sync) {
    if (PlayerDataFile == nullptr) return;
    dataDirty_ = true;
    dueThisFrame_ = {sync || (dueThisFrame_ && dueThisFrame_->sync)};
}

void PlayerData::Write(bool sync) {
    if (isSavingStopped_) return;
    sync |= dueThisFrame_ && dueThisFrame_->sync;
    dueThisFrame_.reset();
    CountPlayedTime();
    SaveHistory::OfProfile().NoteSave(*PlayerDataFile);
    GameDataHelper::Save(PlayerDataFile, PlayerStuffDataFile, PlayerDecksData);
    underWay_ = std::make_shared<ProfileOnDisk>(
        ProfileOnDisk{*PlayerDataFile, *PlayerStuffDataFile, *PlayerDecksData, SaveHistory::OfProfile()});
    beingWritten_ = {sync || (beingWritten_ && beingWritten_->sync)};
    dataDirty_ = false;
    if (!sync) return;
    isSyncDue_ = false;
    ticksSinceSync_ = 0;
}

bool PlayerData::FinishWriting() {
    const bool isWritten = GameDataHelper::Finish();
    const std::optional<SaveRequest> request = std::exchange(beingWritten_, std::nullopt);
    if (!request) return isWritten;
    if (!isWritten) {
        SavePlayerData(false, request->sync);  // a full disk may have room again later
        return false;
    }
    onDisk_ = underWay_;
    Saved();
    if (request->sync) SavedWithSync();
    return true;
}

bool PlayerData::WaitForDisk() {
    if (dueThisFrame_) Write(dueThisFrame_->sync);
    return FinishWriting();
}

bool PlayerData::SaveNow() {
    SavePlayerData(true);
    return FinishWriting();
}

void PlayerData::StopSaving() {
    isSavingStopped_ = true;
    beingWritten_.reset();
}

bool PlayerData::IsOnDisk() const {
    return PlayerDataFile != nullptr && !isSavingStopped_ && !beingWritten_ && !dataDirty_;
}

void PlayerData::LateUpdate(float) {
    constexpr float SECONDS_BETWEEN_FLUSHES = 15;
    if (beingWritten_ && !GameDataHelper::IsSaving()) FinishWriting();
    if (dueThisFrame_) Write(dueThisFrame_->sync);
    secondsSinceFlush_ += World::UnscaledDelta();
    const bool isFighting = std::exchange(isFighting_, false);
    if (NoticeHands(isFighting)) secondsSinceFlush_ = SECONDS_BETWEEN_FLUSHES;
    if (secondsSinceFlush_ < SECONDS_BETWEEN_FLUSHES) return;
    secondsSinceFlush_ = 0;
    // He may take up another device at any time, and would be asked about what the account lacks. A battle is sent once
    // it is over.
    const bool isLookingAround = secondsAtRest_ < SECONDS_BETWEEN_FLUSHES && !isFighting;
    isSyncDue_ |= isLookingAround && ticksSinceSync_ + TicksSinceSave() > REST;
    const bool isDue = isSyncDue_ || dataDirty_;
    Log::Info(isDue ? "[SaveDataSchedule] Save On Schedule" : "[SaveDataSchedule] Only Save If Dirty");
    if (isDue) Write(isSyncDue_);
}

void PlayerData::FocusChanged(bool focused) {
    if (!focused) SavePlayerData(true);
}

// The game may never come back, and nobody sees a short wait.
void PlayerData::Paused(bool paused) {
    if (paused) return void(SaveNow());
    constexpr float UNTOUCHED = std::numeric_limits<float>::infinity();
    // It may have lain there before it fell asleep, and have woken up in between.
    SaveHistory& history = SaveHistory::OfProfile();
    if (secondsAtRest_ < UNTOUCHED) history.playedBefore = history.lastSave - int64_t(secondsAtRest_);
    secondsAtRest_ = UNTOUCHED;
}

void PlayerData::Quitting() {
    SaveNow();
}

void PlayerData::Destroyed() {
    if (dataDirty_) Write(false);
    GameDataHelper::Finish();
    folderLock_.reset();
    SingleService::Destroyed();
}
