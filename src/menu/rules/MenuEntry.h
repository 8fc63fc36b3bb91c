// What the menu looks up in the profile when the player comes in, and what it notes there.
#pragma once

namespace MenuEntry {

void CountDay();  // on a new day the count of its battles begins anew
void CountBattleOfDay();

bool IsFirstLessonDue();  // the way leads to the first battle, not into the menu
bool IsMenuLesson();
void PrepareLesson();  // the next battle is one. The first has its own cards, and its step in the profile

// Whether the player is to be asked for a rating now, which is noted. `triggerRate`: every so many battles; 0: as
// usual.
bool TakeRatingTurn(int triggerRate);

void NoteRating();  // given: he is not asked again
void NoteArenaReached(int arena);
void NoteArenaInView(int arena);
void NoteTrophyBook(int place);  // chosen for the next battle; -1: none

}  // namespace MenuEntry
