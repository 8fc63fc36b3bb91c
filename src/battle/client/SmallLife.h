// Squirrels, rabbits, butterflies and the shadows of clouds on the battlefield. Nobody can touch them.
#pragma once

#include "engine/draw/SkeletonRenderer.h"
#include "foundation/VellGameObject.h"

// Where they live, seen from their spawner.
struct SquirrelLabel {
    bool IsMove = false;
    Vec3 OriginPosition, DesPosition;  // runs between the two
    float MoveTime = 3;
    void Describe(Fields& f);
};
struct BezierPosition {
    Vec3 Position;
    float Strength = 0;  // bends the way to the next point
    void Describe(Fields& f);
};
struct ButterflyLabel {
    std::vector<BezierPosition> Positions;
    float MoveTime = 15;
    void Describe(Fields& f);
};
struct FlyingCloudLabel {
    Vec3 StartPosition, Size{1, 1, 1};
    float Speed = 0.5f;
    void Describe(Fields& f);
};

// Also a rabbit.
class Squirrel : public VellGameObject {
public:
    void Initialize(const SquirrelLabel& label);
    void UpdateSquirrel(float updateTime);
    void Created() override;

private:
    void ChooseBehaviour();
    void Run();
    void PlayAnimation(std::string_view name) { skeleton_->SetAnimation(name, true); }

    Ref<SkeletonRenderer> skeleton_;
    SquirrelLabel label_;
    Tween run_;
    bool isAtDestination_ = false, isInAnimating_ = false;
    float time_ = 0;  // of what it does now
};

class Butterfly : public VellGameObject {
public:
    void Initialize(const ButterflyLabel& label);
    void PlayButterflyAnimation();  // from the beginning of its way
    void StopButterflyAnimation() { flight_.Drop(); }
    void Update(float dt) override;

private:
    Vec3 start_;
    std::vector<Vec3> way_;  // for each piece: two handles, which are one point here, and its end
    float moveTime_ = 0;
    Tween flight_;
    float lastX_ = 0;
};

class FlyingCloud : public VellGameObject {
public:
    void Initialize(const FlyingCloudLabel& label);
    void AssignSpeed();  // by chance
    void UpdateFlyingCloud(float updateTime);

private:
    float speed_ = 0;
};

class BackgroundSpawner : public VellGameObject {
public:
    const Template *SquirrelPrefab = nullptr, *RabbitPrefab = nullptr, *ButterflyPrefab = nullptr,
                   *FlyingCloudPrefab = nullptr;
    std::vector<SquirrelLabel> SquirrelLabelList;
    std::vector<ButterflyLabel> ButterflyLabelList;
    std::vector<FlyingCloudLabel> FlyingCloudLabelList;
    std::vector<Ref<Squirrel>> SquirrelList;
    std::vector<Ref<Butterfly>> ButterflyList;
    std::vector<Ref<FlyingCloud>> FlyingCloudList;

    void Initialize();
    void UpdateBackgroundSpawner(float updateTime);

    void Describe(Fields& f) override;
    void Start() override { Initialize(); }
    void Update(float dt) override { UpdateBackgroundSpawner(dt); }
};
