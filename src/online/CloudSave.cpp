#include "online/CloudSave.h"

#include <algorithm>

#include "design/Tables.h"
#include "engine/core/Input.h"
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
constexpr double IN_HANDS = 5;                         // seconds after a touch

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

void TellOfFullDisk() {
    NativeDialog::Toast(LocalizeService::Instance->GetText("save_refused"));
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

void CloudSave::Update(float) {
    const auto begins = [](const Touch& touch) { return touch.phase == Touch::Began; };
    if (std::ranges::none_of(Input::Touches(), begins)) return;
    touched_ = World::RealTime();
    if (state_ != State::Aside) return;
    if (!design::KeepTables::AnyLives()) Input::CancelTouches();  // he has touched a kingdom that is not there any more
    TakeUp();
}

void CloudSave::TakeUp() {
    if (IsSettled() || state_ == State::Aside) BeginReading(State::TakenUp, userId_);
}

void CloudSave::Paused(bool paused) {
    if (!paused) LookAgain();
}

void CloudSave::onFirebaseUseLogIn(const std::string& userId) {
    BeginReading(State::SigningIn, userId);
}

void CloudSave::onFirebaseUseLogOut(const std::string&) {
    Log::Info("onFirebaseUseLogOut");
    Enter(State::Nobody);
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
    if (state_ != State::Asking) return LookAgain();
    if (!conflict_->isKept)
        OnGetDataComplete(copy.value, std::string(userId_));  // the answer is about it as it is then
}

void CloudSave::Enter(State state, std::string userId) {
    if (isFirstTry_ && retrieval_.IsRunning()) Reading(false);
    retrieval_.Stop();
    const bool listens = state == State::Asking || state == State::InFront || state == State::LookingAgain;
    if (changeListener_ && (!listens || userId != userId_))
        online::Link::Current->StopListening(*std::exchange(changeListener_, std::nullopt));
    if (listens && !changeListener_)
        changeListener_ =
            online::Link::Current->Listen(PlaceOf(userId), [this](const Answer& copy) { OnRemoteDataChanged(copy); });
    if (state_ != State::LookingAgain) touched_ = NEVER;
    state_ = state;
    userId_ = std::move(userId);
    isFirstTry_ = state == State::SigningIn || state == State::TakenUp;
    if (state != State::Asking && std::exchange(conflict_, std::nullopt)) ConflictOver();
}

void CloudSave::BeginReading(State state, const std::string& userId) {
    Enter(state, userId);
    retrieval_ = StartRoutine(*this, firebaseRetrieve(userId_));
}

void CloudSave::LookAgain() {
    const bool waits = (state_ == State::SigningIn || state_ == State::TakenUp) && !isFirstTry_;
    if (IsSettled())
        Enter(State::LookingAgain, userId_);
    else if (!waits)
        return;
    retrieval_.Stop();
    if (online::Link::Current->MayBeReachable()) retrieval_ = StartRoutine(*this, firebaseRetrieve(userId_));
}

// The first attempt after a sign-in is made before the player's eyes, the others quietly.
Routine CloudSave::firebaseRetrieve(std::string userId) {
    Log::Info("[firebaseRetrieve] Called UserId " + userId);
    co_await NextFrame{};
    co_await Until{IsProfileLoaded};
    const auto isFighting = &design::KeepTables::AnyLives;
    bool isSeen = isFirstTry_ && !isFighting();
    if (isSeen) Reading(true);
    for (float pause = FIRST_PAUSE;;) {
        // There may be a question, and that is about the kingdom as the battle leaves it.
        if (state_ != State::LookingAgain) co_await Until{[] { return !design::KeepTables::AnyLives(); }};
        const auto answer = std::make_shared<std::optional<Answer>>();
        online::Link::Current->Read(PlaceOf(userId), [answer](const Answer& read) { *answer = read; });
        while (!answer->has_value()) co_await NextFrame{};
        isFirstTry_ = false;
        const bool wasSeen = std::exchange(isSeen, false);
        if (wasSeen) Reading(false);
        if ((*answer)->Ok()) {
            if (isFighting() && !wasSeen && state_ != State::LookingAgain) continue;
            OnGetDataComplete((*answer)->value, userId);
            co_return;
        }
        Log::Error("Error: Task Read Fail:" + (*answer)->message + " Not Sync Now!");
        if (wasSeen) NativeDialog::Toast(LocalizeService::Instance->GetText("cloud_not_reached"));
        co_await RealSeconds{pause};
        pause = std::min(2 * pause, LONGEST_PAUSE);
    }
}

void CloudSave::OnGetDataComplete(const std::optional<std::string>& copy, const std::string& userId) {
    const bool isLookingAgain = state_ == State::LookingAgain;
    const bool isInHands = World::RealTime() < touched_ + IN_HANDS && !design::KeepTables::AnyLives();
    copy_ = copy.value_or("");
    if (const std::optional<std::string> json = FurthestOf(userId, copy)) {
        Conflict copies{userId, UserFirebaseSaveData::CreateLocal(), UserFirebaseSaveData::FromJson(*json), *json};
        const bool isNewer =
            copies.dataRemote && copies.dataRemote->StuffData.gameversion() > GAME_SETTING::LASTEST_VERSION;
        const char* const difference = Difference(copies.dataLocal, copies.dataRemote);
        Log::Info(difference ? difference : "User Data Use Local With Merge...");
        if (isLookingAgain && (isNewer || difference != nullptr) && !isInHands)
            return Enter(State::Aside, userId);  // perhaps nobody is there who could be asked
        if (isNewer) {
            Enter(State::Nobody);
            return VertifyFirebaseController::Instance->UpdateNeeded();
        }
        if (difference != nullptr) return AskWhichToKeep(std::move(copies));
    } else {
        Log::Info("User Data Not Exist:" + userId + "! Sync this one");
    }
    if (isLookingAgain) {
        Enter(State::InFront, userId);
        return Upload();
    }
    if (HasJustSignedIn()) {
        UserFirebaseSaveData local = UserFirebaseSaveData::CreateLocal();
        if (std::optional<UserFirebaseSaveData> kept = KeptKingdoms::ToOffer(userId, local))
            return AskWhichToKeep({userId, std::move(local), std::move(kept), "", true});
    }
    useDataLocal(userId);
}

bool CloudSave::HasJustSignedIn() const {
    if (conflict_) return conflict_->isAtSignIn;
    return state_ == State::SigningIn && Authentication().Method() != AUTHENTICATION_METHOD::None;
}

bool CloudSave::IsBehind() const {
    if (!conflict_ || !conflict_->dataRemote || conflict_->isKept) return false;
    return conflict_->dataRemote->Version == UserFirebaseSaveData::SAVE_VERSION &&
           UserFirebaseSaveData::CreateLocal().IsFormerStateOf(*conflict_->dataRemote);
}

void CloudSave::AskWhichToKeep(Conflict copies) {
    copies.isAtSignIn = HasJustSignedIn();
    if (const int64_t played = SaveHistory::OfProfile().playedBefore; !copies.isAtSignIn && played > 0)
        copies.dataLocal.SaveTimestamp = TimeService::ConvertTimeStamp(played);
    Enter(State::Asking, copies.firebaseUserId);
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
    if (conflict_->isKept)
        KeptKingdoms::Decline(*conflict_->dataRemote);
    else if (!KeptKingdoms::Keep(conflict_->remoteText))
        return TellOfFullDisk();
    useDataLocal(std::string(conflict_->firebaseUserId));
}

// Who has just signed in is also offered what was replaced earlier. Else it would never come up where players share a
// device, and each finds the other one's kingdom there.
bool CloudSave::useDataRemote() {
    if (!conflict_ || !conflict_->dataRemote) return false;
    Conflict chosen = *conflict_;
    const std::string& userId = chosen.firebaseUserId;
    std::optional<UserFirebaseSaveData> kept;
    if (chosen.isAtSignIn && !chosen.isKept) kept = KeptKingdoms::ToOffer(userId, *chosen.dataRemote);
    SyncHash(chosen.dataRemote->MainData, *Profile().PlayerDataFile);
    if (!Adopt(userId, *std::move(chosen.dataRemote))) return false;
    if (kept)
        AskWhichToKeep({userId, UserFirebaseSaveData::CreateLocal(), std::move(kept), "", true});
    else
        Complete(userId);
    return true;
}

bool CloudSave::useDataRemote(const std::string& firebaseUserId, UserFirebaseSaveData dataRemote) {
    if (!Adopt(firebaseUserId, std::move(dataRemote))) return false;
    Complete(firebaseUserId);
    return true;
}

bool CloudSave::Adopt(const std::string& firebaseUserId, UserFirebaseSaveData dataRemote) {
    if (!IsBehind() && !KeepLocalKingdom(firebaseUserId)) {
        TellOfFullDisk();
        return false;
    }
    SyncHash(dataRemote.MainData, dataRemote.MainData);
    dataRemote.MainData.set_firebaseuserid(firebaseUserId);
    dataRemote.StuffData.set_authenticationmethod(MethodOfSignIn());
    SaveHistory::OfProfile() = dataRemote.History;
    SaveHistory::OfProfile().MarkForCloud(firebaseUserId);
    Profile().Adopt(dataRemote.MainData, dataRemote.StuffData, dataRemote.DeckData);
    Log::Info("Remote Pressed");
    return true;
}

// Marked, so that it is known again once it has come back; and one without an account is this one's from now on.
bool CloudSave::KeepLocalKingdom(const std::string& firebaseUserId) {
    SaveHistory& history = SaveHistory::OfProfile();
    history.MarkForCloud(std::string(history.account));
    history.NoteSave(*Profile().PlayerDataFile);
    UserFirebaseSaveData kingdom = UserFirebaseSaveData::CreateLocal();
    if (history.account.empty()) kingdom.SaveUserId = firebaseUserId;
    return KeptKingdoms::Keep(kingdom.ToJson());
}

void CloudSave::cancelConflict() {
    Log::Info("Cancel Pressed");
    SayFarewell();
    Enter(State::Nobody);
    AccountNotes::SetUser("");
    Profile().SetAuthenticationMethod(userdata::AUTHENTICATION_METHOD(AUTHENTICATION_METHOD::None));
    Authentication().SignOut();
    FacebookManagerController::Instance->LogOut();
    EventSystemService::Instance->DispatchAll(AuthenticationController::FIREBASE_LOGIN_COMPLETE, "");
    NativeDialog::Toast(LocalizeService::Instance->GetText("signed_out"));
}

void CloudSave::Complete(const std::string& firebaseUserId) {
    Enter(State::InFront, firebaseUserId);
    EventSystemService::Instance->DispatchAll(AuthenticationController::FIREBASE_LOGIN_COMPLETE, firebaseUserId);
}

bool CloudSave::IsSettled() const {
    return (state_ == State::InFront || state_ == State::LookingAgain) &&
           userId_ == AuthenticationController::SignedInId();
}

void CloudSave::syncDataToFirebase() {
    isUploadDue_ = true;
    Upload(World::IsQuitting());
}

void CloudSave::SayFarewell() {
    if (!IsSettled()) return;
    Profile().SavePlayerData(true);
    Profile().WaitForDisk();
    Upload(true);
}

// The last one cannot wait for its turn, nor for a look at the copy: if that has changed, the server refuses.
void CloudSave::Upload(bool isLast) {
    const bool isTurn = state_ == State::InFront && !syncLock;
    if (!isUploadDue_ || !IsSettled() || !(isTurn || isLast)) return;
    if (!online::Link::Current || !online::Link::Current->MayBeReachable())
        return Log::Warning("[SyncDataToFirebase] Network Not Available!");
    const std::shared_ptr<const ProfileOnDisk> saved = Profile().OnDisk();
    if (!saved || saved->history.account != userId_) return;  // the first save after a choice is on its way
    isUploadDue_ = false;
    syncLock = true;
    copyBefore_ = std::exchange(copy_, UserFirebaseSaveData::Of(*saved).ToJson());
    const auto finish = [this, saved](const online::Status& written) {
        syncLock = false;
        const bool isNextDue = std::exchange(isUploadDue_, isUploadDue_ || !written.Ok());
        if (written.Ok()) {
            Log::Info("[syncDataToFirebase] mDatabaseRef Write Success..");
            Safe(saved->player, true);
        } else {
            Log::Warning("[syncDataToFirebase] Write Faulted.." + written.message);
        }
        if (written.error == online::Error::Changed) return LookAgain();
        if (isNextDue) Upload();
    };
    online::Link::Current->Replace(PlaceOf(userId_), copyBefore_, copy_, finish);
}
