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
#include "online/KeptKingdoms.h"
#include "online/PlatformAccounts.h"
#include "online/VertifyFirebaseController.h"
#include "online/link/Link.h"
#include "profile/AccountNotes.h"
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

// A copy of a version that did not mark them yet: it has to be this device's last upload.
bool IsOwnUnmarkedCopy(const UserFirebaseSaveData& local, const UserFirebaseSaveData& remote) {
    return !remote.History.HasMarks() && remote.SaveDeviceId == local.SaveDeviceId &&
           remote.SaveUserId == local.SaveUserId && CloudSave::CheckHash(local.MainData, remote.MainData);
}

// Why the copy must not be overwritten unasked; null when it may.
const char* Difference(const UserFirebaseSaveData& local, const std::optional<UserFirebaseSaveData>& remote) {
    if (!remote) return "User Data Conflict: the copy cannot be understood";
    const bool isSameKingdom = local.History.HasGrownOutOf(remote->History) || IsOwnUnmarkedCopy(local, *remote);
    // The records may be older than the history: of a damaged save, the one before is taken.
    const bool isFurther = local.MainData.totalplayedtimeticks() >= remote->MainData.totalplayedtimeticks();
    if (isSameKingdom && isFurther && remote->Version == local.Version) return nullptr;
    return remote->SaveDeviceId != local.SaveDeviceId ? "User Data Conflict Remote Diff Device Id..."
                                                      : "User Data Conflict Remote Diff Save ID Or Version...";
}

// Who was replaced before the server had heard the last of him is further here than in his account.
std::optional<std::string> FurthestOf(const std::string& userId, const std::optional<std::string>& copy) {
    std::optional<UserFirebaseSaveData> furthest = copy ? UserFirebaseSaveData::FromJson(*copy) : std::nullopt;
    if (copy && !furthest) return copy;
    bool isKept = false;
    for (UserFirebaseSaveData& kept : KeptKingdoms::Of(userId)) {
        if (furthest && Difference(kept, furthest) != nullptr) continue;
        furthest = std::move(kept);
        isKept = true;
    }
    return isKept ? furthest->ToJson() : copy;
}

std::string HashOf(const userdata::SavedPlayerData& player) {
    return player.hashsave().empty() ? CloudSave::GenerateSaveHash() : player.hashsave();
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
    mainToSave.set_hashsave(HashOf(referenceData));
}

void CloudSave::InitFirebaseListener() {
    EventSystemService& bus = *EventSystemService::Instance;
    bus.AddListener(nullptr, AuthenticationController::FIREBASE_LOGIN, this, &CloudSave::onFirebaseUseLogIn);
    bus.AddListener(nullptr, AuthenticationController::FIREBASE_LOGOUT, this, &CloudSave::onFirebaseUseLogOut);
    Profile().Saved.Add(this, &CloudSave::OnSaved);
    Profile().SavedWithSync.Add(this, &CloudSave::syncDataToFirebase);
    Profile().NewPlayerMade.Add(this, &CloudSave::OnNewPlayer);
    if (online::Link::Current) online::Link::Current->ReachabilityChanged.Add(this, &CloudSave::LookAgain);
}

void CloudSave::Paused(bool paused) {
    if (!paused) LookAgain();
}

