// Every command that this peer has executed, for the replay. Grows in large blocks: a battle has some hundred thousand.
#pragma once

#include <memory>
#include <vector>

#include "battle/net/Command.h"

class BattleRecord {
public:
    // Stands only in records, where this peer has taken the match over: from there on places are in its coordinates.
    static constexpr COMMAND_ID TAKEOVER = COMMAND_ID::INITIALIZE;

    // Joins the batch of that frame if it is one of the last five, else begins a new one.
    void Add(int32_t frameIndex, const Command& command);
    // A new host: from now on frames count from 0 again, after those recorded so far. The views were at this one.
    void MarkTakeover(int32_t frameIndex);
    // A battle that was given up or broken off has not told its end; this one then stands last.
    void Close(std::initializer_list<Parameter> end);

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
    void AddAfterAll(COMMAND_ID id, std::initializer_list<Parameter> parameters, int32_t atLeast = 0);

    std::vector<int32_t> frames_;  // of each batch
    std::vector<std::unique_ptr<Block>> blocks_;
    int32_t frameOffset_ = 0;
    bool hasEnd_ = false;
};
