/*
 * Keeps given-back objects in one stack per template and hands them out again. Take pops the
 * newest that still exists, resets and unshelves it, or builds a new one; GiveBack shelves an
 * object and pushes it onto its stack.
 */
#include "engine/scene/Pool.h"

#include <unordered_map>
#include <vector>

#include "engine/core/World.h"
#include "engine/core/WorldState.h"
#include "engine/scene/Build.h"

namespace {
// Templates stay in the table of FindIfAny, so their addresses can serve as keys.
std::unordered_map<const Template*, std::vector<Ref<Object>>> waiting;

Object& Make(const Template& kind, Object* parent) {
    const std::vector<Object*> made = Build(kind.GetPlan(), Roots::Unlisted, &kind);
    State().Place(made, parent);
    return *made[0];
}

// Back to how the template places it.
void Reset(Object& object, const Template& kind) {
    // FindIfAny accepts only plans with exactly one entry here.
    const PlannedObject& planned = kind.GetPlan().objects[0];
    object.SetName(planned.name);
    object.transform.SetLocalPosition({planned.position[0], planned.position[1], planned.position[2]});
    object.transform.SetLocalAngle(planned.angle);
    object.transform.SetLocalScale({planned.scale[0], planned.scale[1], planned.scale[2]});
}

void GiveBackBelow(const Object& object) {
    // Backwards, because a child that is given back leaves this list.
    for (size_t i = object.Children().size(); i-- > 0;) {
        Object& child = *object.Children()[i];
        if (WorldState::PoolOf(child) != nullptr)
            Pool::GiveBack(&child);
        else
            GiveBackBelow(child);
    }
}
}  // namespace

void Pool::Preload(std::string_view templateName, int count) {
    const Template* kind = Template::Find(templateName);
    if (kind == nullptr) return;
    // Woken once, so that what they load when created is there before they are needed.
    for (int i = 0; i < count; ++i) GiveBack(&Make(*kind, nullptr));
}

Ref<Object> Pool::Take(std::string_view templateName, Ref<Object> parent) {
    if (parent.IsGone()) throw EmptyRef("the parent of a pooled object is gone");
    const Template* kind = Template::Find(templateName);
    if (kind == nullptr) return nullptr;
    std::vector<Ref<Object>>& free = waiting[kind];
    while (!free.empty()) {
        Object* object = free.back().get();
        // Removed before it wakes, so a hook that takes from the same pool gets another object.
        free.pop_back();
        if (object == nullptr) continue;  // somebody destroyed it
        Reset(*object, *kind);
        State().Unshelve(*object, parent.get());
        return object;
    }
    return &Make(*kind, parent.get());
}

void Pool::GiveBack(Ref<Object> object) {
    Object* top = object.get();
    // A second return must not push the object again, or two takers would share it.
    if (top == nullptr || State().IsShelved(*top)) return;
    const Template* kind = WorldState::PoolOf(*top);
    if (kind == nullptr) return top->Destroy();
    // Pooled children go to their own stacks first, before the top is shelved.
    GiveBackBelow(*top);
    State().Shelve(*top);
    waiting[kind].push_back(top);
}

void Pool::GiveBackAll() {
    // A copy, since giving back changes the roots; one that is destroyed meanwhile is skipped
    // below.
    const std::vector<Ref<Object>> roots(World::Roots().begin(), World::Roots().end());
    for (const Ref<Object>& root : roots) {
        if (!root) continue;
        if (WorldState::PoolOf(*root) != nullptr)
            GiveBack(root);
        else
            GiveBackBelow(*root);
    }
}

void Pool::Clear() {
    for (auto& [kind, objects] : waiting)
        for (const Ref<Object>& object : objects)
            if (object) object->Destroy();
    waiting.clear();
}
