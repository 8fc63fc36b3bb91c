// Two peers in one process: what one sends waits until the other takes it, once a frame, as the room service would.
#pragma once

#include <deque>
#include <string>
#include <utility>

#include "battle/net/MatchConnection.h"
#include "battle/net/NetworkServerController.h"

class InProcessConnection final : public MatchConnection {
public:
    struct Peer {
        int identifyID;
        int ping;
    };
    // The first one has made the room.
    static std::pair<std::unique_ptr<InProcessConnection>, std::unique_ptr<InProcessConnection>> Pair(Peer first,
                                                                                                      Peer second) {
        std::pair ends(std::make_unique<InProcessConnection>(first, true),
                       std::make_unique<InProcessConnection>(second, false));
        ends.first->other_ = ends.second.get();
        ends.second->other_ = ends.first.get();
        return ends;
    }
    InProcessConnection(Peer own, bool isRoomCreator) : own_(own), isRoomCreator_(isRoomCreator) {}

    int IdentifyID() const override { return own_.identifyID; }
    int OtherIdentifyID() const override { return other_->own_.identifyID; }
    int GetPing() const override { return own_.ping; }
    bool IsRoomCreator() const override { return isRoomCreator_; }
    bool IsConnected() const override { return isConnected_; }
    void StopConnecting() override { isConnected_ = false; }
    void OnPhotonSendMessage(std::string_view line) override {
        if (isConnected_) other_->lines_.push_back({other_->frame_ + framesUnderWay, std::string(line)});
    }
    void OnPhotonSendSticker(int stickerID, std::string_view stickerAnimName) override {
        other_->StickerArrived(stickerID, std::string(stickerAnimName));
    }
    void SendIdentity() { OnPhotonSendMessage(PeerIdentity{own_.identifyID, own_.ping}.Write()); }

    void Deliver(NetworkServerController& network) {
        for (++frame_; !lines_.empty() && lines_.front().frame < frame_;) {
            const std::string line = std::move(lines_.front().text);
            lines_.pop_front();
            network.OnReceiveMessageFromServer(line, NetworkServerController::Sender::Other);
        }
    }
    int framesUnderWay = 0;  // of what this one sends

private:
    Peer own_;
    bool isRoomCreator_;
    bool isConnected_ = true;
    InProcessConnection* other_ = nullptr;
    struct Line {
        int frame;
        std::string text;
    };
    std::deque<Line> lines_;  // that the other one has sent
    int frame_ = 0;
};
