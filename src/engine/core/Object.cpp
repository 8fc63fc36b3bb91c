/*
 * Keeps the tree of scene objects and the components that hang on them. Components are made by
 * name from a table of makers and then attached to an object, which owns them. Changes to the tree
 * or to what is active are written into the object and then handed to State(), whose roots list
 * takes the objects that have no parent.
 */
#include "engine/core/Object.h"

#include <cxxabi.h>

#include <cstdlib>
#include <map>
#include <typeindex>
#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/core/WorldState.h"

// ---- components

static std::map<std::string, ComponentMaker, std::less<>>& Makers() {
    // Built at first use, so registrations that run as static initialisers in other .cpp files
    // find it ready, whatever order they come in.
    static std::map<std::string, ComponentMaker, std::less<>> makers;
    return makers;
}

bool RegisterComponent(std::string_view typeName, ComponentMaker maker) {
    return Makers().emplace(typeName, maker).second;
}

std::unique_ptr<Component> MakeComponent(std::string_view typeName) {
    const auto found = Makers().find(typeName);
    return found == Makers().end() ? nullptr : found->second();
}

const std::string& TypeName(const Component& component) {
    static std::unordered_map<std::type_index, std::string> names;
    std::string& name = names[typeid(component)];
    if (name.empty()) {
        int status = 0;
        char* full = abi::__cxa_demangle(typeid(component).name(), nullptr, nullptr, &status);
        name = full != nullptr ? full : typeid(component).name();
        std::free(full);
        // Leaves the bare class name: in "game::ui::Button" the last "::" is at 8, so ten
        // characters go and "Button" stays.
        name.erase(0, name.rfind("::") == std::string::npos ? 0 : name.rfind("::") + 2);
    }
    return name;
}

// Compares the exact class, without its namespace: the name of a base class does not find a
// derived component.
Component* FindOfType(const Object& object, std::string_view typeName) {
    for (const auto& component : object.Components())
        if (TypeName(*component) == typeName) return component.get();
    return nullptr;
}

Component* FindOfTypeBelow(const Object& object, std::string_view typeName) {
    if (Component* own = FindOfType(object, typeName)) return own;
    for (const Object* child : object.Children())
        if (Component* found = FindOfTypeBelow(*child, typeName)) return found;
    return nullptr;
}

void Component::SetEnabled(bool enabled) {
    if (enabled_ == enabled) return;
    enabled_ = enabled;
    if (enabled)
        State().Enable(*this);
    else
        State().Disable(*this);
}

bool Component::IsActive() const {
    return enabled_ && object_->IsActive();
}

void Component::Remove() {
    State().Remove(*this);
}

// ---- objects

Ref<Object> Object::Create(std::string_view name, Ref<Object> parent) {
    // A gone parent reads as null and would otherwise quietly make a root.
    if (parent.IsGone()) throw EmptyRef("the parent of a new object is gone");
    Object* object = new Object;
    object->name_ = name;
    object->parent_ = parent.get();
    (object->parent_ ? object->parent_->children_ : State().roots).push_back(object);
    State().Refresh(*object);
    return object;
}

bool Object::HasTag(std::string_view tag) const {
    return std::find(tags_.begin(), tags_.end(), tag) != tags_.end();
}

void Object::AddTag(std::string_view tag) {
    if (!HasTag(tag)) tags_.emplace_back(tag);
}

void Object::SetActive(bool active) {
    if (activeSelf_ == active) return;
    activeSelf_ = active;
    State().Refresh(*this);
}

void Object::SetLayer(int layer, bool below) {
    layer_ = layer;
    if (below)
        for (Object* child : children_) child->SetLayer(layer, true);
}

Ref<Object> Object::Parent() const {
    return parent_;
}

