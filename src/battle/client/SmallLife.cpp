/*
 * Fills the battlefield with small animals and clouds and keeps them moving. BackgroundSpawner
 * makes one creature for each label and hands it that label to live by. Squirrels and clouds are
 * then advanced by the spawner every frame, whereas a butterfly flies on an endless tween and only
 * turns itself in its own Update. Chance decides between squirrel and rabbit and what each does
 * next.
 */
#include "battle/client/SmallLife.h"

#include <cmath>

#include "engine/core/Random.h"
#include "engine/scene/Template.h"
#include "foundation/PreDefinePosition.h"
#include "foundation/VellUtil.h"

REGISTER_COMPONENT(Squirrel);
REGISTER_COMPONENT(Butterfly);
REGISTER_COMPONENT(FlyingCloud);
REGISTER_COMPONENT(BackgroundSpawner);

void SquirrelLabel::Describe(Fields& f) {
    f("moves", IsMove);
    f("from", OriginPosition, Needed);
    f("to", DesPosition);
    f("seconds", MoveTime);
}
void BezierPosition::Describe(Fields& f) {
    f("at", Position, Needed);
    f("bend", Strength);
}
void ButterflyLabel::Describe(Fields& f) {
    f("way", Positions, Needed);
    f("seconds", MoveTime);
}
void FlyingCloudLabel::Describe(Fields& f) {
    f("at", StartPosition, Needed);
    f("size", Size);
    f("speed", Speed);
}

static Random& Chance() {
    return Random::Shared();
}

// ---- squirrels and rabbits ----

constexpr std::string_view SQUIRREL_IDLE = "01_idle", SQUIRREL_JUMP = "02_jump", SQUIRREL_RUN = "03_run";

void Squirrel::Created() {
    VellGameObject::Created();
    // Fetched here because every later animation goes through skeleton_.
    skeleton_ = Get<SkeletonRenderer>();
    skeleton_->SetAnimation(SQUIRREL_IDLE, false);
}

void Squirrel::Initialize(const SquirrelLabel& label) {
    label_ = label;
    isAtDestination_ = isInAnimating_ = false;
    // The depth is worked out from y; the z of the label is not used. Run does the same for its
    // goal.
    transform().SetLocalPosition({label.OriginPosition.xy(), DepthAt(label.OriginPosition.y)});
}

// One frame chooses a behaviour, the following ones count until MoveTime is exceeded, and the
// frame after that chooses anew. With 3 seconds, a jump repeats for a little over 3.
void Squirrel::UpdateSquirrel(float updateTime) {
    if (!isInAnimating_) {
        ChooseBehaviour();
        // Set after the choice, because Run completes an earlier tween whose end clears this flag.
        isInAnimating_ = true;
        return;
    }
    time_ += updateTime;
    if (time_ <= label_.MoveTime) return;
    isInAnimating_ = false;
    time_ = 0;
}

void Squirrel::ChooseBehaviour() {
    // The numbers 1 to 50 count as low, about half of the draws. One that may move runs in about
    // half of the cases and otherwise idles or jumps.
    const bool isLow = Chance().Int(1, 100) < 51;
    if (!label_.IsMove)
        PlayAnimation(isLow ? SQUIRREL_IDLE : SQUIRREL_JUMP);
    else if (Chance().Real(0, 1) > 0.5f)
        PlayAnimation(isLow ? SQUIRREL_JUMP : SQUIRREL_IDLE);
    else
        Run();
}

void Squirrel::Run() {
    PlayAnimation(SQUIRREL_RUN);
    // Brings an earlier run to its end first, so that two tweens never pull at the same animal and
    // the direction is judged from where it really stands.
    run_.Complete();
    const Vec3 goal = isAtDestination_ ? label_.OriginPosition : label_.DesPosition;
    isAtDestination_ = !isAtDestination_;
    const Vec3 place = transform().LocalPosition(), scale = transform().LocalScale();
    // Taken from the absolute value, so the result does not depend on which way it faced before: a
    // goal to the right gives a negative scale.
    transform().SetLocalScale(
        {goal.x > place.x ? -std::abs(scale.x) : std::abs(scale.x), scale.y, scale.z});  // drawn looking left
    run_ = Tween::LocalMove(&object(), {goal.xy(), DepthAt(goal.y)}, label_.MoveTime).Ease(Ease::Linear).Then([this] {
        isInAnimating_ = false;
    });
}

// ---- butterflies ----

