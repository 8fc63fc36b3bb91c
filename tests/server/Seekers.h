// Players who look for a room as the game does, and write down what they are told.
#pragma once

#include <list>

#include "Devices.h"
#include "online/link/RoomClient.h"

namespace online {

// Acts like the game by itself: master leads to a search, a failed search or rejoin to a new room.
// Reports add a word and a space to heard, so a test can compare a whole history, such as "master
// none created joined ".
struct Seeker : RoomReports {
    explicit Seeker(Link& link) : client(link, *this) {}

    void Search() { client.Connect(version); }
    bool IsPaired() const { return client.Players().size() == 2; }
    bool HasHeard(const std::string& word) const { return heard.find(word) != std::string::npos; }
    std::string Take() { return std::exchange(heard, ""); }

    void OnConnectedToMaster() override {
        heard += "master ";
        // Searches once for each time isSearching is set; on later returns to master he stays
        // there unless a test sets it again.
        if (std::exchange(isSearching, false)) client.JoinRandomRoom("lobby", filter);
    }
    void OnRandomJoinFailed() override { Create("none "); }
    void OnJoinRoomFailed() override { Create("gone "); }
    void OnCreateRoomFailed() override { heard += "refused "; }
    void OnCreatedRoom() override {
        heard += "created ";
        // Gives the room the 5 s within which a lost player may come back.
        client.SetTimeToLive(5, 5);
    }
    void OnJoinedRoom() override { heard += "joined "; }
    void OnPlayerEntered(const RoomPlayer&) override { heard += "entered "; }
    void OnPlayerLeft(const RoomPlayer& player) override { heard += "left:" + std::to_string(player.score) + " "; }
    void OnCall(const std::string& name, int, const std::string& text) override { heard += name + text + " "; }
    void OnFollowScene(const std::string& scene) override { heard += "scene:" + scene + " "; }
    void OnConnectAttemptFailed(Disconnect) override { heard += "unreachable "; }
    void OnConnectionFailed(Disconnect cause) override {
        // A client timeout in a room gives "timeout-in-room ", another cause outside a room gives
        // "dropped ".
        heard += std::string(cause == Disconnect::ClientTimeout ? "timeout" : "dropped") +
                 (client.IsOnGameServer() ? "-in-room " : " ");
    }
    void OnDisconnected() override { heard += "disconnected "; }

    void Create(const char* after) {
        heard += after;
        client.CreateRoom("lobby", level, 640);
    }

    RoomClient client;
    std::string version = "v1", filter, heard;
    int level = 12;
    bool isSearching = true;
};

class Seekers : public Devices {
protected:
    Seekers() {
        // Walks the list anew each frame, so seekers added or removed between frames need no
        // further care.
        alsoEachFrame = [this] {
            for (Seeker& seeker : seekers) seeker.client.Update();
        };
    }

    Seeker& NewSeeker(Device& device) { return seekers.emplace_back(*device.link); }

    // The first creates the room.
    void Pair(Seeker& first, Seeker& second) {
        first.Search();
        // Waits for the room to exist, or the second might search too early and the roles be
        // swapped.
        Until([&] { return first.HasHeard("joined"); });
        second.Search();
        Until([&] { return first.IsPaired() && second.IsPaired(); });
        first.heard = second.heard = "";
    }

    void ExpectToTalk(Seeker& from, Seeker& to) {
        // So that an earlier hello does not count.
        to.Take();
        from.client.Call(RoomClient::To::Other, "hello");
        from.client.SetOpen(false);  // sends the packet now
        Until([&] { return to.HasHeard("hello"); });
    }

    // A list, since tests keep the references NewSeeker gives them while other seekers come and
    // go.
    std::list<Seeker> seekers;
};

}  // namespace online
