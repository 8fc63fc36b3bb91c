// Every command that this peer has executed, for the replay. Grows in large blocks: a battle has some hundred thousand.
#pragma once

#include <memory>
#include <vector>

#include "battle/net/Command.h"

class BattleRecord {
public:
    // Joins the batch of that frame if it is one of the last five, else begins a new one.
    void Add(int32_t frameIndex, const Command& command);
    // From now on frames count from 0 again, after those recorded so far.
    void RestartFrames();

    size_t CommandCount() const;
    // All batches by ascending frame; equal frames in the order in which they began.
    template <class Action>
    void ForEachBatch(Action action) const {
        PipeCommand batch;
        const std::vector<Place> places = InOrder();
        for (size_t i = 0; i < places.size(); ++i) {
            batch.CommandListInFrame.Add(blocks_[places[i].block]->commands[places[i].index]);
            if (i + 1 < places.size() && places[i + 1].batch == places[i].batch) continue;
            batch.FrameIndex = frames_[places[i].batch];
            action(batch);
            batch.CommandListInFrame.Clear();
        }
    }

private:
    struct Block {
        CommandList commands;
        std::vector<uint32_t> batches;  // of each command
    };
    struct Place {
        uint32_t batch, block, index;
    };
    std::vector<Place> InOrder() const;

    std::vector<int32_t> frames_;  // of each batch
    std::vector<std::unique_ptr<Block>> blocks_;
    int32_t frameOffset_ = 0;
};