void Butterfly::Initialize(const ButterflyLabel& label) {
    // A way needs two points. With fewer, way_ stays empty and PlayButterflyAnimation does
    // nothing.
    if (label.Positions.size() < 2) return;
    const Transform& home = object().Parent()->transform;
    // The labels count from the parent while the tween runs in world coordinates. Only x and y are
    // converted; z is kept.
    const auto inWorld = [&home](Vec3 place) { return Vec3{home.ToWorld(place.xy()), place.z}; };
    way_.clear();
    for (size_t i = 0; i + 1 < label.Positions.size(); ++i) {
        const Vec3 from = label.Positions[i].Position, to = label.Positions[i + 1].Position;
        const Vec3 handle = VellUtil::GetThirdPointOfTriangle(from, to, label.Positions[i].Strength);
        // Three entries for each piece, so 4 points make 3 pieces and 9 entries. The first point
        // is not among them and is kept in start_.
        way_.insert(way_.end(), {inWorld(handle), inWorld(handle), inWorld(to)});
    }
    start_ = inWorld(label.Positions.front().Position);
    moveTime_ = label.MoveTime;
    PlayButterflyAnimation();
}

void Butterfly::PlayButterflyAnimation() {
    if (way_.empty()) return;
    StopButterflyAnimation();
    transform().SetPosition(start_);
    // Read after the jump to the start, or the next Update would take that jump for flight and
    // might turn the butterfly round.
    lastX_ = transform().Position().x;
    flight_ = Tween::Curve(&object(), way_, moveTime_).Ease(Ease::Linear).Loops(-1, Loop::BackAndForth);
}

void Butterfly::Update(float) {
    const float x = transform().Position().x, moved = x - lastX_;
    lastX_ = x;
    const Vec3 scale = transform().LocalScale();
    // The world scale is used because a guest's field is mirrored. Flying right with a scale of 1
    // gives a positive product and turns it; with -1 it already looks right and stays. Standing
    // still gives 0 and changes nothing.
    if (moved * transform().Scale().x > 0)
        transform().SetLocalScale({-scale.x, scale.y, scale.z});  // drawn looking left
}

// ---- clouds ----

void FlyingCloud::Initialize(const FlyingCloudLabel& label) {
    constexpr float ABOVE_THE_FIELD = -5.5f;
    transform().SetPosition({label.StartPosition.xy(), ABOVE_THE_FIELD});
    transform().SetLocalScale(label.Size);
    speed_ = label.Speed;
}

void FlyingCloud::AssignSpeed() {
    speed_ = Chance().Real(0.5f, 1);
}

void FlyingCloud::UpdateFlyingCloud(float updateTime) {
    constexpr float LIMIT_X = 8;
    Vec3 place = transform().Position();
    place.x += speed_ * updateTime;
    // Leaves on the right and returns on the left: 7.99 plus a step of 0.02 is past 8, so the
    // cloud goes on from -8.
    if (place.x >= LIMIT_X) place.x = -LIMIT_X;
    transform().SetPosition(place);
}

// ---- all of them ----

void BackgroundSpawner::Describe(Fields& f) {
    f("squirrel", SquirrelPrefab);
    f("rabbit", RabbitPrefab);
    f("butterfly", ButterflyPrefab);
    f("cloud", FlyingCloudPrefab);
    f("squirrels", SquirrelLabelList);
    f("butterflies", ButterflyLabelList);
    f("clouds", FlyingCloudLabelList);
}

template <class Creature, class Label>
static void Settle(Object& home, const Template* kind, const Label& label, std::vector<Ref<Creature>>& list) {
    const Ref<Creature> creature = Instantiate(kind, &home)->Get<Creature>();
    creature->Initialize(label);
    list.push_back(creature);
}

// Each call adds a full set, and Start already makes one.
void BackgroundSpawner::Initialize() {
    for (const SquirrelLabel& label : SquirrelLabelList)
        Settle(object(), Chance().Int(1, 101) > 50 ? SquirrelPrefab : RabbitPrefab, label, SquirrelList);
    for (const ButterflyLabel& label : ButterflyLabelList) Settle(object(), ButterflyPrefab, label, ButterflyList);
    for (const FlyingCloudLabel& label : FlyingCloudLabelList)
        Settle(object(), FlyingCloudPrefab, label, FlyingCloudList);
}

// Butterflies are absent here, as their tween carries them.
void BackgroundSpawner::UpdateBackgroundSpawner(float updateTime) {
    for (const Ref<Squirrel>& squirrel : SquirrelList) squirrel->UpdateSquirrel(updateTime);
    for (const Ref<FlyingCloud>& cloud : FlyingCloudList) cloud->UpdateFlyingCloud(updateTime);
}
