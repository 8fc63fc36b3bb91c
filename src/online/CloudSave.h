// The profile's second home. After each sign-in the account's copy is read and compared: this device keeps its profile
// without asking when there is no copy, or when the profile has grown out of it (profile/SaveHistory.h). Otherwise the
// player chooses; only where this device holds nothing but a former state of the account's kingdom is there no
// question. From then on every save with sync goes to the cloud, as it is on the disk. An upload replaces only the copy
// that this device knows: the server refuses to replace another one.
//
// Of several devices that are awake in one account, one is in front. The others notice that the kingdom has gone on
// without them, and lie aside until somebody touches them or starts the game. He finds the account's kingdom, and with
// its first save the device that was in front lies aside in turn.
#pragma once

#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "foundation/GameService.h"
#include "online/UserFirebaseSaveData.h"
#include "online/link/Result.h"

class CloudSave : public SingleService<CloudSave> {
public:
    static constexpr const char* KEY_DB_USERS = "USER_DATA";

    struct Conflict {
        std::string firebaseUserId;
        UserFirebaseSaveData dataLocal;
        std::optional<UserFirebaseSaveData> dataRemote;  // nothing: it cannot be understood
        std::string remoteText;
        bool isKept = false;      // the other kingdom is one that was replaced earlier, and is offered again
        bool isAtSignIn = false;  // the player has just signed in
    };

    Event<bool> Reading;  // the player waits for the copy, or no longer
    Event<const Conflict&> ConflictFound;
    Event<> ConflictOver;
    // This state of the profile is where nothing takes it away: in the account, or, when nobody is signed in, on the
    // disk. What was paid for or given is the player's for good only now.
    Event<const userdata::SavedPlayerData&, bool> Safe;  // in an account?

    void InitFirebaseListener();  // may be called again
    void Update(float dt) override;
    void Paused(bool paused) override;
    void TakeUp();  // somebody is here, who wants the account's kingdom as it is now

    bool IsTakenUp() const { return state_ == State::TakenUp; }
    bool IsFirstTry() const { return isFirstTry_; }  // whether there is a conflict is known in a moment

    // The three answers to a conflict. Each ends with FIREBASE_LOGIN_COMPLETE.
    const std::optional<Conflict>& OpenConflict() const { return conflict_; }
    bool IsConflictPopupActive() const { return conflict_.has_value(); }
    bool IsBehind() const;  // no question: useDataRemote() as soon as the game may begin again
    // The kingdom that gives way is kept before: where the disk takes no copy of it, the question stays open.
    void KeepLocal();
    bool useDataRemote();   // true: the profile is another one now, and the game has to begin again
    void cancelConflict();  // also leaves an account that was settled

    // Any copy takes the profile's place, and keeps its own save tag. True: the game has to begin again.
    bool useDataRemote(const std::string& firebaseUserId, UserFirebaseSaveData dataRemote);

    bool IsSettled() const;     // somebody is signed in, and it is decided that this profile is his
    void syncDataToFirebase();  // the profile as it is now
    void SayFarewell();         // the same, before somebody else signs in: the server does both in this order

    // The save tag tells copies of one profile from those of another.
    static std::string GenerateSaveHash();
    static bool CheckHash(const userdata::SavedPlayerData& mainToSave, const userdata::SavedPlayerData& referenceData);
    static void SyncHash(userdata::SavedPlayerData& mainToSave, const userdata::SavedPlayerData& referenceData);

private:
    using Answer = online::Result<std::optional<std::string>>;
    static constexpr double NEVER = -1e9;

    //               a save    a new copy      awake, or the line is back   a touch
    // Nobody        -         -               -                            -
    // SigningIn     waits     -               next attempt to read         -
    // TakenUp       waits     -               next attempt to read         -
    // Asking        waits     compared anew   -                            -
    // InFront       is sent   LookingAgain    LookingAgain                 -
    // LookingAgain  waits     read anew       read anew                    he is asked like TakenUp, for a moment
    // Aside         waits     -               -                            TakenUp
    enum class State {
        Nobody,        // is signed in; or his kingdom is one of a newer version, and neither may replace the other
        SigningIn,     // the copy is read, and then followed, replaced or asked about
        TakenUp,       // the same for who was signed in already, and has come back to this device
        Asking,        // OpenConflict()
        InFront,       // the account's kingdom is this device's
        LookingAgain,  // so it was, but somebody else may have written
        Aside,         // somebody has
    };

    void onFirebaseUseLogIn(const std::string& userId);
    void onFirebaseUseLogOut(const std::string& userId);
    void OnNewPlayer();
    void OnSaved();
    void OnRemoteDataChanged(const Answer& copy);
    void Enter(State state, std::string userId = "");
    void BeginReading(State state, const std::string& userId);
    void LookAgain();
    Routine firebaseRetrieve(std::string userId);
    void OnGetDataComplete(const std::optional<std::string>& copy, const std::string& userId);
    bool HasJustSignedIn() const;
    void AskWhichToKeep(Conflict copies);
    static bool KeepLocalKingdom(const std::string& firebaseUserId);
    void useDataLocal(const std::string& firebaseUserId);
    bool Adopt(const std::string& firebaseUserId, UserFirebaseSaveData dataRemote);
    void Complete(const std::string& firebaseUserId);
    void Upload(bool isLast = false);

    State state_ = State::Nobody;
    std::string userId_;  // whose account the state is about
    RoutineHandle retrieval_;
    bool isFirstTry_ = false;  // to read, since SigningIn or TakenUp has begun
    double touched_ = NEVER;   // World::RealTime; while LookingAgain, only a touch since that has begun
    std::optional<uint32_t> changeListener_;
    std::optional<Conflict> conflict_;
    std::string copy_, copyBefore_;  // the last that were read or sent
    bool isUploadDue_ = false;       // there is a save that the account has not confirmed
    bool syncLock = false;           // an upload is on its way
};
