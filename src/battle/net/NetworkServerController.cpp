/*
 * Moves a battle's commands between the player, the simulation and the other peer. Lines enter
 * through OnReceiveMessageFromServer, are split by Handle and go to one method per kind. On the
 * host an input is checked and queued in the pipe; the tick simulates, takes a batch from the
 * pipe, sends it to the guest and executes it here a little later. On the guest, guestDoor_ judges
 * what the host tells, and what passes goes through the same Execute. SetDataRole must have made
 * the simulation or the door before either is used.
 */
#include "battle/net/NetworkServerController.h"

#include <algorithm>
#include <array>

#include "battle/net/CommandText.h"
#include "battle/net/MatchConnection.h"
#include "battle/net/StateSnapshot.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "foundation/BattleSetup.h"
#include "foundation/EventSystemService.h"

constexpr float LOCAL_DELIVERY_SECONDS = 0.05f;
// Makes a replaying peer the host in ElectRole. The other peer cannot send it, as IsOfAnother
// wants a ping above 0.
constexpr int REPLAYED_HOST_PING = -1;

static void AppendCommand(std::string& line, COMMAND_ID id, std::span<const Parameter> parameters) {
    ::Text::Append(line, static_cast<int>(id));
    for (const Parameter& parameter : parameters) {
        line += ' ';
        CommandText::Append(line, parameter);
    }
}

static std::optional<int> IntAt(std::span<const std::string_view> tokens, size_t index) {
    return index < tokens.size() ? ::Text::ToInt(tokens[index]) : std::nullopt;
}

// An id, then its values.
static std::optional<CommandList> CommandOf(std::span<const std::string_view> tokens) {
    const std::optional<int> id = IntAt(tokens, 0);
    // The range is checked before the cast, so 256 or -1 is refused and cannot turn into some
    // other command's id.
    if (!id || *id < 0 || *id > UINT8_MAX) return std::nullopt;
    CommandList list;
    list.Add(static_cast<COMMAND_ID>(*id), std::vector<Parameter>(tokens.begin() + 1, tokens.end()));
    return list;
}

NetworkServerController::NetworkServerController(const BattleSetup& setup, BattleField& field,
                                                 PipeCommandController& pipe, OuterDelayMethodController& delays,
                                                 Random& random, MatchConnection* connection)
    : services_{setup, field, pipe, delays, random, connection}, pipe_(pipe) {
    if (connection != nullptr) clientID_ = std::to_string(connection->IdentifyID());
}

NetworkServerController::~NetworkServerController() = default;

// A peer must not fill the disk.
void NetworkServerController::LogDropped(const Fault& fault, std::string_view what) {
    constexpr int MOST = 200;
    // The count goes on past the limit: the 201st drop raises dropped_ but writes nothing. At most
    // 100 bytes of the text are logged.
    if (++dropped_ <= MOST) Log::Warning("battle: dropped (" + fault + "): " + std::string(what.substr(0, 100)));
}

void NetworkServerController::SetNetworkState(NETWORK_STATE state) {
    Log::Info("SetNetworkState: " + std::string(NameOf(state)));
    state_ = state;
}

// The first call decides and later ones change nothing, so an identity that arrives after the
// host's first command cannot undo the guest's role. A host gets a simulation, a guest a door.
void NetworkServerController::SetDataRole(NETWORK_ROLE role) {
    if (roleSet_) return;
    Log::Info("SetUpHostServerGameManager role == " + std::string(NameOf(role)));
    roleSet_ = true;
    role_ = role;
    if (role == NETWORK_ROLE::HOST)
        hostGameManager_ = std::make_unique<HostServerGameManager>(services_, clientID_);
    else
        guestDoor_.emplace(clientID_, false);
    // Without a connection there is no other peer whose word the books could test.
    if (guestDoor_ && services_.connection != nullptr) guestDoor_->KeepBooks();
    SetNetworkState(NETWORK_STATE::AVAILABLE);
    services_.field.InitializeKingdom(clientID_, role == NETWORK_ROLE::HOST);
}

