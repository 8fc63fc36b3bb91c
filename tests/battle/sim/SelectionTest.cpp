// Whom a unit goes for.
#include <gtest/gtest.h>

#include "battle/sim/HeadlessBattle.h"

namespace {

struct Candidate {
    SOLDIER_CLASS soldierClass;
    float distance;  // to the enemy's side; negative: behind
};

}  // namespace

// A case runs once for either side with mirrored positions, so a rule that holds for just one
// direction of march shows up.
TEST(Selection, FollowsDistanceSightAndKind) {
    constexpr auto GROUND = SOLDIER_CLASS::Giant, AIR = SOLDIER_CLASS::Balloon;
    struct Case {
        const char* what;
        SOLDIER_CLASS seeker;
        std::vector<Candidate> candidates;
        int chosen;  // -1: a building
    };
    // The seeker stands in the middle; it sees RangeFind ahead, and behind only what is close.
    const Case CASES[] = {
        {"the nearer of two", SOLDIER_CLASS::Gladiator, {{GROUND, 0.9f}, {GROUND, 0.6f}}, 1},
        {"the first of two equally near", SOLDIER_CLASS::Gladiator, {{GROUND, 0.6f}, {GROUND, 0.6f}}, 0},
        {"not what it cannot hit", SOLDIER_CLASS::Gladiator, {{AIR, 0.3f}, {GROUND, 0.8f}}, 1},
        {"nothing far behind", SOLDIER_CLASS::Gladiator, {{GROUND, -2.5f}}, -1},
        {"shooters prefer flyers", SOLDIER_CLASS::Huntress, {{GROUND, 0.4f}, {AIR, 1.2f}}, 1},
        {"and stay with them", SOLDIER_CLASS::Huntress, {{AIR, 1.2f}, {GROUND, 0.4f}}, 0},
        {"the wall when nobody is there", SOLDIER_CLASS::Gladiator, {}, -1},
    };
    for (const Side side : {Side::Left, Side::Right})
        for (const Case& c : CASES) {
            HeadlessBattle battle({.seed = 1, .decks = {}});
            battle.StartFight();
            // Left looks towards growing x and Right towards falling x. Multiplying by this keeps
            // a positive distance in front of the seeker: 0.9 becomes x = -0.9 when the seeker is
            // on the right.
            const float ahead = side == Side::Left ? 1.0f : -1.0f;
            ServerSoldier& seeker = *battle.Place(side, c.seeker, {0, 0}).Soldiers[0];
            // Squad and soldier are both set to zero, since a soldier's place is made of its
            // squad's position and its own offset; otherwise the distances in the table would not
            // count from the seeker.
            seeker.GetTeamSoldier().SetPosition({0, 0});
            seeker.SetLocalPosition({});
            // Filled in the order of the candidates, so that Case::chosen can serve as an index.
            // For two at 0.6 the expected 0 is thus the one placed first.
            std::vector<const IServerBattleObject*> objects;
            for (const Candidate& candidate : c.candidates) {
                ServerSoldier& enemy =
                    *battle.Place(side == Side::Left ? Side::Right : Side::Left, candidate.soldierClass, {})
                         .Soldiers[0];
                enemy.SetLocalPosition({candidate.distance * ahead, 0});
                objects.push_back(&enemy);
            }
            // Asked directly, with no Step since the units were placed, so nobody has moved or
            // struck and the distances are still those of the table.
            const IServerBattleObject* const chosen = seeker.FindTargetEnemy();
            // Even an empty field must give a target, namely a building; a null here ends the
            // whole test before the lines below dereference it.
            ASSERT_NE(chosen, nullptr) << c.what;
            if (c.chosen < 0)
                EXPECT_EQ(chosen->GetIBattleObjectPillarId(), 1) << c.what << ", side " << int(side);
            else
                EXPECT_EQ(chosen, objects[size_t(c.chosen)]) << c.what << ", side " << int(side);
        }
}
