// The ground of a battle: each side's half as its arena looks, the weather over both, and the fences beside the walls.
#pragma once

#include <array>

#include "engine/core/Routine.h"
#include "foundation/Enums.h"
#include "foundation/VellGameObject.h"

class FenceLevelUp;
class Random;
class PillarDamageEffectController;

// Leaves out every second one of its children, by chance.
class BackgroundDecorationRandomController : public VellGameObject {
public:
    void Execute(Random& chance);
};

// The look of an arena, for either side.
class FieldHalf : public VellGameObject {
public:
    static void Prepare(MINI_MAP arena, bool isLeft);  // reads its drawings on another thread
    void Show(MINI_MAP arena, bool isLeft);
};

class BackgroundController : public VellGameObject {
public:
    Ref<PillarDamageEffectController> LeftFenceDamageEffect, RightFenceDamageEffect;
    Ref<FenceLevelUp> FenceLevelUp_GC;
    Ref<Object> HomeMapHolder, EnemyMapHolder;
    Ref<Object> Seam;                         // hides where two arenas meet
    std::vector<const Template*> MapPrefabs;  // by MINI_MAP
    const Template *SunshineWeatherPrefab = nullptr, *SnowWeatherPrefab = nullptr, *RainWeatherPrefab = nullptr;
    MINI_MAP HomeMapID{}, EnemyMapID{};

    void CreateHomeMap(MINI_MAP mapID);
    void CreateEnemyMap(MINI_MAP mapID);
    void Initialize();
    void CreateWeather(MINI_MAP homeMapId, MINI_MAP enemyMapId, Random& chance);
    const Template* GetMapPrefab(MINI_MAP mapID) const;  // none for an unknown arena
    const Template* GetWeatherPrefab(MINI_MAP homeMapId, MINI_MAP enemyMapId, Random& chance) const;
    // Left: the two at the home wall.
    std::array<Ref<SpriteRenderer>, 2> FencesOf(bool isHome) const;

    void Describe(Fields& f) override;
    void Created() override;
    void Start() override { Initialize(); }

private:
    Routine FillEnemyMap();
    void CreateHalf(const Ref<Object>& holder, MINI_MAP mapID, bool isLeft);
};
