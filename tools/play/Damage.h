// Profiles whose fields hold what they should not: each number, text and list at its edges, many at a time and halved
// when the game fails. Each game runs in a process of its own, opens every page and begins a battle.
#pragma once

#include "Driver.h"

// Of all damages every `step`th. Prints each that the game cannot bear, and says how many those are.
int PlayWithDamagedProfiles(const DriverOptions& options, int step);
