// The battle's end point on each peer. It settles who simulates, runs the match there, carries inputs to the host and
// the host's commands to the views.
//
// Messages are lines of text, their parts separated by single blanks: "1 8 17" asks the host for a level-up of
// client 17. What must arrive here a moment later waits in the delayed actions: they are cleared before this object
// ends.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/net/Door.h"
#include "battle/net/GuestClock.h"
#include "battle/net/NetworkRole.h"
#include "battle/net/PipeCommandController.h"
#include "battle/sim/HostServerGameManager.h"
#include "engine/core/LostTime.h"

enum class NETWORK_COMMAND {
    COMPARE_IDENTIFY = 0,            // "0 IdentifyID Ping": who takes part
    ADD_PIPE_COMMAND = 1,            // "1 command parameters": an input for the host
    EXECUTE_PIPE_COMMAND = 2,        // "2 frame command parameters": one command, at once
    EXECUTE_BUNCH_PIPE_COMMAND = 3,  // "3 batch": what the host has told in one tick
    IMMEDIATE_NEED_UPDATE = 4,       // "4 client": asks for the whole state
};

class NetworkServerController {
public:
    // Without a connection the other side is played on this machine.
    NetworkServerController(const BattleSetup& setup, BattleField& field, PipeCommandController& pipe,
                            OuterDelayMethodController& delays, Random& random, MatchConnection* connection = nullptr);
    ~NetworkServerController();

    const BattleSetup& Setup() const { return services_.setup; }
    uint32_t KeyFrameIndex() const { return services_.KeyFrameIndex; }
    NETWORK_STATE State() const { return state_; }
    NETWORK_ROLE Role() const { return role_; }
    HostServerGameManager* HostGameManager() const { return hostGameManager_.get(); }  // none on a guest
    const GuestDoor& DoorOfGuest() const { return *guestDoor_; }                       // only there
    bool IsFakingHost() const { return isFakingHost_; }
    bool HasEnemyIdentity() const { return receivedIdentity_; }
    const std::string& ClientID() const { return clientID_; }  // of this peer

    std::string RoleText() const;  // "HOST ping: 45"

    void SetNetworkState(NETWORK_STATE state);
    // Settles the role; a second call does nothing.
    void SetDataRole(NETWORK_ROLE role);
    // Of a battle without connection: before the role is settled.
    void SetClientID(std::string clientID) { clientID_ = std::move(clientID); }

    // The host's tick, once a frame before all else; not in a replay.
    void UpdateNetworkServerController(float updateTime);
    // How much of a frame's time passes for the views.
    float PassTime(float updateTime, bool isFighting) {
        return IsGuest() ? guestClock_.Pass(updateTime, isFighting) : updateTime;
    }

    // An input of this peer's player or views.
    void SendCommandToServerPipeCommand(COMMAND_ID commandId, std::initializer_list<Parameter> parameters) {
        SendCommandToServerPipeCommand(commandId, std::span(parameters.begin(), parameters.size()));
    }
    void SendCommandToServerPipeCommand(COMMAND_ID commandId, std::span<const Parameter> parameters);
    // An input of an AI that plays on the host: recorded and executed at once.
    void ExecuteInput(COMMAND_ID commandId, std::initializer_list<Parameter> parameters) {
        ExecuteInput(commandId, std::span(parameters.begin(), parameters.size()));
    }
    void ExecuteInput(COMMAND_ID commandId, std::span<const Parameter> parameters);
    // One command to both peers, outside the stream.
    void SendCommandToClients(COMMAND_ID commandID, std::span<const Parameter> parameters);
    void SendImmediateNeedUpdate();

    // A line from the other player, or one that this machine makes up for an AI or a replay. What the door
    // (net/Door.h) finds wrong is dropped with a log line.
    enum class Sender { Own, Other };
    void OnReceiveMessageFromServer(std::string_view line, Sender sender = Sender::Own);

    // Without a connection these two do nothing.
    void SetLocalScore(int score);
    void StopConnecting();
    // The other side is played on this machine from now on; what its player still sends is not heard.
    void ForgetConnection() { services_.connection = nullptr; }
    // A match of this peer's own: `rebuild` fills it from the views. It does not run yet.
    using Rebuild = std::function<void(HostServerGameManager&)>;
    void BuildFakeHost(const Rebuild& rebuild);
    void SwitchToHost(const Rebuild& rebuild);  // takes the simulation over from a lost host

private:
    using Tokens = std::vector<std::string_view>;
    bool IsGuest() const { return role_ == NETWORK_ROLE::CLIENT && services_.connection != nullptr; }
    Fault Handle(std::string_view line, Sender sender);
    Fault ElectRole(std::string_view line, Sender sender);
    Fault QueueInput(std::string_view line, const Tokens& tokens, Sender sender);
    Fault ExecuteSingle(const Tokens& tokens, Sender sender);
    Fault ExecuteBunch(const Tokens& tokens);
    Fault SendState(Sender sender);
    void LogDropped(const Fault& fault, std::string_view what);

    void UpdateDoors(float updateTime);
    void Execute(int32_t frameIndex, const Command& command);
    void ExecuteBatch(const PipeCommand& batch);
    void SendBunchPipeCommandToClients();
    void SendMessageToHostClient(std::string line);

    MatchServices services_;
    PipeCommandController& pipe_;
    std::unique_ptr<HostServerGameManager> hostGameManager_;
    HostDoor hostDoor_;
    std::optional<GuestDoor> guestDoor_;  // once this peer is a guest
    GuestClock guestClock_;
    std::string clientID_ = "0";
    NETWORK_STATE state_ = NETWORK_STATE::NOT_CONNECT;
    NETWORK_ROLE role_ = NETWORK_ROLE::CLIENT;
    bool roleSet_ = false, receivedIdentity_ = false, isFakingHost_ = false;
    std::string line_;  // being written
    double lostTime_ = LostTime::seconds;
    int dropped_ = 0;
};
