/*
 * Puts together the ground of a battle from two halves, each under its own holder, with weather
 * over both. CreateHomeMap makes the left half and, while the right holder is empty, starts a
 * routine that repeats the home arena there one frame later, unless CreateEnemyMap has filled it
 * by then. Both go through CreateHalf, which picks the arena's template and lets FieldHalf dress
 * it for its side. HomeMapID and EnemyMapID must be set before CreateHalf runs, because it
 * compares them to decide on the seam.
 */
#include "battle/client/BackgroundController.h"

#include "battle/client/PillarDamageEffect.h"
#include "battle/client/StructureLevelUp.h"
#include "engine/core/Random.h"
#include "engine/draw/Particles.h"
#include "engine/scene/Template.h"
#include "foundation/FBUtils.h"
#include "foundation/PreDefinePosition.h"

REGISTER_COMPONENT(BackgroundController);
REGISTER_COMPONENT(BackgroundDecorationRandomController);
REGISTER_COMPONENT(FieldHalf);

void BackgroundController::Describe(Fields& f) {
    f("homeMap", HomeMapHolder, Needed);
    f("enemyMap", EnemyMapHolder, Needed);
    f("seam", Seam, Needed);
    f("leftFenceDamage", LeftFenceDamageEffect, Needed);
    f("rightFenceDamage", RightFenceDamageEffect, Needed);
    f("maps", MapPrefabs, Needed);
    f("sunshine", SunshineWeatherPrefab);
    f("snow", SnowWeatherPrefab);
    f("rain", RainWeatherPrefab);
}

void BackgroundController::Created() {
    VellGameObject::Created();
    FenceLevelUp_GC = GetInChildren<FenceLevelUp>();
}

void BackgroundController::Initialize() {
    LeftFenceDamageEffect->Initialize();
    RightFenceDamageEffect->Initialize();
}

// The top fence comes first and the bottom one second; the home side's are the blue ones.
std::array<Ref<SpriteRenderer>, 2> BackgroundController::FencesOf(bool isHome) const {
    const FenceLevelUp& fences = *FenceLevelUp_GC;
    if (isHome) return {fences.FenceTopBlue, fences.FenceBottomBlue};
    return {fences.FenceTopRed, fences.FenceBottomRed};
}

// ---- the two halves ----

void BackgroundDecorationRandomController::Execute(Random& chance) {
    // Each child gets its own toss, so how many go varies. Nothing is switched on again: a second
    // call could only hide more.
    for (size_t i = 0; i < object().ChildCount(); ++i)
        if (chance.Real(0, 1) >= 0.5f) object().Child(i)->SetActive(false);
}

// The names stand in the order of MINI_MAP and the arena must be one of these five, since the
// index is not checked. Number 1 on the left gives "field_iceberg_left" and
// "field_iceberg_front_left".
static std::array<std::string, 2> GroundAndFront(MINI_MAP arena, bool isLeft) {
    constexpr std::string_view NAMES[] = {"grassland", "iceberg", "marshland", "volcano", "spacetown"};
    const std::string field = "field_" + std::string(NAMES[size_t(arena)]), side = isLeft ? "_left" : "_right";
    return {field + side, field + "_front" + side};
}

void FieldHalf::Prepare(MINI_MAP arena, bool isLeft) {
    for (const std::string& drawing : GroundAndFront(arena, isLeft)) PrepareSprite(drawing);
}

void FieldHalf::Show(MINI_MAP arena, bool isLeft) {
    const auto [ground, front] = GroundAndFront(arena, isLeft);
    object().Find("Ground")->Get<SpriteRenderer>()->SetSprite(ground);
    object().Find("Front")->Get<SpriteRenderer>()->SetSprite(front);
    const Ref<Object> decorations = object().Find("Decorations");
    // Ground and front have drawings of their own for the right side; these two groups have not,
    // so they are turned over.
    if (!isLeft)
        for (const Ref<Object>& mirrored : {decorations, object().Find("SmallLife")})
            mirrored->transform.SetLocalScale({-1, 1, 1});
    // Depth follows from height, so the decorations overlap by where they stand; x and y stay as
    // the template has them.
    for (size_t i = 0; i < decorations->ChildCount(); ++i) {
        Transform& place = decorations->Child(i)->transform;
        place.SetLocalPosition({place.LocalPosition().xy(), DepthAt(place.LocalPosition().y)});
    }
}

void BackgroundController::CreateHomeMap(MINI_MAP mapID) {
    HomeMapID = mapID;
    CreateHalf(HomeMapHolder, mapID, true);
    if (EnemyMapHolder->ChildCount() == 0) StartRoutine(*this, FillEnemyMap());
}

// The same, until the opponent brings another. One who is there already brings it in this frame.
Routine BackgroundController::FillEnemyMap() {
    EnemyMapID = HomeMapID;
    co_await NextFrame{};
    // Looked at again after the wait: a half that the opponent brought meanwhile must not give way
    // to the copy.
    if (EnemyMapHolder->ChildCount() == 0) CreateEnemyMap(HomeMapID);
}

void BackgroundController::CreateEnemyMap(MINI_MAP mapID) {
    EnemyMapID = mapID;
    CreateHalf(EnemyMapHolder, mapID, false);
}

const Template* BackgroundController::GetMapPrefab(MINI_MAP mapID) const {
    return size_t(mapID) < MapPrefabs.size() ? MapPrefabs[size_t(mapID)] : nullptr;
}

void BackgroundController::CreateHalf(const Ref<Object>& holder, MINI_MAP mapID, bool isLeft) {
    const Template* map = GetMapPrefab(mapID);
    // An unknown arena leaves the holder and the seam as they were.
    if (map == nullptr) return;
    if (holder->Find(map->Name())) return;  // shown already, before the kingdom joined
    FBUtils::destroyChildren(*holder);
    Instantiate(map, holder)->Get<FieldHalf>()->Show(mapID, isLeft);
    // Judged again with each new half, as either side may have changed the pair.
    Seam->SetActive(HomeMapID != EnemyMapID);
}

// ---- weather ----

const Template* BackgroundController::GetWeatherPrefab(MINI_MAP homeMapId, MINI_MAP enemyMapId, Random& chance) const {
    // One toss decides: sunshine in half of the cases, otherwise snow if either arena is ICE, else
    // rain. A weather without a template gives null, and CreateWeather then adds nothing.
    if (chance.Real(0, 1) >= 0.5f) return SunshineWeatherPrefab;
    return homeMapId == MINI_MAP::ICE || enemyMapId == MINI_MAP::ICE ? SnowWeatherPrefab : RainWeatherPrefab;
}

void BackgroundController::CreateWeather(MINI_MAP homeMapId, MINI_MAP enemyMapId, Random& chance) {
    const Template* weather = GetWeatherPrefab(homeMapId, enemyMapId, chance);
    if (weather == nullptr) return;
    const Ref<Object> made = Instantiate(weather, &object());
    made->transform.SetLocalPosition({0, 0, PRE_DEFINE_POSITION::WEATHER_POS_Z});
    made->ForEachInChildren<Effect>([](Effect& effect) { effect.Play(Below::LeftOut); }, Inactive::Included);
    // It has been like that for a while.
    constexpr float SECONDS_BEFORE = 15, STEP = 0.1f;
    made->ForEachInChildren<Particles>([](Particles& particles) {
        // About 150 small steps, much as frames would have made them, fill the sky before it is
        // first seen.
        for (float time = 0; time < SECONDS_BEFORE; time += STEP) particles.Advance(STEP);
    });
}
