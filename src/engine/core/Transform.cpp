/*
 * Keeps an object's place relative to its parent and works out its place in the world only when
 * asked. Setters store local values and mark the object and all below it as dirty; ToWorld
 * rebuilds the cached matrix and depth from the parent down. The setters for world values turn the
 * wish into local values and hand it to the local setters, so that every change goes through
 * Changed.
 */
#include "engine/core/Object.h"

const Transform* Transform::Above() const {
    return object.parent_ ? &object.parent_->transform : nullptr;
}

// What is dirty has only dirty things below it, since whoever reads a child reads its parents first.
void Transform::Changed() {
    // Stopping here is what keeps a series of changes cheap, and it also means that version_ rises
    // once for all changes between two reads.
    if (dirty_) return;
    dirty_ = true;
    ++version_;
    for (Object* child : object.children_) child->transform.Changed();
}

void Transform::SetLocalPosition(Vec3 position) {
    if (position == position_) return;
    position_ = position;
    Changed();
}

void Transform::SetLocalAngle(float degrees) {
    if (degrees == angle_) return;
    angle_ = degrees;
    Changed();
}

void Transform::SetLocalScale(Vec3 scale) {
    if (scale == scale_) return;
    scale_ = scale;
    Changed();
}

const Affine& Transform::ToWorld() const {
    if (!dirty_) return world_;
    world_ = Affine::Placed(position_.xy(), angle_, scale_.xy());
    depth_ = position_.z;
    if (const Transform* above = Above()) {
        world_ = above->ToWorld() * world_;
        // The parent's depth is read directly, which is right only after its ToWorld in the line
        // above.
        depth_ += above->depth_;
    }
    dirty_ = false;
    return world_;
}

float Transform::Depth() const {
    ToWorld();
    return depth_;
}

uint32_t Transform::Version() const {
    ToWorld();  // from now on the next change counts
    return version_;
}

Vec3 Transform::Position() const {
    const Affine& world = ToWorld();
    return {world.tx, world.ty, depth_};
}

float Transform::Angle() const {
    const Transform* above = Above();
    // Under a parent turned by 30 degrees and mirrored, a local angle of 10 gives 20. SetAngle
    // takes the same way back.
    if (above == nullptr) return angle_;
    // What stands below a mirrored object turns the other way.
    return above->Angle() + (above->ToWorld().Determinant() < 0 ? -angle_ : angle_);
}

Vec3 Transform::Scale() const {
    const Transform* above = Above();
    if (above == nullptr) return scale_;
    const Vec3 outer = above->Scale();
    return {outer.x * scale_.x, outer.y * scale_.y, outer.z * scale_.z};
}

void Transform::SetPosition(Vec3 position) {
    const Transform* above = Above();
    if (above == nullptr) return SetLocalPosition(position);
    const Vec3 now = Position();
    if (position == now) return;
    const Affine& outer = above->ToWorld();
    Vec2 local = position_.xy();
    if (position.xy() != now.xy()) {
        // Under a parent that is not turned, x and y are independent, and the axis that was not
        // changed keeps its local value exactly instead of drifting through the inverse. Under a
        // turned parent, both must change.
        const bool straight = outer.b == 0 && outer.c == 0;
        const Vec2 exact = outer.Inverse() * position.xy();
        if (!straight || position.x != now.x) local.x = exact.x;
        if (!straight || position.y != now.y) local.y = exact.y;
    }
    SetLocalPosition({local, position.z == now.z ? position_.z : position.z - above->depth_});
    // Reads as it was written, without what was lost on the way through the parents.
    ToWorld();
    world_.tx = position.x;
    world_.ty = position.y;
    depth_ = position.z;
}

void Transform::SetAngle(float degrees) {
    const Transform* above = Above();
    if (above == nullptr) return SetLocalAngle(degrees);
    if (degrees == Angle()) return;
    const float local = degrees - above->Angle();
    SetLocalAngle(above->ToWorld().Determinant() < 0 ? -local : local);
}

void Transform::SetScale(Vec3 scale) {
    const Transform* above = Above();
    if (above == nullptr) return SetLocalScale(scale);
    const Vec3 outer = above->Scale(), now = Scale();
    const auto local = [](float wanted, float now, float old, float outer) {
        // An unchanged axis keeps its local value, and so does one whose parents have scale 0,
        // where no local value could give the wish. Otherwise 3 under a scale of 2 becomes 1.5.
        return wanted == now || outer == 0 ? old : wanted / outer;
    };
    SetLocalScale({local(scale.x, now.x, scale_.x, outer.x), local(scale.y, now.y, scale_.y, outer.y),
                   local(scale.z, now.z, scale_.z, outer.z)});
}
