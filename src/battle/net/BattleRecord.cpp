/*
 * Stores executed commands in blocks and gives them back sorted by frame. Add is the one way in:
 * it puts a command at the end of the last block and notes the number of its batch, whose frame
 * stands in frames_. InOrder leaves the storage alone and sorts only places, which ForEachBatch
 * then groups by batch.
 */
#include "battle/net/BattleRecord.h"

#include <algorithm>

constexpr size_t BLOCK_COMMANDS = 4096;
constexpr size_t MERGED_BATCHES = 5;

void BattleRecord::Add(int32_t frameIndex, const Command& command) {
    frameIndex += frameOffset_;
    if (command.CommandID == COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED) hasEnd_ = true;
    // A frame older than these gets a second batch with the same number, which sorting puts after
    // the first.
    const auto recent = frames_.end() - ptrdiff_t(std::min(frames_.size(), MERGED_BATCHES));
    const auto found = std::find(recent, frames_.end(), frameIndex);
    const auto batch = uint32_t(found - frames_.begin());
    if (found == frames_.end()) frames_.push_back(frameIndex);

    if (blocks_.empty() || blocks_.back()->batches.size() == BLOCK_COMMANDS) {
        blocks_.push_back(std::make_unique<Block>());
        blocks_.back()->batches.reserve(BLOCK_COMMANDS);
        blocks_.back()->commands.Reserve(BLOCK_COMMANDS);
    }
    blocks_.back()->commands.Add(command);
    blocks_.back()->batches.push_back(batch);
}

void BattleRecord::AddAfterAll(COMMAND_ID id, std::initializer_list<Parameter> parameters, int32_t atLeast) {
    // The highest frame need not be the last one. The frames already contain the old offset, so
    // this replaces it: highest 120 and atLeast 100 give 121.
    if (!frames_.empty()) frameOffset_ = std::max(*std::max_element(frames_.begin(), frames_.end()) + 1, atLeast);
    CommandList list;
    list.Add(id, parameters);
    Add(0, list[0]);
}

void BattleRecord::MarkTakeover(int32_t frameIndex) {
    AddAfterAll(TAKEOVER, {}, frameIndex);
}

void BattleRecord::Close(std::initializer_list<Parameter> end) {
    // Add sets hasEnd_ for this very command, so a second Close adds nothing.
    if (!hasEnd_) AddAfterAll(COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED, end);
}

size_t BattleRecord::CommandCount() const {
    size_t count = 0;
    for (const std::unique_ptr<Block>& block : blocks_) count += block->batches.size();
    return count;
}

std::vector<BattleRecord::Place> BattleRecord::InOrder() const {
    std::vector<Place> places;
    places.reserve(CommandCount());
    for (uint32_t block = 0; block < blocks_.size(); ++block)
        for (uint32_t i = 0; i < blocks_[block]->batches.size(); ++i)
            places.push_back({blocks_[block]->batches[i], block, i});
    std::stable_sort(places.begin(), places.end(), [&](const Place& a, const Place& b) {
        return std::pair(frames_[a.batch], a.batch) < std::pair(frames_[b.batch], b.batch);
    });
    return places;
}
