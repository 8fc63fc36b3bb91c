// What a finger does while a view runs: "--click 960,540@1.5", "--drag 100,900-960,400@2". Points are pixels of the
// picture, from its upper left corner.
#pragma once

#include <string>
#include <vector>

#include "engine/core/Math.h"

class Play {
public:
    // Both say whether the text could be read.
    bool AddClick(const std::string& text);
    bool AddDrag(const std::string& text);
    bool HasMoves() const { return !moves_.empty(); }
    // Puts in what is due in this frame.
    void Step(float time, Vec2 pixels);

private:
    struct Move {
        Vec2 from, to;
        float start, seconds;
        enum { Waiting, Down, Over } state = Waiting;
    };
    std::vector<Move> moves_;
};
