// A table of stats on the screen: one tile for each, with icon, name, value and bonus. Template "StatTiles".
#pragma once

#include "cards/rules/StatTexts.h"
#include "engine/core/Object.h"

class Group;
class Label;

class StatTiles : public Component {
public:
    void Describe(Fields& f) override;
    void Show(const StatSheet& sheet);
    Ref<Group> Tile(Stat stat) const;
    void ArrangeItem();                       // hides the tiles whose value is a number of 0 or less
    void UpdateFontSize(Label& label) const;  // scales it by the number of letters that are seen

private:
    std::vector<int> TextCharNumberLevels{12, 16, 20};            // up to so many letters...
    std::vector<float> TextFontScaleLevels{1, 0.9f, 0.8f, 0.7f};  // ...this scale; beyond them the last
};
