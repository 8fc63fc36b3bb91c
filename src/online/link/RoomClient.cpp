/*
 * Keeps a line to the server's rooms and carries a match of two seats over it. A new line is
 * greeted, and its first reply leads to the master state; from there a search ends in a room,
 * either directly or over a second line to another node. Outgoing calls are gathered into packets,
 * while incoming ones become reports that can be held back in their order. Update has to run
 * regularly, since it drives the route, the packets, the pings and the deadlines. Counters for
 * lines and stays let late tasks notice that they have outlived their purpose.
 */
#include "online/link/RoomClient.h"

#include <algorithm>
#include <deque>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "online/link/Access.h"
#include "online/link/Link.h"
#include "server/Limits.h"

namespace online {
namespace {

using wire::RoomNotice;
using wire::RoomRequest;
using Cause = online::Disconnect;
using Report = std::function<void(RoomReports&)>;

// A line that falls silent right after a reply is given up about 5 s later: the next ping leaves
// after 1 s and is waited for during 4 s.
constexpr double SECONDS_TO_REACH_ROOMS = 4, SECONDS_TO_JOIN = 6, SECONDS_TO_HEAR_BACK = 4, SECONDS_BETWEEN_PINGS = 1;
// At 60 frames a second three frames last 0.050 s; the slightly smaller value keeps rounding from
// delaying a packet to the fourth.
constexpr double SECONDS_BETWEEN_PACKETS = 0.049;  // three frames
// The limit on calls binds both directions: Call sends as soon as it is reached, and TakePacket
// drops a packet that exceeds it.
constexpr size_t FULL_PACKET_BYTES = 32'000, CALLS_IN_PACKET = 256, HELD_REPORTS = 20'000;

// Any number but 1 becomes 2, because the seat arithmetic below relies on there being just these
// two.
RoomPlayer PlayerOf(const wire::Player& player, bool isLocal) {
    return {player.number() == 1 ? 1 : 2, player.score(), isLocal};
}

}  // namespace

class RoomClient::Inside : public std::enable_shared_from_this<Inside> {
public:
    Inside(Access access, RoomReports& reports) : access_(std::move(access)), reports_(&reports) {}

    // The reports are only borrowed, so the pointer is cleared here; a task posted earlier then
    // finds no object or nobody to tell.
    void End() {
        Hangup();
        reports_ = nullptr;
    }

    // What a line is opened for.
    enum class Errand { Master, Join, Rejoin, BackFromFailedJoin };

    // Replaces the present line without any report. It fails only before the first Connect has set
    // a version; whether the server can be reached shows later, through the callbacks or the
    // deadline.
    bool Open(Errand errand, const std::string& node = {}) {
        if (version.empty()) return false;
        Hangup();
        errand_ = errand;
        node_ = node;
        // Changing to another node still counts as Joining, so the caller sees one unbroken join
        // and may call LeaveRoom during it.
        state = errand == Errand::Join || errand == Errand::BackFromFailedJoin ? State::Joining : State::Connecting;
        deadline_ = World::RealTime() + SECONDS_TO_REACH_ROOMS;
        wire_ = access_.route->Open(node, {.opened = [this](const std::string& realm) { Greet(realm); },
                                           .received = [this](const std::string& bytes) { Received(bytes); },
                                           .closed = [this](const std::string&) { Lose(Cause::ClientTimeout); }});
        return true;
    }

    // A seat is remembered only after a loss inside a room or during an earlier rejoin. The node
    // is the one of the last line, where the room lies.
    bool Rejoin() { return state == State::Disconnected && ownSeat_ != 0 && Open(Errand::Rejoin, node_); }

    // Giving up the seat first rules out a later rejoin. Inside a room the leave request goes out
    // before the line closes, so the server need not wait for a time-out.
    void Disconnect() {
        ownSeat_ = 0;
        if (state == State::Disconnected) return;
        if (state == State::Joined) Leave();
        Hangup();
        Post([](RoomReports& reports) { reports.OnDisconnected(); });
    }

