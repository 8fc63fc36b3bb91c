// Players see a unit hit when the match hits it.
#include "QuietMatch.h"

#include <cstdlib>

#include "battle/views/Projectile.h"
#include "design/EditedTables.h"

namespace {

constexpr int MOST_FRAMES_APART = 1;

class HitTiming : public QuietMatch {
protected:
    // A single unit of the squad.
    ServerSoldier& Deploy(const ClientKingdom& side, SOLDIER_CLASS unit, float x) {
        Send(side, unit, {x, 0});
        RunFor(4.5f);
        // A copy, so that the loop is not disturbed if a death changes the squad's own list.
        const std::vector<ServerSoldier*> squad = Match().GetKingdom(side.ClientID)->TeamSoldiers.back()->Soldiers;
        for (ServerSoldier* soldier : squad)
            if (soldier != squad.front()) soldier->SetDeath();
        return *squad.front();
    }
    static Ref<ClientSoldier> ViewOf(const ClientKingdom& side, const ServerSoldier& soldier) {
        return side.GetSoldierFromKingdom(soldier.GetTeamSoldier().TeamID, soldier.SoldierID);
    }
};

struct Case {
    SOLDIER_CLASS unit;
    bool shoots;       // something that lands, else its blow is what players see
    float x = -1.5f;   // from where it strikes, if that is within its reach
    float flight = 0;  // seconds, where that is the view's own
};
using enum SOLDIER_CLASS;
constexpr Case CASES[] = {
    {Swordman, false},  {Axe, false},
    {Angel, false},     {Priest, true},
    {Horde, true},      {Huntress, true},
    {Void, true},       {BombShip, true},
    {Bazooka, true},    {Shaman, true},
    {WingsRider, true}, {Spearman, true},
    {Fletcher, true},   {Void, true, -0.7f, 0.15f},
};

}  // namespace

TEST_F(HitTiming, HitsAreSeenWhenTheyCount) {
    for (const Case& c : CASES) {
        OpenField();
        ServerSoldier& victim = Deploy(Enemy(), Huntress, 0.3f);
        victim.AttackSpeed = 1e9f;
        victim.Design_Data.Hp = 1'000'000;
        victim.SetCurrentHp(victim.GetMaxHp());
        const ServerSoldier& attacker = Deploy(Home(), c.unit, c.x);
        const Ref<ClientSoldier> seenAttacker = ViewOf(Home(), attacker), seenVictim = ViewOf(Enemy(), victim);
        ASSERT_TRUE(seenAttacker && seenVictim) << NameOf(c.unit);
        seenVictim->Design_Data.Hp = victim.GetMaxHp();

        // -1000 stands for not yet, here and after each comparison.
        int frame = 0, seenAt = -1000, hits = 0, hp = seenVictim->GetCurrentHp();
        // A blow has no projectile, so the damage event of its animation marks the moment. The
        // callback writes to locals of this round, so it must not be called after the round ends.
        if (!c.shoots)
            seenAttacker->GetSpineSkeleton().skeleton.keyed.Add([&](const TrackEntry&, std::string_view event) {
                if (event == EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE) seenAt = frame;
            });
        int hitAt = -1000, framesInTheAir = 0;
        // Starts as true so that a landing counts after a flight was seen, not before.
        bool isLanded = true;
        for (; frame < 600 && hits < 3; ++frame) {
            World::Step();
            const Ref<Projectile> shot = World::FindComponent<Projectile>();
            if (shot && shot->HasLanded() && !isLanded) seenAt = frame;
            isLanded = shot && shot->HasLanded();
            framesInTheAir += shot && !isLanded;
            if (seenVictim->GetCurrentHp() != hp) hitAt = frame;
            hp = seenVictim->GetCurrentHp();
            // Waits five frames after the later of the two moments, and goes on waiting while one
            // is missing. With a hit in frame 100 and its picture in 101 they are compared in
            // frame 106 and are 1 apart, which passes; a picture that comes as late as 130 is
            // compared in 135 and fails by being 30 apart.
            if (frame != std::max(hitAt, seenAt) + 5 || std::min(hitAt, seenAt) < 0) continue;
            ++hits;
            EXPECT_LE(std::abs(hitAt - seenAt), MOST_FRAMES_APART)
                << NameOf(c.unit) << " is seen to hit in frame " << seenAt << " and hits in " << hitAt;
            seenAt = hitAt = -1000;
        }
        EXPECT_GT(hits, 0) << NameOf(c.unit) << " never hits";
        // The flight is taken as the average over the counted hits: 0.15 seconds are 9 frames,
        // give or take 2.
        if (c.flight > 0) EXPECT_NEAR(float(framesInTheAir) / float(hits), c.flight * 60, 2) << NameOf(c.unit);
        // Clears the scene so that nothing of this pair acts on the next one.
        World::Clear();
        StartServices();
    }
}

// An operator may publish tables in which they heal.
TEST_F(HitTiming, HealingIsShownAsTheMatchCountsIt) {
    const EditedTables healing({{"Core", 0, "Regen", "10"}, {"Prism", 0, "Regen", "10"}});
    for (const SOLDIER_CLASS kind : {Core, Prism}) {
        OpenField();
        ServerSoldier& unit = Deploy(Home(), kind, -2);
        const int half = unit.GetMaxHp() / 2;
        unit.Injure(half, {});
        RunFor(2);
        // More than a tenth of the lost half must be back: of 1000 health 500 are lost, and over
        // 550 are expected.
        EXPECT_GT(unit.GetCurrentHP(), unit.GetMaxHp() - half + half / 10) << NameOf(kind);
        // The view may differ by one fiftieth of the maximum, 20 of 1000.
        const float oneStep = float(unit.GetMaxHp()) / 50;
        EXPECT_NEAR(ViewOf(Home(), unit)->GetCurrentHp(), unit.GetCurrentHP(), oneStep) << NameOf(kind);
    }
    World::Clear();  // tables are kept while a battle needs them
}
