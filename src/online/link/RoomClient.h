// Rooms for two on our server, over a line of their own. Main thread only; reports come at the beginning of a frame,
// in the order in which things happened, never inside a call.
#pragma once

#include <memory>
#include <string>
#include <vector>

namespace online {

class Link;

struct RoomPlayer {
    int number = 0;  // 1 has created the room
    int score = 0;
    bool isLocal = false;
    bool isGone = false;  // has left the room by himself: he will not come back
};

enum class Disconnect { Unreachable, Refused, ClientTimeout };  // ClientTimeout: the line went silent, or broke

class RoomReports {
public:
    virtual ~RoomReports() = default;
    virtual void OnConnectedToMaster() {}  // also after leaving a room
    virtual void OnRandomJoinFailed() {}
    virtual void OnJoinRoomFailed() {}  // the room was found, and is gone; or the rejoin came too late
    virtual void OnCreateRoomFailed() {}
    virtual void OnCreatedRoom() {}  // before OnJoinedRoom
    virtual void OnJoinedRoom() {}
    virtual void OnPlayerEntered(const RoomPlayer& player) {}  // also one who is back
    // As soon as his line is gone, with his last score. Who comes back to an empty room hears it after OnJoinedRoom.
    virtual void OnPlayerLeft(const RoomPlayer& player) {}
    virtual void OnCall(const std::string& name, int number, const std::string& text) {}
    // The creator has loaded it. Calls are held back from here on, until HoldCalls(false).
    virtual void OnFollowScene(const std::string& scene) {}
    virtual void OnConnectAttemptFailed(Disconnect cause) {}
    virtual void OnConnectionFailed(Disconnect cause) {}  // IsOnGameServer still tells where it was
    virtual void OnDisconnected() {}                      // after either of the two, and after Disconnect
};

class RoomClient {
public:
    RoomClient(Link& link, RoomReports& reports);  // takes route and identity from the link, and may outlive it
    ~RoomClient();                                 // what was said before still goes out
    void Update();                                 // once a frame

    enum class State { Disconnected, Connecting, ConnectedToMaster, Joining, Joined, Leaving };
    State GetState() const;
    std::string_view StateName() const;
    bool IsConnecting() const { return GetState() == State::Connecting; }
    bool IsConnected() const { return GetState() > State::Connecting; }
    bool IsOnGameServer() const;
    int Ping() const;                   // milliseconds there and back; measured from the moment of connecting
    int CountOfRooms() const;           // on all nodes, when the master was last reached; counts to 1000
    const std::string& Region() const;  // the server's own word; it has only one

    // Those that answer say whether they could begin.
    bool Connect(const std::string& version);  // only equal versions meet
    bool Reconnect();                          // drops the line there is, and begins again
    bool ReconnectAndRejoin();  // within the time that the room keeps a leaver's seat; also after a failed try
    void Disconnect();

    // The filter is empty, "C0 <= n AND C0 >= m", or the same on C1.
    bool JoinRandomRoom(const std::string& lobby, const std::string& filter);
    // When a room that fits the last filter has opened meanwhile, that one is joined instead, without OnCreatedRoom:
    // two who search in the same instant find each other.
    bool CreateRoom(const std::string& lobby, int c0, int c1);
    bool LeaveRoom();  // as an inactive member; also gives up a join that is under way

    // In a room; elsewhere they do nothing.
    const std::vector<RoomPlayer>& Players() const;  // those who are there
    const RoomPlayer* LocalPlayer() const;
    void SetOpen(bool isOpen);
    void SetVisible(bool isVisible);
    void SetTimeToLive(int emptyRoomSeconds, int leaverSeconds);
    void SetScore(int playerNumber, int score);  // one's own; another's only back to 0
    // Reliable and in order, in 20 packets a second at most: the next Update sends one if it is due.
    bool IsPacketDue() const;
    enum class To { Other, All };
    void Call(To to, std::string_view name, int number = 0, std::string_view text = {});
    // The creator says which scene he loads. Calls are held back from here on, until HoldCalls(false).
    void LeadToScene(const std::string& scene);
    // While held, calls and the reports of entering and leaving wait, in their order.
    void HoldCalls(bool hold);

private:
    class Inside;
    std::shared_ptr<Inside> inside_;
};

}  // namespace online
