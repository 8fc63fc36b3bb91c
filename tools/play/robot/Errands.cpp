/*
 * Puts a wait before and after each touch; STUCK_SECONDS goes to the waits for a target or an
 * outcome as their limit.
 */
#include "robot/Errands.h"

#include "WayHome.h"

void Errands::Touch(Driver& game, const std::string& target) {
    game.WaitFor(target, STUCK_SECONDS);
    game.Tap(target);
    game.Wait(0.5f);
}

void Errands::Browse(Driver& game, const std::string& target) {
    game.ScrollTo(target);
    Touch(game, target);
}

void Errands::Expect(Driver& game, const std::string& what, const std::function<bool()>& hasHappened) {
    game.WaitUntil(hasHappened, what, STUCK_SECONDS);
}