    void Update() {
        access_.route->Update();
        if (state == State::Disconnected) return;
        const double now = World::RealTime();
        if (IsPacketDue()) SendPacket();
        const bool waits = state == State::Connecting || state == State::Joining || state == State::Leaving;
        // Anything heard extends the wait for a ping: sent at 10.0 with the last message at 12.5,
        // it expires at 16.5.
        if ((waits && now >= deadline_) ||
            (pingSentAt_ && now >= std::max(*pingSentAt_, lastHeard_) + SECONDS_TO_HEAR_BACK))
            return LoseLater();
        if (isWelcome_ && !pingSentAt_ && now >= nextPing_) SendPing();
    }

    // The filter is the one stored by the latest JoinRandomRoom, for a creation as well. The
    // outcome arrives as a notice while the state is Joining.
    bool Search(const std::string& lobby, bool orCreate, int c0, int c1) {
        RoomRequest request;
        RoomRequest::Search& search = *request.mutable_search();
        search.set_lobby(lobby);
        search.set_filter(filter);
        search.set_or_create(orCreate);
        search.set_c0(c0);
        search.set_c1(c1);
        state = State::Joining;
        refusal_ = orCreate ? &RoomReports::OnCreateRoomFailed : &RoomReports::OnRandomJoinFailed;
        deadline_ = World::RealTime() + SECONDS_TO_JOIN;
        Send(request);
        return true;
    }

    bool Leave() {
        if (state != State::Joining && state != State::Joined) return false;
        // The line to the other node has not been answered yet, so there is no room to leave: it
        // is dropped for a new one to the master.
        if (!isWelcome_) return Open(Errand::Master);
        RoomRequest request;
        const auto own = std::ranges::find(players, true, &RoomPlayer::isLocal);
        request.mutable_leave()->set_blames(own != players.end() && own->score == 0);  // nobody has won or given up
        Send(request);
        // The players are cleared only after the blame was worked out from them. A late "joined"
        // finds the state Leaving and is ignored.
        ForgetRoom();
        state = State::Leaving;
        deadline_ = World::RealTime() + SECONDS_TO_HEAR_BACK;
        return true;
    }

    void Change(const RoomRequest& request) {
        if (state == State::Joined) Send(request);
    }

    void SetScore(int number, int score) {
        const auto player = std::ranges::find(players, number, &RoomPlayer::number);
        // Our own score may take any value, but the other player's can only be reset to 0 from
        // here.
        if (player == players.end() || (!player->isLocal && score != 0)) return;
        player->score = score;
        RoomRequest request;
        request.mutable_score()->set_number(number);
        request.mutable_score()->set_score(score);
        Change(request);
    }

    bool IsPacketDue() const { return World::RealTime() >= nextPacket_; }

    // Outside a room a call is dropped. Otherwise it waits in the packet until Update finds it
    // due, or leaves at once when the packet is full.
    void Call(wire::Packet::Call call, bool isForUsToo) {
        if (state != State::Joined) return;
        if (isForUsToo) {
            // Our own copy is posted, not run inside the caller, and is dropped if the stay has
            // ended by then. It is captured before the call is moved into the packet.
            World::Post([weak = weak_from_this(), call, stay = stays_] {
                if (const auto self = weak.lock(); self && self->stays_ == stay) self->TakeCall(call);
            });
        }
        packetBytes_ += call.ByteSizeLong();
        *packet_.add_calls() = std::move(call);
        if (packetBytes_ >= FULL_PACKET_BYTES || size_t(packet_.calls_size()) >= CALLS_IN_PACKET) SendPacket();
    }

    // Letting go posts the release, so no report runs inside the caller. Release looks at the flag
    // again, so a new hold in the meantime still counts.
    void Hold(bool hold) {
        isHolding_ = hold;
        if (hold || held_.empty()) return;
        World::Post([weak = weak_from_this()] {
            if (const auto self = weak.lock()) self->Release();
        });
    }

