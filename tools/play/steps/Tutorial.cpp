// The tutorial, taken by someone who does as he is shown.
#include "Pupil.h"
#include "Script.h"
#include "tutorial/menu/SideLessons.h"

PLAY_STEP(lesson,
          "N: starts at that main step of the tutorial: battles are 0, 2 and 4, the menu's lessons 1, 3 and 5") {
    Pupil::StartAt(game, words.Int(0));
}
// Waits for a task first, so the tutorial is already under way when the lesson begins. A wrong
// name is therefore refused only after that wait.
PLAY_STEP(side_lesson, "upgrade | single_phase: begins that lesson in the menu; main steps up to 3 allow both") {
    Pupil::WaitForTask(game);
    if (words[0] == "upgrade") return TutorialMenu2Controller::Instance->DisplayTutorial();
    if (words[0] != "single_phase") throw Driver::Failure("there is no lesson called " + words[0]);
    TutorialMenu3ControllerNew::Instance->DisplayTutorial();
}
PLAY_STEP(asked, ": waits until the tutorial asks for something, and a moment longer") {
    Pupil::WaitForTask(game);
    game.Wait(1.1f);
}
// WaitForTask hands over the task and Do carries it out. One call does one task, so a longer
// lesson needs the step several times.
PLAY_STEP(obey, ": does the next thing that the tutorial asks for") {
    Pupil::Do(game, Pupil::WaitForTask(game));
}
PLAY_STEP(follow, "N: obeys until that main step is reached; 100 is the tutorial's end") {
    Pupil::FollowUntil(game, words.Int(0));
}
