// The game as it is heard, measured and held against what it should be.
#pragma once

#include <string>
#include <vector>

#include "../assets/Loudness.h"

namespace Mix {

struct Value {
    std::string what;
    double heard, lowest, highest;
    bool IsRight(double slack = 0) const { return heard >= lowest - slack && heard <= highest + slack; }
    std::string Band() const;  // "-19.0 to -17.0"
};
struct Report {
    std::vector<Value> values;
    std::vector<std::string> remarks;
    Stereo heard;
};

Report Battle(uint64_t seed);  // both sides play by themselves, to the end
Report Menu();
Report Chest();  // is opened
Report Clips();  // each as loud as the game plays it

}  // namespace Mix
