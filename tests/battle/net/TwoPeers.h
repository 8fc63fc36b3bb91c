#pragma once

#include "battle/net/CommandText.h"
#include "battle/net/InProcessConnection.h"
#include "battle/sim/HeadlessBattle.h"

// Two machines with a line between them.
struct TwoPeers {
    using Peer = InProcessConnection::Peer;
    std::pair<std::unique_ptr<InProcessConnection>, std::unique_ptr<InProcessConnection>> line;
    HeadlessPeer first, second;
    std::vector<std::string> seenByFirst, seenBySecond;

    TwoPeers(Peer a, Peer b, const Deck& deck = DeckOf("Swordman Huntress Giant"))
        : TwoPeers(a, PlayerOf("Ann", deck), b, PlayerOf("Ben", deck)) {}
    TwoPeers(Peer a, const KingdomJoin& ann, Peer b, const KingdomJoin& ben)
        : line(InProcessConnection::Pair(a, b)),
          first(ann, {.seed = 1}, line.first.get()),
          second(ben, {.seed = 2}, line.second.get()) {
        const auto listen = [](std::vector<std::string>& seen) {
            return [&seen](int32_t frame, const Command& c) {
                seen.push_back(std::to_string(frame) + " " + CommandText::Readable(c));
            };
        };
        first.onCommand = listen(seenByFirst);
        second.onCommand = listen(seenBySecond);
        line.first->SendIdentity();
        line.second->SendIdentity();
    }
    static KingdomJoin PlayerOf(const char* name, const Deck& deck) {
        KingdomJoin player;
        player.name = name;
        player.cards = deck;
        return player;
    }
    void RunFor(float seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) {
            line.first->Deliver(first.network);
            line.second->Deliver(second.network);
            first.Step(BATTLE_FRAME);
            second.Step(BATTLE_FRAME);
        }
    }
    HeadlessPeer& Host() { return first.network.Role() == NETWORK_ROLE::HOST ? first : second; }
};
