// The two kinds of chests of which a day has only so many.
#pragma once

#include <optional>
#include <string>

#include "design/Chests.h"

// Fills with the stars of battles. BreakWallChestCountdownManager begins its new day.
namespace StarChest {

int Stars();
int StarsNeeded();
bool IsFull();
bool IsUsedUp();  // for today
int SecondsToNewDay();
int Type();  // its look; chosen by the arena when there is none yet

int AddStars(int stars);  // how many of them fitted

// Empties it and rolls its contents. Whoever grants these saves, at once. Nothing unless it is full.
std::optional<ChestDesignInfo> Open(Random& chance);

}  // namespace StarChest

namespace WinningChestDay {

int ChestsLeft();
int SecondsToNewDay();  // makes it end with the star chest's day
// Of a day that began at that stamp; below 1: at the one that the profile keeps for this count.
int GetRemainTime(int timestart);
std::string GetRemainTimeStringNewFormat(int offsetTime);  // like a clock, ready to be shown

}  // namespace WinningChestDay
