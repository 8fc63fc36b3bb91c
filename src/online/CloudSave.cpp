#include "online/CloudSave.h"

#include <algorithm>

#include "design/Tables.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "foundation/EventSystemService.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/TimeService.h"
#include "online/AuthenticationController.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/PlatformAccounts.h"
#include "online/link/Link.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(CloudSave);

namespace {

constexpr float FIRST_PAUSE = 5, LONGEST_PAUSE = 120;  // seconds between two attempts to read the copy

PlayerData& Profile() {
    return *PlayerData::Instance;
}

AuthenticationController& Authentication() {
    return *FirebaseModuleManagerController::Instance->Authentication_GC;
}

bool IsProfileLoaded() {
    return Profile().PlayerDataFile != nullptr && Profile().PlayerDecksData != nullptr;
}

std::string PlaceOf(const std::string& userId) {
    return CloudSave::KEY_DB_USERS + ("/" + userId);
}

userdata::AUTHENTICATION_METHOD MethodOfSignIn() {
    const auto stored = AUTHENTICATION_METHOD(Profile().PlayerStuffDataFile->authenticationmethod());
    AUTHENTICATION_METHOD method = Authentication().Method();
    if (method == AUTHENTICATION_METHOD::None) method = stored;
    if (method == AUTHENTICATION_METHOD::None)
        method =
            Authentication().User->isAnonymous ? AUTHENTICATION_METHOD::Anonymous : AUTHENTICATION_METHOD::Facebook;
    return userdata::AUTHENTICATION_METHOD(method);
}

// Why the copy is not this profile's own; null when it is.
const char* Difference(const UserFirebaseSaveData& local, const std::optional<UserFirebaseSaveData>& remote) {
    if (!remote) return "User Data Conflict: the copy cannot be understood";
    if (remote->SaveDeviceId != local.SaveDeviceId) return "User Data Conflict Remote Diff Device Id...";
    const bool isSame = remote->SaveUserId == local.SaveUserId && remote->Version == local.Version &&
                        CloudSave::CheckHash(local.MainData, remote->MainData);
    return isSame ? nullptr : "User Data Conflict Remote Diff Save ID Or Version...";
}

}  // namespace

std::string CloudSave::GenerateSaveHash() {
    const int first = Random::Shared().Int(0, 1000), last = Random::Shared().Int(0, 1000);
    return std::to_string(first) + "_" + std::to_string(TimeService::GetCurrentTimeStamp()) + "_" +
           std::to_string(last);
}

bool CloudSave::CheckHash(const userdata::SavedPlayerData& mainToSave, const userdata::SavedPlayerData& referenceData) {
    return !mainToSave.hashsave().empty() && mainToSave.hashsave() == referenceData.hashsave();
}

void CloudSave::SyncHash(userdata::SavedPlayerData& mainToSave, const userdata::SavedPlayerData& referenceData) {
    mainToSave.set_hashsave(referenceData.hashsave().empty() ? GenerateSaveHash() : referenceData.hashsave());
}

void CloudSave::InitFirebaseListener() {
    EventSystemService& bus = *EventSystemService::Instance;
    bus.AddListener(nullptr, AuthenticationController::FIREBASE_LOGIN, this, &CloudSave::onFirebaseUseLogIn);
    bus.AddListener(nullptr, AuthenticationController::FIREBASE_LOGOUT, this, &CloudSave::onFirebaseUseLogOut);
    Profile().SavedWithSync.Add(this, &CloudSave::syncDataToFirebase);
    Profile().NewPlayerMade.Add(this, &CloudSave::OnNewPlayer);
}

void CloudSave::onFirebaseUseLogIn(const std::string& userId) {
    Unsettle();
    retrieval_ = StartRoutine(*this, firebaseRetrieve(userId));
}

void CloudSave::onFirebaseUseLogOut(const std::string&) {
    Log::Info("onFirebaseUseLogOut");
    Unsettle();
}

// A fresh profile must not take the place of the copy unasked.
void CloudSave::OnNewPlayer() {
    if (const std::string id = AuthenticationController::SignedInId(); !id.empty()) onFirebaseUseLogIn(id);
}

void CloudSave::Unsettle() {
    if (retrieval_.IsRunning()) Reading(false);
    retrieval_.Stop();
    settledUser_.clear();
    if (changeListener_) online::Link::Current->StopListening(*changeListener_);
    changeListener_.reset();
    if (std::exchange(conflict_, std::nullopt)) ConflictOver();
}

