// Many small pictures that are thrown out, fly, change and vanish. Lengths are in the units of the object: world units
// on the field, canvas units in the interface.
#pragma once

#include <span>
#include <string>

#include "engine/core/Random.h"
#include "engine/draw/Effect.h"

// A value over a particle's life, straight between its points; none: always 1.
struct Curve {
    std::vector<Vec2> points;  // x: share of the life, y: value
    float At(float share) const;
};

struct Burst {
    float time = 0;
    int count = 10;
    void Describe(Fields& f);
};

struct ColorPoint {
    float at = 0;  // share of the life
    Color color;
    void Describe(Fields& f);
};

class Particles : public Effect {
public:
    enum class Shape { Point, Circle, Ring, Box };
    struct Particle {
        Vec2 position, velocity;    // from the object when local, else in the world
        float angle = 0, spin = 0;  // degrees, anticlockwise
        float size = 1;             // at its start
        float life = 1, left = 1;   // seconds: the whole, and what remains
        Color color;                // at its start
        float CurrentSize(const Particles& of) const { return size * of.sizeOverLife.At(1 - left / life); }
        Color CurrentColor(const Particles& of) const;
    };

    // Emission
    float duration = 1;  // of one run
    bool loops = true;
    float delay = 0;
    float rate = 10;            // particles a second
    std::vector<Burst> bursts;  // in each run
    int maxParticles = 100;
    float density = 1;  // share of the rate and of maxParticles that is really there
    Shape shape = Shape::Point;
    float radius = 0;                   // of the circle or ring
    Vec2 box;                           // whole size
    float direction = 90, spread = 30;  // degrees; 90 is up; a spread of 360 is all around
    bool isOutward = false;             // away from the middle of the shape instead

    // Particles; pairs are from and to
    Vec2 life{1, 1}, speed{1, 1}, size{0.2f, 0.2f}, angle, spin;
    Color color;
    Color otherColor{1, 1, 1, -1};  // when its alpha is not below 0: anything between the two
    Vec2 gravity;
    float drag = 0;  // share of the speed that is lost in a second
    Curve sizeOverLife, alphaOverLife;
    std::vector<ColorPoint> colorOverLife;

    // Pictures
    bool isLocal = false;           // they move with the object; else they stay where they were thrown out
    bool scalesWithParents = true;  // else only with the object's own scale
    bool isUnscaled = false;        // goes on while the game's time stands
    bool glows = false;
    bool facesFlight = false;
    int tilesX = 1, tilesY = 1;  // a sheet of phases, shown one after the other
    float cycles = 1;            // over the life
    int row = -1;                // only this one, from the top; -1: the whole sheet

    void SetSprite(std::string_view name);

    // The share of a particle's life decides its tile; in fractions of the sprite, from its upper left corner.
    Rect TileAt(float share) const;

    void Advance(float dt);  // by hand
    float Time() const { return time_; }
    const std::vector<Particle>& Living() const { return living_; }

    void Describe(Fields& f) override;
    void Created() override;
    void Animate(float dt) override;
    void Draw(DrawList& list) override;
    bool IsPlaying() const override { return playing_; }
    float Length() const override { return duration; }

protected:
    void PlaySelf() override;
    void StopSelf() override { playing_ = false; }
    void ClearSelf() override;
    bool IsSelfAlive() const override { return playing_ || !living_.empty(); }

private:
    void Emit(int count);
    float ParentsScale() const;

    std::string name_;
    const Sprite* sprite_ = nullptr;
    std::vector<Particle> living_;
    float time_ = 0, due_ = 0;
    bool playing_ = false;
};

template <>
struct EnumNames<Particles::Shape> {
    static std::span<const EnumName> All();
};