    State state = State::Disconnected;
    std::string version, filter, region;
    std::vector<RoomPlayer> players;
    int ping = 0, countOfRooms = 0;
    bool wasInRoom = false;  // while the loss of the line is reported

private:
    // An exception from a report ends here and is logged; otherwise it would cut short the state
    // change or the queue that is being worked on.
    void Tell(const Report& report) {
        try {
            if (reports_ != nullptr) report(*reports_);
        } catch (...) {
            LogFailure("report of a room");
        }
    }

    void Post(Report report) {
        World::Post([weak = weak_from_this(), report = std::move(report)] {
            if (const auto self = weak.lock()) self->Tell(report);
        });
    }

    // In its turn among what is held back.
    void Deliver(Report report) {
        // A hold that is never lifted would let the queue grow without end, so at 20,000 waiting
        // reports the line is given up instead.
        if (held_.size() >= HELD_REPORTS) return Lose(Cause::Refused);
        held_.push_back(std::move(report));
        Release();
    }

    void Release() {
        while (!isHolding_ && !held_.empty()) {
            // The report is taken out before it runs, because it may leave the room and so clear
            // the queue. It may also start a hold, hence the test before each one.
            const Report report = std::move(held_.front());
            held_.pop_front();
            Tell(report);
        }
    }

    void ForgetRoom() {
        players.clear();
        held_.clear();
        isHolding_ = false;
        // From here on, calls posted or unpacked during the old stay no longer match and are
        // dropped.
        ++stays_;
    }

    void Hangup() {
        // Must come before the line is reset, since packed calls are sent over it. Calls are only
        // gathered while Joined, so a packet with content implies an open line.
        SendPacket();
        wire_.reset();
        ForgetRoom();
        state = State::Disconnected;
        isWelcome_ = false;
        pingSentAt_.reset();
        ++lines_;
    }

    // Update may post this in several frames before the first one runs; that one raises lines_
    // through Hangup, and the others then do nothing.
    void LoseLater() {
        World::Post([weak = weak_from_this(), line = lines_] {
            if (const auto self = weak.lock(); self && self->lines_ == line) self->Lose(Cause::ClientTimeout);
        });
    }

    // The one way out for a line that breaks, times out or is refused. It ends in Disconnected
    // with two reports, except when a join at another node fails.
    void Lose(Cause cause) {
        const auto keep = shared_from_this();
        // Only the other node has failed, so we return to the master; OnJoinRoomFailed is told
        // once that line is welcomed.
        if (errand_ == Errand::Join && state == State::Joining) return void(Open(Errand::BackFromFailedJoin));
        const bool wasConnected = state != State::Connecting;
        wasInRoom = state == State::Joined;
        // The seat survives a loss in a room and a failed rejoin, so ReconnectAndRejoin can be
        // tried again. Any other loss forfeits it.
        if (!wasInRoom && errand_ != Errand::Rejoin) ownSeat_ = 0;
        Hangup();
        // Hangup has already set Disconnected, so wasInRoom lets IsOnGameServer still answer true
        // during this one report.
        Tell([&](RoomReports& reports) {
            if (wasConnected) return reports.OnConnectionFailed(cause);
            reports.OnConnectAttemptFailed(cause == Cause::Refused ? cause : Cause::Unreachable);
        });
        wasInRoom = false;
        Tell(&RoomReports::OnDisconnected);
    }

    void Send(const RoomRequest& request) {
        // Calls made before a request must reach the server before it, above all before a leave.
        SendPacket();
        wire::ToServer message;
        *message.mutable_room() = request;
        wire_->Send(message.SerializeAsString());
    }

    void SendPacket() {
        if (packet_.calls().empty()) return;
        wire::ToServer message;
        // The packet travels as bytes inside the message, so the receiver can discard a malformed
        // one without giving up the line.
        packet_.SerializeToString(message.mutable_packet());
        wire_->Send(message.SerializeAsString());
        packet_.Clear();
        packetBytes_ = 0;
        nextPacket_ = World::RealTime() + SECONDS_BETWEEN_PACKETS;
    }

    void SendPing() {
        wire::ToServer message;
        message.mutable_ping();
        pingSentAt_ = World::RealTime();
        wire_->Send(message.SerializeAsString());
    }

