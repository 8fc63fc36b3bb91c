// A new player who does what the lessons show, and nothing else. He knows only what is on the screen.
#pragma once

#include "Driver.h"

namespace Pupil {
// With a profile that has come so far, in the scene where that step is taken.
void StartAt(Driver& game, int mainStep, const std::function<void()>& prepare = {});
// What he is asked for now: "drag", "dialog" for one that waits to be closed, or the name of what to tap. Empty:
// nothing.
std::string Task(const Driver& game);
std::string WaitForTask(Driver& game);
void Do(Driver& game, const std::string& task, float restSeconds = 0.3f);
void FollowUntil(Driver& game, int mainStep);
}  // namespace Pupil
