// Vectors, colours, boxes and the few functions on them that everybody needs.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

// Small value types for points, colours, boxes and placements, with the arithmetic on them.
// Operators work component by component and return new values; the compound ones are built on the
// plain ones. Equality is exact, without any tolerance, so results of different calculations may
// differ by a rounding. Affine::Placed makes a placement from position, angle and scale,
// multiplication chains placements, and Inverse leads back.
struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float f) { return *this = *this * f; }
    constexpr bool operator==(const Vec2&) const = default;

    float Length() const { return std::sqrt(x * x + y * y); }
    constexpr float LengthSquared() const { return x * x + y * y; }
    // Zero stays zero.
    Vec2 Normalized() const {
        const float length = Length();
        return length > 0 ? *this / length : Vec2{};
    }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    // Not explicit, so a Vec2 can be given wherever a Vec3 is expected, and lies at z 0.
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

    constexpr Vec2 xy() const { return {x, y}; }
    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
    constexpr Vec3 operator/(float f) const { return {x / f, y / f, z / f}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float f) { return *this = *this * f; }
    constexpr bool operator==(const Vec3&) const = default;

    float Length() const { return std::sqrt(x * x + y * y + z * z); }
    Vec3 Normalized() const {
        const float length = Length();
        // A zero vector has no direction and comes back as zero, instead of being divided by zero.
        return length > 0 ? *this / length : Vec3{};
    }
};

// Zero for a right angle, positive for a smaller one and negative for a larger one.
constexpr float Dot(Vec2 a, Vec2 b) {
    return a.x * b.x + a.y * b.y;
}
inline float Distance(Vec2 a, Vec2 b) {
    return (a - b).Length();
}
inline float Distance(Vec3 a, Vec3 b) {
    return (a - b).Length();
}

constexpr float PI = 3.14159265358979f;
constexpr float ToRadians(float degrees) {
    return degrees * (PI / 180.0f);
}
constexpr float ToDegrees(float radians) {
    return radians * (180.0f / PI);
}

constexpr float Clamp01(float t) {
    return t < 0 ? 0 : t > 1 ? 1 : t;
}
// Not clamped, unlike the versions for vectors: Lerp(0, 10, 1.5) gives 15.
constexpr float Lerp(float a, float b, float t) {
    return a + (b - a) * t;
}
// The fraction is clamped: a long frame never overshoots.
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) {
    return a + (b - a) * Clamp01(t);
}
constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) {
    return a + (b - a) * Clamp01(t);
}

// Straight (not premultiplied) colour, 0 to 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    // Tints: white leaves the other colour as it is, and the alphas multiply too.
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr bool operator==(const Color&) const = default;
    // Takes 0xRRGGBB and ignores the bits above: 0xFF8000 gives 1, about 0.5, and 0. Alpha comes
    // separately.
    static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
    }
};
// Goes through the float version and is not clamped either, so a t outside 0 to 1 can lead to
// components outside that range.
constexpr Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

// A box by its lower left corner and its size; y goes up.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr float xMax() const { return x + width; }
    constexpr float yMax() const { return y + height; }
    constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    // All four edges belong to the box, so a point on the border between two neighbours is in
    // both.
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x <= xMax() && p.y >= y && p.y <= yMax(); }
    constexpr bool operator==(const Rect&) const = default;
};

// Two-dimensional placement: p -> (a*x + c*y + tx, b*x + d*y + ty).
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    constexpr Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    // The right one acts first: (A * B) * p is A * (B * p). A part's placement within its parent
    // therefore goes on the right.
    constexpr Affine operator*(const Affine& o) const {
        return {a * o.a + c * o.b, b * o.a + d * o.b,        a * o.c + c * o.d,
                b * o.c + d * o.d, a * o.tx + c * o.ty + tx, b * o.tx + d * o.ty + ty};
    }
    // The factor by which areas grow. It is negative when the placement mirrors, and 0 when it
    // flattens everything to a line or a point.
    constexpr float Determinant() const { return a * d - b * c; }
    // A flattened placement (scale 0) has no inverse; it reads as the identity at its position.
    constexpr Affine Inverse() const {
        const float det = Determinant();
        if (det == 0) return {1, 0, 0, 1, -tx, -ty};
        const float f = 1 / det;
        // The last two values undo the shift after the turn and scale are undone. For scale 2 at
        // (10, 0), det is 4 and tx becomes -20 / 4 = -5, so (14, 0) leads back to (2, 0).
        return {d * f, -b * f, -c * f, a * f, (c * ty - d * tx) * f, (b * tx - a * ty) * f};
    }
    // Scales first, then turns counterclockwise, then moves. With 90 degrees, scale (2, 1) and
    // position (5, 0), the point (1, 0) becomes (2, 0), then (0, 2), then (5, 2).
    static Affine Placed(Vec2 position, float degrees, Vec2 scale) {
        // Without a turn the sine and cosine are known, and the two calls are spared.
        const float s = degrees == 0 ? 0 : std::sin(ToRadians(degrees));
        const float k = degrees == 0 ? 1 : std::cos(ToRadians(degrees));
        return {k * scale.x, s * scale.x, -s * scale.y, k * scale.y, position.x, position.y};
    }
};
