/*
 * Places squads on both sides until 200 units stand, then hands the right side to an AI and times
 * its updates one by one. The battle itself isn't stepped between the samples. They are sorted at
 * the end, and the figure is read near their top.
 */
#include <algorithm>

#include "Bench.h"
#include "ai/OstvaneAILevel.h"
#include "battle/sim/HeadlessBattle.h"
#include "tools/battle/HeadlessOpponent.h"

// The slowest of a hundred decisions with 200 units on the field: nearly all only wait for stamina or their time.
BENCH(ai_decision_us, "us") {
    Random chance(3);
    HeadlessBattle battle(
        {.seed = 3,
         .decks = {RandomDeck(chance), DeckOf("Axe CannonBall Huntress Horde Cavalry Shaman Priest TheDeath")}});
    battle.StartFight();
    constexpr SOLDIER_CLASS KINDS[] = {SOLDIER_CLASS::Gladiator, SOLDIER_CLASS::Horde, SOLDIER_CLASS::Skeleton,
                                       SOLDIER_CLASS::Gunner, SOLDIER_CLASS::Swordman};
    int units = 0;
    for (int squad = 0; units < 200; ++squad) {
        const Side side = squad % 2 == 0 ? Side::Left : Side::Right;
        units +=
            int(battle.Place(side, KINDS[chance.Int(0, 5)], {chance.Real(-3, 3), chance.Real(-2, 2)}).Soldiers.size());
    }
    HeadlessOpponent opponent(battle, {}, 3, 60);
    opponent.TakeOver(Side::Right, std::make_unique<OstvaneAILevel_1>());
    AIManager::ALLOW_DEPLOY_ARMY = false;  // the field stays as it is
    std::vector<double> all;
    for (int i = 0; i < 20'000; ++i) {
        // Refilled before each update and outside the timed part, so that what one sample spends
        // isn't missing in the next.
        battle.Kingdom(Side::Right).StaminaManager.SetCurrentStamina(10);
        all.push_back(1000 * Milliseconds([&] { opponent.manager.Update(BATTLE_FRAME); }));
    }
    // The flag is static and outlives this function: left false, it would still hold for an AI
    // that runs later in the same process.
    AIManager::ALLOW_DEPLOY_ARMY = true;
    std::sort(all.begin(), all.end());
    // Of 20,000 sorted samples this is index 19,800, with 199 samples above it.
    return all[all.size() * 99 / 100];
}
