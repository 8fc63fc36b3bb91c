/*
 * Draws skeletons that play animations: as a lasting figure, as an effect that hides itself when
 * its run is over, and as the guide for an object that sticks to one bone. Animate first moves the
 * skeleton on and then tells its notices; the draw calls use the pose this leaves. In the world
 * the ground part is drawn through DrawGround, while in the interface DrawSkeleton puts it under
 * the body itself.
 */
#include "engine/draw/SkeletonRenderer.h"

REGISTER_COMPONENT(SkeletonRenderer);
REGISTER_COMPONENT(BoneFollower);
REGISTER_COMPONENT(ClipEffect);

namespace {

// An empty name takes the data away. The look is loaded only when the skeleton was found, since
// its path is built from both names.
void Dress(Skeleton& skeleton, std::string_view name, std::string_view look) {
    skeleton.SetData(name.empty() ? nullptr : SkeletonData::Find(name));
    if (skeleton.Data()) skeleton.SetLook(Atlas::Load("art/" + std::string(name) + "/" + std::string(look)));
}

void DrawSkeleton(DrawList& list, const Renderer& renderer, const Skeleton& skeleton, const Affine& body, Color color) {
    if (color.a <= 0) return;
    const bool asOne = color.a < 1 && renderer.fadesAsOne;
    // Parts of a figure overlap, so at alpha 0.5 each would show the one beneath. The group
    // carries the 0.5 and the parts get alpha 1, or the fade would count twice.
    if (asOne) list.BeginGroup(color.a);
    const Color over = asOne ? color.WithAlpha(1) : color;
    if (renderer.IsInInterface()) skeleton.Draw(list, renderer.SpritePlace(), over, Skeleton::Ground);
    skeleton.Draw(list, body, over, Skeleton::Body);
    if (asOne) list.EndGroup();
}

}  // namespace

// ---- SkeletonRenderer ----

void SkeletonRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    f("skeleton", name_);
    f("look", look_);
    f("animation", animation_);
    f("loop", loop_);
    f("color", color);
    f("timeScale", timeScale);
}

void SkeletonRenderer::Created() {
    Renderer::Created();
    // Copies, because Show writes to the very strings that its arguments would otherwise look
    // into.
    Show(std::string(name_), std::string(look_));
    if (!animation_.empty() && skeleton.Data()) SetAnimation(animation_, loop_);
}

void SkeletonRenderer::Disabled() {
    skeleton.ForgetNotices();
}

void SkeletonRenderer::Show(std::string_view skeletonName, std::string_view look) {
    name_ = skeletonName;
    look_ = look;
    Dress(skeleton, name_, look_);
}

std::optional<Vec2> SkeletonRenderer::BonePosition(std::string_view bone) const {
    const Skeleton::Bone* found = skeleton.FindBone(bone);
    if (found == nullptr) return std::nullopt;
    // Bones are placed in design pixels, which are the units of the interface; in the world they
    // are scaled down to its units.
    return Vec2{found->place.tx, found->place.ty} * (IsInInterface() ? 1 : DESIGN_PIXEL.a);
}

Rect SkeletonRenderer::Bounds() const {
    return skeleton.Bounds(SpritePlace());
}

void SkeletonRenderer::Animate(float dt) {
    skeleton.Advance(dt * timeScale);
    SpringBack(dt);
    // Comes last, since a listener may remove or switch off this object; the test handed over
    // notices both through the Ref.
    skeleton.TellNotices([self = Ref<SkeletonRenderer>(this)] { return self && self->IsActive(); });
}

void SkeletonRenderer::SpringBack(float dt) {
    constexpr float STIFFNESS = 1100, DAMPING = 22, STILL = 0.002f;
    if (pressed_ == 0 || dt == 0) return;
    // A damped spring, speed first and then place. Pressed by 0.1 with dt 1/60, the speed becomes
    // about -1.83 and the press about 0.069; it swings past zero before it rests.
    pressSpeed_ -= (STIFFNESS * pressed_ + DAMPING * pressSpeed_) * dt;
    pressed_ += pressSpeed_ * dt;
    // Both must be small: at the turning points the speed is near zero too, and in the middle of a
    // swing the press is.
    if (std::abs(pressed_) < STILL && std::abs(pressSpeed_) < STILL * DAMPING) pressed_ = pressSpeed_ = 0;
}

void SkeletonRenderer::Draw(DrawList& list) {
    // Squeezes about the origin of the figure: a press of 0.1 makes it 1.1 wide and 0.9 high.
    const Affine body = SpritePlace() * Affine{1 + pressed_, 0, 0, 1 - pressed_, 0, 0};
    DrawSkeleton(list, *this, skeleton, body, color);
    if (shine.a > 0) skeleton.Draw(list, body, shine, Skeleton::Body, true);
}

