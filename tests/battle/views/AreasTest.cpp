// What marks the ground covers what it reaches in the match.
#include <set>

#include "EmptyField.h"
#include "QuietMatch.h"
#include "design/EditedTables.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Renderer.h"

namespace {

using C = SOLDIER_CLASS;
constexpr float LANE = 0.707f;  // share of a reach that counts up and down the field

// One row of AREAS: a unit, the name of the object that marks its area, and how far that area
// reaches by the unit's record. A unit with several drawings has several rows.
struct Area {
    C unit;
    std::string_view drawing;           // an effect, or a part of the unit
    Vec2 (*reach)(const Ser_Soldier&);  // ahead, and down the field; 0: not drawn to measure
    bool isAheadOnly = false;           // measured from the unit
};

Vec2 Round(float reach) {
    return {reach, reach};
}
Vec2 Fire(const Ser_Soldier& record) {
    return Round(record.Burning_Damage_Range);
}
Vec2 Splash(const Ser_Soldier& record) {
    return Round(record.Area_Attack_Radius);
}

// The lambdas capture nothing and so fit the plain function pointer. The test of the wider lane
// takes the first row of Core, so another Core row must not be put before it.
constexpr Area AREAS[] = {
    {C::BombShip, "Ground_burning", Fire},
    {C::Bandit, "Ground_burning", Fire},
    {C::Helicopter, "HelicopterRain", Fire},
    {C::CannonBall, "Ground_burning_CannonSpell", Fire},
    {C::CannonBall, "ShockRing", Splash},
    {C::CannonBall, "Preview", Splash},
    {C::Bazooka, "RocketFlash", Splash},
    {C::Priest, "HolyRing", Splash},
    {C::Shaman, "HexRing", Splash},
    {C::BombBat, "BombShipEMPExplosion", Splash},
    {C::Balloon, "castle_shot_explosion", Splash},
    {C::FrozenField, "Preview",
     [](const Ser_Soldier& r) {
         // Ahead the radius counts, down the field the share of the range: Range 2 and BoundRange
         // 0.5 give 2.5 * 0.707 = 1.77.
         return Vec2{r.Area_Attack_Radius, (r.Range + r.BoundRange) * LANE};
     }},
    {C::FrozenField, "FrozenField",
     [](const Ser_Soldier& r) {
         return Vec2{r.Area_Attack_Radius, (r.Range + r.BoundRange) * LANE};
     }},
    {C::Beast, "Wave",
     [](const Ser_Soldier& r) {
         return Vec2{1, LANE} * (r.BoundRange + r.Range + r.AoeDamageRange);
     }},
    {C::Axe, "Slash",
     [](const Ser_Soldier& r) {
         return Vec2{r.Area_Attack_Radius + r.Range, (r.Range + r.BoundRange) * LANE};
     }},
    {C::Centaurus, "WindCutter",
     [](const Ser_Soldier& r) {
         return Vec2{r.Area_Attack_Radius + r.Range, 0};
     },
     true},
    {C::Core, "Core_BLUE",
     [](const Ser_Soldier& r) {
         return Vec2{r.Burning_Damage_Range_Width, 0};
     },
     true},
    {C::DefendingWave, "DefendingWaveEffect_BLUE",
     [](const Ser_Soldier& r) {
         // The diagonal of both ranges: 3 and 4 give 5.
         return Vec2{Vec2{r.Range, r.RangeBack}.Length(), 0};
     },
     true},
    {C::Thornbark, "TitanCrater",
     [](const Ser_Soldier& r) {
         return Vec2{r.BoundRange + r.Range, 0};
     }},
};

class Areas : public EmptyField {
protected:
    void ExpectDrawnAsWideAsItReaches(const Area& area);
};

// Compares two independent pictures of the same fires: Burning asks the match where it has fire,
// Flames asks the views where it is drawn. CountLonely then finds the places of one list that have
// no partner in the other.
class Fires : public QuietMatch {
protected:
    static void Hold(C unit, Vec2 place) {
        Send(Enemy(), unit, place);
        RunFor(0.1f);
        // The short run before lets the match receive the squad, so that back() is the one just
        // sent.
        const ServerTeamSoldier& squad = *Match().GetKingdom(Enemy().ClientID)->TeamSoldiers.back();
        while (squad.State() == TEAM_STATE::DEPLOY) World::Step();
        // Stunned and with a million health the victims stay in place and outlive the fires, so a
        // burning place keeps somebody on it.
        for (ServerSoldier* soldier : squad.Soldiers) {
            soldier->Design_Data.Hp = 1'000'000;
            soldier->SetCurrentHp(soldier->GetMaxHp());
            soldier->AddBuff({BUFF_EFFECT_TYPE::DEBUFF_TITAN_STUNNING, 100}, {});
        }
    }
    static std::vector<Vec2> Burning() {
        std::vector<Vec2> places;
        for (const ServerTeamSoldier* team : Match().GetKingdom(Home().ClientID)->TeamSoldiers)
            for (const ServerSoldier* unit : team->Soldiers)
                for (const BuffEffect& buff : unit->BuffedList) {
                    if (buff.Buff_Type != BUFF_EFFECT_TYPE::BOMBSHIP_GROUND_BURNING) continue;
                    places.push_back(buff.GroundBurningPos.xy());
                    if (unit->JobClass == C::CannonBall) break;  // only its oldest fire burns
                }
        return places;
    }
    static std::vector<Vec2> Flames() {
        constexpr float WIDER_THAN_THE_BALLS_OWN = 0.5f;
        std::vector<Vec2> places;
        for (const Renderer* renderer : Renderer::All()) {
            const Ref<Object> fire = renderer->object().Parent();
            if (!renderer->IsActive() || !fire || !fire->Name().starts_with("Ground_burning")) continue;
            if (fire->transform.Scale().y > WIDER_THAN_THE_BALLS_OWN && fire->GetInChildren<Effect>()->IsPlaying())
                places.push_back(fire->transform.Position().xy());
        }
        return places;
    }
    // With an empty second list each place counts as lonely. Swapping the arguments finds fire
    // without flames one way and flames without fire the other.
    static int CountLonely(const std::vector<Vec2>& places, const std::vector<Vec2>& others) {
        constexpr float NEAR = 0.35f;
        return int(std::ranges::count_if(places, [&](Vec2 place) {
            return std::ranges::none_of(others, [place](Vec2 other) { return Distance(place, other) < NEAR; });
        }));
    }
};

// How far from a point something is drawn.
struct Extent {
    float left = 0, right = 0, down = 0;

