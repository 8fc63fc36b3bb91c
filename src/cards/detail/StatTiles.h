// A table of stats on the screen: one tile for each, with icon, name, value and bonus. Template "StatTiles".
#pragma once

#include "cards/rules/StatTexts.h"
#include "engine/core/Object.h"

class Group;

class StatTiles : public Component {
public:
    void Show(const StatSheet& sheet);
    Ref<Group> Tile(Stat stat) const;
    void ArrangeItem();  // hides the tiles whose value is a number of 0 or less
};