// The first attempt is made before the player's eyes, the others quietly.
Routine CloudSave::firebaseRetrieve(std::string userId) {
    Log::Info("[firebaseRetrieve] Called UserId " + userId);
    co_await NextFrame{};
    co_await Until{IsProfileLoaded};
    Reading(true);
    for (float pause = FIRST_PAUSE;; pause = std::min(2 * pause, LONGEST_PAUSE)) {
        const auto answer = std::make_shared<std::optional<Answer>>();
        online::Link::Current->Read(PlaceOf(userId), [answer](const Answer& read) { *answer = read; });
        while (!answer->has_value()) co_await NextFrame{};
        const bool isFirst = pause == FIRST_PAUSE;
        if (isFirst) Reading(false);
        if ((*answer)->Ok() && (isFirst || !design::KeepTables::AnyLives())) {  // no question in mid-battle
            OnGetDataComplete((*answer)->value, userId);
            co_return;
        }
        if (!(*answer)->Ok()) Log::Error("Error: Task Read Fail:" + (*answer)->message + " Not Sync Now!");
        if (isFirst) NativeDialog::Toast(LocalizeService::Instance->GetText("cloud_not_reached"));
        co_await RealSeconds{pause};
    }
}

void CloudSave::OnGetDataComplete(const std::optional<std::string>& json, const std::string& userId) {
    if (!json) {
        Log::Info("User Data Not Exist:" + userId + "! Sync this one");
        return useDataLocal(userId);
    }
    Conflict copies{userId, UserFirebaseSaveData::CreateLocal(), UserFirebaseSaveData::FromJson(*json)};
    if (copies.dataLocal.SaveUserId.empty()) copies.dataLocal.SaveUserId = userId;
    const char* const difference = Difference(copies.dataLocal, copies.dataRemote);
    Log::Info(difference ? difference : "User Data Use Local With Merge...");
    if (difference == nullptr) return useDataLocal(userId);
    conflict_ = copies;
    ConflictFound(copies);
}

void CloudSave::useDataLocal(const std::string& firebaseUserId) {
    userdata::SavedPlayerData& player = *Profile().PlayerDataFile;
    SyncHash(player, player);
    player.set_firebaseuserid(firebaseUserId);
    Profile().SetAuthenticationMethod(MethodOfSignIn());
    Profile().SavePlayerData(true);  // the upload follows: the cloud never has a tag that the disk lacks
    Log::Info("Local Pressed");
    Complete(firebaseUserId);
}

void CloudSave::KeepLocal() {
    if (conflict_) useDataLocal(std::string(conflict_->firebaseUserId));
}

bool CloudSave::useDataRemote() {
    if (!conflict_ || !conflict_->dataRemote) return false;
    SyncHash(conflict_->dataRemote->MainData, *Profile().PlayerDataFile);
    useDataRemote(conflict_->firebaseUserId, *conflict_->dataRemote);
    return true;
}

void CloudSave::useDataRemote(std::string firebaseUserId, UserFirebaseSaveData dataRemote) {
    Unsettle();
    SyncHash(dataRemote.MainData, dataRemote.MainData);
    dataRemote.MainData.set_firebaseuserid(firebaseUserId);
    dataRemote.StuffData.set_authenticationmethod(MethodOfSignIn());
    Profile().Adopt(dataRemote.MainData, dataRemote.StuffData, dataRemote.DeckData);
    Log::Info("Remote Pressed");
    Complete(firebaseUserId);
}

void CloudSave::cancelConflict() {
    Log::Info("Cancel Pressed");
    Unsettle();
    Profile().PlayerDataFile->clear_firebaseuserid();
    Profile().SetAuthenticationMethod(userdata::AUTHENTICATION_METHOD(AUTHENTICATION_METHOD::None));
    Authentication().SignOut();
    FacebookManagerController::Instance->LogOut();
    EventSystemService::Instance->DispatchAll(AuthenticationController::FIREBASE_LOGIN_COMPLETE, "");
}

void CloudSave::Complete(const std::string& firebaseUserId) {
    settledUser_ = firebaseUserId;
    if (std::exchange(conflict_, std::nullopt)) ConflictOver();
    const auto OnRemoteDataChanged = [](const Answer& copy) {
        if (copy.value) Log::Info("[On Player DataValueChanged] " + std::to_string(copy.value->size()) + " bytes");
    };
    changeListener_ = online::Link::Current->Listen(PlaceOf(firebaseUserId), OnRemoteDataChanged);
    EventSystemService::Instance->DispatchAll(AuthenticationController::FIREBASE_LOGIN_COMPLETE, firebaseUserId);
}

bool CloudSave::IsSettled() const {
    return !settledUser_.empty() && settledUser_ == AuthenticationController::SignedInId();
}

void CloudSave::syncDataToFirebase() {
    if (!IsSettled()) return;
    if (!online::Link::Current || !online::Link::Current->MayBeReachable())
        return Log::Warning("[SyncDataToFirebase] Network Not Available!");
    isUploadDue_ = syncLock && !World::IsQuitting();  // a game that ends cannot wait its turn
    if (isUploadDue_) return;
    syncLock = true;
    const std::string json = UserFirebaseSaveData::CreateLocal().ToJson();
    online::Link::Current->Write(PlaceOf(settledUser_), json, [this](const online::Status& written) {
        syncLock = false;
        if (written.Ok())
            Log::Info("[syncDataToFirebase] mDatabaseRef Write Success..");
        else
            Log::Warning("[syncDataToFirebase] Write Faulted.." + written.message);
        if (std::exchange(isUploadDue_, false)) syncDataToFirebase();
    });
}
