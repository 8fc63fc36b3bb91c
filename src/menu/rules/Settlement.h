// What a battle does to the profile. Its rewards become pending: the menu pays them out (Payout.h).
#pragma once

struct BattleSetup;

namespace Settlement {

struct Outcome {
    bool isWin = false;
    int stars = 0;
    bool isUnderdog = false;    // he has fewer trophies than his opponent
    bool isDisconnect = false;  // brings trophies, but no coins and no stars
};

struct Rewards {
    int trophies = 0, coins = 0;
    bool areSlotsFull = false;
    bool mayGiveChest = false;  // today's chests are not used up
};

// Before the tutorial takes its step, which decides on chest and coins. Nothing is written yet.
Rewards Count(const BattleSetup& battle, const Outcome& outcome);
// After it, and after the quests have heard of the battle: everything in one save.
void Close();

// Battles without an end. These move the trophies at once, and save.
void Forfeit(const BattleSetup& battle);           // the player has stayed away
void ForfeitUnseen(const BattleSetup& battle);     // he has closed the game, and reads of it in the next menu
int TakeUnseenLoss();                              // those trophies, once; 0: none
void LoseByDisconnect(const BattleSetup& battle);  // the same, and his next opponents are weaker
void WinByDisconnect(const BattleSetup& battle);   // the opponent was gone before it began

}  // namespace Settlement
