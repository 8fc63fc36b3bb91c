/*
 * Emits, moves and draws small pictures, each with its own motion, life and colour. Animate
 * chooses the clock and calls Advance, which ages and moves the living particles and then, while
 * the effect plays, has Emit add the bursts and the steady flow of that step. Draw only reads this
 * state and writes one quad for each living particle. Local particles stay in the object's units
 * until Draw; others are put into the world at birth and no longer follow the object. When
 * playing_ goes off only the supply ends, and what lives runs out by itself.
 */
#include "engine/draw/Particles.h"

#include "engine/core/Stir.h"
#include "engine/core/World.h"
#include "engine/draw/Atlas.h"

REGISTER_COMPONENT(Particles);

namespace {

float Between(Vec2 range) {
    return Random::Shared().Real(range.x, range.y);
}

}  // namespace

std::span<const EnumName> EnumNames<Particles::Shape>::All() {
    using Shape = Particles::Shape;
    static constexpr EnumName NAMES[] = {{"Point", int(Shape::Point)},
                                         {"Circle", int(Shape::Circle)},
                                         {"Ring", int(Shape::Ring)},
                                         {"Box", int(Shape::Box)}};
    return NAMES;
}

// Points must be sorted by x. Points (0, 0) and (0.5, 1) give 0.5 at 0.25. Two points at the same
// x make a jump, and their piece is skipped before it could divide by 0.
float Curve::At(float share) const {
    if (points.empty()) return 1;
    if (share <= points.front().x) return points.front().y;
    for (size_t i = 1; i < points.size(); ++i) {
        const Vec2 from = points[i - 1], to = points[i];
        if (share < to.x) return Lerp(from.y, to.y, (share - from.x) / (to.x - from.x));
    }
    return points.back().y;
}

void Burst::Describe(Fields& f) {
    f("time", time);
    f("count", count);
}

void ColorPoint::Describe(Fields& f) {
    f("at", at);
    f("color", color);
}

void Particles::Describe(Fields& f) {
    Effect::Describe(f);
    f("sprite", name_);
    f("duration", duration);
    f("loops", loops);
    f("delay", delay);
    f("rate", rate);
    f("bursts", bursts);
    f("maxParticles", maxParticles);
    f("shape", shape);
    f("radius", radius);
    f("box", box);
    f("direction", direction);
    f("spread", spread);
    f("isOutward", isOutward);
    f("life", life);
    f("speed", speed);
    f("size", size);
    f("angle", angle);
    f("spin", spin);
    f("color", color);
    f("otherColor", otherColor);
    f("gravity", gravity);
    f("drag", drag);
    f("sizeOverLife", sizeOverLife.points);
    f("alphaOverLife", alphaOverLife.points);
    f("colorOverLife", colorOverLife);
    f("isLocal", isLocal);
    f("scalesWithParents", scalesWithParents);
    f("isUnscaled", isUnscaled);
    f("glows", glows);
    f("facesFlight", facesFlight);
    f("tilesX", tilesX);
    f("tilesY", tilesY);
    f("cycles", cycles);
    f("row", row);
}

void Particles::Created() {
    SetSprite(std::string(name_));
}

void Particles::SetSprite(std::string_view name) {
    name_ = name;
    sprite_ = name.empty() ? nullptr : &FindSprite(name);
}

void Particles::PlaySelf() {
    if (playing_) return;
    playing_ = true;
    time_ = -delay;
    due_ = 0;
    living_.reserve(size_t(std::max(0, maxParticles)));
}

void Particles::ClearSelf() {
    living_.clear();
    time_ = -delay;
    due_ = 0;
}

void Particles::Animate(float dt) {
    Advance(isUnscaled ? World::UnscaledDelta() : dt);
}

void Particles::Advance(float dt) {
    if (dt <= 0) return;
    if (!loops && (playing_ || !living_.empty())) Stir::Note();
    // drag is the share of speed lost in a second, whatever the frame rate: at 0.5, two steps of
    // half a second leave 0.71 each, together 0.5.
    const float slower = drag > 0 ? std::pow(std::max(0.0f, 1 - drag), dt) : 1;
    // From the back, because a dead particle is replaced by the last one, which this pass has
    // already moved. So the order in living_ tells nothing of age.
    for (size_t i = living_.size(); i-- > 0;) {
        Particle& particle = living_[i];
        particle.left -= dt;
        if (particle.left <= 0) {
            particle = living_.back();
            living_.pop_back();
            continue;
        }
        particle.velocity = (particle.velocity + gravity * dt) * slower;
        particle.position += particle.velocity * dt;
        particle.angle += particle.spin * dt;
    }
    if (!playing_) return;

    const float before = time_;
    time_ += dt;
    if (time_ <= 0) return;
    for (const Burst& burst : bursts)
        if (burst.time >= before && burst.time < time_) Emit(burst.count);
    // Only the time after the delay counts. Fractions carry over: 25 a second at a density of 1
    // add 0.5 in a step of 0.02, so two steps make one particle.
    due_ += rate * density * std::min(dt, time_);
    const int count = int(due_);
    due_ -= float(count);
    Emit(count);
    if (time_ < duration) return;
    // A loop keeps what ran over, 1.01 of 1 going on at 0.01, and has no delay in later rounds.
    // The lower bound takes time_ back even with a duration of 0.
    if (!loops)
        playing_ = false;
    else
        time_ -= std::max(duration, FRAME_SECONDS);
}

