// A service that start-up creates and that lives as long as the game. Start-up initialises one after another and waits
// for each until isInitDone.
#pragma once

#include "engine/core/Object.h"

class GameService : public Component {
public:
    bool isInitDone = false;

    virtual void Initialize() { isInitDone = true; }  // an override calls this when its set-up is complete
    virtual void ResetAndInit() { isInitDone = true; }
};

// A service that code reaches as Type::Instance.
template <class Type>
class SingleService : public GameService {
public:
    static inline Ref<Type> Instance;

    void Created() override {
        Instance = static_cast<Type*>(this);
        object().SurviveSceneLoads();
    }
    void Destroyed() override {
        if (Instance.get() == this) Instance = nullptr;
    }
};
