// Scene objects and their components.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class Component;
class Object;
class Scene;

enum class Keep { Local, World };           // what a change of parent leaves as it is
enum class Inactive { Included, LeftOut };  // whether a look-up also finds what is not active

// Where an object stands in its parent: position, turn in degrees (anticlockwise), scale; a negative x scale mirrors
// all below it. World values are worked out from the chain of parents and can be written too.
class Transform : public Referable {
public:
    explicit Transform(Object& object) : object(object) { BelongTo(object); }
    Object& object;

    const Vec3& LocalPosition() const { return position_; }
    float LocalAngle() const { return angle_; }
    const Vec3& LocalScale() const { return scale_; }
    void SetLocalPosition(Vec3 position);
    void SetLocalAngle(float degrees);
    void SetLocalScale(Vec3 scale);

    // An axis that is written with the value it already reads stays bit for bit what it was.
    Vec3 Position() const;
    float Angle() const;
    Vec3 Scale() const;
    void SetPosition(Vec3 position);
    void SetAngle(float degrees);
    void SetScale(Vec3 scale);

    const Affine& ToWorld() const;  // local point to world point
    Vec2 ToWorld(Vec2 local) const { return ToWorld() * local; }
    Vec2 ToLocal(Vec2 world) const { return ToWorld().Inverse() * world; }
    float Depth() const;  // world z
    // Changes whenever the world placement may have changed: for those who keep something worked out from it.
    uint32_t Version() const;

private:
    friend class Object;
    friend struct WorldState;
    const Transform* Above() const;
    void Changed();
    Vec3 position_, scale_{1, 1, 1};
    float angle_ = 0;
    mutable Affine world_;
    mutable float depth_ = 0;
    mutable bool dirty_ = true;
    uint32_t version_ = 0;
};

// Behaviour on a scene object. Hooks, in this order: Created (once, inside the instantiate call when the object is
// active, else at its first activation), Enabled (at each activation), Start (once, before the first Update), Update,
// LateUpdate, Disabled, Destroyed. A subclass calls the base class's hook first.
class Component : public Referable {
public:
    virtual ~Component() = default;

    // The fields that scene files may set and the operations that they may bind to events.
    virtual void Describe(Fields&) {}

    virtual void Created() {}
    virtual void Enabled() {}
    virtual void Start() {}
    virtual void Update(float dt) {}
    virtual void LateUpdate(float dt) {}
    virtual void Disabled() {}
    virtual void Destroyed() {}
    // The object hangs somewhere else now.
    virtual void ParentChanged(Keep keep) {}
    // The application's own notices, told before anything is torn down.
    virtual void Paused(bool paused) {}
    virtual void FocusChanged(bool focused) {}
    virtual void Quitting() {}
    virtual void LowMemory() {}

    Object& object() const { return *object_; }
    Transform& transform() const;
    bool IsEnabled() const { return enabled_; }
    void SetEnabled(bool enabled);
    bool IsActive() const;  // enabled, and its object active in the hierarchy
    void Remove();          // takes this component off its object

    template <class T>
    Ref<T> Get() const;
    template <class T>
    Ref<T> GetInChildren(Inactive inactive = Inactive::LeftOut) const;

private:
    friend class Object;
    friend struct WorldState;
    template <class T, class... Args>
    friend std::unique_ptr<T> NewComponent(Args&&... args);
    Object* object_ = nullptr;
    int updateSlot_ = -1, lateUpdateSlot_ = -1;
    bool hasUpdate_ = true, hasLateUpdate_ = true;
    bool enabled_ = true, created_ = false, running_ = false, started_ = false;
};

// Makes a component and notes which of the per-frame hooks its type has: an empty one is never called.
template <class T, class... Args>
std::unique_ptr<T> NewComponent(Args&&... args);

class Object : public Referable {
public:
    // Objects belong to the world (see World.h) and end through Destroy only.
    static Ref<Object> Create(std::string_view name, Ref<Object> parent = nullptr);

    Transform transform{*this};

