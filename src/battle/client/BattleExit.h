// The ways out of a battle: who gives up, is lost or stays away, what it costs him, and how the menu comes back.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Routine.h"

class GameManagerController;

class BattleExit {
public:
    explicit BattleExit(GameManagerController& battle) : battle_(battle) {}

    void ForceEndGameFromMenu(int otherScore);  // 0: this player gives up; -1: the other side has lost
    // The battle stands still behind a message, and ends when that is read.
    void OnPlayerDisconnect();
    void OnOtherPlayerDisconnect();
    // He was away for too long; the menu says so.
    void ReturnToMenuFromGoToBackgroundState();
    void OnSceneLeft();  // by whatever road, also with the game

    void ResetGame();                      // to the menu, once the connection has closed
    void BackToMainMenu(bool showReason);  // true: the battle is cancelled, and nobody loses trophies

private:
    bool IsAtStake() const;  // who leaves now loses trophies
    void BreakOff(const std::string& message, void (BattleExit::*accept)());
    void AcceptOwnLoss();
    void AcceptOthersLoss();
    Routine LeaveWhenDisconnected(std::string reason);
    void Leave(std::string_view reason);

    GameManagerController& battle_;
};
