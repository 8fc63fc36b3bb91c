// Every change of texture or clip costs the driver far more than a few triangles. This puts the commands of a pass into
// an order that gives the same picture with fewer changes: a command joins an earlier one of its kind when nothing that
// was drawn between them lies under it.
#pragma once

#include <vector>

#include "engine/draw/DrawList.h"

class Batches {
public:
    // What cannot be seen is left out, and a clip that cuts nothing is lifted. Valid until the next call.
    const std::vector<DrawList::Command>& Arrange(const DrawList& list, int pass);

private:
    static constexpr int NONE = -1;
    struct Piece {
        DrawList::Command command;
        DrawList::Area covers;
        int next;  // in its batch
    };
    struct Batch {
        int first, last;
        DrawList::Area covers;
    };

    void Add(const DrawList::Command& command, const DrawList::Area& covers);
    bool LiesUnder(const Batch& batch, const DrawList::Area& area) const;

    std::vector<Piece> pieces_;
    std::vector<Batch> batches_;
    std::vector<DrawList::Command> arranged_;
};
