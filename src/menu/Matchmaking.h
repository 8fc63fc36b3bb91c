// The menu's search for an opponent, from the battle button to the loading screen. PLAYER_SCENE_DATA has the battle's
// arena and rewards by then.
#pragma once

#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"

class Matchmaking : public Component {
public:
    static inline Ref<Matchmaking> Instance;  // none outside the menu

    Event<> MatchFound;
    Event<> Ended;  // without one

    void Created() override { Instance = this; }
    void Update(float dt) override;

    void Begin() { search_ = Search::Asked; }  // its dialog opens in a moment, and starts it
    void StartFindingMatchProcessing();        // an AI by chance, or a player; while a search is under way nothing
    void ConnectToServerToPlayOffline(int minFindMatchTime, int maxFindMatchTime);
    void ConnectToServer();  // after its time-out an AI stands in
    void PlayOfflineMode(bool isFakeOnline);
    void OnMatchFound(bool isOnline);

    bool IsSearchingBattle() const { return search_ != Search::None; }
    bool EndSearch();  // with its dialog. False: there is none, or an opponent has been found
    void CancelFindingMatch();
    void CancelFindingOnlineMatch();

private:
    // Found: the battle loads, at once or as soon as the other player is ready.
    enum class Search { None, Asked, ForAI, Online, Found };

    bool IsConnecting() const { return search_ > Search::Asked; }
    Routine WaitForAI(int seconds);
    Routine ProcessSearchOnline(int seconds);
    void FallBackToAI();
    void UpdatePlayerSceneData();
    bool IsHost() const;  // has made the room, and leads into the battle
    void WaitForIdentity();
    void OnReceiveIdentity();
    void StopWaitingForIdentity();
    Routine LoadBattle(bool isInRoom);

    Search search_ = Search::None;
    RoutineHandle searchWait_;
    int DELAY_CONNECT_TO_SERVER_DURATION_ = 30;  // seconds
    float timeOutGoBack = -1;                    // seconds left to wait for the other player, once he is found
};
