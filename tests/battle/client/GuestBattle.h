/*
 * Plays an online match within one process: the battle of the scene is the guest, and a
 * HeadlessPeer without a screen is the host at the other end of an in-process line. Start has to
 * come first, as it connects the guest and sends both identities. RunFor then steps both sides and
 * delivers both directions of the line once a frame.
 */
#pragma once

#include "BattleScene.h"
#include "battle/net/InProcessConnection.h"
#include "battle/sim/HeadlessBattle.h"

// This machine is the guest of a host without a screen.
struct GuestBattle {
    KingdomJoin join = UsualHost();
    std::pair<std::unique_ptr<InProcessConnection>, std::unique_ptr<InProcessConnection>> line =
        InProcessConnection::Pair({8, 90}, {7, 20});
    // Built from join and line.second, so it has to stay declared after both.
    HeadlessPeer host{join, {.seed = 1}, line.second.get()};

    static KingdomJoin UsualHost() {
        KingdomJoin join;
        join.name = "Host";
        join.cards = DeckOf("Swordman Giant Skeleton CannonBall FrozenField TheDeath");
        return join;
    }
    void RunFor(float seconds) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            World::Step();
            host.Step(FRAME_SECONDS);
            line.first->Deliver(*GameManagerController::Instance->NetworkServer_GC);
            line.second->Deliver(host.network);
        }
    }
    void Start(bool isHostFirst) {
        GameManagerController::Instance->PlayOnline(*line.first);
        World::Step();
        // Either side may introduce itself first, half a second ahead of the other.
        if (isHostFirst) line.first->SendIdentity();
        RunFor(0.5f);
        line.second->SendIdentity();
        if (!isHostFirst) line.first->SendIdentity();
        RunFor(10);
        ASSERT_TRUE(host.HasStarted() && GameManagerController::Instance->HasStartBattle());
    }
};
