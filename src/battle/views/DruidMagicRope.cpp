/*
 * Shows a rope on a skeleton through tie, idle and die clips and picks their name endings by the
 * class of the unit it holds. ShowTieAnim and ShowCheckTieAnim cancel a pending hide before they
 * play, the end of a tie clip starts the looping idle one, and DieTieAnim starts the timer that
 * hides the rope. Initialize or SetAnimationType has to come before the clips, as Play reads
 * size_.
 */
#include "battle/views/DruidMagicRope.h"

#include "battle/views/ClientSoldier.h"

REGISTER_COMPONENT(DruidMagicRope);

constexpr float ROPE_DEPTH = -0.002f;

DruidMagicRope::Size DruidMagicRope::SizeFor(SOLDIER_CLASS bound) {
    switch (bound) {
        case SOLDIER_CLASS::Giant:
        case SOLDIER_CLASS::Treant:
        case SOLDIER_CLASS::Beast:
        case SOLDIER_CLASS::Necromancer:
        case SOLDIER_CLASS::Thornbark:
        case SOLDIER_CLASS::ThornbarkSmall:
        case SOLDIER_CLASS::Frostmaw:
        case SOLDIER_CLASS::FrostmawSmall:
        case SOLDIER_CLASS::Gravebone:
        case SOLDIER_CLASS::GraveboneSmall:
        case SOLDIER_CLASS::Emberhorn:
        case SOLDIER_CLASS::EmberhornSmall: return {""};
        case SOLDIER_CLASS::WingsRider: return {"_air_mini", true};
        case SOLDIER_CLASS::Balloon: return {"_air_mini", true, 0.13f};
        case SOLDIER_CLASS::Angel:
        case SOLDIER_CLASS::BombBat:
        case SOLDIER_CLASS::BombShipMinion: return {"_air_mini", true, 0.2f};
        case SOLDIER_CLASS::Helicopter: return {"_air_mini", true, 0.35f};
        case SOLDIER_CLASS::Dragon:
        case SOLDIER_CLASS::BombShip: return {"_air", true, 0.35f};
        default: return {"_mini"};
    }
}

void DruidMagicRope::Created() {
    skeleton_ = Get<SkeletonRenderer>();
    skeleton_->skeleton.completed.Add(this, &DruidMagicRope::OnCompleted);
}

void DruidMagicRope::Initialize(Vec3 position, SOLDIER_CLASS enemyJob, Ref<ClientSoldier> soldier) {
    bound_ = soldier;
    // Only x and y come from the caller; the depth is fixed, here as in LateUpdate.
    transform().SetLocalPosition({position.xy(), ROPE_DEPTH});
    SetAnimationType(enemyJob);
}

void DruidMagicRope::SetAnimationType(SOLDIER_CLASS enemyJob) {
    // A clip that is already running keeps its name; the new ending counts from the next Play.
    size_ = SizeFor(enemyJob);
}

void DruidMagicRope::LateUpdate(float) {
    // On other units the rope stays where Initialize put it.
    if (!size_.followsBody || !bound_) return;
    transform().SetLocalPosition({bound_->BodyPoint().xy() - Vec2{0, size_.belowBody}, ROPE_DEPTH});
}

void DruidMagicRope::Play(std::string_view what, bool isLoop) {
    // For a Balloon, "anim_tie" becomes "anim_tie_air_mini". The mix duration of 0 makes the clip
    // start without blending from the one before.
    skeleton_->SetAnimation(std::string(what) + std::string(size_.animations), isLoop).mixDuration = 0;
}

void DruidMagicRope::Appear() {
    // Without this, a hide still pending from an earlier DieTieAnim would blank the rope in the
    // middle of its new clip.
    object().CancelAfter(hiding_);
    skeleton_->color.a = 1;
}

void DruidMagicRope::ShowTieAnim() {
    Appear();
    Play("anim_tie", false);
}

void DruidMagicRope::ShowCheckTieAnim() {
    Appear();
    const TrackEntry* const entry = skeleton_->skeleton.Current();
    // A tie or idle clip goes on undisturbed; a rope that was letting go, or has played nothing
    // yet, ties from the start.
    if (entry == nullptr || entry->Name().starts_with("anim_die")) Play("anim_tie", false);
}

void DruidMagicRope::DelayHidden() {
    constexpr float SECONDS = 0.2f;
    object().CancelAfter(hiding_);
    // Hides by alpha alone. The handle is kept so that Appear, or another DelayHidden, can call
    // the timer off.
    hiding_ = object().After(SECONDS, [this] { skeleton_->color.a = 0; });
}

void DruidMagicRope::DieTieAnim() {
    Play("anim_die", false);
    DelayHidden();
}

void DruidMagicRope::OnCompleted(const TrackEntry& entry) {
    // Compares the beginning, since the ending varies with the unit. The end of a die clip starts
    // nothing.
    if (entry.Name().starts_with("anim_tie")) Play("anim_idle", true);
}
