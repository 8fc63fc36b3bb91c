// The sides of a headless battle that an AI plays.
#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "HeadlessOpponent.h"

class AISides {
public:
    // Who is called "ai:12" is one of this level, "ai:12:P1" an older one; the others play for themselves.
    AISides(std::string_view left, std::string_view right, int land, Random& chance);

    bool IsLeft() const { return levels_[0] > 0; }
    bool IsRight() const { return levels_[1] > 0; }
    Deck DeckOf(Side side) const { return decks_[size_t(side)]; }
    std::array<int, 2> CastleLevels() const;

    void Join(HeadlessBattle& battle, uint64_t seed, bool tellThoughts);
    void Step();

private:
    std::array<std::string, 2> policies_;
    std::array<int, 2> levels_;
    std::array<Deck, 2> decks_;
    MINI_MAP land_{};
    std::array<std::unique_ptr<HeadlessOpponent>, 2> opponents_;
    size_t first_ = 0;  // who acts first in a frame has the better of two equals
};