std::string NetworkServerController::RoleText() const {
    const MatchConnection* const connection = services_.connection;
    std::string ping = "0";
    // While the line is down, the state's name stands in the ping's place: "HOST ping: 45" becomes
    // "HOST ping: Disconnected".
    if (connection != nullptr)
        ping = connection->IsConnected() ? std::to_string(connection->CurrentPing()) : connection->StateName();
    return std::string(NameOf(role_)) + " ping: " + ping;
}

void NetworkServerController::SetLocalScore(int score) {
    if (services_.connection != nullptr) services_.connection->SetLocalScore(score);
}

void NetworkServerController::StopConnecting() {
    if (services_.connection != nullptr) services_.connection->StopConnecting();
}

// Leaves the role alone, so the tick does not advance this simulation yet; Execute feeds it
// commands as soon as it exists.
void NetworkServerController::BuildFakeHost(const Rebuild& rebuild) {
    isFakingHost_ = true;
    hostGameManager_ = std::make_unique<HostServerGameManager>(services_, clientID_);
    rebuild(*hostGameManager_);
}

void NetworkServerController::SwitchToHost(const Rebuild& rebuild) {
    Log::Info("SwitchToHost");
    // Written directly, because SetDataRole ignores a second role. The simulation must stand
    // before the state is AVAILABLE again, since the tick then uses it without a check.
    role_ = NETWORK_ROLE::HOST;
    BuildFakeHost(rebuild);
    pipe_.MarkTakeover(guestClock_.Frame());
    SetNetworkState(NETWORK_STATE::AVAILABLE);
}

// ---- the host's tick ----

void NetworkServerController::UpdateNetworkServerController(float updateTime) {
    // Comes before the early return, so that time also passes for a guest and for a peer without a
    // role.
    UpdateDoors(updateTime);
    if (state_ != NETWORK_STATE::AVAILABLE || role_ != NETWORK_ROLE::HOST) return;
    hostGameManager_->UpdateGame(updateTime);
    SendBunchPipeCommandToClients();
    // Raised last, so that simulating and sending in one tick see the same number.
    ++services_.KeyFrameIndex;
}

void NetworkServerController::UpdateDoors(float updateTime) {
    // Adds the time lost since the last call, and exchange remembers the new total so that it
    // counts once: with a total of 12 after 9, a step of 0.02 gives 3.02, and the next step 0.02
    // again.
    const float realTime = updateTime + float(LostTime::seconds - std::exchange(lostTime_, LostTime::seconds));
    if (realTime <= 0) return;
    guestClock_.PassRealTime(realTime);
    if (guestDoor_ && services_.connection != nullptr) {
        if (const Fault fault = guestDoor_->Update(realTime); !fault.empty()) LogDropped(fault, "the host");
        if (guestDoor_->IsLiedTo()) services_.connection->DistrustOther();
    }
    if (state_ == NETWORK_STATE::AVAILABLE && role_ == NETWORK_ROLE::HOST)
        hostDoor_.Update(realTime, *hostGameManager_);
}

void NetworkServerController::SendBunchPipeCommandToClients() {
    std::unique_ptr<PipeCommand> batch = pipe_.TakeBatch();
    if (batch == nullptr) return;
    if (services_.connection != nullptr) {
        line_ = "3 ";
        CommandText::AppendBatch(line_, *batch);
        services_.connection->OnPhotonSendMessage(line_);
    }
    // The batch is written out for the guest first, as it is moved away here. The closure owns it
    // until it has been executed, and only then does the pipe get it back.
    services_.delays.AddNewDelayMethod(
        [this, batch = std::move(batch)]() mutable {
            ExecuteBatch(*batch);
            pipe_.GiveBack(std::move(batch));
        },
        LOCAL_DELIVERY_SECONDS);
}

