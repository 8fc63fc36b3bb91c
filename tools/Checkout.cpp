#include "Checkout.h"

const char* const SOURCES = TOP;
const char* const ASSET_COMPILER = TOOL_ASSETS;
