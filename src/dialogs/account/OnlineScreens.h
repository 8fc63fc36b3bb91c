// Shows what the online services have to ask or to tell, in whatever scene there is.
#pragma once

#include "foundation/GameService.h"
#include "online/CloudSave.h"

class ConflictPopup;
class SignInSheet;

class OnlineScreens : public SingleService<OnlineScreens> {
public:
    void Initialize() override;
    void Update(float dt) override;

    void AskWhichToKeep();  // the open conflict, now: otherwise it waits for the menu

    // When another profile has taken this one's place, the game begins again.
    void TakeCloudProfile();  // the answer to a conflict
    void useDataRemote(const std::string& firebaseUserId, const UserFirebaseSaveData& dataRemote);
    void CompareSaveFiles();  // with those in the file storage

private:
    void FollowAccount();
    Routine loadDataRemote(const char* waitText);
    void CloseConflictPopup();
    void ShowSignInSheet();
    void ShowReading(bool isReading);
    void ShowPreparingReport(bool isPreparing);
    void ShowSignedIn(const std::string& userId);
    void OnSignedOut(const std::string& userId);

    Ref<ConflictPopup> conflictPopup_;
    Ref<SignInSheet> signInSheet_;
    std::string greeted_;  // who has signed in and been told
    bool isUpdateDue_ = false;
    double followed_ = -1e9, followedBefore_ = -1e9;  // World::RealTime
};
