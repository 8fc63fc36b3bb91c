// A battle cannot wait: who stays away from it for too long has left it. Who comes back without a network may go on:
// the AI needs none, and a duel waits for its line by itself (online/NetworkManager.h).
#pragma once

#include "foundation/VellGameObject.h"

class BackgroundApplicationController : public VellGameObject {
public:
    void Start() override;
    void Update(float dt) override;
    void Paused(bool paused) override { OnApplicationBackground(paused); }

private:
    void OnApplicationBackground(bool isGotoBackground);

    float STAY_BATTLE_DURATION = 10;  // seconds
    double BackgroundDateTime = 0;    // by the device's own clock: when the battle was last seen
    bool IsOnBackground = false;
};