    void Greet(const std::string& realm) {
        if (node_.empty()) realm_ = realm;  // all nodes know the device by the same secret
        wire::ToServer greeting = access_.Greeting(realm_);
        greeting.mutable_hello()->set_rooms_version(version);
        // The greeting doubles as the first ping: its reply both welcomes us and gives the first
        // measurement.
        pingSentAt_ = lastHeard_ = World::RealTime();
        wire_->Send(greeting.SerializeAsString());
    }

    void Received(const std::string& bytes) {
        const auto keep = shared_from_this();
        lastHeard_ = World::RealTime();
        wire::ToGame message;
        // An oversized or unreadable message costs the whole line, unlike a bad packet inside a
        // readable one.
        if (bytes.size() > server::limits::PACKET_BYTES || !message.ParseFromString(bytes)) return Lose(Cause::Refused);
        if (message.has_farewell())
            return Lose(StatusOf(message.farewell()).error == Error::TimedOut ? Cause::ClientTimeout : Cause::Refused);
        if (message.has_reply()) return TakeReply(message.reply());
        if (message.has_packet()) return TakePacket(message.packet());
        if (isWelcome_) TakeNotice(message.room());
    }

    // Answers a ping, and the first time also completes the greeting. With frames of 1/60 s, a
    // reply taken after 0.060 s gives a ping of 51 ms; the result is at least 1.
    void TakeReply(const wire::Reply& reply) {
        if (!pingSentAt_) return;
        // An answer waits for the next frame; on average half of one.
        ping = std::max(1, int((World::RealTime() - *pingSentAt_ - FRAME_SECONDS / 2) * 1000));
        pingSentAt_.reset();
        nextPing_ = World::RealTime() + SECONDS_BETWEEN_PINGS;
        // Later replies only measure; the count of rooms and the region stay those of the first
        // reply on this line.
        if (std::exchange(isWelcome_, true)) return;

        countOfRooms = int(std::min(reply.count_of_rooms(), 1000u));
        region = ShortLine(reply.region(), 16);
        if (errand_ == Errand::Join || errand_ == Errand::Rejoin) return Enter();
        state = State::ConnectedToMaster;
        Tell(errand_ == Errand::Master ? &RoomReports::OnConnectedToMaster : &RoomReports::OnJoinRoomFailed);
    }

    // Asks for a known room once its node has welcomed us. Only a rejoin names the old seat; the
    // deadline starts anew, as reaching the node has used up the first.
    void Enter() {
        RoomRequest request;
        request.mutable_enter()->set_room(room_);
        if (errand_ == Errand::Rejoin) request.mutable_enter()->set_own_seat(ownSeat_);
        state = State::Joining;
        refusal_ = &RoomReports::OnJoinRoomFailed;
        deadline_ = World::RealTime() + SECONDS_TO_JOIN;
        Send(request);
    }

    // What a notice means depends on the state, and one that does not fit is ignored.
    void TakeNotice(const RoomNotice& notice) {
        if (state == State::Joined) return TakeNoticeInRoom(notice);
        if (state == State::Leaving && notice.has_left()) return BackAtMaster(&RoomReports::OnConnectedToMaster);
        if (state != State::Joining) return;
        if (notice.has_joined()) return Joined(notice.joined());
        if (notice.has_none_open()) return BackAtMaster(&RoomReports::OnRandomJoinFailed);
        if (notice.has_refused()) {
            const Error error = StatusOf(notice.refused()).error;
            // These two errors count as a failed join even for a search: a creation refused with
            // Denied tells OnJoinRoomFailed, one refused with TooMany tells OnCreateRoomFailed.
            const bool wasFound = error == Error::NotFound || error == Error::Denied;
            return BackAtMaster(wasFound ? &RoomReports::OnJoinRoomFailed : refusal_);
        }
        // Followed once only: a node that sends us on again is ignored, and the deadline then
        // leads back to the master.
        if (notice.has_elsewhere() && errand_ != Errand::Join) {
            room_ = notice.elsewhere().room();
            Open(Errand::Join, notice.elsewhere().node());
        }
    }