    // Draws the renderer into a list of its own and reads the reach from the vertices, so it
    // measures the picture itself and not a size that some object claims to have.
    void Add(Renderer& renderer, Vec2 middle) {
        constexpr float PIXELS = 4000, PER_UNIT = 200, SEEN = 40;
        static DrawList list;
        list.Begin({PIXELS, PIXELS});
        // Puts middle at pixel 2000 with 200 pixels to a unit: a point 1.5 to its right lands at
        // 2300, and (2300 - 2000) / 200 turns it back into 1.5 below.
        list.PushView({PER_UNIT, 0, 0, PER_UNIT, PIXELS / 2 - middle.x * PER_UNIT, PIXELS / 2 - middle.y * PER_UNIT});
        renderer.Draw(list);
        renderer.DrawGround(list);
        // A drawing touches the edges of its quad, hardly ever the corners.
        const std::vector<Vertex>& corners = list.Vertices();
        for (size_t i = 0; i < corners.size(); ++i) {
            // Vertices come in fours, one quad each. The partner of the fourth is the first of the
            // same quad: for i = 7 that is 4.
            const Vertex &corner = corners[i], &next = corners[i % 4 == 3 ? i - 3 : i + 1];
            // Nearly transparent corners do not count, else the faint rim of a drawing would widen
            // it.
            if (corner.a < SEEN) continue;
            const Vec2 at = ((corner.position + next.position) / 2 - Vec2{PIXELS / 2, PIXELS / 2}) / PER_UNIT;
            left = std::max(left, -at.x);
            right = std::max(right, at.x);
            down = std::max(down, -at.y);
        }
    }
};

}  // namespace

