// Where the AI puts a card. All places are as if it stood on the right: the enemy comes from smaller x.
#include <algorithm>
#include <limits>

#include "ai/AIManager.h"
#include "ai/Squads.h"
#include "ai/ZavudireAI_P4.h"
#include "battle/sim/BattlefieldLayout.h"
#include "design/Structures.h"

using namespace Squads;

// Turns a card into a point on the field. GetSoldierPosition chooses by state and card where the
// point comes from: a fixed area, the front limit, the enemy before a wave, or the deploy rules in
// TeamAIDeployDesignList_. A rule names an anchor, such as a wall, a crowd or an enemy, and an
// offset from it. An empty optional means that this way gave nothing, so the next rule or the
// fallback has its turn. ValidateDeployPosition then accepts, moves or refuses the point. The
// state must be set before, and since points are drawn from the manager's Random, equal situations
// can give different places.
constexpr float MIDDLE_ROW = 0.4f;
constexpr float CROWD_RADIUS = 1;
// From this range on, a unit that defends the wall stands in the ranger areas instead of at the
// wall itself.
constexpr float SHORTEST_RANGED = 0.2f;
constexpr float WAVE_BEHIND_ENEMY = 1.2f;  // he walks on until it pushes

// The room that a squad takes.
static Vec2 FootprintOf(const Ser_Soldier& design) {
    // Width along x, then height along y. With a BoundRange of 0.2, size 2 takes 0.2 by 0.4 and
    // size 4 takes 0.4 by 0.4; an unlisted size ignores BoundRange.
    const float unit = design.BoundRange;
    switch (design.Size) {
        case 1: return {unit, unit};
        case 2: return {unit, 2 * unit};
        case 3: return {1.25f * unit, 1.25f * unit};
        case 4: return {2 * unit, 2 * unit};
        default: return {0.3f, 0.3f};
    }
}

ZavudireAI_P4::Position ZavudireAI_P4::GetSoldierPosition(const AICharacterKind& card) const {
    const AIPlaces& places = design::FromTables<AIPlaces>();
    const Vec2 furthest = GetFurthestPosition();
    // With enemies about, the substitute place is before the own wall; on an empty field it is as
    // far forward as allowed.
    const Vec2 fallback = CheckHaveEnemy() ? SomewhereIn(places.beforeOwnWall) : furthest;

    std::optional<Vec2> place;
    if (State_ == AI_STATE::BEGINNING)
        place = SomewhereIn(places.beforeOwnWall);
    else if (State_ == AI_STATE::RUSH_ATTACK)
        place = furthest;
    else if (card.Kind.SoldierClass == SOLDIER_CLASS::DefendingWave)
        place = GetWavePosition();
    else
        place = GetDetailAIDesignPositionForState(card);
    // A spell skips the limits below, so it may land beyond the front limit or on a fence.
    if (place && card.IsSpell()) return {*place, true};
    // The check may also move the place, so the comparison with the front limit below sees the
    // moved one.
    if (!place || !ValidateDeployPosition(*place, card.design_data)) return {fallback, false};
    // A valid place beyond the front limit is swapped for the fallback but still counts as a
    // result. With the enemy wall standing the limit is x = 0, so a place at -0.5 is swapped.
    return {place->x >= furthest.x ? *place : fallback, true};
}

Vec2 ZavudireAI_P4::SomewhereIn(const Rect& area) const {
    Random& chance = Manager().Chance();
    const float x = chance.Real(area.x, area.xMax());
    return {x, chance.Real(area.y, area.yMax())};
}

Vec2 ZavudireAI_P4::GetFurthestPosition() const {
    // While the enemy wall stands, units go no further than the middle line; once it has fallen,
    // the limit moves into the enemy's half.
    return {EnemyKingdom().HasWall() ? 0 : -BattlefieldLayout::Get().maxCastleLimitX, MIDDLE_ROW};
}

// Without a wall the area at the castle takes its place, so THE_WALL gives an anchor in either
// case.
Vec2 ZavudireAI_P4::GetTheWallPosition() const {
    const AIPlaces& places = design::FromTables<AIPlaces>();
    return SomewhereIn(Kingdom().HasWall() ? places.beforeOwnWall : places.atOwnCastle);
}

// Keeps x and takes only y from the drawn point, from the upper or the lower band with about even
// odds.
Vec2 ZavudireAI_P4::GetSideOfPosition(Vec2 position) const {
    const AIPlaces& places = design::FromTables<AIPlaces>();
    return {position.x, SomewhereIn(Manager().Chance().Unit() >= 0.5f ? places.topBand : places.bottomBand).y};
}

std::optional<Vec2> ZavudireAI_P4::GetFurthestPositionForRushAttack() const {
    const ServerSoldier* const front = FindFront(Kingdom(), IsActive, IsNoSpell);
    return front == nullptr ? std::nullopt : std::optional(Vec2{PlaceOf(front->GetPosition()).x, MIDDLE_ROW});
}

