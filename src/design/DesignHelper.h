// All that reads the unit tables. Other families add their functions to the same namespace in headers of their own.
#pragma once

#include "design/CardUpgrades.h"
#include "design/Cards.h"
#include "design/DesignTexts.h"
#include "design/SoldierData.h"
#include "design/Structures.h"
#include "design/Talents.h"
#include "design/UnitNames.h"
#include "design/UnitTexts.h"