void NetworkServerController::ExecuteBatch(const PipeCommand& batch) {
    for (const Command command : batch.CommandListInFrame) {
        // Recorded here and not on arrival, so a guest's record holds no batch command that his
        // door has turned away.
        pipe_.AddCommandToBattleData(batch.FrameIndex, command);
        Execute(batch.FrameIndex, command);
    }
}

void NetworkServerController::Execute(int32_t frameIndex, const Command& command) {
    // Holds for a real host and a faked one; a plain guest has no simulation and goes straight to
    // the field. The simulation takes the command before the field does.
    if (hostGameManager_ != nullptr) {
        hostGameManager_->ExcuteCommand(command);
        hostDoor_.Executed(command);
    }
    services_.field.OnExecuteCommands(frameIndex, command);
}

// ---- sending ----

void NetworkServerController::SendCommandToServerPipeCommand(COMMAND_ID commandId,
                                                             std::span<const Parameter> parameters) {
    if (Setup().IsReplay()) return;  // all inputs are in the record
    std::string line = "1 ";
    AppendCommand(line, commandId, parameters);
    if (role_ != NETWORK_ROLE::CLIENT || services_.connection == nullptr)
        return SendMessageToHostClient(std::move(line));
    // The door hears of the input before it is sent, so that the host's answer finds it expected.
    if (guestDoor_) {
        CommandList input;
        input.Add(commandId, parameters);
        guestDoor_->Ask(input[0]);
    }
    services_.connection->OnPhotonSendMessage(line);
}

// Takes effect within the call, without a line, a delay or the pipe. A faulty input is neither
// recorded nor executed.
void NetworkServerController::ExecuteInput(COMMAND_ID commandId, std::span<const Parameter> parameters) {
    // In the form in which the record will give them back.
    CommandList list;
    std::vector<std::string> texts;
    for (const Parameter& parameter : parameters) CommandText::Append(texts.emplace_back(), parameter);
    list.Add(commandId, std::vector<Parameter>(texts.begin(), texts.end()));
    if (const Fault fault = CheckInput(list[0]); !fault.empty())
        return LogDropped(fault, CommandText::Readable(list[0]));
    pipe_.AddCommandToBattleData(int32_t(services_.KeyFrameIndex), list[0]);
    if (hostGameManager_ != nullptr) hostGameManager_->ExcuteCommand(list[0]);
    // Of these inputs only a join reaches the field from here, as frame 0; others end at the
    // simulation.
    if (commandId == COMMAND_ID::NEW_KINGDOM_JOIN) services_.field.OnExecuteCommands(0, list[0]);
}

// Goes out at once, beside the batches, as kind, frame, id and values: "2 120 7 a" is command 7
// with one value in frame 120. This peer hears the same line after the delay.
void NetworkServerController::SendCommandToClients(COMMAND_ID commandID, std::span<const Parameter> parameters) {
    std::string line = "2 ";
    ::Text::Append(line, int(services_.KeyFrameIndex));
    line += ' ';
    AppendCommand(line, commandID, parameters);
    if (services_.connection != nullptr) services_.connection->OnPhotonSendMessage(line);
    SendMessageToHostClient(std::move(line));
}

void NetworkServerController::SendImmediateNeedUpdate() {
    if (!guestDoor_ || services_.connection == nullptr) return;
    guestDoor_->AskForState();
    services_.connection->OnPhotonSendMessage("4 " + clientID_);
}

void NetworkServerController::SendMessageToHostClient(std::string line) {
    // The closure owns the text, since the handler takes only a view of it.
    services_.delays.AddNewDelayMethod([this, line = std::move(line)] { OnReceiveMessageFromServer(line); },
                                       LOCAL_DELIVERY_SECONDS);
}

// ---- receiving ----

void NetworkServerController::OnReceiveMessageFromServer(std::string_view line, Sender sender) {
    if (sender == Sender::Other) {
        if (services_.connection == nullptr) return;
        UpdateDoors(0);  // what he has done while this game was away was in time
    }
    if (const Fault fault = Handle(line, sender); !fault.empty()) LogDropped(fault, line);
}

