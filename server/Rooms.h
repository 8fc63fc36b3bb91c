// Rooms for two. A room lives on one node, which passes its packets on unread; its row in the store lets players on
// any node find it.
#pragma once

#include <array>
#include <unordered_map>

#include "server/Line.h"
#include "server/Workers.h"

namespace server {

struct Room {
    struct Seat {
        Line* line = nullptr;
        std::string device;  // of who sits here, or may come back; empty: free
        int score = 0;
        double leftAt = 0, playedAt = 0;
        bool isGone = false;  // has left by himself
    };
    std::string id;
    Workers::Turn turn;         // its creator's: all that happens to its row happens in order
    std::array<Seat, 2> seats;  // the first is the creator's
    bool isOpen = true, isVisible = true;
    bool isListed = true, isTelling = false;  // what its row was last told, and whether it still is
    bool isAnnounced = false;                 // its creator knows that it exists
    std::optional<double> metAt;              // two have been in it, since then
    bool hasLasted = false;                   // and they have stayed together
    double emptySeconds = 0, leaverSeconds = 0;
};

class Rooms {
public:
    // Without an address no other node can send players here, and the rooms stay among themselves.
    // `crowd` players share a network address.
    Rooms(Workers& workers, std::string address, std::function<int64_t()> now, int64_t crowd);

    std::string PoolOf(std::string_view version) const;
    void Handle(Line& line, const wire::RoomRequest& request);
    void PassOn(const Line& from, std::string message);
    void Leave(Line& line, bool blames = false);  // blames: the other player does not play
    void Tick(double seconds);
    void CloseAll();

    void Retire() { isRetired_ = true; }  // lists no more rooms, and makes none
    bool IsRetired() const { return isRetired_; }
    bool HasBattles() const;
    size_t Count() const { return rooms_.size(); }

private:
    void Seat(Line& line, Room& room, int seat);
    void Unseat(Line& line);
    void KeepOnly(const std::string& device, const std::string& room);
    bool MaySearch(const Caller& caller);
    void Search(Line& line, const wire::RoomRequest::Search& search);
    void ReleaseSeat(const Line& line, const std::string& room);
    void GoOn(Line& line, const std::optional<Store::Room>& found);
    void Searched(Line& line, bool mayCreate, const Status& outcome, const std::optional<Store::Room>& found);
    void Enter(Line& line, const std::string& id, uint32_t ownSeat);
    void Announce(Room& room);
    void Change(Line& line, const wire::RoomRequest& request);
    void SetScore(Line& line, const wire::Player& player);
    bool Settle(Room& room);  // frees seats and tells its row; says whether the room is over
    void LetOff(const Room& room, const Room::Seat& left);
    void ReturnPledges(Room& room);
    void TellRow(Room& room);
    void DeleteRow(const Workers::Turn& turn, const std::string& id, const std::string& waitedInVain = "");

    Workers& workers_;
    const std::string node_, address_;
    const std::function<int64_t()> now_;
    const int64_t crowd_;
    std::unordered_map<std::string, Room> rooms_;
    std::unordered_map<std::string, std::string> lastRooms_;    // by device: no seat is kept for it in any other
    std::unordered_map<std::string, limits::Budget> searches_;  // by device
    std::vector<std::string> undeleted_;                        // rows that the store could not delete
    double seconds_ = 0, nextRenewal_ = 0;
    bool isRetired_ = false;
};

// Empty, "C0 <= n AND C0 >= m", or the same on C1.
std::optional<Store::Filter> ParseFilter(std::string_view text);

}  // namespace server
