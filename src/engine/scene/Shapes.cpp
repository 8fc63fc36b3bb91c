/*
 * Answers whether boxes and circles on objects overlap or contain a point. WorldBox gives an
 * upright box around the shape in world units, which Bounds can compare, while Contains tests the
 * shape itself.
 */
#include "engine/scene/Shapes.h"

REGISTER_COMPONENT(BoxShape);
REGISTER_COMPONENT(CircleShape);

bool Bounds::Touches(const Bounds& other) const {
    // Centres 3 apart with extents 1 and 2 just touch: 3 <= 1 + 2.
    const Vec3 apart = center - other.center, reach = extents + other.extents;
    return std::abs(apart.x) <= reach.x && std::abs(apart.y) <= reach.y && std::abs(apart.z) <= reach.z;
}

Bounds Bounds::With(const Bounds& other) const {
    const Vec3 a = Min(), b = other.Min(), c = Max(), d = other.Max();
    const Vec3 low(std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z));
    const Vec3 high(std::max(c.x, d.x), std::max(c.y, d.y), std::max(c.z, d.z));
    // On one axis, 0 to 2 joined with 3 to 7 gives centre 3.5 and extent 3.5.
    return {(low + high) / 2, (high - low) / 2};
}

Bounds BoxShape::WorldBox() const {
    const Affine& place = transform().ToWorld();
    // A box of 4 by 2 has the half {2, 1}; after a quarter turn its extents are {1, 2}.
    const Vec2 half = size / 2;
    // A turned box needs more room.
    return {{place * offset, transform().Depth()},
            {std::abs(place.a) * half.x + std::abs(place.c) * half.y,
             std::abs(place.b) * half.x + std::abs(place.d) * half.y}};
}

bool BoxShape::Contains(Vec2 worldPoint) const {
    // Measured in the object's own units, so turn and scale need no extra work.
    const Vec2 from = transform().ToLocal(worldPoint) - offset;
    return std::abs(from.x) <= size.x / 2 && std::abs(from.y) <= size.y / 2;
}

void BoxShape::Describe(Fields& f) {
    Shape::Describe(f);
    f("size", size);
}

float CircleShape::WorldRadius() const {
    const Affine& place = transform().ToWorld();
    // Scaled by 2 and 3, a radius of 0.5 becomes 1.5.
    return radius * std::max(Vec2{place.a, place.b}.Length(), Vec2{place.c, place.d}.Length());
}

Bounds CircleShape::WorldBox() const {
    const float reach = WorldRadius();
    return {{transform().ToWorld() * offset, transform().Depth()}, {reach, reach}};
}

bool CircleShape::Contains(Vec2 worldPoint) const {
    return Distance(transform().ToWorld() * offset, worldPoint) <= WorldRadius();
}

void CircleShape::Describe(Fields& f) {
    Shape::Describe(f);
    f("radius", radius);
}
