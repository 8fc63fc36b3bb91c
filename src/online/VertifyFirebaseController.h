// Asks whether the server answers, and whether this game is older than the newest version.
#pragma once

#include <functional>

#include "engine/core/Event.h"
#include "foundation/GameService.h"

class VertifyFirebaseController : public SingleService<VertifyFirebaseController> {
public:
    Event<> UpdateNeeded;  // opens its dialog; that of a lost connection is the menu's own affair

    // Takes the place of a check that is under way. The callback hears whether all is well.
    void StartVertify(std::function<void(bool isSuccess)> completeCallback = {});

private:
    void Judge(bool hasAnswered);

    std::function<void(bool)> Callback_;
    int check_ = 0;
};