void CloudSave::onFirebaseUseLogIn(const std::string& userId) {
    Unsettle();
    isFirstTry_ = true;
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

void CloudSave::OnSaved() {
    if (AuthenticationController::SignedInId().empty()) Safe(Profile().OnDisk()->player, false);
}

void CloudSave::OnRemoteDataChanged(const Answer& copy) {
    if (!copy.value || *copy.value == copy_ || *copy.value == copyBefore_) return;
    Log::Info("[On Player DataValueChanged] " + std::to_string(copy.value->size()) + " bytes");
    LookAgain();
}

void CloudSave::LookAgain() {
    if (!IsSettled()) return;
    isLookingAgain_ = true;
    retrieval_.Stop();
    if (online::Link::Current->MayBeReachable()) retrieval_ = StartRoutine(*this, firebaseRetrieve(settledUser_));
}

void CloudSave::Unsettle() {
    if (retrieval_.IsRunning() && !isLookingAgain_) Reading(false);
    retrieval_.Stop();
    settledUser_.clear();
    isLookingAgain_ = isFirstTry_ = false;
    if (changeListener_) online::Link::Current->StopListening(*changeListener_);
    changeListener_.reset();
    if (std::exchange(conflict_, std::nullopt)) ConflictOver();
}

// The first attempt after a sign-in is made before the player's eyes, the others quietly.
Routine CloudSave::firebaseRetrieve(std::string userId) {
    Log::Info("[firebaseRetrieve] Called UserId " + userId);
    co_await NextFrame{};
    co_await Until{IsProfileLoaded};
    const bool isSeen = !isLookingAgain_ && !design::KeepTables::AnyLives();
    if (isSeen) Reading(true);
    for (float pause = FIRST_PAUSE;; pause = std::min(2 * pause, LONGEST_PAUSE)) {
        const auto answer = std::make_shared<std::optional<Answer>>();
        online::Link::Current->Read(PlaceOf(userId), [answer](const Answer& read) { *answer = read; });
        while (!answer->has_value()) co_await NextFrame{};
        isFirstTry_ = false;
        const bool isFirst = isSeen && pause == FIRST_PAUSE;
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

void CloudSave::OnGetDataComplete(const std::optional<std::string>& copy, const std::string& userId) {
    copy_ = copy.value_or("");
    if (const std::optional<std::string> json = FurthestOf(userId, copy)) {
        Conflict copies{userId, UserFirebaseSaveData::CreateLocal(), UserFirebaseSaveData::FromJson(*json), *json};
        if (copies.dataRemote && copies.dataRemote->StuffData.gameversion() > GAME_SETTING::LASTEST_VERSION)
            return VertifyFirebaseController::Instance->UpdateNeeded();  // neither kingdom may replace the other
        const char* const difference = Difference(copies.dataLocal, copies.dataRemote);
        Log::Info(difference ? difference : "User Data Use Local With Merge...");
        if (difference != nullptr) return AskWhichToKeep(std::move(copies));
    } else {
        Log::Info("User Data Not Exist:" + userId + "! Sync this one");
    }
    if (HasJustSignedIn()) {
        UserFirebaseSaveData local = UserFirebaseSaveData::CreateLocal();
        if (std::optional<UserFirebaseSaveData> kept = KeptKingdoms::ToOffer(userId, local))
            return AskWhichToKeep({userId, std::move(local), std::move(kept), "", true});
    }
    if (!std::exchange(isLookingAgain_, false)) return useDataLocal(userId);
    if (std::exchange(isUploadDue_, false)) syncDataToFirebase();
}

bool CloudSave::HasJustSignedIn() const {
    return !isLookingAgain_ && Authentication().Method() != AUTHENTICATION_METHOD::None;
}

bool CloudSave::IsBehind() const {
    if (!conflict_ || !conflict_->dataRemote || conflict_->isKept) return false;
    return conflict_->dataRemote->Version == UserFirebaseSaveData::SAVE_VERSION &&
           UserFirebaseSaveData::CreateLocal().IsFormerStateOf(*conflict_->dataRemote);
}

void CloudSave::AskWhichToKeep(Conflict copies) {
    if (const int64_t played = SaveHistory::OfProfile().playedBefore; !HasJustSignedIn() && played > 0)
        copies.dataLocal.SaveTimestamp = TimeService::ConvertTimeStamp(played);
    if (isLookingAgain_) Unsettle();
    conflict_ = std::move(copies);
    ConflictFound(*conflict_);
}

void CloudSave::useDataLocal(const std::string& firebaseUserId) {
    AccountNotes::SetHash(HashOf(*Profile().PlayerDataFile));
    AccountNotes::SetUser(firebaseUserId);
    SaveHistory::OfProfile().MarkForCloud(firebaseUserId);
    Profile().SetAuthenticationMethod(MethodOfSignIn());
    Profile().SavePlayerData(true);  // the upload follows: the cloud never has a tag that the disk lacks
    Log::Info("Local Pressed");
    Complete(firebaseUserId);
}

void CloudSave::KeepLocal() {
    if (!conflict_) return;
    conflict_->isKept ? KeptKingdoms::Decline(*conflict_->dataRemote) : KeptKingdoms::Keep(conflict_->remoteText);
    useDataLocal(std::string(conflict_->firebaseUserId));
}

bool CloudSave::useDataRemote() {
    if (!conflict_ || !conflict_->dataRemote) return false;
    SyncHash(conflict_->dataRemote->MainData, *Profile().PlayerDataFile);
    useDataRemote(conflict_->firebaseUserId, *conflict_->dataRemote);
    return true;
}

void CloudSave::useDataRemote(std::string firebaseUserId, UserFirebaseSaveData dataRemote) {
    if (!IsBehind()) KeepLocalKingdom(firebaseUserId);
    Unsettle();
    SyncHash(dataRemote.MainData, dataRemote.MainData);
    dataRemote.MainData.set_firebaseuserid(firebaseUserId);
    dataRemote.StuffData.set_authenticationmethod(MethodOfSignIn());
    SaveHistory::OfProfile() = dataRemote.History;
    SaveHistory::OfProfile().MarkForCloud(firebaseUserId);
    Profile().Adopt(dataRemote.MainData, dataRemote.StuffData, dataRemote.DeckData);
    Log::Info("Remote Pressed");
    Complete(firebaseUserId);
}

// Marked, so that it is known again once it has come back; and one without an account is this one's from now on.
void CloudSave::KeepLocalKingdom(const std::string& firebaseUserId) {
    SaveHistory& history = SaveHistory::OfProfile();
    history.MarkForCloud(std::string(history.account));
    history.NoteSave(*Profile().PlayerDataFile);
    UserFirebaseSaveData kingdom = UserFirebaseSaveData::CreateLocal();
    if (history.account.empty()) kingdom.SaveUserId = firebaseUserId;
    KeptKingdoms::Keep(kingdom.ToJson());
}

void CloudSave::cancelConflict() {
    Log::Info("Cancel Pressed");
    SayFarewell();
    Unsettle();
    AccountNotes::SetUser("");
    Profile().SetAuthenticationMethod(userdata::AUTHENTICATION_METHOD(AUTHENTICATION_METHOD::None));
    Authentication().SignOut();
    FacebookManagerController::Instance->LogOut();
    EventSystemService::Instance->DispatchAll(AuthenticationController::FIREBASE_LOGIN_COMPLETE, "");
    NativeDialog::Toast(LocalizeService::Instance->GetText("signed_out"));
}

void CloudSave::Complete(const std::string& firebaseUserId) {
    settledUser_ = firebaseUserId;
    if (std::exchange(conflict_, std::nullopt)) ConflictOver();
    changeListener_ = online::Link::Current->Listen(PlaceOf(firebaseUserId),
                                                    [this](const Answer& copy) { OnRemoteDataChanged(copy); });
    EventSystemService::Instance->DispatchAll(AuthenticationController::FIREBASE_LOGIN_COMPLETE, firebaseUserId);
}

bool CloudSave::IsSettled() const {
    return !settledUser_.empty() && settledUser_ == AuthenticationController::SignedInId();
}

void CloudSave::syncDataToFirebase() {
    if (!IsSettled()) return;
    isUploadDue_ = isLookingAgain_ || (syncLock && !World::IsQuitting());  // a game that ends cannot wait its turn
    if (!isUploadDue_) Upload();
}

void CloudSave::SayFarewell() {
    if (!IsSettled() || isLookingAgain_) return;
    Profile().SavePlayerData(true);
    Profile().WaitForDisk();
    if (std::exchange(isUploadDue_, false)) Upload();
}

void CloudSave::Upload() {
    if (!online::Link::Current || !online::Link::Current->MayBeReachable())
        return Log::Warning("[SyncDataToFirebase] Network Not Available!");
    const std::shared_ptr<const ProfileOnDisk> saved = Profile().OnDisk();
    if (!saved || saved->history.account != settledUser_) return;  // the first save after a choice is on its way
    syncLock = true;
    copyBefore_ = std::exchange(copy_, UserFirebaseSaveData::Of(*saved).ToJson());
    const auto finish = [this, saved](const online::Status& written) {
        syncLock = false;
        if (written.Ok()) {
            Log::Info("[syncDataToFirebase] mDatabaseRef Write Success..");
            Safe(saved->player, true);
        } else {
            Log::Warning("[syncDataToFirebase] Write Faulted.." + written.message);
        }
        if (written.error == online::Error::Changed) {
            isUploadDue_ = true;
            return LookAgain();
        }
        if (std::exchange(isUploadDue_, false)) syncDataToFirebase();
    };
    online::Link::Current->Replace(PlaceOf(settledUser_), copyBefore_, copy_, finish);
}
