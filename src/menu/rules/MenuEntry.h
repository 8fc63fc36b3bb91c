// What is looked at and noted in the profile when the player comes into the menu.
#pragma once

namespace MenuEntry {

void CountDay();  // on a new day the count of its battles begins anew

bool IsFirstLessonDue();  // the way leads to the first battle, not into the menu
bool IsMenuLesson();
void PrepareFirstLesson();  // its step in the profile, its cards in the battle's slots

// Whether the player is to be asked for a rating now, which is noted. `triggerRate`: every so many battles; 0: as
// usual.
bool TakeRatingTurn(int triggerRate);

}  // namespace MenuEntry
