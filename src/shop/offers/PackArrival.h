// Shows in the menu that a bought pack has come: its bonuses rise from the slot, then the offer goes. The player has it
// all before any of this begins.
#pragma once

struct BoughtPack;

constexpr float SOLD_PACK_STAYS = 0.65f;  // seconds, until its chest opens

void ShowPackArrival(const BoughtPack& pack);
