// Each header of tables brings its own into the check. These are the ones that the check itself does not need.
#include "ai/AITables.h"
#include "battle/sim/BattlefieldLayout.h"
