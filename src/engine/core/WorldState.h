// What the files of core/ and scene/ share about the living objects. Nobody else includes it.
#pragma once

#include <algorithm>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Object.h"

// Waits are whole frames in practice: a rounding error must not add one.
constexpr double TIME_TOLERANCE = 1e-4;

struct WorldState {
    // In the order in which the components were created. A removed one leaves a hole until the end of the frame.
    struct Update {
        Component* component;
        bool due;
    };

    std::vector<Object*> roots;
    std::vector<Object*> shelved;  // in their pools
    std::vector<void (*)()> onClear;
    std::vector<Update> updates, lateUpdates;
    std::vector<Component*> toStart;
    std::vector<Object*> dying;
    std::vector<std::unique_ptr<Component>> removed;
    std::vector<Object*> walk;  // scratch of nested walks: each uses the part behind its beginning
    bool hasHoles = false;
    uint32_t treeVersion = 1;

    void Attach(Component& component);
    // After a change of their own active flag or of their parent: all created hooks, and then all enabled hooks.
    void Refresh(std::span<Object* const> tops);
    void Refresh(Object& top) {
        Object* const tops[] = {&top};
        Refresh(tops);
    }

    // Objects that are put together before any hook runs: roots are in no list until they are placed.
    static Object& NewObject(std::string_view name, Object* parent, bool active);
    static Component& NewPart(Object& object, std::unique_ptr<Component> component);
    void Place(std::span<Object* const> tops, Object* parent);
    void ListRoot(Object& top) { roots.push_back(&top); }
    // Pooled objects: out of the world with all that is held by others, and back into it.
    static void SetPool(Object& top, const Template* pool) { top.pool_ = pool; }
    static const Template* PoolOf(const Object& object) { return object.pool_; }
    bool IsShelved(const Object& top) const { return std::find(shelved.begin(), shelved.end(), &top) != shelved.end(); }
    void Shelve(Object& top);
    void Unshelve(Object& top, Object* parent);
    void Create(Component& component);
    void Enable(Component& component);
    void Disable(Component& component);
    void Remove(Component& component);
    void Bury(Object& object);
    void BuryScenes();  // all that does not survive scene loads
    void EndDying();    // the last hooks, and then the memory

    void StartAll();
    void RunUpdates(float dt);
    void RunLateUpdates(float dt);

    // While it lives, Refs to the object's own parts are made for good.
    class SetUp {
    public:
        explicit SetUp(const Object& object) : before_(Referable::settingUp) { Referable::settingUp = &object; }
        ~SetUp() { Referable::settingUp = before_; }

    private:
        const Object* before_;
    };

    static uint32_t ActivationsOf(const Component& component) { return component.object_->activations_; }

    // Calls one hook. What it throws is logged and ends there.
    template <class Hook>
    static void Call(Component& component, const char* name, Hook hook) {
        try {
            hook(component);
        } catch (...) {
            LogHookFailure(component, name);
        }
    }
    static void LogHookFailure(const Component& component, const char* name);

    template <class Action>
    void ForEachRunning(const char* notice, Action action) {
        const size_t first = walk.size();
        for (Object* root : roots) CollectActive(*root);
        const size_t last = walk.size();
        for (size_t i = first; i < last; ++i)
            for (size_t c = 0; c < walk[i]->components_.size(); ++c)
                if (Component& component = *walk[i]->components_[c]; component.running_)
                    Call(component, notice, action);
        walk.resize(first);
    }

private:
    void CollectActive(Object& object);
    void Mark(Object& object, bool active);
    template <class Action>
    static void ForEachPart(Object& object, Action action) {
        action(static_cast<Referable&>(object));
        action(static_cast<Referable&>(object.transform));
        for (const auto& component : object.components_) action(static_cast<Referable&>(*component));
        for (Object* child : object.children_) ForEachPart(*child, action);
    }
    void Doom(Object& object);
    void Forget(Component& component);
    void SetDue(Component& component);
    void DisableAll(Object& object);
    static void CallDestroyed(Object& object);
    void Free(Object& object);
};

WorldState& State();

// By the class's name, as scene files write it; below an object: its own first, inactive ones too.
Component* FindOfType(const Object& object, std::string_view typeName);
Component* FindOfTypeBelow(const Object& object, std::string_view typeName);

// The steps of a frame that live in files of their own.
void TakeInput();
void RunRoutines(bool endOfFrame);
void RunTimedCalls();
void RunTweens(float dt, float unscaledDt);
void ClearInput();
void ClearRoutines();
void ClearTimedCalls();
void ClearTweens();
size_t CountTweens();
