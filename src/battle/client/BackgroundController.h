// The ground of a battle: each side's half as its arena looks, the weather over both, and the fences beside the walls.
#pragma once

#include <array>

#include "foundation/Enums.h"
#include "foundation/VellGameObject.h"

class FenceLevelUp;
class PillarDamageEffectController;

class BackgroundController : public VellGameObject {
public:
    Ref<PillarDamageEffectController> LeftFenceDamageEffect, RightFenceDamageEffect;
    Ref<FenceLevelUp> FenceLevelUp_GC;
    Ref<Object> HomeMapHolder, EnemyMapHolder;
    Ref<Object> Seam;  // hides where two arenas meet
    const Template *SunshineWeatherPrefab = nullptr, *SnowWeatherPrefab = nullptr, *RainWeatherPrefab = nullptr;
    MINI_MAP HomeMapID{}, EnemyMapID{};

    void CreateHomeMap(MINI_MAP mapID);
    void CreateEnemyMap(MINI_MAP mapID);
    void CreateWeather(MINI_MAP homeMapId, MINI_MAP enemyMapId);
    // Left: the two at the home wall.
    std::array<Ref<SpriteRenderer>, 2> FencesOf(bool isHome) const;

    void Describe(Fields& f) override;
    void Created() override;
    void Start() override;

private:
    void CreateHalf(Object& holder, MINI_MAP mapID, std::string_view side);
};