void SkeletonRenderer::DrawGround(DrawList& list) {
    // The shift stands on the left, so it is made in world units after the figure's own scale and
    // angle: at height 2 the ground part lies 2 lower.
    skeleton.Draw(list, Affine{1, 0, 0, 1, 0, -height} * SpritePlace(), color, Skeleton::Ground);
}

Tween SkeletonRenderer::ColorTo(Color to, float seconds) {
    return Tween::Field(this, color, to, seconds);
}

Tween SkeletonRenderer::AlphaTo(float to, float seconds) {
    return Tween::Field(this, color.a, to, seconds);
}

// ---- BoneFollower ----

void BoneFollower::Describe(Fields& f) {
    f("bone", bone, Needed);
    f("turns", turns);
    f("mirrors", mirrors);
}

void BoneFollower::Enabled() {
    Follow();
}
void BoneFollower::LateUpdate(float) {
    Follow();
}

void BoneFollower::Follow() {
    const Ref<Object> above = object().Parent();
    // The search starts at the parent, so a skeleton on this very object is not followed.
    const Ref<SkeletonRenderer> owner = above ? above->GetInParents<SkeletonRenderer>() : nullptr;
    const Skeleton::Bone* found = owner ? owner->skeleton.FindBone(bone) : nullptr;
    if (found == nullptr) return;
    // Has a value for certain: the same bone was just found in the same skeleton.
    const Vec2 local = *owner->BonePosition(bone);
    const Vec2 place =
        above == Ref<Object>(&owner->object()) ? local : above->transform.ToLocal(owner->transform().ToWorld(local));
    transform().SetLocalPosition({place, transform().LocalPosition().z});
    // The angle of the bone's x axis: a = 0 and b = 1 give 90 degrees.
    if (turns) transform().SetLocalAngle(ToDegrees(std::atan2(found->place.b, found->place.a)));
    if (mirrors)
        transform().SetLocalScale(
            {Vec2{found->place.a, found->place.b}.Length(), Vec2{found->place.c, found->place.d}.Length(), 1});
}

// ---- ClipEffect ----

void ClipEffect::Describe(Fields& f) {
    Effect::Describe(f);
    f("clip", clip, Needed);
    f("look", look);
    f("animation", animation);
    f("ending", ending);
    f("loop", loop);
    f("delay", delay);
    f("color", color);
}

void ClipEffect::Created() {
    Effect::Created();
    Dress(skeleton, clip, look);
}

void ClipEffect::PlaySelf() {
    if (isPlaying_ || !skeleton.Data()) return;
    // No mixing, so a new start shows nothing of the animation that played before.
    skeleton.SetAnimation(animation, loop).mixDuration = 0;
    // Takes up the first pose now, as Animate leaves the skeleton alone during the delay.
    skeleton.Advance(0);
    isPlaying_ = isShown_ = true;
    wait_ = delay;
}

void ClipEffect::StopSelf() {
    if (!isPlaying_) return;
    isPlaying_ = false;
    if (!loop) return;  // a single run plays to its end
    // Without an ending the loop vanishes at once. Otherwise the ending plays once, still shown,
    // and Animate hides it when it is complete.
    if (ending.empty())
        isShown_ = false;
    else
        skeleton.SetAnimation(ending, false);
}

void ClipEffect::ClearSelf() {
    isShown_ = false;
}

void ClipEffect::Animate(float dt) {
    if (!isShown_) return;
    if (wait_ > 0) {
        // With a delay of 0.05 and steps of 0.02 the third step ends the wait. The first pose is
        // seen then, and the animation moves from the fourth step on.
        wait_ -= dt;
        return;
    }
    skeleton.Advance(dt);
    skeleton.TellNotices([self = Ref<ClipEffect>(this)] { return self && self->IsActive(); });
    const TrackEntry* entry = skeleton.Current();
    if (entry && !entry->loop && entry->IsComplete()) isShown_ = isPlaying_ = false;
}

void ClipEffect::Draw(DrawList& list) {
    if (IsSeen()) DrawSkeleton(list, *this, skeleton, SpritePlace(), color);
}

void ClipEffect::DrawGround(DrawList& list) {
    if (IsSeen()) skeleton.Draw(list, SpritePlace(), color, Skeleton::Ground);
}

float ClipEffect::Length() const {
    const SkeletonClip* played = skeleton.Data() ? skeleton.Data()->FindClip(animation) : nullptr;
    // Only the main animation counts, without the delay or the ending.
    return played ? played->length : 0;
}
