// Initialises the services of the scene "InitSingleton" one after another, waits a little for the server's time, and
// goes on to the splash screen.
#pragma once

#include <vector>

#include "engine/core/Routine.h"
#include "foundation/GameService.h"

class Group;

class FirstInitSingleton : public Component {
public:
    void Describe(Fields& f) override;
    void Start() override;

    static std::vector<Ref<GameService>> ListGameServices();  // in the order of the scene

private:
    Routine InitializeServices();

    Ref<Group> Back_GC;
    float TimeOutServerGetTime = 5;
};
