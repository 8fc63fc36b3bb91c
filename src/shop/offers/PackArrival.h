// Shows in the menu that a bought pack has come: its bonuses rise from the slot, the offer goes, the chest opens.
// The player has it all before any of this begins.
#pragma once

struct BoughtPack;

void ShowPackArrival(const BoughtPack& pack);