    // The line stays open and serves for the next search, even if it leads to another node. The
    // state is set before the report, which may therefore search at once.
    void BackAtMaster(void (RoomReports::*report)()) {
        state = State::ConnectedToMaster;
        errand_ = Errand::Master;
        ownSeat_ = 0;
        Tell(report);
    }

    void Joined(const RoomNotice::Joined& joined) {
        state = State::Joined;
        errand_ = Errand::Master;
        room_ = joined.room();
        players = {PlayerOf(joined.you(), true)};
        ownSeat_ = players[0].number;
        if (joined.has_other()) AddOther(joined.other());
        // OnCreatedRoom may already leave the room, and then OnJoinedRoom must not follow.
        const uint32_t stay = stays_;
        if (joined.is_created()) Tell(&RoomReports::OnCreatedRoom);
        if (stay == stays_) Tell(&RoomReports::OnJoinedRoom);
    }

    // The other seat follows from ours: 3 - 1 is 2, and 3 - 2 is 1. The returned copy serves the
    // report after the player has gone from the list.
    RoomPlayer RemoveOther(const wire::Player& other) {
        std::erase_if(players, [](const RoomPlayer& player) { return !player.isLocal; });
        return {3 - ownSeat_, other.score(), false, other.is_gone()};
    }

    // Removing first prevents a double entry when he comes back. Seat 1 goes to the front, so the
    // list stays in the order of the seats.
    RoomPlayer AddOther(const wire::Player& other) {
        const RoomPlayer player = RemoveOther(other);
        players.insert(player.number == 1 ? players.begin() : players.end(), player);
        return player;
    }

    // The list and the scores change at once, while the reports may be held back: Players() can be
    // ahead of what has been told.
    void TakeNoticeInRoom(const RoomNotice& notice) {
        if (notice.has_other_entered())
            Deliver([player = AddOther(notice.other_entered())](RoomReports& to) { to.OnPlayerEntered(player); });
        else if (notice.has_other_left())
            Deliver([player = RemoveOther(notice.other_left())](RoomReports& to) { to.OnPlayerLeft(player); });
        else if (notice.has_score())
            for (RoomPlayer& player : players)
                if (uint32_t(player.number) == notice.score().number()) player.score = notice.score().score();
    }

    // The other player has written it: what makes no sense is his loss, and costs us nothing.
    void TakePacket(const std::string& bytes) {
        wire::Packet packet;
        if (state != State::Joined || !packet.ParseFromString(bytes) || size_t(packet.calls_size()) > CALLS_IN_PACKET)
            return;
        // Each call may end the stay, through its report or a full queue; the rest of the packet
        // then belongs to no room.
        const uint32_t stay = stays_;
        for (const wire::Packet::Call& call : packet.calls())
            if (stay == stays_) TakeCall(call);
    }

    void TakeCall(const wire::Packet::Call& call) {
        if (!call.is_scene())
            return Deliver([call](RoomReports& to) { to.OnCall(call.name(), call.number(), call.text()); });
        // Seat 1 leads: it ignores a scene from the other player, whose own calls are held all the
        // same.
        if (ownSeat_ == 1) return;
        // The hold begins when this report's turn comes, not on arrival. Earlier calls still reach
        // the old scene, and later ones wait until HoldCalls(false).
        Deliver([this, scene = ShortLine(call.name(), 64)](RoomReports& to) {
            isHolding_ = true;
            to.OnFollowScene(scene);
        });
    }

    const Access access_;
    RoomReports* reports_;  // none once the client has ended, perhaps inside a report
    std::unique_ptr<Wire> wire_;
    Errand errand_ = Errand::Master;
    std::string realm_, node_, room_;
    int ownSeat_ = 0;
    bool isWelcome_ = false, isHolding_ = false;
    void (RoomReports::*refusal_)() = &RoomReports::OnJoinRoomFailed;  // of the search that is under way
    uint32_t lines_ = 0, stays_ = 0;  // what was meant for an earlier line, or stay in a room, is dropped

