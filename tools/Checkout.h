// Places in the checkout that this program was built from: for tools and tests, never for the game.
#pragma once

extern const char* const SOURCES;         // its top folder
extern const char* const ASSET_COMPILER;  // the program
extern const char* const PROFILE_TOOL;
