// One open connection, as the core knows it.
#pragma once

#include <list>
#include <map>
#include <set>

#include "server/Call.h"
#include "server/Core.h"
#include "server/Origins.h"
#include "server/Workers.h"

namespace server {

struct Room;

struct Line : std::enable_shared_from_this<Line> {
    enum class Purpose { Unknown, Services, Rooms };  // Unknown: until its greeting is answered

    void Send(const wire::ToGame& message);
    void Send(std::string message);
    void Drop(const Status& why);  // tells him, and has the shell close it
    Account& GetAccount() const { return *turn.account; }
    bool IsHeard() const { return peer != nullptr && peer->IsHeard(); }

    Peer* peer = nullptr;  // none once it is dropped or closed
    std::shared_ptr<Origin> origin;
    Workers::Turn turn;  // with the account that pays for this line
    Purpose purpose = Purpose::Unknown;
    bool hasGreeted = false;
    bool isKeptWaiting = false;  // what he has sent is not read yet
    Caller caller;
    double lastHeard = 0;

    std::list<std::shared_ptr<Call>> calls;     // the first is under way
    std::function<void()> readOn;               // once fewer of them wait
    std::map<uint32_t, std::string> listeners;  // their paths
    std::set<uint32_t> late;                    // that are told once the account allows it

    std::string pool;  // among whom he looks for a room
    Room* room = nullptr;
    int seat = 0;
    bool isSearching = false;
    bool isInStore = false;                         // a search, perhaps one that he has called off
    std::optional<wire::RoomRequest::Search> next;  // waits until that is back
    std::string sentTo;                             // a room on another node
};

}  // namespace server
