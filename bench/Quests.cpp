/*
 * Times 100,000 rounds of one attack report and one kill report on the achievement manager, with a
 * new profile in a scratch folder, and gives the mean cost of a round. The profile has to be set
 * up before the manager is created.
 */
#include "Bench.h"
#include "engine/core/Files.h"
#include "engine/core/World.h"
#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"
#include "quests/rules/AchievementManagerController.h"

// The dearest blow of a battle: it kills, and both killer and victim have an achievement.
BENCH(quests_blow_us, "us") {
    constexpr int BLOWS = 100'000;
    const Files::ScratchFolder folder;
    World::Clear();
    Object::Create("profile")->Add<PlayerData>()->Initialize();
    ChangeProfile().set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    AchievementManagerController& achievements = *Object::Create("achievements")->Add<AchievementManagerController>();
    const CharacterSoldierKind dragon{SOLDIER_RACE::Undead, SOLDIER_CLASS::Dragon};
    const double milliseconds = Milliseconds([&] {
        for (int i = 0; i < BLOWS; ++i) {
            achievements.ReportUnitAttackSuccessful(dragon, dragon, false, false, 100, 1);
            achievements.ReportUnitKillEnemy(dragon, dragon, false, false);
        }
    });
    World::Clear();
    // Milliseconds for all blows become microseconds for one: 250 ms would be 2.5 us.
    return milliseconds * 1000 / BLOWS;
}
