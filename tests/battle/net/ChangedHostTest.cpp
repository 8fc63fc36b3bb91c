// A host who plays by no rules, but tells only what his guest lets pass: what he can win with is what the door leaves
// open.
#include <gtest/gtest.h>

#include <cstdlib>

#include "battle/net/Door.h"
#include "battle/sim/HeadlessBattle.h"

namespace {

// Each frame this host tries random deployments, blows and falls. What the door admits changes his
// state and what it refuses leaves no trace, so hasWon means that the door has let the fall of the
// castle pass.
struct ChangedHost {
    using enum COMMAND_ID;
    Random random;
    KingdomJoin own, guest;
    GuestDoor door{"22", false};
    // squads is the number of the next squad. It starts at 2 and goes up when a deployment is
    // admitted.
    int frame = 0, squads = 2;
    // Hit points of the guest's buildings after the last admitted blow: building 0 has 1400 in
    // full, building 1 has 1200.
    std::array<int, 2> left{1400, 1200};
    bool hasWon = false;

    explicit ChangedHost(uint64_t seed) : random(seed) {
        own.clientID = "11", own.name = "Ann", own.isHost = true, own.cards = RandomDeck(random);
        guest.clientID = "22", guest.name = "Ben", guest.cards = own.cards;
        door.KeepBooks();
        for (const KingdomJoin& join : {own, guest}) {
            const std::vector<std::string> values = join.Write(true);
            EXPECT_TRUE(Tell(NEW_KINGDOM_JOIN, std::vector<Parameter>(values.begin(), values.end())));
        }
        EXPECT_TRUE(Tell(CLIENT_READY_START_BATTLE, {"Ann", "Ben"}));
    }
    // Only if it passes.
    bool Tell(COMMAND_ID id, const std::vector<Parameter>& values) {
        CommandList told;
        told.Add(id, values);
        // Admit changes the door's books, so it works on a copy, which replaces the door only if
        // no reason for a refusal comes back.
        GuestDoor after = door;
        const bool passes = after.Admit(told[0]).empty();
        if (passes) door = std::move(after);
        return passes;
    }
    void Strike(const CharacterSoldierKind& card, int building) {
        int& hitPoints = left[size_t(building)];
        const int all = building == 0 ? 1400 : 1200;
        // Int leaves out its upper end. One power in four is 0; of the others, half are below 100
        // and half go up to all the hit points left.
        const int power = random.Int(0, 4) == 0 ? 0 : random.Int(0, random.Int(0, 2) == 0 ? 100 : hitPoints + 1);
        // Half of the blows may take a little more than their power, up to 27 for a building of
        // 1400. With 1000 left, a power of 100 and 20 on top, 880 remain.
        const int rest = std::max(hitPoints - power - random.Int(0, 2) * random.Int(0, all / 50), 0);
        // A blow that takes nothing is not told at all.
        if (rest < hitPoints && Tell(CLIENT_SET_PILLAR_INJURE_STATE,
                                     {"22", building, power, true, card.SoldierRace, card.SoldierClass, rest, all}))
            hitPoints = rest;
    }
    void Step() {
        door.Update(BATTLE_FRAME);
        door.BeginFrame(++frame);
        const CharacterSoldierKind& card = own.cards[size_t(random.Int(0, 8))];
        if (card.SoldierClass != SOLDIER_CLASS::NoneClass)
            squads += Tell(CLIENT_SET_TEAM_START_DEPLOY, {"11", random.Int(0, 2) * -10, squads, card.SoldierRace,
                                                          card.SoldierClass, 1, 1, -0.3f, 0.5f, 0.0f});
        for (int i = 0; i < 8; ++i) Strike(own.cards[size_t(random.Int(0, 8))], random.Int(0, 2));
        const int building = random.Int(0, 2);
        // Both falls are told in each frame, whatever the buildings have left: it is for the door
        // to refuse them.
        Tell(CLIENT_SET_PILLAR_DESTROYED, {"22", building});
        hasWon = Tell(CLIENT_SET_PILLAR_MAIN_DESTROYED, {"22", 0, "11", random.Int(2, 4)});
    }
};

}  // namespace

// CHANGED_HOSTS=1000 tries so many, and prints the best deck. Units that never fall still win: see docs/server.md.
TEST(ChangedHost, WinsOnlyWithSquadsThatHaveTimeToStrike) {
    const char* const wanted = std::getenv("CHANGED_HOSTS");
    constexpr float LONGEST = 60;
    // Each win lowers the limit for the following seeds, so a host who can no longer be faster is
    // given up early.
    float shortest = LONGEST;
    for (int seed = 0; seed < (wanted != nullptr ? std::atoi(wanted) : 20); ++seed) {
        ChangedHost host{uint64_t(seed)};
        // Negative while the start screen lasts, so the time counts from the start of the fight.
        const auto seconds = [&] { return float(host.frame) / 60 - PeerAccount::START_SCREEN; };
        while (!host.hasWon && seconds() < shortest) host.Step();
        if (!host.hasWon) continue;
        shortest = seconds();
        if (wanted == nullptr) continue;
        std::printf("%.1f s:", shortest);
        for (const CharacterSoldierKind& card : host.own.cards)
            std::printf(" %s", std::string(NameOf(card.SoldierClass)).c_str());
        std::printf("\n");
    }
    EXPECT_GT(shortest, 3);
    EXPECT_LT(shortest, LONGEST) << "he has tried nothing that can pass";
}