TEST_F(Fires, BurnWhereTheirFlamesAreSeen) {
    constexpr int MOST_FRAMES = 25;  // the ball may land a moment before or after its blow
    const struct {
        const char* name;
        C unit;
        float x;
        C victim;
        float victimX;
        bool burns = true;
    } cases[] = {
        {"a ball on somebody", C::CannonBall, 0, C::Giant, 0.2f},
        {"on nobody, then it rolls to somebody", C::CannonBall, -1.6f, C::Gladiator, 1.3f},
        {"on a flyer alone", C::CannonBall, -1.6f, C::Angel, -1.4f, false},
        {"before a wall", C::CannonBall, 0.5f, C::NoneClass, 0},
        {"close to a wall", C::CannonBall, 2.4f, C::NoneClass, 0},
        {"on nobody at all", C::CannonBall, -2.5f, C::NoneClass, 0, false},
        {"a bandit", C::Bandit, 0, C::Giant, 0.6f},
        {"an armed dragon", C::BombShip, -1, C::Giant, 0.6f},
    };
    for (const auto& c : cases) {
        OpenField();
        if (c.victim != C::NoneClass) Hold(c.victim, {c.victimX, 0});
        Send(Home(), c.unit, {c.x, 0});
        int burning = 0, unseen = 0, harmless = 0;
        for (int frame = 0; frame < 12 * 60; ++frame) {
            World::Step();
            const std::vector<Vec2> fires = Burning(), flames = Flames();
            burning += !fires.empty();
            unseen += CountLonely(fires, flames);
            harmless += CountLonely(flames, fires);
        }
        // At 60 steps a second a case burns if fire lasted for more than one of the twelve
        // seconds; a shorter flare passes as not burning.
        EXPECT_EQ(burning > 60, c.burns) << c.name << " " << burning;
        EXPECT_LT(unseen, MOST_FRAMES) << "frames of fire without flames: " << c.name;
        EXPECT_LT(harmless, MOST_FRAMES) << "frames of flames without fire: " << c.name;
    }
}

// Puts the unit before a giant, makes it show its area, and takes the widest extent of the named
// drawing over four seconds.
void Areas::ExpectDrawnAsWideAsItReaches(const Area& area) {
    const Ref<ClientSoldier> unit = Put(Home(), area.unit, {-2, 1});
    const Ser_Soldier record = unit->Design_Data;
    const Vec2 place = unit->Place(), reach = area.reach(record);
    // At most 2 ahead, and nearer if the unit reaches less: Range 1.2 puts the giant at x = -0.8.
    const Ref<ClientSoldier> target = Put(Enemy(), C::Giant, {-2 + std::min(record.Range, 2.0f), 1});
    if (record.Race == SOLDIER_RACE::Spell || record.Race == SOLDIER_RACE::Titan || area.unit == C::Bandit)
        Home().Army.back()->SetDeployState();
    else
        unit->SetAttackState(target, place, false, 1);
    Extent drawn;
    for (int frame = 0; frame < 4 * 60; ++frame) {
        World::Step();
        for (Renderer* renderer : Renderer::All()) {
            if (!renderer->IsActive() || renderer->IsInInterface()) continue;
            // The renderer may sit deep inside the drawing, so its parents are searched upwards
            // for the name; the search ends with null if none has it.
            Ref<Object> marked = &renderer->object();
            while (marked && marked->Name() != area.drawing) marked = marked->Parent();
            if (marked) drawn.Add(*renderer, area.isAheadOnly ? place : marked->transform.Position().xy());
        }
    }
    const std::string name = std::string(NameOf(area.unit)) + "'s " + std::string(area.drawing);
    // 15 percent, but at least 0.16: a reach of 1 gives 0.16, a reach of 2 gives 0.3.
    const auto tolerance = [](float reached) { return std::max(0.16f, 0.15f * reached); };
    // What flies in from one side does not count.
    EXPECT_NEAR(area.isAheadOnly ? drawn.right : std::min(drawn.left, drawn.right), reach.x, tolerance(reach.x))
        << name;
    if (reach.y > 0) EXPECT_NEAR(drawn.down, reach.y, tolerance(reach.y)) << name;
    // Rows share names of drawings, so both squads go and three seconds pass before the next row
    // measures.
    Home().RemoveTeamFromKingdom(unit->TeamID);
    Enemy().RemoveTeamFromKingdom(target->TeamID);
    RunFor(3);
}

TEST_F(Areas, AreDrawnAsWideAsTheyReach) {
    for (const Area& area : AREAS) ExpectDrawnAsWideAsItReaches(area);
}

TEST_F(Areas, AWiderLaneThatIsPublishedIsDrawnWider) {
    World::Clear();  // tables are kept while a battle needs them
    const EditedTables wider({{"Core", 0, "range_aoe_width", "630"}});
    // The fixture was set up with the usual tables, so it is built again while the edited ones
    // hold.
    SetUp();
    ExpectDrawnAsWideAsItReaches(*std::ranges::find(AREAS, C::Core, &Area::unit));
    // Has to come before wider goes out of scope at the end of the test.
    World::Clear();
}
