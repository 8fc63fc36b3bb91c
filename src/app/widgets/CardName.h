// A unit's name on the narrow plate of its card.
#pragma once

#include "foundation/Enums.h"

class Label;

// A long name gets slimmer letters first, and smaller ones only when that is not enough.
void ShowCardName(Label& plate, SOLDIER_CLASS soldierClass);
