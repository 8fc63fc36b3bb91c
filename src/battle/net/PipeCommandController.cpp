/*
 * Gathers outgoing commands in one waiting batch, which a caller takes, delivers and gives back
 * for reuse. Beside that it keeps a record of the battle, fills in the result and writes both to a
 * folder on another thread. SetBattleResultData has to come before SaveBattleData, since saving
 * moves the record away and starts an empty one. Loading fills BattleData alone and leaves the
 * record as it is.
 */
#include "battle/net/PipeCommandController.h"

#include "battle/net/CommandText.h"
#include "design/TablesMark.h"
#include "foundation/TimeService.h"
#include "save/BattleFolders.h"

PipeCommandController::PipeCommandController() = default;
// The future of std::async blocks in its destructor until the task has ended.
PipeCommandController::~PipeCommandController() = default;

// The frame is stamped when a batch is opened and not changed by later commands. Commands for
// frames 10 and 12 with no TakeBatch between them share a batch of frame 10, and GetCommand(12)
// finds nothing.
void PipeCommandController::AddCommand(int32_t frameIndex, COMMAND_ID commandID,
                                       std::span<const Parameter> parameters) {
    if (waiting_ == nullptr) {
        if (free_.empty()) {
            constexpr size_t BUSY_TICK = 512;
            free_.push_back(std::make_unique<PipeCommand>());
            free_.back()->CommandListInFrame.Reserve(BUSY_TICK);
        }
        waiting_ = std::move(free_.back());
        free_.pop_back();
        waiting_->FrameIndex = frameIndex;
    }
    waiting_->CommandListInFrame.Add(commandID, parameters);
}

std::unique_ptr<PipeCommand> PipeCommandController::TakeBatch() {
    // The move leaves waiting_ null, so the next AddCommand opens a batch with its own frame.
    return std::move(waiting_);
}

const PipeCommand* PipeCommandController::GetCommand(int32_t frameIndex) const {
    return waiting_ != nullptr && waiting_->FrameIndex == frameIndex ? waiting_.get() : nullptr;
}

void PipeCommandController::GiveBack(std::unique_ptr<PipeCommand> batch) {
    // AddCommand appends to a reused batch without clearing it, so it has to be empty before it
    // joins free_. The old FrameIndex may stay, as reuse overwrites it.
    batch->CommandListInFrame.Clear();
    free_.push_back(std::move(batch));
}

void PipeCommandController::AddCommandToBattleData(int32_t frameIndex, COMMAND_ID commandID,
                                                   std::initializer_list<Parameter> parameters) {
    CommandList list;
    list.Add(commandID, parameters);
    record_.Add(frameIndex, list[0]);
}

void PipeCommandController::SetClientIDsToData(const std::string& homeClientID, const std::string& clientID,
                                               bool isHost, int homeTrophyScore, int clientTrophyScore) {
    BattleData.set_homeclientid(homeClientID);
    BattleData.set_clientid(clientID);
    BattleData.set_ishost(isHost);
    BattleData.set_hometrophyscore(homeTrophyScore);
    BattleData.set_clienttroyscore(clientTrophyScore);
}

void PipeCommandController::SetBattleResultData(const BattleSide& home, const BattleSide& client) {
    // The comparison is strict: scores of 1 and 1 name the client as winner.
    const bool hasHomeWon = home.scores > client.scores;
    const BattleSide &crushed = hasHomeWon ? client : home, &winner = hasHomeWon ? home : client;
    record_.Close({crushed.clientID, crushed.scores, winner.clientID, winner.scores});

    userdata::SavedBattleResultData& result = BattleResultData;
    // The add_ calls below append, so without this a second call would double the lists.
    result.Clear();
    result.set_homeclientid(home.clientID);
    result.set_clientid(client.clientID);
    result.set_homeclientscores(home.scores);
    result.set_clientscores(client.scores);
    result.set_hometrophy(home.trophy);
    result.set_clienttrophy(client.trophy);
    result.set_homename(home.name);
    result.set_clientname(client.name);
    result.set_homeclientannounce(home.announce);
    result.set_clientannounce(client.announce);
    const auto skin = [](const BattleSide& side, size_t i) { return i < side.skins.size() ? int(side.skins[i]) : 0; };
    // One index serves both sides: home.classes, client.races and client.classes must be at least
    // as long as home.races. Skins may run out, and 0 is then written.
    for (size_t i = 0; i < home.races.size(); ++i) {
        result.add_homeclientraces(int(home.races[i]));
        result.add_homeclientclasses(int(home.classes[i]));
        result.add_homeskintypes(skin(home, i));
        result.add_clientraces(int(client.races[i]));
        result.add_clientclasses(int(client.classes[i]));
        result.add_clientskintypes(skin(client, i));
    }
}

void PipeCommandController::SaveBattleData(const BattleFolders& folders,
                                           const userdata::StatisticsInformation* statisticData) {
    // Two saves must not work on the folders at once. An exception of the earlier task comes out
    // here.
    WaitForSave();
    BattleResultData.set_creationtime(TimeService::GetCurrentTimeStamp());
    // The texts of a long battle take a tenth of a second to write: no frame waits for them.
    struct Job {
        BattleFolders folders;
        BattleRecord record;
        userdata::SavedBattleData commands;
        userdata::SavedBattleResultData result;
        std::optional<userdata::StatisticsInformation> statistics;
        BattleFolders::Tables tables;
    };
    auto job = std::make_shared<Job>(Job{folders,
                                         std::move(record_),
                                         std::move(BattleData),
                                         BattleResultData,
                                         {},
                                         {design::TablesMark(), design::TablesText()}});
    if (statisticData != nullptr) job->statistics = *statisticData;
    // A moved-from object has no promised content, so both are set to empty ones.
    record_ = {};
    BattleData = {};
    save_ = std::async(std::launch::async, [job] {
        job->record.ForEachBatch([&](const PipeCommand& batch) {
            // Index and text are added in pairs: entry i of one list belongs to entry i of the
            // other.
            job->commands.add_battledataindex(float(batch.FrameIndex));
            CommandText::AppendBatch(*job->commands.add_battledata(), batch);
        });
        job->folders.Save(job->commands, job->result, job->statistics ? &*job->statistics : nullptr, job->tables);
        // Comes after Save, so that the new folder is counted among those to keep.
        job->folders.CleanRedundantBattleDataDirectories();
    });
}

void PipeCommandController::WaitForSave() {
    // A future is no longer valid after get, so a second call does nothing.
    if (save_.valid()) save_.get();
}

bool PipeCommandController::LoadPipeList(const BattleFolders& folders, int battle) {
    // Emptied first, so that a failed load does not leave the former battle behind.
    BattleData = {};
    std::optional<userdata::SavedBattleData> loaded = folders.LoadDataCommandById(battle);
    if (!loaded) return false;
    BattleData = std::move(*loaded);
    return true;
}
