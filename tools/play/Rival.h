// The other player of an online battle: no screen, but a device of his own on the same server, and a real room.
#pragma once

#include "Driver.h"
#include "battle/net/MatchConnection.h"
#include "battle/net/NumberedLines.h"
#include "battle/sim/HeadlessPeer.h"
#include "engine/core/Files.h"
#include "engine/core/LostTime.h"
#include "engine/core/Object.h"
#include "online/link/DirectRoute.h"
#include "online/link/RoomClient.h"

class Rival : public Outsider, public MatchConnection, private online::RoomReports {
public:
    // He lives until the game ends.
    static Ref<Rival> Come(std::shared_ptr<online::LocalServer> server, bool hosts);
    Rival(std::shared_ptr<online::LocalServer> server, bool hosts);
    ~Rival() override;

    // How far he goes before his game hangs; his line lives on.
    enum class Stage { Searching, Met, Known, Loaded, Playing };
    Stage goesUpTo = Stage::Playing;
    bool deploys = false;
    int playerLevel = 1;
    int forgets = 0;  // after a rejoin he denies to have heard so many parcels

    void Search();
    void Leave(int score);
    bool IsInRoom() const { return room->LocalPlayer() != nullptr; }
    Stage Reached() const { return reached_; }

    std::shared_ptr<online::DirectRoute> route;
    std::unique_ptr<online::RoomClient> room;
    std::unique_ptr<HeadlessPeer> peer;  // from Loaded on
    std::optional<int> scoreOfLeaver;
    std::string sticker;  // the last one that he was shown
    bool sleeps = false;  // his game stands still; his line lives on

    int IdentifyID() const override { return 7; }
    int OtherIdentifyID() const override { return other_ ? other_->identifyID : 0; }
    int GetPing() const override { return hosts_ ? 1 : 9000; }
    bool IsRoomCreator() const override { return isCreator_; }
    bool IsConnected() const override { return room->IsConnected(); }
    void StopConnecting() override { room->Disconnect(); }
    void OnPhotonSendMessage(std::string_view line) override;
    void OnPhotonSendSticker(int stickerID, std::string_view stickerAnimName) override;
    void Update(float dt) override;

private:
    bool Reach(Stage stage);
    void LoadBattle();
    void Hear(const std::string& text);
    void Play(float dt);
    void SendParcel(int number, const std::string& parcel);
    void OnConnectedToMaster() override;
    void OnRandomJoinFailed() override;
    void OnCreatedRoom() override;
    void OnJoinedRoom() override;
    void OnPlayerEntered(const online::RoomPlayer&) override;
    void OnPlayerLeft(const online::RoomPlayer& player) override { scoreOfLeaver = player.score; }
    void OnCall(const std::string& name, int number, const std::string& text) override;
    void OnFollowScene(const std::string&) override { LoadBattle(); }
    void OnDisconnected() override { room->ReconnectAndRejoin(); }

    const bool hosts_;
    const std::filesystem::path gamesFolder_ = Files::DataFolder();
    Files::ScratchFolder folder_;
    std::unique_ptr<online::Link> link_;
    NumberedLines lines_;
    std::optional<PeerIdentity> other_;
    std::vector<std::string> unheard_;     // until his next frame
    double lostTime_ = LostTime::seconds;  // of his own game
    Stage reached_ = Stage::Searching;
    bool isCreator_ = false;
    size_t nextCard_ = 0;
};

// The player at the screen: drags whatever he can pay to any place, also a forbidden one, and levels up when he can.
// Until the battle ends, or the time is over.
void FightByHand(Driver& game, float seconds);
