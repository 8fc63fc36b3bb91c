// Plays a side of a battle on this machine: deploys whatever it can pay at a sensible place. An opponent to try things
// with, and the player in battles that nobody plays.
#pragma once

#include "battle/net/KingdomJoin.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"

class ClientKingdom;

class SparringPartner : public Component {
public:
    bool playsHome = false;  // instead of the player; only in a battle that plays by itself
    static inline std::string Deck = "Axe Skeleton Rider Shaman Beast Fletcher Spearman BombBat";  // of the opponent

    void Describe(Fields& f) override;
    void Start() override;
    void Update(float dt) override;

private:
    void Join();
    void DeployCard(ClientKingdom& kingdom);

    KingdomJoin join_;
    Random random_;
    float secondsToWait_ = 0;
    bool isReady_ = false;
};
