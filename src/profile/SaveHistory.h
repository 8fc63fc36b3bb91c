// What a kingdom remembers of its saves, in a small file beside its records and in its copy in the cloud. It decides
// whose copy may be overwritten unasked: only a former state of this very kingdom.
//
// Each run of the game that sends its kingdom into the cloud leaves a mark: a number drawn for the run, and how long
// had been played at its last save. If the last mark of a copy is among the profile's, and no further, the profile has
// grown out of it; else somebody has gone on elsewhere, or it is another kingdom.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "save/userdata.pb.h"

class SaveHistory {
public:
    static constexpr const char* FILE = "playerhistory";
    static constexpr size_t MARKS_KEPT = 64;

    static SaveHistory& OfProfile();

    int64_t lastSave = 0;      // Unix time; 0: never, or by an earlier version
    int64_t zone = 0;          // seconds east of Greenwich then
    int64_t playedBefore = 0;  // the last save before this start or awakening. Not stored
    std::string account;       // the last that it was settled in, also after a sign-out

    void MarkForCloud(const std::string& userId);  // before the first upload of a run
    void NoteSave(const userdata::SavedPlayerData& player);

    bool HasMarks() const { return !marks_.empty(); }  // an earlier version left none
    bool HasGrownOutOf(const SaveHistory& copy) const;

    std::string ToText() const;
    static SaveHistory FromText(std::string_view text);  // what cannot be read is no history

private:
    struct Mark {
        uint64_t run;
        int64_t playedTicks;
    };
    std::vector<Mark> marks_;
    uint64_t run_ = 0;  // 0: nothing of this run has gone to the cloud
};
