/*
 * Moves balls by their velocity and lets touching ones bounce. Each ball steers towards a released
 * click if it may move, then advances and slows down by itself. The controller compares the balls
 * of its list in pairs; a contact's normal travels in a Manifold to ResolveCollision, which
 * changes the two velocities and leaves the positions alone. AddForceController works on that same
 * list.
 */
#include "debug/trials/PhysicsScene.h"

#include "debug/trials/Mouse.h"
#include "engine/draw/Camera.h"

namespace trials {

REGISTER_COMPONENT(TestVellPhysics);
REGISTER_COMPONENT(PhysicsController);
REGISTER_COMPONENT(AddForceController);

static float Dot(Vec3 a, Vec3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

void TestVellPhysics::Describe(Fields& f) {
    f("CanMove", CanMove);
    f("Restitution", Restitution);
    f("Mass", Mass);
    f("Speed", Speed);
    f("Radius", Radius);
    f("AABBSizeX", AABBSizeX);
    f("AABBSizeY", AABBSizeY);
}

void TestVellPhysics::Update(float dt) {
    if (const auto mouse = MouseThat(Touch::Ended); mouse && CanMove) {
        DesPos = Camera::Main()->ToWorld(*mouse);
        Normal = (DesPos - transform().Position()).Normalized();
        Velocity = Normal * Speed;
    }
    transform().SetPosition(transform().Position() + Velocity * dt);
    // Acts once a call, whatever dt is: 100 calls leave about 37 % of the speed.
    Velocity *= 0.99f;
}

AABB TestVellPhysics::GetAABBBound() const {
    const Vec2 center = transform().Position().xy(), half{AABBSizeX / 2, AABBSizeY / 2};
    return {center - half, center + half};
}

void TestVellPhysics::AddRadiusForce(Vec3 center, float radius, float power) {
    const Vec3 away = transform().Position() - center;
    // Strongest at the center and 0 from the radius outwards: with radius 2, a ball 0.5 away gets
    // 1.5.
    const float strength = std::clamp(radius - away.Length(), 0.0f, radius);
    // A ball exactly on the center has no direction away from it, so it goes up.
    const Vec3 direction = away == Vec3{} ? Vec3{0, 1} : away.Normalized();
    Velocity += direction * power * strength * Invert_Mass;
}

void PhysicsController::Update(float) {
    // Each pair comes up in both orders. Once resolved, the two no longer approach, so the second
    // visit changes nothing unless another ball has pushed them together meanwhile.
    for (const Ref<TestVellPhysics>& a : Balls)
        for (const Ref<TestVellPhysics>& b : Balls) {
            if (a == b || !CheckColliderCircleVsCircle(a->GetCircleBound(), b->GetCircleBound())) continue;
            if (Manifold m{a, b}; CircleVsCircle(m)) ResolveCollision(m);
        }
}

bool PhysicsController::CheckColliderCircleVsCircle(const Circle& c1, const Circle& c2) {
    const float reach = c1.Radius + c2.Radius;
    return reach * reach >= (c1.Center - c2.Center).xy().LengthSquared();
}

bool PhysicsController::CircleVsCircle(Manifold& m) {
    const Vec3 n = m.ObjectB->transform().Position() - m.ObjectA->transform().Position();
    const float reach = m.ObjectA->Radius + m.ObjectB->Radius;
    if (Dot(n, n) > reach * reach) return false;
    // Equal centers would divide by 0; the x axis stands in.
    m.Normal = n.Length() != 0 ? n / n.Length() : Vec3{1, 0};
    return true;
}

bool PhysicsController::AABBVsCircle(Manifold& m) {
    const Vec2 n = (m.ObjectB->transform().Position() - m.ObjectA->transform().Position()).xy();
    const AABB box = m.ObjectA->GetAABBBound();
    const Vec2 extent = (box.Max - box.Min).xy() / 2;
    Vec2 closest{std::clamp(n.x, -extent.x, extent.x), std::clamp(n.y, -extent.y, extent.y)};
    const bool isInside = closest == n;
    if (isInside && std::abs(n.x) > std::abs(n.y))
        closest.x = closest.x > 0 ? extent.x : -extent.x;
    else if (isInside)
        closest.y = closest.y > 0 ? extent.y : -extent.y;

    const Vec2 normal = n - closest;
    const float radius = m.ObjectB->Radius;
    if (!isInside && normal.LengthSquared() > radius * radius) return false;
    m.Normal = isInside ? -n : n;
    m.Penetration = radius - normal.Length();
    return true;
}

void PhysicsController::ResolveCollision(const Manifold& m) {
    TestVellPhysics &a = *m.ObjectA, &b = *m.ObjectB;
    const float along = Dot(a.Velocity - b.Velocity, m.Normal), inverseMasses = a.Invert_Mass + b.Invert_Mass;
    // Below 0 the two already part. Two balls of mass 0 have no inverse mass to divide by.
    if (along < 0 || inverseMasses == 0) return;
    // Masses 1, restitution 1, a at speed 5 towards a resting b: j = 5 * 2 / 2 = 5, so a stops and
    // b leaves with 5.
    const float j = along * (1 + std::min(a.Restitution, b.Restitution)) / inverseMasses;
    a.Velocity -= m.Normal * (a.Invert_Mass * j);
    b.Velocity += m.Normal * (b.Invert_Mass * j);
}

void AddForceController::Update(float) {
    if (!MouseThat(Touch::Ended)) return;
    // The push starts from this object's own position, not from the mouse.
    for (const Ref<TestVellPhysics>& ball : PhysicsGC->Balls) ball->AddRadiusForce(transform().Position(), 2, 2);
}

}  // namespace trials