std::optional<Vec2> ZavudireAI_P4::GetMeleeUnitPosition() const {
    const auto isMelee = [](const ServerTeamSoldier& team) { return IsActive(team) && team.GetIsMeleeType(); };
    const ServerSoldier* const front = FindFront(Kingdom(), isMelee, Anybody);
    return front == nullptr ? std::nullopt : std::optional(PlaceOf(front->GetPosition()));
}

// A wave pushes those before it, in its own row and on the ground.
std::optional<Vec2> ZavudireAI_P4::GetWavePosition() const {
    // Only while defending is there a place for a wave; in other states GetSoldierPosition falls
    // back and reports no result.
    if (State_ != AI_STATE::DEFEND && State_ != AI_STATE::DEAD_WALL) return std::nullopt;
    const auto isOnGround = [](const ServerTeamSoldier& team) {
        return IsActive(team) && team.TeamType == SOLDIER_TYPE::GROUND;
    };
    const ServerSoldier* const front = FindFront(EnemyKingdom(), isOnGround, IsNoSpell);
    if (front == nullptr) return std::nullopt;
    // Keeps the enemy's row, or the wave would pass it by. An enemy at x = 0.5 puts the wave at
    // 1.7, between it and the own castle.
    return GetBackOfPosition(PlaceOf(front->GetPosition()), WAVE_BEHIND_ENEMY);
}

std::optional<Vec2> ZavudireAI_P4::GetDetailAIDesignPositionForState(const AICharacterKind& card) const {
    // Titans share their rules by race; any other card needs a rule of its own.
    const auto isFor = [&](const AIDeployDesign& rule) {
        return rule.State == State_ &&
               (card.IsTitan() ? rule.Kind.SoldierRace == SOLDIER_RACE::Titan : rule.Kind.IsSameCard(card.Kind));
    };
    using enum AI_POSITION_TARGET;
    // Both lanes always have room: with a fixed order the second would never be used.
    const bool isTopFirst = Manager().Chance().Int(0, 2) == 0;
    // The order of targets is the priority, and within one target the order of the list decides. A
    // rule whose anchor is not on the field gives nothing, and the search goes on.
    for (const AI_POSITION_TARGET target :
         {NEAR, SIDE, FRONT, BEHIND, MAX_RANGE, DIRECT, isTopFirst ? TOP : BOTTOM, isTopFirst ? BOTTOM : TOP})
        for (const AIDeployDesign& rule : TeamAIDeployDesignList_)
            if (rule.PositionTarget == target && isFor(rule))
                if (const std::optional<Vec2> place = GetDeployPositionRelativeDesign(rule, card)) return place;
    return std::nullopt;
}

std::optional<Vec2> ZavudireAI_P4::GetDeployPositionRelativeDesign(const AIDeployDesign& rule,
                                                                   const AICharacterKind& card) const {
    // The anchor must exist even for TOP and BOTTOM, which then ignore its place.
    const std::optional<Anchor> anchor = FindAnchor(rule.DeployPlace);
    if (!anchor) return std::nullopt;
    const AIPlaces& places = design::FromTables<AIPlaces>();
    Random& chance = Manager().Chance();
    const float range = card.design_data.Range, width = FootprintOf(card.design_data).x;
    const bool isAllAttack = State_ == AI_STATE::ALL_ATTACK;
    Vec2 place = anchor->place;
    switch (rule.PositionTarget) {
        case AI_POSITION_TARGET::FRONT: place = GetFrontOfPosition(place, 2 * width); break;
        case AI_POSITION_TARGET::BEHIND: place = GetBackOfPosition(place, 2 * width); break;
        // Same offset as BEHIND, but tried earlier; only at the castle does it mean one of the
        // ranger areas.
        case AI_POSITION_TARGET::NEAR:
            if (rule.DeployPlace == AI_DEPLOY_PLACE::THE_CASTLE)
                place = SomewhereIn(places.rangerDefence[size_t(chance.Int(0, 2))]);
            else
                place = GetNearOfPosition(place, 2 * width);
            break;
        case AI_POSITION_TARGET::SIDE: place = GetSideOfPosition(place); break;
        case AI_POSITION_TARGET::MAX_RANGE:
            // Only the two ATK_..._ENEMY anchors carry an enemy. Others scatter by the card's own
            // range.
            if (anchor->enemy == nullptr) {
                place.y = chance.Real(place.y, place.y + range);
                place.x += chance.Real(0, range);
            } else if (anchor->enemy->Race != SOLDIER_RACE::Spell) {
                // Scatters by the enemy's range, and the card's own range is added at the end. An
                // enemy at x = 0.5 with reach 0.6 and a card with range 1 give x from 1.5 to 2.1.
                const float reach = anchor->enemy->Range;
                place.y = chance.Real(place.y - reach / 2, place.y + reach / 2);
                place.x += chance.Real(0, reach);
            }
            break;
        case AI_POSITION_TARGET::DIRECT: break;
        case AI_POSITION_TARGET::TOP:
        case AI_POSITION_TARGET::BOTTOM:
            // The areas exist for the two attack states alone: index 0 is ATTACK, index 1 is
            // ALL_ATTACK.
            if (!isAllAttack && State_ != AI_STATE::ATTACK) return std::nullopt;
            place =
                SomewhereIn((rule.PositionTarget == AI_POSITION_TARGET::TOP ? places.top : places.bottom)[isAllAttack]);
            break;
    }
    // FIELD has no soldier or building behind it, so no range is added.
    if (rule.DeployPlace == AI_DEPLOY_PLACE::FIELD) return place;
    // Replaces whatever the position target worked out above.
    if (State_ == AI_STATE::DEFEND && rule.DeployPlace == AI_DEPLOY_PLACE::THE_WALL && range >= SHORTEST_RANGED)
        return SomewhereIn(places.rangerDefence[size_t(chance.Int(0, int(places.rangerDefence.size())))]);
    // Steps back by the card's range, so that it can fight from behind its anchor. BEHIND with
    // anchor 1, width 0.3 and range 0.8 gives 1 + 0.6 + 0.8 = 2.4. DIRECT stays exactly on the
    // anchor.
    if (rule.PositionTarget != AI_POSITION_TARGET::DIRECT) place.x += range;
    return place;
}