    const std::string& Name() const { return name_; }
    void SetName(std::string_view name) { name_ = name; }
    bool HasTag(std::string_view tag) const;
    void AddTag(std::string_view tag);
    const std::vector<std::string>& Tags() const { return tags_; }

    bool IsActiveSelf() const { return activeSelf_; }
    bool IsActive() const { return activeInHierarchy_; }
    void SetActive(bool active);
    // A drawing layer by name's number; orders nothing by itself.
    int Layer() const { return layer_; }
    void SetLayer(int layer, bool below = false);

    Ref<Object> Parent() const;
    void SetParent(Ref<Object> parent, Keep keep = Keep::Local);
    size_t ChildCount() const { return children_.size(); }
    Ref<Object> Child(size_t index) const;
    size_t SiblingIndex() const;
    void SetSiblingIndex(size_t index);
    void DetachChildren();
    Ref<Object> Find(std::string_view name) const;       // directly below; "a/b" goes down a path
    Ref<Object> FindBelow(std::string_view name) const;  // direct children first, then depth first; inactive too

    // By type, base classes included. The object itself comes first, then depth first.
    template <class T>
    Ref<T> Get() const;
    template <class T>
    Ref<T> GetInChildren(Inactive inactive = Inactive::LeftOut) const;
    template <class T>
    Ref<T> GetInParents() const;
    template <class T>
    std::vector<Ref<T>> GetAll() const;
    template <class T>
    std::vector<Ref<T>> GetAllInChildren(Inactive inactive = Inactive::LeftOut) const;
    // The same without a list, for actions that neither add nor remove anything: ForEachInChildren<Image>([](Image& i)
    // {}).
    template <class T, class Action>
    void ForEachInChildren(Action&& action, Inactive inactive = Inactive::LeftOut) const;
    template <class T, class... Args>
    Ref<T> Add(Args&&... args);
    template <class T>
    Ref<T> GetOrAdd();
    Ref<Component> Add(std::string_view typeName);

    const std::vector<std::unique_ptr<Component>>& Components() const { return components_; }
    const std::vector<Object*>& Children() const { return children_; }  // for walks that change nothing

    // Leaves its parent, the updates and all Refs within the call; its disabled and destroyed hooks run at the end of
    // the frame. With a delay it stays untouched until then.
    void Destroy(float delaySeconds = 0);
    void SurviveSceneLoads();  // as a root: leaves its parent
    // Runs the action after the time has passed, also while inactive; dropped with the object.
    // The key cancels; several may be pending.
    uint32_t After(float seconds, std::function<void()> action);
    void CancelAfter(uint32_t key);

private:
    friend struct WorldState;
    friend class Transform;
    friend class Referable;
    Object() { BelongTo(*this); }
    ~Object() = default;
    void Attach(std::unique_ptr<Component> component);

    std::string name_;
    std::vector<std::string> tags_;
    std::vector<std::unique_ptr<Component>> components_;
    std::vector<Object*> children_;
    Object* parent_ = nullptr;
    int layer_ = 0;
    uint32_t activations_ = 0;        // a routine ends when its object was inactive in between
    bool building_ = false;           // its parts are still being put together: no hook runs yet
    const Template* pool_ = nullptr;  // of the top of what goes back to a pool as one
    bool activeSelf_ = true, activeInHierarchy_ = false, dying_ = false, survives_ = false;
};

// "REGISTER_COMPONENT(Balloon)" in a .cpp lets scene files and Add("Balloon") make one.
using ComponentMaker = std::unique_ptr<Component> (*)();
bool RegisterComponent(std::string_view typeName, ComponentMaker maker);
std::unique_ptr<Component> MakeComponent(std::string_view typeName);  // null when unknown
const std::string& TypeName(const Component& component);              // of its class, as scene files write it
#define REGISTER_COMPONENT(Type)                          \
    [[maybe_unused]] static const bool registered##Type = \
        RegisterComponent(#Type, []() -> std::unique_ptr<Component> { return NewComponent<Type>(); })

#include "engine/core/Object.inl"
