/*
 * Defines the path constants, whose extern declarations in the header let others link to them.
 */
#include "Checkout.h"

const char* const SOURCES = TOP;
const char* const ASSET_COMPILER = TOOL_ASSETS;
const char* const PROFILE_TOOL = TOOL_PROFILE;
