// Balls on a table, to try the impulse solver by hand: "./run --scene PhysicsTest". It has a solver of its own, which
// may be changed without touching a battle.
#pragma once

#include "foundation/VellGameObject.h"

namespace trials {

struct Circle {
    Vec3 Center;
    float Radius = 0;
};

struct AABB {
    Vec3 Min, Max;
};

class TestVellPhysics : public VellGameObject {
public:
    bool CanMove = false;  // a click sends it there
    float Restitution = 1, Mass = 1, Speed = 5, Radius = 0.5f, AABBSizeX = 1, AABBSizeY = 1;
    Vec3 Normal, Velocity, DesPos;
    float Invert_Mass = 0;

    void Describe(Fields& f) override;
    void Start() override { Invert_Mass = Mass == 0 ? 0 : 1 / Mass; }
    void Update(float dt) override;

    Circle GetCircleBound() const { return {transform().Position().xy(), Radius}; }
    AABB GetAABBBound() const;
    void AddRadiusForce(Vec3 center, float radius, float power);
};

struct Manifold {
    Ref<TestVellPhysics> ObjectA, ObjectB;
    float Penetration = 0;
    Vec3 Normal{};  // from A towards B
};

class PhysicsController : public VellGameObject {
public:
    std::vector<Ref<TestVellPhysics>> Balls;

    void Describe(Fields& f) override { f("Balls", Balls); }
    void Update(float dt) override;

    static bool CheckColliderCircleVsCircle(const Circle& c1, const Circle& c2);
    // Whether the two touch; then the contact is filled in.
    static bool CircleVsCircle(Manifold& m);
    static bool AABBVsCircle(Manifold& m);  // A is the box
    static void ResolveCollision(const Manifold& m);
};

// A click pushes all balls away from it.
class AddForceController : public Component {
public:
    Ref<PhysicsController> PhysicsGC;

    void Describe(Fields& f) override { f("PhysicsGC", PhysicsGC, Needed); }
    void Update(float dt) override;
};

}  // namespace trials
