#include "battle/client/BackgroundController.h"

#include "battle/client/PillarDamageEffect.h"
#include "battle/client/StructureLevelUp.h"
#include "engine/core/Random.h"
#include "engine/scene/Template.h"
#include "foundation/PreDefinePosition.h"

REGISTER_COMPONENT(BackgroundController);

void BackgroundController::Describe(Fields& f) {
    f("homeMap", HomeMapHolder, Needed);
    f("enemyMap", EnemyMapHolder, Needed);
    f("seam", Seam, Needed);
    f("leftFenceDamage", LeftFenceDamageEffect, Needed);
    f("rightFenceDamage", RightFenceDamageEffect, Needed);
    f("sunshine", SunshineWeatherPrefab);
    f("snow", SnowWeatherPrefab);
    f("rain", RainWeatherPrefab);
}

void BackgroundController::Created() {
    VellGameObject::Created();
    FenceLevelUp_GC = GetInChildren<FenceLevelUp>();
}

void BackgroundController::Start() {
    LeftFenceDamageEffect->Initialize();
    RightFenceDamageEffect->Initialize();
}

std::array<Ref<SpriteRenderer>, 2> BackgroundController::FencesOf(bool isHome) const {
    const FenceLevelUp& fences = *FenceLevelUp_GC;
    if (isHome) return {fences.FenceTopBlue, fences.FenceBottomBlue};
    return {fences.FenceTopRed, fences.FenceBottomRed};
}

// ---- the two halves ----

static std::string_view ArenaName(MINI_MAP mapID) {
    constexpr std::string_view NAMES[] = {"grassland", "iceberg", "marshland", "volcano", "spacetown"};
    return size_t(mapID) < std::size(NAMES) ? NAMES[size_t(mapID)] : "";
}

void BackgroundController::CreateHomeMap(MINI_MAP mapID) {
    HomeMapID = mapID;
    CreateHalf(*HomeMapHolder, mapID, "_left");
}

void BackgroundController::CreateEnemyMap(MINI_MAP mapID) {
    EnemyMapID = mapID;
    CreateHalf(*EnemyMapHolder, mapID, "_right");
}

void BackgroundController::CreateHalf(Object& holder, MINI_MAP mapID, std::string_view side) {
    const std::string_view arena = ArenaName(mapID);
    if (arena.empty()) return;
    const std::string ground = "field_" + std::string(arena);
    holder.Find("Ground")->Get<SpriteRenderer>()->SetSprite(ground + std::string(side));
    holder.Find("Front")->Get<SpriteRenderer>()->SetSprite(ground + "_front" + std::string(side));
    Seam->SetActive(HomeMapID != EnemyMapID);
}

// ---- weather ----

void BackgroundController::CreateWeather(MINI_MAP homeMapId, MINI_MAP enemyMapId) {
    const bool isIcy = homeMapId == MINI_MAP::ICE || enemyMapId == MINI_MAP::ICE;
    const Template* weather = Random::Shared().Real(0, 1) >= 0.5f ? SunshineWeatherPrefab : isIcy ? SnowWeatherPrefab : RainWeatherPrefab;
    if (weather == nullptr) return;
    const Ref<Object> made = Instantiate(weather, &object());
    made->transform.SetLocalPosition({0, 0, PRE_DEFINE_POSITION::WEATHER_POS_Z});
    made->ForEachInChildren<Effect>([](Effect& effect) { effect.Play(Below::LeftOut); }, Inactive::Included);
}
