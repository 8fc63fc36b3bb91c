/*
 * Plays whole days by running a table of errands through the driver and counts in the visit how
 * often each succeeded. After the start and the tutorial, a day is two sittings with hours in the
 * background between them, then a printed line. The night ends the game, moves the calendar and
 * starts it again, and the profile must come out as it went in. A driver failure is caught around
 * each attempt, so one stuck errand does not end the sitting.
 */
#include <cstdio>

#include "Pupil.h"
#include "Visitor.h"
#include "WayHome.h"
#include "design/Progression.h"
#include "engine/core/World.h"
#include "engine/scene/Scenes.h"
#include "foundation/StoredSettings.h"
#include "foundation/TutorialSteps.h"
#include "profile/PlayerData.h"
#include "robot/Errands.h"

namespace {

struct Errand {
    const char* name;
    bool (*run)(Driver&, Random&);
    int mostTimes;  // in a row
    // The errand runs on days this number divides: 3 means days 3, 6, 9 and so on, in both
    // sittings.
    int everyDays;
};

// One sitting, in its order. There are two a day.
constexpr Errand SITTING[] = {
    {"chest", Errands::OpenChest, 4, 1},
    {"gift", Errands::TakeGift, 1, 1},
    {"gem_offer", Errands::BuyGemOffer, 1, 2},
    {"gems", Errands::BuyGems, 1, 3},
    {"coin_offer", Errands::BuyCoinOffer, 1, 1},
    {"golden_card", Errands::BuyGoldenCard, 1, 1},
    {"land_pack", Errands::BuyLandPack, 1, 1},
    {"level_pack", Errands::BuyLevelPack, 1, 1},
    {"stickers", Errands::BuyStickers, 1, 3},
    {"shop_chest", Errands::BuyChest, 1, 3},
    {"coins", Errands::BuyCoins, 2, 3},
    {"deal", Errands::BuyDeal, 1, 1},
    {"talent", Errands::ChooseTalent, 1, 1},
    {"talent_reset", Errands::ResetTalents, 1, 3},
    {"upgrade", Errands::UpgradeCard, 4, 1},
    {"deck", Errands::SwitchDeck, 1, 3},
    {"equip", Errands::EquipCard, 2, 1},
    {"fight", Errands::Fight, 2, 1},
    {"training", Errands::Train, 1, 3},
    {"replay", Errands::WatchReplay, 1, 3},
    {"hurried_chest", Errands::HurryChest, 1, 3},
    {"star_chest", Errands::OpenStarChest, 1, 1},
    {"quest", Errands::ClaimQuest, 13, 1},
    {"quest_chest", Errands::OpenQuestChest, 5, 1},
    {"achievement", Errands::ClaimAchievement, 10, 1},
};

class Robot : Visitor {
public:
    using Visitor::Visitor;

    void Play(int days, RobotStays stays) {
        // Entering each name with 0 lets the test for completeness see errands that have not
        // succeeded yet; otherwise it would look only at those already counted.
        for (const Errand& errand : SITTING) visit.errands[errand.name] = 0;
        game.Start();
        Attempt("tutorial", [&] { TakeTheLessons(); });
        // The return below is the only regular way out, and it is reached after a full day. Days
        // count from 1, so the equality there needs a length of at least 1.
        for (visit.days = 1;; ++visit.days) {
            Sit();
            game.Background(chance.Int(3 * HOUR, 9 * HOUR));
            Sit();
            TellTheDay();
            const bool hasDoneAll =
                std::ranges::all_of(visit.errands, [](const auto& done) { return done.second > 0; });
            if (visit.days == days || (hasDoneAll && stays == RobotStays::UntilEveryErrandIsDone)) return Leave(false);
            SleepUntilMorning();
        }
    }

private:
    static constexpr int HOUR = 3600;

    bool Attempt(const std::string& name, const std::function<void()>& action) {
        Note(name + " on day " + std::to_string(visit.days));
        bool isDone = true;
        try {
            action();
        } catch (const Driver::Failure& failure) {
            Stuck(name + ": " + failure.what());
            isDone = false;
        }
        // Reached whether the action finished or got stuck, but not if something other than
        // Driver::Failure is thrown, which passes through.
        CountErrors();
        return isDone;
    }

    void TakeTheLessons() { Pupil::FollowUntil(game, TUTORIAL_MAIN_STEP::COMPLETED); }

    void Sit() {
        // A separate attempt, so that failing to get home is noted and the errands still get their
        // turn.
        Attempt("coming back", [&] { GoHome(game); });
        for (const Errand& errand : SITTING)
            if (visit.days % errand.everyDays == 0) Attempt(errand.name, [&] { Run(errand); });
    }

    void Run(const Errand& errand) {
        // An errand that got stuck may have left the game on another page, while the next one
        // expects to begin at home.
        if (!game.CanTap("FightBtn")) GoHome(game);
        // The limit is tested before the errand runs: with 4, a fifth chest is not touched in this
        // sitting. A false result ends the row without being counted.
        for (int times = 0; times < errand.mostTimes && errand.run(game, chance); ++times) {
            ++visit.errands[errand.name];
            GoHome(game);
        }
    }

    // Whether the game is closed or killed, the morning finds what the evening has left.
    void SleepUntilMorning() {
        const std::string evening = Belongings();
        Leave(chance.Int(0, 3) == 0);
        // The target is reckoned from the first day's time, so random delays do not add up. If day
        // 1 ends 8 hours after that time and the random part is 0, the calendar moves 24 - 8 = 16
        // hours.
        game.MoveCalendar(game.options.now + visit.days * 24 * HOUR + chance.Int(-HOUR, 3 * HOUR) - World::Now());
        game.Start();
        Attempt("restart", [&] {
            // Before the day's gift.
            game.WaitUntil([] { return Scenes::Current() == SCENE_NAME::MENU; }, "the menu");
            if (Belongings() != evening) Error("over night, " + evening + " became " + Belongings());
            GoHome(game);
        });
    }

    // With what the last battle has brought and the menu has still to pay out: at a kill it may be either.
    static std::string Belongings() {
        const userdata::SavedPlayerData& profile = Player();
        // Held at zero: 10 trophies with a bonus of -30 count as 0. Pending coins are added below
        // in the same way, so 100 with 20 to come reads like 120 already paid.
        const int trophies = std::max(0, profile.trophyexp() + profile.bonustrophy());
        char line[160];
        std::snprintf(line, sizeof line, "level %d trophies %d arena %d cards %d coins %d gems %d", profile.level(),
                      trophies, int(DesignHelper::GetCurrentMapBaseOnTrophyExp(trophies)) + 1,
                      profile.equippedskintypes_size(), profile.coin() + profile.bonuscoin(), profile.money());
        return line;
    }

    void TellTheDay() const {
        std::printf("day %d: %s\n", visit.days, Belongings().c_str());
        // Shows the day at once, even where the output goes to a pipe or a file and would be held
        // back in a buffer.
        std::fflush(stdout);
    }
};

}  // namespace

Visit PlayAsRobot(const DriverOptions& options, int days, RobotStays stays) {
    Visit visit;
    // The robot is a temporary and is gone at the end of this statement, before the visit is
    // returned.
    Robot(options, visit).Play(days, stays);
    return visit;
}
