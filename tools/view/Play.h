// What happens while a view runs. Fingers: "--click 960,540@1.5", "--drag 100,900-960,400@2"; points are pixels of the
// picture, from its upper left corner. In a battle, commands of its host: "--tell CLIENT_SET_PILLAR_DESTROYED ENEMY
// 1@4".
#pragma once

#include <string>
#include <vector>

#include "engine/core/Math.h"

class Play {
public:
    // Both say whether the text could be read.
    bool AddClick(const std::string& text);
    bool AddDrag(const std::string& text);
    bool AddCommand(const std::string& text);
    bool HasMoves() const { return !moves_.empty(); }
    // Puts in what is due in this frame.
    void Step(float time, Vec2 pixels);

private:
    struct Move {
        Vec2 from, to;
        float start, seconds;
        enum { Waiting, Down, Over } state = Waiting;
    };
    struct Told {
        std::string command;
        float time;
        bool isOver = false;
    };
    std::vector<Move> moves_;
    std::vector<Told> commands_;
};
