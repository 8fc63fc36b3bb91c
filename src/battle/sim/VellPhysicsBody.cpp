/*
 * Detects overlaps between circles and boxes and answers them with impulses. UpdatePhysics picks
 * the test for the pair, which fills a Manifold, and ResolveCollision turns that into new
 * velocities. A body keeps no motion of its own: position and velocity are read from its Entity
 * and written back to it, and a body without one stands still.
 */
#include "battle/sim/VellPhysicsBody.h"

#include <algorithm>

namespace CustomPhysics {
namespace {
float Dot(Vec3 a, Vec3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
}  // namespace

AABB::AABB(Vec3 center, float width, float height)
    : Min(center.x - width / 2, center.y - height / 2), Max(center.x + width / 2, center.y + height / 2) {}

VellPhysicsBody::VellPhysicsBody(PHYSICS_BODY_TYPE type, IPhysicsBody* entity, float mass, float restitution,
                                 float radius, Vec3 boxSize, Vec3 fixedPosition, SOLDIER_CLASS soldierClass)
    : BodyType(type),
      Entity(entity),
      Mass(mass),
      InvertMass(mass > 0 ? 1 / mass : 0),
      Restitution(restitution),
      Radius(radius),
      BoxSize(boxSize),
      FixedPosition(fixedPosition),
      Kind(soldierClass) {}

Vec3 VellPhysicsBody::Position() const {
    return Entity != nullptr ? Entity->GetPhysicsBodyPosition() : FixedPosition;
}
Vec3 VellPhysicsBody::GetVelocity() const {
    return Entity != nullptr ? Entity->GetPhysicsBodyVelocity() : Vec3();
}
void VellPhysicsBody::SetVelocity(Vec3 velocity, SOLDIER_CLASS interactiveClass) {
    if (Entity != nullptr) Entity->SetPhysicsBodyVelocity(velocity, interactiveClass);
}
void VellPhysicsBody::AddImpulseForce(Vec3 velocity) {
    if (Entity != nullptr) Entity->AddImpulsePhysicForce(velocity);
}
Circle VellPhysicsBody::GetCircleBound() const {
    return {Position(), Radius};
}
AABB VellPhysicsBody::GetAABBBound() const {
    return {Position(), BoxSize.x, BoxSize.y};
}

bool VellPhysicsBody::CheckColliderCircleVsCircle(const Circle& c1, const Circle& c2) {
    const float reach = c1.Radius + c2.Radius;
    // Compares squares to spare the root, in the plane only; circles that just touch count.
    return reach * reach >= (c1.Center - c2.Center).xy().LengthSquared();
}

void VellPhysicsBody::UpdatePhysics(VellPhysicsBody& body) {
    if (BodyType != PHYSICS_BODY_TYPE::CIRCLE) return;
    if (body.BodyType == PHYSICS_BODY_TYPE::AABB) {
        // The box has to be ObjectA, because AABBVsCircle takes the box size from A and the radius
        // from B.
        Manifold m{.ObjectA = &body, .ObjectB = this, .Penetration = 0, .Normal = {}};
        if (AABBVsCircle(m)) ResolveCollision(m);
    } else if (CheckColliderCircleVsCircle(GetCircleBound(), body.GetCircleBound())) {
        Manifold m{.ObjectA = this, .ObjectB = &body, .Penetration = 0, .Normal = {}};
        if (CircleVsCircle(m)) ResolveCollision(m);
    }
}

bool VellPhysicsBody::CircleVsCircle(Manifold& m) {
    const Vec3 way = m.ObjectB->Position() - m.ObjectA->Position();
    const float reach = m.ObjectA->Radius + m.ObjectB->Radius, distance = way.Length();
    if (distance > reach) return false;
    m.Penetration = reach - distance;
    // The normal points from A to B. Two bodies on the same spot have no direction, so one is
    // chosen to avoid dividing by 0.
    m.Normal = distance > 0 ? way / distance : Vec3(1, 0);
    return true;
}

bool VellPhysicsBody::AABBVsCircle(Manifold& m) {
    const Vec2 way = (m.ObjectB->Position() - m.ObjectA->Position()).xy();
    const AABB box = m.ObjectA->GetAABBBound();
    const Vec2 half{(box.Max.x - box.Min.x) / 2, (box.Max.y - box.Min.y) / 2};
    // Clamping finds the box's nearest point, and changes nothing exactly when the circle's centre
    // is inside. For half sizes 2 and 1 and a centre at (3, 0.5) it is (2, 0.5), at distance 1.
    Vec2 closest{std::clamp(way.x, -half.x, half.x), std::clamp(way.y, -half.y, half.y)};
    const bool isInside = closest == way;
    if (isInside) {
        // Out through the nearer pair of sides.
        if (std::fabs(way.x) > std::fabs(way.y))
            closest.x = closest.x > 0 ? half.x : -half.x;
        else
            closest.y = closest.y > 0 ? half.y : -half.y;
    }
    const float distance = (way - closest).Length();
    if (distance > m.ObjectB->Radius && !isInside) return false;
    m.Penetration = m.ObjectB->Radius - distance;
    m.Normal = isInside ? -way : way;
    return true;
}

void VellPhysicsBody::ResolveCollision(const Manifold& m) {
    VellPhysicsBody &a = *m.ObjectA, &b = *m.ObjectB;
    // Both velocities are read before either is written, so that the second result does not build
    // on the first.
    const Vec3 velocityA = a.GetVelocity(), velocityB = b.GetVelocity();
    const float approach = Dot(velocityA - velocityB, m.Normal);
    const float invertMass = a.InvertMass + b.InvertMass;
    // Bodies already moving apart are left alone, and two immovable ones would divide by 0.
    if (approach < 0 || invertMass == 0) return;
    // With a normal of length 1, both masses 1 and no restitution, A moving at 2 into a resting B
    // gives an impulse of 1, and both go on at 1.
    const Vec3 impulse = m.Normal * (approach * (1 + std::min(a.Restitution, b.Restitution)) / invertMass);
    a.SetVelocity(velocityA - impulse * a.InvertMass, b.Kind);
    b.SetVelocity(velocityB + impulse * b.InvertMass, a.Kind);
}

void VellPhysicsBody::AddImpulseRadiusForce(Vec3 center, float radius, float power) {
    const Vec3 way = Position() - center;
    const float distance = way.Length();
    const Vec3 direction = distance > 0 ? way / distance : Vec3(0, 1);
    // The push fades evenly towards the rim: radius 4, distance 1, power 2 and mass 1 give 6, and
    // from the radius outwards it is 0.
    AddImpulseForce(direction * (power * std::clamp(radius - distance, 0.0f, radius) * InvertMass));
}

}  // namespace CustomPhysics