    double deadline_ = 0, lastHeard_ = 0, nextPing_ = 0, nextPacket_ = 0;
    std::optional<double> pingSentAt_;
    wire::Packet packet_;
    size_t packetBytes_ = 0;
    std::deque<Report> held_;
};

RoomClient::RoomClient(Link& link, RoomReports& reports)
    : inside_(std::make_shared<Inside>(link.GetAccess(), reports)) {}

RoomClient::~RoomClient() {
    inside_->End();
}

void RoomClient::Update() {
    inside_->Update();
}

RoomClient::State RoomClient::GetState() const {
    return inside_->state;
}

// The number of the state is the index, so the table has to follow the order of State.
std::string_view RoomClient::StateName() const {
    constexpr std::string_view NAMES[] = {"Disconnected", "Connecting", "ConnectedToMaster",
                                          "Joining",      "Joined",     "Leaving"};
    return NAMES[size_t(GetState())];
}

bool RoomClient::IsOnGameServer() const {
    return GetState() == State::Joined || inside_->wasInRoom;
}

int RoomClient::Ping() const {
    return inside_->ping;
}

int RoomClient::CountOfRooms() const {
    return inside_->countOfRooms;
}

const std::string& RoomClient::Region() const {
    return inside_->region;
}

bool RoomClient::Connect(const std::string& version) {
    if (GetState() != State::Disconnected) return false;
    inside_->version = version;
    return Reconnect();
}

// Uses the version of the last Connect. An open line is replaced without OnDisconnected, since the
// state is not tested here.
bool RoomClient::Reconnect() {
    return inside_->Open(Inside::Errand::Master);
}

bool RoomClient::ReconnectAndRejoin() {
    return inside_->Rejoin();
}

void RoomClient::Disconnect() {
    inside_->Disconnect();
}

bool RoomClient::JoinRandomRoom(const std::string& lobby, const std::string& filter) {
    if (GetState() != State::ConnectedToMaster) return false;
    inside_->filter = filter;
    return inside_->Search(lobby, false, 0, 0);
}

bool RoomClient::CreateRoom(const std::string& lobby, int c0, int c1) {
    return GetState() == State::ConnectedToMaster && inside_->Search(lobby, true, c0, c1);
}

bool RoomClient::LeaveRoom() {
    return inside_->Leave();
}

const std::vector<RoomPlayer>& RoomClient::Players() const {
    return inside_->players;
}

// Points into the list of players, so it must not be kept across a change of that list; null
// outside a room.
const RoomPlayer* RoomClient::LocalPlayer() const {
    const auto own = std::ranges::find_if(Players(), &RoomPlayer::isLocal);
    return own == Players().end() ? nullptr : &*own;
}

void RoomClient::SetOpen(bool isOpen) {
    RoomRequest request;
    request.set_open(isOpen);
    inside_->Change(request);
}

void RoomClient::SetVisible(bool isVisible) {
    RoomRequest request;
    request.set_visible(isVisible);
    inside_->Change(request);
}

void RoomClient::SetTimeToLive(int emptyRoomSeconds, int leaverSeconds) {
    RoomRequest request;
    request.mutable_time_to_live()->set_empty_room(emptyRoomSeconds);
    request.mutable_time_to_live()->set_leaver(leaverSeconds);
    inside_->Change(request);
}

void RoomClient::SetScore(int playerNumber, int score) {
    inside_->SetScore(playerNumber, score);
}

bool RoomClient::IsPacketDue() const {
    return inside_->IsPacketDue();
}

void RoomClient::Call(To to, std::string_view name, int number, std::string_view text) {
    wire::Packet::Call call;
    call.set_name(std::string(name));
    call.set_number(number);
    call.set_text(std::string(text));
    inside_->Call(std::move(call), to == To::All);
}

// Our own calls are held as well, until the caller lifts the hold with HoldCalls(false), for
// instance when its scene is ready.
void RoomClient::LeadToScene(const std::string& scene) {
    if (GetState() != State::Joined) return;
    wire::Packet::Call call;
    call.set_name(scene);
    call.set_is_scene(true);
    inside_->Call(std::move(call), false);
    HoldCalls(true);
}

void RoomClient::HoldCalls(bool hold) {
    inside_->Hold(hold);
}

}  // namespace online
