// A small impulse solver of circles and boxes. Bodies belong to units, or stand fixed (structures, fences). The battle
// step does not run it: units move by their own rules.
#pragma once

#include "battle/sim/BattleEnums.h"
#include "engine/core/Math.h"

namespace CustomPhysics {

enum class PHYSICS_BODY_TYPE { CIRCLE = 0, AABB = 1 };

// What a body follows.
class IPhysicsBody {
public:
    virtual ~IPhysicsBody() = default;
    virtual Vec3 GetPhysicsBodyVelocity() const = 0;
    virtual void SetPhysicsBodyVelocity(Vec3 velocity, SOLDIER_CLASS interactiveClass) = 0;
    virtual void AddImpulsePhysicForce(Vec3 velocity) = 0;
    virtual Vec3 GetPhysicsBodyPosition() const = 0;
};

struct Circle {
    Vec3 Center;
    float Radius = 0;
};

struct AABB {
    Vec3 Min, Max;
    AABB(Vec3 center, float width, float height);
};

class VellPhysicsBody;
struct Manifold {
    VellPhysicsBody* ObjectA = nullptr;
    VellPhysicsBody* ObjectB = nullptr;
    float Penetration = 0;
    Vec3 Normal;
};

class VellPhysicsBody {
public:
    static constexpr float FIXED_MASS = 100000;  // of structures and fences

    VellPhysicsBody() = default;
    VellPhysicsBody(PHYSICS_BODY_TYPE type, IPhysicsBody* entity, float mass, float restitution, float radius,
                    Vec3 boxSize, Vec3 fixedPosition, SOLDIER_CLASS soldierClass);

    PHYSICS_BODY_TYPE BodyType{};
    IPhysicsBody* Entity = nullptr;  // none: stands at FixedPosition
    float Mass = 0, InvertMass = 0;  // 0 inverted: immovable
    float Restitution = 0;
    float Radius = 0;
    Vec3 BoxSize, FixedPosition;
    SOLDIER_CLASS Kind{};

    Vec3 Position() const;
    Vec3 GetVelocity() const;
    void SetVelocity(Vec3 velocity, SOLDIER_CLASS interactiveClass);
    void AddImpulseForce(Vec3 velocity);
    Circle GetCircleBound() const;
    AABB GetAABBBound() const;

    static bool CheckColliderCircleVsCircle(const Circle& c1, const Circle& c2);
    // Collides this body with another; only a circle does.
    void UpdatePhysics(VellPhysicsBody& body);
    static bool CircleVsCircle(Manifold& m);
    static bool AABBVsCircle(Manifold& m);  // ObjectA is the box
    static void ResolveCollision(const Manifold& m);
    void AddImpulseRadiusForce(Vec3 center, float radius, float power);
};

}  // namespace CustomPhysics