// ---- anchors ----

std::optional<ZavudireAI_P4::Anchor> ZavudireAI_P4::FindAnchor(AI_DEPLOY_PLACE place) const {
    const AIPlaces& places = design::FromTables<AIPlaces>();
    // Turns a failed search into no anchor. The soldier is kept only where MAX_RANGE is to use its
    // range.
    const auto at = [&](const ServerSoldier* soldier, bool isTarget) {
        return soldier == nullptr
                   ? std::nullopt
                   : std::optional(Anchor{PlaceOf(soldier->GetPosition()), isTarget ? soldier : nullptr});
    };
    switch (place) {
        case AI_DEPLOY_PLACE::GROUP_OF_MELEE: return FindCrowd(Crowd::Melee);
        case AI_DEPLOY_PLACE::GROUP_OF_RANGE: return FindCrowd(Crowd::Ranged);
        case AI_DEPLOY_PLACE::THE_WALL: return Anchor{GetTheWallPosition()};
        case AI_DEPLOY_PLACE::TANKER: return GetTankerPosition();
        case AI_DEPLOY_PLACE::FARTHEST_UNIT_WHICH_ATK_TOWER:
            return at(FindFront(Kingdom(), IsLiving, IsNoSpell), false);
        case AI_DEPLOY_PLACE::ATK_UNIT: return at(GetAtkUnitPosition(), false);
        case AI_DEPLOY_PLACE::THE_CASTLE: return Anchor{SomewhereIn(places.atOwnCastle)};
        case AI_DEPLOY_PLACE::ATK_MELEE_ENEMY: return at(FindFarthestEnemy(Crowd::Melee), true);
        case AI_DEPLOY_PLACE::ATK_RANGE_ENEMY: return at(FindFarthestEnemy(Crowd::Ranged), true);
        case AI_DEPLOY_PLACE::FIELD: return Anchor{};
    }
    return std::nullopt;
}

// The unit with the most others of its kind around it.
std::optional<ZavudireAI_P4::Anchor> ZavudireAI_P4::FindCrowd(Crowd crowd) const {
    const auto isOfKind = [&](const ServerTeamSoldier& team) {
        return IsLiving(team) && team.GetIsMeleeType() == (crowd == Crowd::Melee);
    };
    std::optional<Anchor> best;
    // Starting at 0 with a strict comparison, a lone unit is no crowd, and of equal crowds the
    // first found wins. With soldiers in one row at x = 0, 0.5 and 1.2, the middle one has two
    // neighbours and the others one each.
    int most = 0;
    for (const ServerTeamSoldier* team : Kingdom().TeamSoldiers) {
        if (!isOfKind(*team) || !IsNoSpell(*team->Soldiers.front())) continue;
        for (const ServerSoldier* soldier : team->Soldiers) {
            const Vec2 place = PlaceOf(soldier->GetPosition());
            int neighbours = 0;
            for (const ServerTeamSoldier* other : Kingdom().TeamSoldiers)
                if (isOfKind(*other))
                    for (const ServerSoldier* neighbour : other->Soldiers)
                        neighbours +=
                            neighbour != soldier &&
                            (PlaceOf(neighbour->GetPosition()) - place).LengthSquared() <= CROWD_RADIUS * CROWD_RADIUS;
            if (neighbours <= most) continue;
            most = neighbours;
            best = Anchor{place};
        }
    }
    return best;
}

