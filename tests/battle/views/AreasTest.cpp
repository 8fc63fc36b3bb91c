// What marks the ground covers what it reaches in the match.
#include <set>

#include "EmptyField.h"
#include "battle/sim/HeadlessBattle.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Renderer.h"

namespace {

using C = SOLDIER_CLASS;
constexpr float LANE = 0.707f;  // share of a reach that counts up and down the field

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
         return Vec2{Vec2{r.Range, r.RangeBack}.Length(), 0};
     },
     true},
    {C::Thornbark, "TitanCrater",
     [](const Ser_Soldier& r) {
         return Vec2{r.BoundRange + r.Range, 0};
     }},
};

class Areas : public EmptyField {};

// How far from a point something is drawn.
struct Extent {
    float left = 0, right = 0, down = 0;

    void Add(Renderer& renderer, Vec2 middle) {
        constexpr float PIXELS = 4000, PER_UNIT = 200, SEEN = 40;
        static DrawList list;
        list.Begin({PIXELS, PIXELS});
        list.PushView({PER_UNIT, 0, 0, PER_UNIT, PIXELS / 2 - middle.x * PER_UNIT, PIXELS / 2 - middle.y * PER_UNIT});
        renderer.Draw(list);
        renderer.DrawGround(list);
        // A drawing touches the edges of its quad, hardly ever the corners.
        const std::vector<Vertex>& corners = list.Vertices();
        for (size_t i = 0; i < corners.size(); ++i) {
            const Vertex &corner = corners[i], &next = corners[i % 4 == 3 ? i - 3 : i + 1];
            if (corner.a < SEEN) continue;
            const Vec2 at = ((corner.position + next.position) / 2 - Vec2{PIXELS / 2, PIXELS / 2}) / PER_UNIT;
            left = std::max(left, -at.x);
            right = std::max(right, at.x);
            down = std::max(down, -at.y);
        }
    }
};

}  // namespace

TEST_F(Areas, AreDrawnAsWideAsTheyReach) {
    for (const Area& area : AREAS) {
        const Ref<ClientSoldier> unit = Put(Home(), area.unit, {-2, 1});
        const Ser_Soldier record = unit->Design_Data;
        const Vec2 place = unit->Place(), reach = area.reach(record);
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
                Ref<Object> marked = &renderer->object();
                while (marked && marked->Name() != area.drawing) marked = marked->Parent();
                if (marked) drawn.Add(*renderer, area.isAheadOnly ? place : marked->transform.Position().xy());
            }
        }
        const std::string name = std::string(NameOf(area.unit)) + "'s " + std::string(area.drawing);
        const auto tolerance = [](float reached) { return std::max(0.16f, 0.15f * reached); };
        // What flies in from one side does not count.
        EXPECT_NEAR(area.isAheadOnly ? drawn.right : std::min(drawn.left, drawn.right), reach.x, tolerance(reach.x))
            << name;
        if (reach.y > 0) EXPECT_NEAR(drawn.down, reach.y, tolerance(reach.y)) << name;
        Home().RemoveTeamFromKingdom(unit->TeamID);
        Enemy().RemoveTeamFromKingdom(target->TeamID);
        RunFor(3);
    }
}