void Object::SetParent(Ref<Object> parent, Keep keep) {
    // Must come before the comparison below: a gone Ref equals null, so for a root the call would
    // end silently.
    if (parent.IsGone()) throw EmptyRef("the new parent is gone");
    if (parent == parent_ || dying_) return;
    // Climbs from the new parent to its root; meeting this object on the way, or at the start,
    // means the move would close a loop.
    for (const Object* above = parent.get(); above != nullptr; above = above->parent_)
        if (above == this) throw std::logic_error("an object cannot stand below itself");

    // Read before the links change, since world values come from the chain of parents. An object
    // at local x 2 under an unturned, unscaled parent at x 10 stands at 12. Moved under such a
    // parent at 30, it stays at 12 with Keep::World (local x -18) and goes to 32 with Keep::Local.
    const Vec3 position = transform.Position(), scale = transform.Scale();
    const float angle = transform.Angle();
    std::erase(parent_ ? parent_->children_ : State().roots, this);
    parent_ = parent.get();
    (parent_ ? parent_->children_ : State().roots).push_back(this);
    transform.Changed();
    if (keep == Keep::World) {
        transform.SetScale(scale);
        transform.SetAngle(angle);
        transform.SetPosition(position);
    }
    ++State().treeVersion;
    // By index, with the size read anew each time, since a hook may add components and so move the
    // vector's contents.
    for (size_t i = 0; i < components_.size(); ++i)
        WorldState::Call(*components_[i], "ParentChanged", [keep](Component& c) { c.ParentChanged(keep); });
    State().Refresh(*this);
}

Ref<Object> Object::Child(size_t index) const {
    return index < children_.size() ? children_[index] : nullptr;
}

size_t Object::SiblingIndex() const {
    const std::vector<Object*>& siblings = parent_ ? parent_->children_ : State().roots;
    return size_t(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(size_t index) {
    if (dying_) return;
    std::vector<Object*>& siblings = parent_ ? parent_->children_ : State().roots;
    ++State().treeVersion;
    // The index counts without this object: B put at 2 in A B C D gives A C B D, and an index past
    // the end puts it last.
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + std::ptrdiff_t(std::min(index, siblings.size())), this);
}

void Object::DetachChildren() {
    while (!children_.empty()) children_.front()->SetParent(nullptr);
}

Ref<Object> Object::Find(std::string_view name) const {
    const size_t slash = name.find('/');
    const std::string_view first = name.substr(0, slash);
    for (Object* child : children_) {
        if (child->name_ != first) continue;
        if (slash == std::string_view::npos) return child;
        if (const Ref<Object> found = child->Find(name.substr(slash + 1))) return found;
    }
    return nullptr;
}

Ref<Object> Object::FindBelow(std::string_view name) const {
    for (Object* child : children_)
        if (child->name_ == name) return child;
    // The first child's whole subtree comes before the second child's, so a deep match there wins
    // over a nearer one further on.
    for (const Object* child : children_)
        if (const Ref<Object> found = child->FindBelow(name)) return found;
    return nullptr;
}

Ref<Component> Object::Add(std::string_view typeName) {
    std::unique_ptr<Component> component = MakeComponent(typeName);
    if (component == nullptr) {
        Log::Error(name_ + ": there is no component called " + std::string(typeName));
        return nullptr;
    }
    // Taken before Attach takes over the ownership and runs hooks; the component itself does not
    // move in memory.
    const Ref<Component> ref = component.get();
    Attach(std::move(component));
    return ref;
}

void Object::Attach(std::unique_ptr<Component> component) {
    component->object_ = this;
    component->BelongTo(*this);
    State().Attach(*component);
    components_.push_back(std::move(component));
    if (!activeInHierarchy_) return;
    Component& fresh = *components_.back();
    State().Create(fresh);
    State().Enable(fresh);
}

void Object::Destroy(float delaySeconds) {
    // The pending action is dropped with the object, so the captured this is not used after its
    // end.
    if (delaySeconds > 0)
        After(delaySeconds, [this] { Destroy(); });
    else
        State().Bury(*this);
}

void Object::SurviveSceneLoads() {
    SetParent(nullptr, Keep::World);
    survives_ = true;
}