Fault NetworkServerController::Handle(std::string_view line, Sender sender) {
    if (const Fault fault = CheckLine(line); !fault.empty()) return fault;
    Tokens tokens;
    // The tokens are views into the line and live no longer than it does. Blanks are not merged:
    // "1 5 " gives "1", "5" and an empty third token.
    for (size_t start = 0; start <= line.size();) {
        const size_t end = std::min(line.find(' ', start), line.size());
        tokens.push_back(line.substr(start, end - start));
        start = end + 1;
    }
    const std::optional<int> number = IntAt(tokens, 0);
    if (!number) return "no kind";
    const auto kind = static_cast<NETWORK_COMMAND>(*number);
    const bool isTold =
        kind == NETWORK_COMMAND::EXECUTE_PIPE_COMMAND || kind == NETWORK_COMMAND::EXECUTE_BUNCH_PIPE_COMMAND;
    if (sender == Sender::Other && isTold) {
        // Only the host tells what happens: who hears it before the identity has arrived is the guest.
        if (role_ == NETWORK_ROLE::HOST) return "not from a guest";
        // Does nothing if a role is set. Otherwise it makes guestDoor_, which ExecuteSingle uses
        // unchecked for the other's lines.
        SetDataRole(NETWORK_ROLE::CLIENT);
    }
    switch (kind) {
        case NETWORK_COMMAND::COMPARE_IDENTIFY: return ElectRole(line, sender);
        case NETWORK_COMMAND::ADD_PIPE_COMMAND: return QueueInput(line, tokens, sender);
        case NETWORK_COMMAND::EXECUTE_PIPE_COMMAND: return ExecuteSingle(tokens, sender);
        case NETWORK_COMMAND::EXECUTE_BUNCH_PIPE_COMMAND: return ExecuteBunch(tokens);
        case NETWORK_COMMAND::IMMEDIATE_NEED_UPDATE: return SendState(sender);
    }
    return "unknown kind";
}

Fault NetworkServerController::ElectRole(std::string_view line, Sender sender) {
    const std::optional<PeerIdentity> other = PeerIdentity::Read(line);
    if (!other) return "no identity";
    // Refuses our own id coming back, and a ping of 0, which means not measured and would win the
    // election.
    if (sender == Sender::Other && !other->IsOfAnother(services_.connection->IdentifyID())) return "nobody's identity";
    const MatchConnection* const connection = services_.connection;
    // In a replay the recorded ping alone decides. Otherwise a peer without a connection is host,
    // and two live peers are compared.
    bool isHost = other->ping == REPLAYED_HOST_PING;
    if (!Setup().IsReplay())
        isHost = connection == nullptr || IsElectedHost(connection->GetPing(), connection->IdentifyID(), other->ping,
                                                        other->identifyID, connection->IsRoomCreator());
    receivedIdentity_ = true;
    if (connection != nullptr && EventSystemService::Instance)
        EventSystemService::Instance->DispatchAll("RECEIVED_ENEMY_IDENTITY");
    SetDataRole(isHost ? NETWORK_ROLE::HOST : NETWORK_ROLE::CLIENT);
    return NOTHING_WRONG;
}

