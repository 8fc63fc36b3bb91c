// The match connection: finds another player in a room of our server, carries the battle's lines and stickers, and
// lets the battle go on when he or the line is lost. It comes with the menu and lives until the game returns there.
//
//     Idle -> Searching -> Matched (identities cross) -> Loading (the room's creator leads) -> Fighting
//
// Once the battle is on its way, a moment without a line costs a moment, whatever way it was lost: the room keeps the
// seat, its player tries to come back for as long, and the other one waits for as long. Only then the AI takes over.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>

#include "battle/net/MatchConnection.h"
#include "battle/net/NetworkRole.h"
#include "battle/net/NumberedLines.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"
#include "online/link/RoomClient.h"

class GameManagerController;

class NetworkManager : public Component, public MatchConnection, private online::RoomReports {
public:
    static inline Ref<NetworkManager> Instance;
    static constexpr std::string_view RELEASE_VERSION_APP = "v.release.";
    static std::string RoomsVersion();  // only equal ones meet: of one release, language and set of tables
    static constexpr std::string_view RECEIVED_ENEMY_IDENTITY = "RECEIVED_ENEMY_IDENTITY";  // on the event bus

    NETWORK_ROLE CachedRole = NETWORK_ROLE::CLIENT;
    NETWORK_STATE CachedState = NETWORK_STATE::NOT_CONNECT;  // CONNECTED: the role is known

    // ---- for the menu ----

    // At most one of the two is called, once: matchFound(true) when both players are in the room; playOffline when
    // nobody came, no room could be had, or the player's country may not search.
    void ConnectToServer(std::function<void(bool isOnline)> matchFound, std::function<void()> playOffline);
    void CancelFindMatch();
    void ClearTimeoutOffline();
    void SendCompareIdentityCommand();
    bool IsHost() const { return isRoomHost; }  // has created the room; who simulates is another matter
    bool HasEnemyIdentity() const { return receivedIdentity; }
    float GetConfigWaitingDurationInRegion() const;
    // Of the loading screen: the other player loads it too, and his lines wait until the battle is set up.
    void LoadSceneInRoom(std::string_view sceneName);

    // ---- for the battle ----

    bool IsLoadingBattle() const { return stage_ == Stage::Loading; }
    void EnterBattle(GameManagerController& battle);  // at the end of its set-up
    bool CheckLastTimeOut(bool forceOffline);         // true: the battle goes on without the other player
    void ForceOffline();
    void SwitchToOfflineMode();
    void CancelBattleAndGoBack();
    void DestroyGameObject();  // the next menu brings a new one
    void SetIdentifyID(int id) { IdentifyID_ = id; }

    int IdentifyID() const override { return IdentifyID_; }
    int OtherIdentifyID() const override { return otherIdentifyID_; }
    int GetPing() const override {
        return std::max(Ping_, 1);
    }  // as in the first room: both must elect by the same numbers
    bool IsRoomCreator() const override { return isRoomHost; }
    bool IsConnected() const override;
    int CurrentPing() const override;
    std::string StateName() const override;
    void StopConnecting() override;
    void DistrustOther() override { isOtherFalse_ = true; }
    void OnPhotonSendMessage(std::string_view line) override;
    void OnPhotonSendSticker(int stickerID, std::string_view stickerAnimName) override;
    void SetLocalScore(int score) override;
    void StartWaitForAllReady() override;
    void StopWaitForAllReady() override { timeOutWaitForReady = OFF; }

    void Created() override;
    void Start() override { Initialize(); }
    void Update(float dt) override;
    void Quitting() override;
    void Destroyed() override;

private:
    enum class Stage { Idle, Searching, Matched, Loading, Fighting };
    static constexpr float OFF = -1;

    void Initialize();
    void ConnectToRooms();
    void JoinCustomRandomRoom();
    void CreateCustomRoom();
    void CloseRoom();
    void PlayOffline();
    void LeaveRoom();
    bool OwesTheEnd() const;
    void Disconnect();
    void Forget();
    void StopListening();

    void OnConnectedToMaster() override;
    void OnRandomJoinFailed() override { CreateCustomRoom(); }
    void OnJoinRoomFailed() override;
    void OnCreateRoomFailed() override { PlayOffline(); }
    void OnCreatedRoom() override;
    void OnJoinedRoom() override;
    void OnPlayerEntered(const online::RoomPlayer& player) override;
    void OnPlayerLeft(const online::RoomPlayer& player) override;
    void OnCall(const std::string& name, int number, const std::string& text) override;
    void OnFollowScene(const std::string& scene) override;
    void OnConnectAttemptFailed(online::Disconnect cause) override;
    void OnConnectionFailed(online::Disconnect cause) override;
    void OnDisconnected() override;

    void OnPhotonMatchFound();
    void OnPhotonRecieveMessage(const std::string& line);
    void TakeIdentity(PeerIdentity other);
    void SendWaitingLines();
    void SendParcel(int number, const std::string& parcel);
    void AskForLostLines();

    bool IsBattleRunning() const;
    void WaitForOther(float seconds);
    Routine WaitingDisconnectedOtherPlayer(float seconds);
    void ComeBack(float dt);
    void WatchOther(float dt);
    void TellThatTheAITakesOver() const;
    std::string AboutOther(std::string_view text) const;  // begins with his name
    void BeginAnewOffline();

    std::unique_ptr<online::RoomClient> room_;  // from the first search on
    Stage stage_ = Stage::Idle;
    Ref<GameManagerController> battle_;
    NumberedLines lines_;
    std::function<void(bool)> OnMatchFoundSuccessCallback_;
    std::function<void()> playOffline_;
    RoutineHandle WaitPlayerReConnectCoroutine_;
    double endOfWait_ = 0;
    ListenerKey loadingInRoom_ = 0, restarting_ = 0;
    int IdentifyID_ = 0, otherIdentifyID_ = 0, Ping_ = 0;
    float timeoutWaitOpponnent = OFF, timeOutWaitForReady = OFF;  // seconds left
    float silence_ = 0;                                           // seconds since his last line in a battle
    float absences_ = 0;                                          // of his, lately, in seconds
    bool hasOtherGone_ = false;                                   // by himself
    bool isInit = false, isRoomHost = false, receivedIdentity = false;
    bool rejoin = false;  // the own line is lost, and the seat is kept
    float secondsAway_ = 0, secondsToNextTry_ = 0;
    bool owesLostLines_ = false;  // once for each line that was lost
    float secondsToStay_ = OFF;   // after the end
    int score_ = 0;               // the own one
    bool hasHeardIdentity_ = false, isOtherFalse_ = false;
    int searches_ = 0;
};
