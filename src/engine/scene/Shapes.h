// Boxes and circles on objects, for questions like "does the finger touch the castle". All boxes have a depth, most of
// them none; what only touches counts as overlapping.
#pragma once

#include "engine/core/Object.h"

struct Bounds {
    Vec3 center, extents;  // half the size

    Vec3 Min() const { return center - extents; }
    Vec3 Max() const { return center + extents; }
    bool Touches(const Bounds& other) const;
    bool Contains(Vec3 point) const { return Touches({point, {}}); }
    // Smallest box around both.
    Bounds With(const Bounds& other) const;
};

class Shape : public Component {
public:
    Vec2 offset;  // of the middle, in the object's own units

    virtual Bounds WorldBox() const = 0;
    virtual bool Contains(Vec2 worldPoint) const = 0;
    void Describe(Fields& f) override { f("offset", offset); }
};

class BoxShape : public Shape {
public:
    Vec2 size{1, 1};

    Bounds WorldBox() const override;
    bool Contains(Vec2 worldPoint) const override;
    void Describe(Fields& f) override;
};

class CircleShape : public Shape {
public:
    float radius = 0.5f;  // grows with the larger scale of the object

    Bounds WorldBox() const override;
    bool Contains(Vec2 worldPoint) const override;
    void Describe(Fields& f) override;

private:
    float WorldRadius() const;
};
