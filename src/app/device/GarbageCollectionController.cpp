// For a scene that makes and drops much: gives freed memory back more often than the CleanUpService does.
#include "engine/core/Heap.h"
#include "engine/core/Object.h"

class GarbageCollectionController : public Component {
public:
    void Describe(Fields& f) override { f("TimeFrameToCollect", TimeFrameToCollect); }

    void Update(float) override {
        if (++FromCollectPassedFrames_ <= TimeFrameToCollect) return;
        Heap::GiveBackExcess();
        FromCollectPassedFrames_ = 0;
    }

private:
    int TimeFrameToCollect = 120, FromCollectPassedFrames_ = 0;
};
REGISTER_COMPONENT(GarbageCollectionController);
