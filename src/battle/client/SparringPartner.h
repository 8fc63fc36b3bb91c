// The player of battles that nobody plays: deploys whatever the own side can pay at a sensible place.
#pragma once

#include "engine/core/Object.h"
#include "engine/core/Random.h"

class ClientKingdom;

class SparringPartner : public Component {
public:
    void Start() override;
    void Update(float dt) override;

private:
    void DeployCard(ClientKingdom& kingdom);

    Random random_;
    float secondsToWait_ = 0;
};
