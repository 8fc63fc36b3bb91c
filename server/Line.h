// One open connection, as the core knows it.
#pragma once

#include <list>
#include <map>

#include "server/Call.h"
#include "server/Core.h"

namespace server {

struct Room;

struct Line : std::enable_shared_from_this<Line> {
    enum class Purpose { Unknown, Services, Rooms };  // Unknown: until its greeting is answered

    void Send(const wire::ToGame& message);
    void Send(std::string message);
    void Drop(const Status& why);  // tells him, and has the shell close it

    Peer* peer = nullptr;  // none once it is dropped or closed
    size_t number = 0;
    Purpose purpose = Purpose::Unknown;
    bool hasGreeted = false;
    Caller caller;
    double lastHeard = 0;
    limits::Budget budget;

    std::list<std::shared_ptr<Call>> calls;     // the first is under way
    std::map<uint32_t, std::string> listeners;  // their paths

    std::string pool;  // among whom he looks for a room
    Room* room = nullptr;
    int seat = 0;
    uint32_t searches = 0;  // an outcome counts only for the search that is still his
    bool isSearching = false;
};

}  // namespace server
