/*
 * Tells where a squad may be put and whether a fence bars a way, out of the fixed rectangles of
 * BattlefieldLayout and the places of the views. Initialize takes over the field's box and makes a
 * fixed body of each fence; from then on UpdateFieldController works out the right-hand limit
 * anew. The deploy checks move nothing themselves: CheckDeployInField returns a corrected centre,
 * the others report what is touched, and the caller acts on it.
 */
#include "battle/client/FieldController.h"

#include <algorithm>
#include <array>

#include "battle/client/ClientCastle.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/sim/BattlefieldLayout.h"
#include "battle/views/ClientSoldier.h"
#include "engine/draw/Camera.h"
#include "engine/ui/UiRect.h"

REGISTER_COMPONENT(FieldController);

static const BattlefieldLayout& Layout() {
    return BattlefieldLayout::Get();
}

static Ref<ClientKingdom> HomeKingdom() {
    return GameManagerController::Instance->Client_GC->HomeKingdom();
}
static Ref<ClientKingdom> EnemyKingdom() {
    return GameManagerController::Instance->Client_GC->EnemyKingdom();
}

// A kingdom that has not arrived counts as one whose wall still stands, so the narrow limit and
// closed fences hold until then.
static bool IsWallDown(const Ref<ClientKingdom>& kingdom) {
    return kingdom && kingdom->Pillars[1]->IBattleObjectIsDead();
}

// Edges that merely meet count as touching: spans 0 to 2 and 2 to 4 touch at 2.
static bool Touches(const Rect& a, const Rect& b) {
    return a.x <= b.xMax() && b.x <= a.xMax() && a.y <= b.yMax() && b.y <= a.yMax();
}

// The ground that one unit of a squad takes.
static Rect UnitBox(const ClientSoldier& soldier) {
    // The offset moves the centre and BoundRange is the whole side, not half of it. A unit at (3,
    // 1) with offset (0, 0.5) and range 1 takes the ground from (2.5, 1) to (3.5, 2).
    const Ser_Soldier& record = soldier.Design_Data;
    const Vec2 center = soldier.Place() + Vec2{record.BoundOffsetX, record.BoundOffsetY};
    const float side = record.BoundRange;
    return {center.x - side / 2, center.y - side / 2, side, side};
}

// Tested unit by unit: an obstacle that fits into a gap between the units does not count, and a
// squad without units touches nothing.
static bool AnyUnitTouches(const ClientTeamSoldier& team, const Rect& box) {
    return std::ranges::any_of(team.Soldiers,
                               [&](const Ref<ClientSoldier>& soldier) { return Touches(UnitBox(*soldier), box); });
}

void FieldController::Describe(Fields& f) {
    f("menuArea", menuArea);
}

void FieldController::Initialize() {
    BoxField = Layout().field;
    LimitPos = {Layout().minLimitX, 0};
    using namespace CustomPhysics;
    for (const Rect& fence : Layout().fences)
        FencePartBodys.push_back({PHYSICS_BODY_TYPE::AABB,
                                  nullptr,
                                  VellPhysicsBody::FIXED_MASS,
                                  0,
                                  0,
                                  Vec3(fence.width, fence.height),
                                  fence.Center(),
                                  {}});
}

void FieldController::UpdateFieldController(float) {
    // CheckDeployInField reads this stored limit, so a change of _canSpawnMaxField or a fallen
    // wall counts there only after the next update.
    LimitPos = GetLimitPos();
}

Vec3 FieldController::GetLimitPos() const {
    // Comes first: such a card is not held back by a standing wall.
    if (_canSpawnMaxField) return {Layout().maxMapSpawnX, 0};
    return {HomeKingdom() && IsWallDown(EnemyKingdom()) ? Layout().maxCastleLimitX : Layout().minLimitX, 0};
}

// ---- where a squad may be put ----

Vec3 FieldController::CheckDeployInField(const ClientTeamSoldier& team) const {
    const Vec2 half = team.GetSizeBound() / 2;
    Vec3 place = team.transform().Position();
    // The squad's edges are compared but its centre is moved. With the field starting at -10 and a
    // half width of 1, a centre at -9.5 would reach -10.5 and is set to -9. To the right LimitPos
    // counts instead of the field's own edge.
    if (place.x - half.x < BoxField.x)
        place.x = BoxField.x + half.x;
    else if (place.x + half.x > LimitPos.x)
        place.x = LimitPos.x - half.x;
    if (place.y - half.y < BoxField.y)
        place.y = BoxField.y + half.y;
    else if (place.y + half.y > BoxField.yMax())
        place.y = BoxField.yMax() - half.y;
    return place;
}

bool FieldController::checkDeployOnMenuArea(const ClientTeamSoldier& team) const {
    const Ref<Camera> camera = Camera::Main();
    if (!menuArea || !camera) return false;
    const std::array<Vec2, 4> corners = menuArea->WorldCorners();
    // Corners 0 and 2 lie opposite each other and serve as the low and high end. They go through
    // the camera because the units' boxes are in world coordinates.
    const Vec2 low = camera->ToWorld(corners[0]).xy(), high = camera->ToWorld(corners[2]).xy();
    return AnyUnitTouches(team, {low.x, low.y, high.x - low.x, high.y - low.y});
}

std::optional<FieldController::Circle> FieldController::CheckDeployOnCastle(const ClientTeamSoldier& team) const {
    if (team.TeamType == SOLDIER_TYPE::AIR) return std::nullopt;
    for (const Ref<ClientKingdom>& kingdom : {HomeKingdom(), EnemyKingdom()}) {
        if (!kingdom) continue;
        const Rect castle = kingdom->GetMainCastle()->BoundBox();
        // The test is made with the castle's box, the answer is a circle: a box 4 wide gives
        // radius 2. A squad that touches both castles gets the home one, which is asked first.
        if (AnyUnitTouches(team, castle)) return Circle{castle.Center(), castle.width / 2};
    }
    return std::nullopt;
}

// Fences push squads away even after their wall has fallen.
std::optional<Rect> FieldController::CheckDeployOnWall(const ClientTeamSoldier& team) const {
    if (team.TeamType == SOLDIER_TYPE::AIR) return std::nullopt;
    for (const Rect& fence : Layout().fences)
        if (AnyUnitTouches(team, fence)) return fence;
    return std::nullopt;
}

// ---- what the simulation and the alerts ask ----

bool FieldController::CheckLineIntersectWithFence(Vec2 from, Vec2 to) const {
    // Each side's flag is true while its wall stands, so the answer can change during a battle.
    return Layout().IsWayFenced(from, to, !IsWallDown(HomeKingdom()), !IsWallDown(EnemyKingdom()));
}

bool FieldController::CheckSoldierIntersectWithFence(Vec2 position, float side) const {
    // No wall state goes in here, unlike in the check of a line above.
    return Layout().TouchesFence(position, side);
}
