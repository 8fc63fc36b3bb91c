/*
 * Plays battles between two AIs of the same level and works out how much data the host would send.
 * Nothing goes over a network: after a battle its recorded batches are written as text, gathered
 * in packets and wrapped in the wire messages, of which only the sizes are added up.
 */
#include "Bench.h"
#include "ai/OstvaneAILevel.h"
#include "battle/net/CommandText.h"
#include "battle/net/NumberedLines.h"
#include "battle/net/RoomSearch.h"
#include "online/link/online.pb.h"
#include "tools/battle/HeadlessOpponent.h"

// All that a host says to his guest, as the server receives it.
static size_t BytesToTheGuest(const HeadlessBattle& battle) {
    constexpr int FRAMES_OF_PACKET = 3;
    NumberedLines lines;
    size_t bytes = 0;
    const auto send = [&](int number, const std::string& parcel) {
        wire::Packet packet;
        wire::Packet::Call& call = *packet.add_calls();
        call.set_name(std::string(RoomCall::MESSAGE));
        call.set_number(number);
        call.set_text(parcel);
        wire::ToServer message;
        // The packet is serialized into an outer message, and that one is measured, so the size of
        // both wrappers counts.
        message.set_packet(packet.SerializeAsString());
        bytes += message.ByteSizeLong();
    };
    int32_t packet = 0;
    battle.peer.pipe.Record().ForEachBatch([&](const PipeCommand& batch) {
        // Three frames share a packet: frames 0 to 2 belong to packet 0, and a batch of frame 3
        // first sends what waits. The exchange stores the new number and returns the old one;
        // sending before the line is added leaves the new batch for the next packet.
        if (std::exchange(packet, batch.FrameIndex / FRAMES_OF_PACKET) != packet) lines.SendWaiting(send);
        std::string line = "3 ";
        CommandText::AppendBatch(line, batch);
        lines.Add(line);
    });
    // The last packet has no later batch to send it off.
    lines.SendWaiting(send);
    return bytes;
}

static double KilobytesASecond(int level) {
    double bytes = 0, seconds = 0;
    for (uint64_t seed = 1; seed <= 8; ++seed) {
        Random chance(seed);
        HeadlessBattle battle({.seed = seed, .decks = {RandomDeck(chance), RandomDeck(chance)}});
        battle.StartFight();
        // The two AIs get different seeds, also across battles: 2 and 3 in the first, 4 and 5 in
        // the second.
        HeadlessOpponent left(battle, {}, 2 * seed, level), right(battle, {}, 2 * seed + 1, level);
        left.TakeOver(Side::Left, std::make_unique<OstvaneAILevel_1>());
        right.TakeOver(Side::Right, std::make_unique<OstvaneAILevel_1>());
        while (!battle.IsOver() && battle.Seconds() < 600) {
            left.manager.Update(BATTLE_FRAME);
            right.manager.Update(BATTLE_FRAME);
            battle.Step();
        }
        bytes += double(BytesToTheGuest(battle));
        seconds += battle.Seconds();
    }
    // Total bytes over total seconds, so a long battle weighs more than a short one.
    return bytes / 1000 / seconds;
}

// Of the strongest AIs that players meet: the fullest battles there are.
BENCH(duel_kb_per_s, "kB/s") {
    return KilobytesASecond(50);
}
