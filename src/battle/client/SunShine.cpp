/*
 * Lays out a handful of faint rays, lets them drift to the right and starts each again at the left
 * end. The manager picks one group of places at random, makes an emitter at each of them and
 * passes the frame time on, while each emitter moves and fades its own rays. Initialize has to
 * come before the updates, since it fills the lists that they walk through.
 */
#include "battle/client/SunShine.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "engine/scene/Template.h"
#include "foundation/VellUtil.h"

REGISTER_COMPONENT(Sunshine);
REGISTER_COMPONENT(SunShineManager);

// ---- rays side by side ----

void Sunshine::Describe(Fields& f) {
    f("ray", SunshinePrefab, Needed);
}

void Sunshine::Initialize() {
    const int count = Random::Shared().Int(3, 6);
    limitRight_ = Random::Shared().Real(0.2f, 0.6f);
    speed_ = Random::Shared().Real(0.025f, 0.075f);
    for (int i = 0; i < count; ++i) {
        const Ref<Object> ray = Instantiate(SunshinePrefab, &object());
        const float size = Random::Shared().Real(0.5f, 1);
        // Four rays with a limit of 0.4 begin at 0, 0.1, 0.2 and 0.3. None begins at the limit
        // itself.
        ray->transform.SetLocalPosition({limitRight_ / float(count) * float(i), 0, 0});
        ray->transform.SetLocalScale(ray->transform.LocalScale() * size);
        rays_.push_back(ray->Get<SpriteRenderer>());
    }
    // A step of zero moves nothing but gives each ray the alpha that belongs to its place.
    UpdateSunshine(0);
}

void Sunshine::UpdateSunshine(float updateTime) {
    constexpr float BRIGHTEST = 0.25f;
    const float half = limitRight_ / 2;
    for (const Ref<SpriteRenderer>& ray : rays_) {
        float x = ray->transform().LocalPosition().x + speed_ * updateTime;
        if (x > limitRight_) x = 0;
        ray->transform().SetLocalPosition({x, 0, 0});
        // Brightness climbs to the middle and falls again. With a limit of 0.4, x = 0.1 and x =
        // 0.3 both give 0.125, and x = 0.2 gives 0.25. Both ends are dark, which hides the jump
        // back to 0.
        ray->color.a = BRIGHTEST * std::max(0.0f, x < half ? x / half : 1 - (x - half) / half);
    }
}

// ---- groups ----

void SunShineManager::Describe(Fields& f) {
    f("sunshine", SunshinePrefab, Needed);
    f("groups", SunshineGroupConfigs);
}

void SunShineManager::Initialize() {
    constexpr Vec3 HIGHER_ON_HIGH_SCREENS{0, 1.5f, 0};
    if (SunshineGroupConfigs.empty()) return;
    // The upper bound has to be exclusive, because the result is used as an index.
    const int chosen = Random::Shared().Int(0, int(SunshineGroupConfigs.size()));
    for (const Vec3 place : SunshineGroupConfigs[size_t(chosen)].SunshinePosArray) {
        const Ref<Object> made = Instantiate(SunshinePrefab, &object());
        made->transform.SetLocalPosition(VellUtil::Is4x3Resolution() ? place + HIGHER_ON_HIGH_SCREENS : place);
        group_.push_back(made->Get<Sunshine>());
        group_.back()->Initialize();
    }
}

void SunShineManager::UpdateSunShineManager(float updateTime) {
    for (const Ref<Sunshine>& emitter : group_) emitter->UpdateSunshine(updateTime);
}

void SunShineManager::DeleteSunshineGroup() {
    for (const Ref<Sunshine>& emitter : group_) emitter->object().Destroy();
    group_.clear();
}