float Particles::ParentsScale() const {
    const Affine& world = transform().ToWorld();
    if (scalesWithParents) return std::sqrt(std::abs(world.Determinant()));
    return std::abs(transform().LocalScale().x);
}

void Particles::Emit(int count) {
    const Affine& world = transform().ToWorld();
    // Local particles get the object's scale through the matrix in Draw, and would be scaled twice
    // here.
    const float scale = isLocal ? 1 : ParentsScale();
    Random& chance = Random::Shared();
    // A low density still leaves room for one particle, unless maxParticles is 0: with 5 and 0.1
    // the product is cut to 0, and 1 is used. What exceeds the limit is dropped, not put off.
    const int most = std::max(std::min(1, maxParticles), int(float(maxParticles) * density));
    for (; count > 0 && int(living_.size()) < most; --count) {
        Particle particle;
        const float around = chance.Real(0, 2 * PI);
        const Vec2 ray{std::cos(around), std::sin(around)};
        switch (shape) {
            case Shape::Point: break;
            // The root spreads them evenly over the area: a quarter of them falls within half the
            // radius.
            case Shape::Circle: particle.position = ray * (radius * std::sqrt(chance.Unit())); break;
            case Shape::Ring: particle.position = ray * radius; break;
            case Shape::Box:
                particle.position = {box.x * (chance.Unit() - 0.5f), box.y * (chance.Unit() - 0.5f)};
                break;
        }
        const float heading = ToRadians(direction + spread * (chance.Unit() - 0.5f));
        Vec2 way{std::cos(heading), std::sin(heading)};
        // In the very middle no direction leads outward, so the random ray decides.
        if (isOutward) way = particle.position == Vec2{} ? ray : particle.position.Normalized();
        particle.velocity = way * Between(speed);
        particle.size = Between(size) * scale;
        particle.angle = Between(angle);
        particle.spin = Between(spin);
        // Kept above 0, because CurrentColor and Draw divide by it.
        particle.life = particle.left = std::max(0.01f, Between(life));
        particle.color = otherColor.a < 0 ? color : Lerp(color, otherColor, chance.Unit());
        if (!isLocal) {
            // A velocity is a direction: taking off the origin removes the object's place and
            // leaves its turn and scale.
            const Vec2 origin = world * Vec2{};
            particle.velocity = (world * particle.velocity - origin);
            particle.position = world * particle.position;
        }
        living_.push_back(particle);
    }
}

Color Particles::Particle::CurrentColor(const Particles& of) const {
    const float share = 1 - left / life;
    Color now = color;
    now.a *= of.alphaOverLife.At(share);
    const auto& points = of.colorOverLife;
    if (points.empty()) return now;
    // next becomes the first point after share, so from.at <= share < to.at and the divisor is not
    // 0. This needs points sorted by at.
    size_t next = 0;
    while (next < points.size() && points[next].at <= share) ++next;
    if (next == 0) return now * points.front().color;
    if (next == points.size()) return now * points.back().color;
    const ColorPoint &from = points[next - 1], &to = points[next];
    return now * Lerp(from.color, to.color, (share - from.at) / (to.at - from.at));
}

Rect Particles::TileAt(float share) const {
    if (tilesX <= 1 && tilesY <= 1) return {0, 0, 1, 1};
    // A share of 0.75 with 2 cycles and 4 frames: 1.5 leaves 0.5, hence frame 2. The min below
    // guards against rounding up to frames.
    const float phase = share * cycles - std::floor(share * cycles);
    const int frames = row >= 0 ? tilesX : tilesX * tilesY;
    const int frame = std::min(int(phase * float(frames)), frames - 1);
    const float width = 1 / float(tilesX), height = 1 / float(tilesY);
    return {float(frame % tilesX) * width, float(row >= 0 ? row : frame / tilesX) * height, width, height};
}

void Particles::Draw(DrawList& list) {
    if (sprite_ == nullptr || living_.empty()) return;
    const Affine toPixels = isLocal ? list.View() * transform().ToWorld() : list.View();
    const Sprite& sprite = Shown(*sprite_);
    // Height to width of one tile: 400 by 100 with 4 tiles side by side gives 1, a square.
    const float tall = sprite.size.x > 0 ? sprite.size.y / sprite.size.x * float(tilesX) / float(tilesY) : 1;
    Vertex* v = list.AddQuads(sprite.texture, living_.size());
    for (const Particle& particle : living_) {
        const uint32_t packed = list.Packed(particle.CurrentColor(*this), glows);
        const float half = particle.CurrentSize(*this) / 2;
        const float turn =
            facesFlight ? std::atan2(particle.velocity.y, particle.velocity.x) : ToRadians(particle.angle);
        const float c = turn == 0 ? 1 : std::cos(turn), s = turn == 0 ? 0 : std::sin(turn);
        const Vec2 right = Vec2{c, s} * half, up = Vec2{-s, c} * (half * tall), middle = particle.position;
        const Rect tile = TileAt(1 - particle.left / particle.life), &whole = sprite.uv;
        const Rect uv{whole.x + tile.x * whole.width, whole.y + tile.y * whole.height, tile.width * whole.width,
                      tile.height * whole.height};
        v[0].Set(toPixels * (middle - right + up), packed, {uv.x, uv.y});
        v[1].Set(toPixels * (middle + right + up), packed, {uv.xMax(), uv.y});
        v[2].Set(toPixels * (middle + right - up), packed, {uv.xMax(), uv.yMax()});
        v[3].Set(toPixels * (middle - right - up), packed, {uv.x, uv.yMax()});
        v += 4;
    }
}
