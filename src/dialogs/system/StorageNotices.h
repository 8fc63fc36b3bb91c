// Tells the player what the disk does to his kingdom: files that were damaged, and saves that it refuses.
#pragma once

#include <string>
#include <vector>

#include "foundation/GameService.h"

class StorageNotices : public SingleService<StorageNotices> {
public:
    void Update(float dt) override;

    // Of this start, before he plays. The game waits until all are read.
    void TellOfDamage();
    bool IsTelling() const { return isTelling_; }

private:
    void Tell(std::vector<std::string> messages);

    bool isRefusalTold_ = false, isTelling_ = false;
};
