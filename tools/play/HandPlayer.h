// Plays for a peer without a screen as a person does: from a hand of four cards, to places where they may stand. He
// rises as soon as he can, and plays the titans that this brings.
#pragma once

#include <deque>

#include "battle/sim/HeadlessPeer.h"

class HandPlayer {
public:
    HandPlayer(HeadlessPeer& peer, uint64_t seed);
    void Step();  // rises, or plays one card if he can pay for it

    // Somebody of any progress, in any arena.
    static KingdomJoin Anybody(Random& random);

private:
    bool Play(const CharacterSoldierKind& card);

    HeadlessPeer& peer_;
    Random random_;
    std::deque<CharacterSoldierKind> cards_;  // the hand, then those that wait
};
