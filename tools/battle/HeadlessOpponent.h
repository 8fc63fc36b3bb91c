// An AI in a battle without a window, on either side.
#pragma once

#include "ai/AIManager.h"
#include "ai/ZavudireAI.h"
#include "battle/sim/HeadlessBattle.h"

class HeadlessOpponent final : public AIViews {
public:
    HeadlessOpponent(HeadlessBattle& battle, const PlayerRecord& player, uint64_t seed, int level)
        : peer_(battle.peer), manager(battle.peer.network, *this, player, seed, {level, {}, {}}) {}

    // Plays a side that has joined with its cards; once the fight has begun.
    void TakeOver(Side side, std::unique_ptr<ZavudireAI> ai) {
        if (side == Side::Left) peer_.isPlayedByMatch = true;
        manager.InitFakeAI(std::string(HeadlessBattle::CLIENT_IDS[size_t(side)]), std::move(ai));
    }

    std::optional<Meters> MetersOf(std::string_view clientID) override {
        if (clientID != peer_.Player().clientID) return std::nullopt;
        return Meters{peer_.Stamina(), peer_.Points()};
    }

private:
    HeadlessPeer& peer_;

public:
    AIManager manager;
};