Fault NetworkServerController::QueueInput(std::string_view line, const Tokens& tokens, Sender sender) {
    if (sender == Sender::Other && role_ != NETWORK_ROLE::HOST) return "an input for a guest";
    const std::optional<CommandList> list = CommandOf(std::span(tokens).subspan(1));
    if (!list) return "no command";
    const Command input = (*list)[0];
    // The other's input may come before its time. It is then put off and goes through the whole
    // handler again, so it is judged by how things stand at that later moment.
    if (const float wait = sender == Sender::Other ? hostDoor_.SecondsTooEarly(input, *hostGameManager_) : 0;
        wait > 0) {
        // Copies the text, because the line and its tokens are gone when the wait ends.
        services_.delays.AddNewDelayMethod(
            [this, line = std::string(line)] { OnReceiveMessageFromServer(line, Sender::Other); }, wait);
        return NOTHING_WRONG;
    }
    const Fault fault =
        sender == Sender::Own
            ? CheckInput(input)
            : hostDoor_.Admit(input, std::to_string(services_.connection->OtherIdentifyID()), *hostGameManager_);
    if (!fault.empty()) return fault;
    // Every peer reports every squad, but a guest could do so before its time: our own views decide.
    if (sender == Sender::Other && input.CommandID == COMMAND_ID::DEPLOY_COMPLETE) return NOTHING_WRONG;
    // Only queued here; it reaches Execute with the batch that carries it. The two tokens skipped
    // are the kind and the id, both known to exist by now.
    pipe_.AddCommand(int32_t(services_.KeyFrameIndex) + 1, input.CommandID,
                     std::vector<Parameter>(tokens.begin() + 2, tokens.end()));
    return NOTHING_WRONG;
}

// Outside the stream, and not recorded.
Fault NetworkServerController::ExecuteSingle(const Tokens& tokens, Sender sender) {
    const std::optional<int> frame = IntAt(tokens, 1);
    // The command is looked for only once a frame was read: that proves two tokens, without which
    // subspan(2) would reach past the end.
    const std::optional<CommandList> list = frame ? CommandOf(std::span(tokens).subspan(2)) : std::nullopt;
    if (!list) return "no command";
    const Command command = (*list)[0];
    if (sender == Sender::Other) {
        // A refused frame touches neither door nor clock. An accepted one is begun before Admit,
        // so that the command is judged in its own frame.
        if (const Fault fault = CheckFrame(*frame); !fault.empty()) return fault;
        guestDoor_->BeginFrame(*frame);
        guestClock_.Hear(*frame);
        if (const Fault fault = guestDoor_->Admit(command); !fault.empty()) return fault;
    }
    Execute(*frame, command);
    return NOTHING_WRONG;
}

// A command that is turned away does not take its neighbours with it.
Fault NetworkServerController::ExecuteBunch(const Tokens& tokens) {
    PipeCommand batch;
    // A whole batch travels as one token, hence exactly two with the kind. Without a guestDoor_
    // there is nobody to judge it, and it is refused.
    if (!guestDoor_ || tokens.size() != 2 || !CommandText::GetDataFromNetwork(tokens[1], batch)) return "no batch";
    if (const Fault fault = CheckFrame(batch.FrameIndex); !fault.empty()) return fault;
    PipeCommand admitted{batch.FrameIndex, {}};
    guestDoor_->BeginFrame(batch.FrameIndex);
    guestClock_.Hear(batch.FrameIndex);
    // The whole batch is judged before its first command is executed; those that pass keep their
    // order and frame.
    for (const Command command : batch.CommandListInFrame) {
        if (const Fault fault = guestDoor_->Admit(command); fault.empty())
            admitted.CommandListInFrame.Add(command);
        else
            LogDropped(fault, CommandText::Readable(command));
    }
    ExecuteBatch(admitted);
    return NOTHING_WRONG;
}

Fault NetworkServerController::SendState(Sender sender) {
    // Without a simulation, or when the door declines the request, nothing is sent and nothing is
    // logged.
    if (hostGameManager_ == nullptr || (sender == Sender::Other && !hostDoor_.AdmitStateRequest()))
        return NOTHING_WRONG;
    const std::optional<std::string> state = WriteState(*hostGameManager_);
    if (!state) return "the state has a number that does not fit";
    const Parameter parameter(*state);
    // The state goes to both peers, so the host too receives his own after the local delay.
    SendCommandToClients(COMMAND_ID::CLIENT_SET_GAME_STATE_DATA, {&parameter, 1});
    return NOTHING_WRONG;
}
