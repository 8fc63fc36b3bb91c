/*
 * Sorts the commands of one pass into batches that can be drawn without a change of texture, clip
 * or mask inside them. Arrange cuts each command to the pixels where it can be seen and hands it
 * to Add, which links it to the end of an earlier batch or opens a new one. The links are indices
 * into pieces_, and Arrange follows them at the end to lay the commands out in a row.
 */
#include "engine/draw/Batches.h"

#include <algorithm>
#include <cmath>

// All pixels that its triangles can touch.
static DrawList::Area ReachOf(const DrawList::Command& command, const DrawList& list) {
    const std::span vertices = std::span(list.Vertices()).subspan(command.firstVertex, command.vertexCount);
    Vec2 low = vertices.front().position, high = low;
    for (const Vertex& vertex : vertices) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
    }
    constexpr float FAR = 1e6f;  // fmin and fmax turn what is no number into it, too
    // The inner call decides what a NaN becomes: -FAR for a low edge, FAR for a high one, so a
    // broken box grows instead of vanishing.
    const auto down = [](float value) { return int(std::floor(std::fmin(std::fmax(value, -FAR), FAR))); };
    const auto up = [](float value) { return int(std::ceil(std::fmax(std::fmin(value, FAR), -FAR))); };
    return {down(low.x), down(low.y), up(high.x), up(high.y)};
}

static bool AreOfOneKind(const DrawList::Command& a, const DrawList::Command& b) {
    return a.texture == b.texture && a.isMask == b.isMask && a.clip == b.clip;
}

const std::vector<DrawList::Command>& Batches::Arrange(const DrawList& list, int pass) {
    const DrawList::Area whole{0, 0, int(list.Pixels().x), int(list.Pixels().y)};
    pieces_.clear();
    batches_.clear();
    for (DrawList::Command command : list.Commands(pass)) {
        if (command.indexCount == 0) continue;
        const DrawList::Area reach = ReachOf(command, list).CutTo(whole), covers = reach.CutTo(command.clip);
        if (covers.IsEmpty()) continue;
        // Clips are compared in AreOfOneKind, so two icons that lie wholly inside different clips
        // can share a batch only once both clips are lifted.
        if (covers == reach) command.clip = whole;
        Add(command, covers);
    }
    arranged_.clear();
    for (const Batch& batch : batches_)
        for (int i = batch.first; i != NONE; i = pieces_[size_t(i)].next)
            arranged_.push_back(pieces_[size_t(i)].command);
    return arranged_;
}

void Batches::Add(const DrawList::Command& command, const DrawList::Area& covers) {
    constexpr size_t LOOKS_BACK = 32;  // batches; further back there is little to win
    Batch* home = nullptr;
    for (size_t back = 1; back <= std::min(batches_.size(), LOOKS_BACK); ++back) {
        Batch& batch = batches_[batches_.size() - back];
        // Asked before the overlap, because joining the very batch that lies under it is fine: the
        // command is drawn after it. Going on replaces home by an older match: of A, B, A, the
        // last joins the first unless it overlaps B.
        if (AreOfOneKind(pieces_[size_t(batch.first)].command, command)) home = &batch;
        if (LiesUnder(batch, covers)) break;
    }
    const int index = int(pieces_.size());
    pieces_.push_back({command, covers, NONE});
    if (home == nullptr) return batches_.push_back({index, index, covers});
    pieces_[size_t(home->last)].next = index;
    home->last = index;
    home->covers = {std::min(home->covers.left, covers.left), std::min(home->covers.top, covers.top),
                    std::max(home->covers.right, covers.right), std::max(home->covers.bottom, covers.bottom)};
}

bool Batches::LiesUnder(const Batch& batch, const DrawList::Area& area) const {
    // The box around the whole batch is a cheap first test; it may span gaps, so the pieces
    // decide.
    if (batch.covers.CutTo(area).IsEmpty()) return false;
    for (int i = batch.first; i != NONE; i = pieces_[size_t(i)].next)
        if (!pieces_[size_t(i)].covers.CutTo(area).IsEmpty()) return true;
    return false;
}
