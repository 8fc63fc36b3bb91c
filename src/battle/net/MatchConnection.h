// The line to the other player of an online battle, as the battle sees it.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Event.h"

class MatchConnection {
public:
    virtual ~MatchConnection() = default;

    virtual int IdentifyID() const = 0;  // of this peer; its text is the client id
    virtual int OtherIdentifyID() const = 0;
    virtual int GetPing() const = 0;  // milliseconds; 0: not measured
    virtual bool IsRoomCreator() const = 0;

    // The line to the room service as it is now.
    virtual bool IsConnected() const = 0;
    virtual int CurrentPing() const { return GetPing(); }
    virtual std::string StateName() const { return IsConnected() ? "Connected" : "Disconnected"; }
    virtual void StopConnecting() = 0;  // may take some frames
    virtual void DistrustOther() {}     // he tells what cannot be: from the next frame on he is lost

    virtual void OnPhotonSendMessage(std::string_view line) = 0;
    // Beside the battle's lines: a sticker to the other player, and one that has come from him.
    virtual void OnPhotonSendSticker(int stickerID, std::string_view stickerAnimName) {}
    Event<int, const std::string&> StickerArrived;  // its id and its animation
    virtual void SetLocalScore(int score) {}        // 1 or -1: the other player is told it when this one leaves
    // Between the first and the second READY.
    virtual void StartWaitForAllReady() {}
    virtual void StopWaitForAllReady() {}
};
