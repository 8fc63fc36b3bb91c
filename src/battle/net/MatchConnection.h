// The line to the other player of an online battle, as the battle sees it.
#pragma once

#include <string_view>

class MatchConnection {
public:
    virtual ~MatchConnection() = default;

    virtual int IdentifyID() const = 0;  // of this peer; its text is the client id
    virtual int OtherIdentifyID() const = 0;
    virtual int Ping() const = 0;  // milliseconds; 0: not measured
    virtual bool IsRoomCreator() const = 0;

    virtual void SendToOther(std::string_view line) = 0;
    // Between the first and the second READY.
    virtual void StartWaitForAllReady() {}
    virtual void StopWaitForAllReady() {}
};
