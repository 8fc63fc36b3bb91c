// Holds commands between their making and their delivery, and the record of the battle. One for each battle.
#pragma once

#include <future>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "battle/net/BattleRecord.h"
#include "battle/net/Command.h"
#include "foundation/Enums.h"
#include "save/userdata.pb.h"

class BattleFolders;

// One side, as the result of a battle shows it.
struct BattleSide {
    std::string clientID, name, announce;
    int scores = 0, trophy = 0;
    std::vector<SOLDIER_RACE> races;
    std::vector<SOLDIER_CLASS> classes;
    std::vector<SOLDIER_SKIN_TYPE> skins;  // may be shorter: the rest is normal
};

class PipeCommandController {
public:
    PipeCommandController();
    ~PipeCommandController();  // waits for the save

    // ---- outgoing; commands join the waiting batch, whatever its frame ----

    void AddCommand(int32_t frameIndex, COMMAND_ID commandID, std::initializer_list<Parameter> parameters) {
        AddCommand(frameIndex, commandID, std::span(parameters.begin(), parameters.size()));
    }
    void AddCommand(int32_t frameIndex, COMMAND_ID commandID, std::span<const Parameter> parameters);
    // The waiting batch, or none. It is given back once it has been delivered.
    std::unique_ptr<PipeCommand> TakeBatch();
    const PipeCommand* GetCommand(int32_t frameIndex) const;  // the waiting batch, if it is of that frame
    void GiveBack(std::unique_ptr<PipeCommand> batch);

    // ---- the record ----

    void AddCommandToBattleData(int32_t frameIndex, const Command& command) { record_.Add(frameIndex, command); }
    // For who writes its inputs here itself.
    void AddCommandToBattleData(int32_t frameIndex, COMMAND_ID commandID, std::initializer_list<Parameter> parameters);
    void MarkTakeover(int32_t frameIndex) { record_.MarkTakeover(frameIndex); }
    const BattleRecord& Record() const { return record_; }

    userdata::SavedBattleData BattleData;
    userdata::SavedBattleResultData BattleResultData;
    // isHost: when the battle began.
    void SetClientIDsToData(const std::string& homeClientID, const std::string& clientID, bool isHost,
                            int homeTrophyScore, int clientTrophyScore);
    // Also gives the record its end, if the battle has told none.
    void SetBattleResultData(const BattleSide& home, const BattleSide& client);

    // Writes a new battle folder in the background and keeps the newest seven. The record is empty afterwards.
    void SaveBattleData(const BattleFolders& folders, const userdata::StatisticsInformation* statisticData);
    void WaitForSave();
    // False: there is no such battle.
    bool LoadPipeList(const BattleFolders& folders, int battle);

private:
    std::unique_ptr<PipeCommand> waiting_;
    std::vector<std::unique_ptr<PipeCommand>> free_;
    BattleRecord record_;
    std::future<void> save_;
};
