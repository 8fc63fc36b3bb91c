// What a kingdom remembers of its saves, in a small file beside its records and in its copy in the cloud. It decides
// whose copy may be overwritten unasked: only a former state of this very kingdom.
//
// Each run of the game that sends its kingdom into the cloud leaves a mark: a number drawn for the run, whose upper
// half stands for the device, and how long had been played at its last save. If the last mark of a copy is among the
// profile's, and no further, the profile has grown out of it; else somebody has gone on elsewhere, or it is another
// kingdom. Of many marks, each device's last one stays longest.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "save/userdata.pb.h"

// What the clocks showed when the profile's times were last looked at: the device's can be set, the machine's only
// counts.
struct ClockReading {
    int64_t unixTime = 0, zone = 0;  // the game's time, and seconds east of Greenwich
    int64_t sinceBoot = 0;           // seconds
    std::string boot;                // the machine's start that they count from; empty: not known
    int64_t onDevice = 0;            // the device's Unix time, which may be wrong
    bool isOfServer = false;         // the game's time; else it is the device's

    static ClockReading Now();
    bool IsNone() const { return unixTime == 0; }
    bool IsPossible() const;
    bool IsOfSameBoot(const ClockReading& earlier) const;
    // How far the wall's clock has moved, less what has passed. After a restart of the machine that is told by the
    // clock that was read both times, the server's or else the device's: if that one was set meanwhile, only a clock
    // that went back shows.
    int64_t JumpSince(const ClockReading& earlier) const;
};

class SaveHistory {
public:
    static constexpr const char* FILE = "playerhistory";
    static constexpr size_t MARKS_KEPT = 64;

    static SaveHistory& OfProfile();

    int64_t lastSave = 0;  // Unix time, which goes with the clock's jumps; 0: never, or by an earlier version
    ClockReading clocks;
    int64_t lastGain = 0;      // how long had been played when it was saved
    int64_t playedBefore = 0;  // before this start or awakening, or at a gain since. Not stored
    std::string account;       // the last that it was settled in, also after a sign-out

    void MarkForCloud(const std::string& userId);  // before the first upload of a run
    void NoteGain() { hasGain_ = true; }           // the next save has something that nobody gets a second time
    void NoteSave(const userdata::SavedPlayerData& player);

    bool HasMarks() const { return !marks_.empty(); }  // an earlier version left none
    bool HasGrownOutOf(const SaveHistory& copy) const;
    // How much of a kingdom with this history, which has come so far, the other one has never seen. None: all of it.
    std::optional<int64_t> TicksUnknownTo(const SaveHistory& other, int64_t playedTicks) const;

    std::string ToText() const;  // for the cloud: the machine's own count stays on this device
    std::string ToFile() const;
    static SaveHistory FromText(std::string_view text);  // what cannot be read is no history

private:
    struct Mark {
        uint64_t run;
        int64_t playedTicks;
    };
    std::vector<Mark> marks_;
    uint64_t run_ = 0;  // 0: nothing of this run has gone to the cloud
    bool hasGain_ = false;
};