std::optional<ZavudireAI_P4::Anchor> ZavudireAI_P4::GetTankerPosition() const {
    // Takes the first squad in the list above the limit, not the strongest. Maximum hit points
    // count, so a wounded tanker remains one.
    const int limit = DesignHelper::GetDesignLimitHpForTanker();
    for (const ServerTeamSoldier* team : Kingdom().TeamSoldiers)
        if (IsLiving(*team) && IsNoSpell(*team->Soldiers.front()) && team->Soldiers.front()->GetMaxHp() > limit)
            return Anchor{PlaceOf(team->Soldiers.front()->GetPosition())};
    return std::nullopt;
}

const ServerSoldier* ZavudireAI_P4::GetAtkUnitPosition() const {
    return FindFront(EnemyKingdom(), IsActive, IsNoSpell);
}

// Of each squad it looks at the first soldier that stands further than the one found so far.
const ServerSoldier* ZavudireAI_P4::FindFarthestEnemy(Crowd kind) const {
    const ServerSoldier* best = nullptr;
    // The lowest float, so that soldiers at negative x are found too.
    float x = -std::numeric_limits<float>::max();
    for (const ServerTeamSoldier* team : EnemyKingdom().TeamSoldiers) {
        // Spells are left out of the melee search only; a ranged search may return one, and
        // MAX_RANGE then keeps its place unchanged.
        const bool isMelee = kind == Crowd::Melee;
        if (!IsActive(*team) || team->GetIsMeleeType() != isMelee || (isMelee && team->TeamRace == SOLDIER_RACE::Spell))
            continue;
        for (const ServerSoldier* soldier : team->Soldiers) {
            const float own = PlaceOf(soldier->GetPosition()).x;
            if (soldier->IBattleObjectIsDead() || own <= x) continue;
            best = soldier;
            x = own;
            // On to the next squad, even if a later soldier of this one stands further: squads at
            // {1, 3} and {2} give 1, then 2.
            break;
        }
    }
    return best;
}

// ---- the field's limits ----

static bool Touch(Vec2 center, Vec2 size, const Rect& box) {
    // Edges that just meet count as touching. The size is halved because a footprint lies around
    // its center, while a box starts at its corner.
    return center.x + size.x / 2 >= box.x && center.x - size.x / 2 <= box.xMax() && center.y + size.y / 2 >= box.y &&
           center.y - size.y / 2 <= box.yMax();
}

// True means that the place can be used, perhaps after being moved; on false it is left as it was.
bool ZavudireAI_P4::ValidateDeployPosition(Vec2& place, const Ser_Soldier& design) const {
    const AIPlaces& places = design::FromTables<AIPlaces>();
    const BattlefieldLayout& layout = BattlefieldLayout::Get();
    const Vec2 size = FootprintOf(design);
    // The layout is turned around x = 0 for the home side: a box from -3 to -1 becomes 1 to 3. The
    // areas in AIPlaces need no turning.
    const auto mirrored = [&](const Rect& box) {
        return Kingdom().IsHome() ? Rect{-box.xMax(), box.y, box.width, box.height} : box;
    };
    const auto castleOf = [&](const ServerKingdom& kingdom) {
        const ServerPillar& castle = kingdom.GetMainPillar();
        const Vec2 center = PlaceOf(castle.GetPosition());
        return Rect{center.x - castle.BoundRange, center.y - castle.BoundRange, 2 * castle.BoundRange,
                    2 * castle.BoundRange};
    };
    const Vec2 wanted = place;
    // On a castle the unit is moved instead of refused, and the new place skips the checks further
    // down.
    if (Touch(wanted, size, castleOf(Kingdom()))) {
        place = GetTheWallPosition();
        return true;
    }
    // Comes before the enemy castle's check, so a standing wall keeps units from being moved to
    // the area before it from beyond.
    if (EnemyKingdom().HasWall() && wanted.x < places.beforeEnemyWall.x) return false;
    if (Touch(wanted, size, castleOf(EnemyKingdom()))) {
        place = SomewhereIn(places.beforeEnemyWall);
        return true;
    }
    const Rect field = mirrored(layout.field);
    // The whole footprint must lie inside the field, not just its center.
    if (wanted.x - size.x / 2 < field.x || wanted.x + size.x / 2 > field.xMax() || wanted.y - size.y / 2 < field.y ||
        wanted.y + size.y / 2 > field.yMax())
        return false;
    return std::ranges::none_of(layout.fences, [&](const Rect& fence) { return Touch(wanted, size, mirrored(fence)); });
}
