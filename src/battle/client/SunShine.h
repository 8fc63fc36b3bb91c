// Rays of the sun that wander slowly over the field.
#pragma once

#include "foundation/VellGameObject.h"

// A few rays that come and go side by side.
class Sunshine : public VellGameObject {
public:
    const Template* SunshinePrefab = nullptr;  // one ray

    void Initialize();
    void UpdateSunshine(float updateTime);
    void Describe(Fields& f) override;

private:
    std::vector<Ref<SpriteRenderer>> rays_;
    float limitRight_ = 0, speed_ = 0;
};

struct SunshineGroupConfig {
    std::vector<Vec3> SunshinePosArray;
    void Describe(Fields& f) { f("places", SunshinePosArray, Needed); }
};

// Shows the rays of one of its groups of places.
class SunShineManager : public VellGameObject {
public:
    const Template* SunshinePrefab = nullptr;
    std::vector<SunshineGroupConfig> SunshineGroupConfigs;

    void Initialize();
    void UpdateSunShineManager(float updateTime);
    void DeleteSunshineGroup();

    void Describe(Fields& f) override;
    void Start() override { Initialize(); }
    void Update(float dt) override { UpdateSunShineManager(dt); }

private:
    std::vector<Ref<Sunshine>> group_;
};
